#pragma once

#include <string>
#include <string_view>

// Forms of requests and replies that may stand in a log: whatever logs in, identifies or pays for a player is
// replaced by "***".
namespace zarn::Moxa::Network {

// Whether a header, a query part or a member of a body is called like something that nobody else may know.
bool IsSecretName(std::string_view name);
std::string HideSecretsInUrl(std::string_view url);
// Only JSON can be searched for secrets. Of everything else, and of what is too long, nothing is shown.
std::string HideSecretsInBody(std::string_view body);

}  // namespace zarn::Moxa::Network
