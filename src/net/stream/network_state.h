#pragma once

#include <functional>
#include <string>

// Whether there is any point in trying to reach a server.
namespace zarn::Moxa::Network {

bool HasNetwork();  // besides this machine itself
inline std::function<bool()> hasNetwork = &HasNetwork;  // tests put their own state here

// Services on this machine can be reached without any network.
bool IsReachable(const std::string& host);

}  // namespace zarn::Moxa::Network
