/*
 * Ties the life of a battle to a scene: the scene starts it, passes its frames on to it, and exits
 * or destroys it. The derived template does this around entering and leaving, with a stage name
 * taken from the platform's values.
 */
#pragma once

#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_context.h"
#include "app/root/game_global.h"
#include "app/root/scene_controller.h"
#include "host/values/config_data_manager.h"
#include "math/support/pvp_define.h"

namespace zarn {

// A scene with at most one battle, which it advances once a frame.
template <class T> class BattleSceneController : public Moxa::Scene::ISceneBase<T> {
 public:
  PROPERTY Ref<zarn::BattleBase> BattleBase() const { return battle; }

  HIDDEN void Tick(float deltaTime) override {
    // The local reference keeps the battle alive to the end of its update, even if ExitBattle is
    // called from inside it.
    if (const Ref<zarn::BattleBase> running = battle) running->Update(PvpDefine::GetDeltaTime(deltaTime));
  }
  HIDDEN void LateTick(float deltaTime) override {
    if (const Ref<zarn::BattleBase> running = battle) running->LateUpdate(deltaTime);
  }
  HIDDEN void OnDestroy() override {
    if (battle) battle->Destroy();
    Moxa::Scene::ISceneBase<T>::OnDestroy();
  }

 protected:
  Ref<zarn::BattleBase> StartBattle(Ref<BattleContextBase> context) {
    // Stored before Init, so code that runs during Init already finds it through BattleBase().
    const Ref<zarn::BattleBase> made = battle = MakeRef<zarn::BattleBase>();
    made->Init(context);
    return made;
  }
  void ExitBattle() {
    // The field is emptied first, so a second call does nothing and OnDestroy won't destroy a
    // battle that has exited.
    if (const Ref<zarn::BattleBase> running = std::exchange(battle, nullptr)) running->Exit();
  }

 private:
  Ref<zarn::BattleBase> battle;
};

// One whose battle begins with the scene, on the stage that its platform names.
template <class T> class StageSceneController : public BattleSceneController<T> {
 public:
  UNSAVED Ref<BattleContextBase> battleContext = MakeRef<BattleContextBase>();

  Task<> Enter() override {
    // Keeps the scene alive across the wait.
    const Ref<StageSceneController> self(this);
    GameGlobal::DebugMode = false;
    co_await Moxa::Scene::SceneController::Enter();
    if (const auto values = ConfigDataManager::Instance()) self->battleContext->Stage = values->GetPlatformVal("MapF1");
    // The battle gets a clone, and battleContext stays with the scene.
    self->CreateBattleBase(self->battleContext->Clone());
  }
  Task<> Exit() override {
    const Ref<StageSceneController> self(this);
    co_await Moxa::Scene::SceneController::Exit();
    self->ExitBattle();
  }
  Ref<zarn::BattleBase> CreateBattleBase(Ref<BattleContextBase> context) { return this->StartBattle(context); }
};

}  // namespace zarn
