#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/scene/game_object.h"

namespace zarn::Moxa::Asset {

// What updates need of the scripts, which decide on each step, and of the system that the game is installed
// on. Unfilled, these do nothing; a system without packages has no use for the last three.
struct PatchHooks {
  std::function<void(const std::string& name, const std::string& payload)> broadcast;
  std::function<void(GameObject& object, const std::string& script)> attachScript;

  std::function<std::string()> installedPackage;                     // its file
  std::function<int32_t(const std::string& file)> packageVersion;
  // Makes the new package in the background, and then raises "ApkDiff/PatchDone".
  std::function<void(const std::string& package, const std::string& diff, const std::string& newPackage)> applyDiff;
};
inline PatchHooks patchHooks;

inline void Broadcast(const std::string& name, const std::string& payload) {
  if (patchHooks.broadcast) patchHooks.broadcast(name, payload);
}

}  // namespace zarn::Moxa::Asset
