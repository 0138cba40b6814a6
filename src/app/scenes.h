#pragma once

#include "app/battle_scene_controller.h"

namespace zarn {

// Looks for patches, and sets the language up.
class ScenePatch : public Moxa::Scene::ISceneBase<ScenePatch> {
 public:
  Task<> Enter() override;
};

class SceneLogin : public Moxa::Scene::ISceneBase<SceneLogin> {
 public:
  Task<> Enter() override;
};

// The stage that players walk in between fights.
class SceneLobby : public StageSceneController<SceneLobby> {
 public:
  Task<> Enter() override;
  Task<> Exit() override;
};

class SceneFight : public BattleSceneController<SceneFight> {
 public:
  Task<> Exit() override;
  Ref<zarn::BattleBase> CreateBattleBase(Ref<BattleContextBase> context);  // ends the one that runs
  void TryCreateDebugBattle();
  static Ref<BattleContextBase> GetDebugContext() { return nullptr; }  // the battle then takes its own
};

// Nothing but a battle.
class SceneLite : public StageSceneController<SceneLite> {};

class SceneMovieCheck : public Moxa::Scene::ISceneBase<SceneMovieCheck> {
 public:
  Ptr<Component> ScenePlayer;
};

class ScenePlot : public Moxa::Scene::ISceneBase<ScenePlot> {};
class SceneBalance : public Moxa::Scene::ISceneBase<SceneBalance> {};

}  // namespace zarn
