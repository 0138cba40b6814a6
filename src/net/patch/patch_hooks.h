#pragma once

#include <functional>
#include <string>

#include "engine/scene/game_object.h"

namespace zarn::Moxa::Asset {

// What updates need of the scripts, which decide on each step. Unfilled, these do nothing.
struct PatchHooks {
  std::function<void(const std::string& name, const std::string& payload)> broadcast;
  std::function<void(GameObject& object, const std::string& script)> attachScript;
};
inline PatchHooks patchHooks;

inline void Broadcast(const std::string& name, const std::string& payload) {
  if (patchHooks.broadcast) patchHooks.broadcast(name, payload);
}

}  // namespace zarn::Moxa::Asset
