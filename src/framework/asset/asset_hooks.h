#pragma once

#include <functional>
#include <string>

#include "engine/scene/game_object.h"

// What the assets need of others.
namespace zarn::Moxa::Asset {

inline std::function<std::string()> getAccountId;  // of the player who is signed in; empty without one
inline std::function<Ptr<GameObject>(const std::string& name)> findResource;  // a template that is no asset

}  // namespace zarn::Moxa::Asset
