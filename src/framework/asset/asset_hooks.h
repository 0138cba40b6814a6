#pragma once

#include <functional>
#include <string>

// What the assets need of others.
namespace zarn::Moxa::Asset {

inline std::function<std::string()> getAccountId;  // of the player who is signed in; empty without one

}  // namespace zarn::Moxa::Asset
