#pragma once

#include "app/scenes/scene_battle.h"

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
class SceneLobby : public BattleScene<SceneLobby> {
 public:
  Task<> Enter() override;
  Task<> Exit() override;
  Ref<SceneBattle> CreateBattleBase(Ref<Object> context);
};

class SceneFight : public BattleScene<SceneFight> {
 public:
  Task<> Exit() override;
  Ref<SceneBattle> CreateBattleBase(Ref<Object> context);  // ends the one that runs
  void TryCreateDebugBattle();
};

class ScenePlot : public Moxa::Scene::ISceneBase<ScenePlot> {};
class SceneBalance : public Moxa::Scene::ISceneBase<SceneBalance> {};

}  // namespace zarn
