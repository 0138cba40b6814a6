#pragma once

#include <functional>
#include <string>

// What the assets need of managers that start after them.
namespace zarn::Moxa::Asset {

inline std::function<std::string()> getLanguage;   // the game's language, as "en"; none: no variants
inline std::function<std::string()> getAccountId;  // of the player who is signed in; empty without one

}  // namespace zarn::Moxa::Asset
