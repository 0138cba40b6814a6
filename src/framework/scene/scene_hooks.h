#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/task.h"

// What changes of scene need of the floors above. What is not filled does nothing.
namespace zarn::Moxa::Scene {

struct SceneHooks {
  // Around a change.
  std::function<void()> beforeChange;                 // unloads sounds and cached texts
  std::function<void(bool locked)> lockUiInput;
  std::function<Task<>()> totalReset;                 // ends all managers and starts them again
  std::function<void()> releaseCache;
  std::function<void()> collectScripts;
  std::function<void()> resetRenderClock;
  std::function<Task<>()> endSplash;

  // For scene controllers.
  std::function<bool()> isRootReady;
  std::function<void(int32_t physicsType)> initPhysics;
  std::function<void()> uninitPhysics;
  std::function<void(bool isFight)> setFightScene;
  std::function<Task<>(std::string window)> openWindowAsync;
  std::function<void(std::string window, bool silent)> openWindow;
  // Names of windows, separated by commas, that wait for this controller; taken out by the call.
  std::function<std::string(const std::string& sceneTypeName)> takeContextWindows;
};
inline SceneHooks sceneHooks;

}  // namespace zarn::Moxa::Scene
