/*
 * Writes a note to Bench at each stage of a scene's life, so that tests can compare the order of
 * those stages as one line of text.
 */
#pragma once

#include <string>

#include "app/root/game_global.h"
#include "app/root/scene_controller.h"
#include "engine/bench.h"
#include "math/physics/physics_utility.h"

// Scenes and a root whose lives the tests watch.
namespace zarn {

class SampleRoot : public GameGlobal {
 public:
  void ReleaseCache() override { Bench::Note("release"); }
};

class SceneTown : public Moxa::Scene::ISceneBase<SceneTown> {
 public:
  // Static because the scene object is built only during the change. While set, Enter throws
  // before it notes anything.
  static inline bool isBroken = false;

  Task<> Enter() override {
    if (isBroken) throw Error("no fight");
    Bench::Note("physics" + std::to_string(PhysicsUtility::PhysicsType));
    Bench::Note("enter");
    return SceneController::Enter();
  }
  Task<> Exit() override {
    Bench::Note("exit");
    return SceneController::Exit();
  }
  void Tick(float) override { Bench::Note("tick"); }
};
class ScenePvpBoss : public Moxa::Scene::ISceneBase<ScenePvpBoss> {};
class SceneFight : public Moxa::Scene::ISceneBase<SceneFight> {};

}  // namespace zarn
