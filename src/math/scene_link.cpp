#include "framework/scene/scene_hooks.h"
#include "math/physics/physics_utility.h"
#include "math/support/pvp_define.h"

// Every scene begins and ends with its physics.
namespace zarn {
namespace {

[[maybe_unused]] const bool isLinked = [] {
  Moxa::Scene::sceneHooks.initPhysics = &PhysicsUtility::InitPhysics;
  Moxa::Scene::sceneHooks.uninitPhysics = &PhysicsUtility::UninitPhysics;
  Moxa::Scene::sceneHooks.setFightScene = &PvpDefine::InitFightScene;
  return true;
}();

}  // namespace
}  // namespace zarn
