#pragma once

#include <functional>
#include <string>

// What the assets need of others.
namespace zarn::Moxa::Asset {

inline std::function<std::string()> getAccountId;  // of the player who is signed in; empty without one
inline std::function<void()> forgetContent;        // what others keep of it, at a start after which other files count
inline bool isContentNew = false;                  // other files count from the next start on

}  // namespace zarn::Moxa::Asset
