#pragma once

#include <functional>

// What the connections ask of the device.
namespace zarn::Moxa::Network {

inline std::function<bool()> isNetworkReachable;  // none: it is, as far as is known

}  // namespace zarn::Moxa::Network
