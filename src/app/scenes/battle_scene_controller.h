/*
 * Gives a scene a slot for one battle and drives it: derived scenes fill the slot with StartBattle
 * and empty it with ExitBattle, and the ticks pass time on while it is filled.
 */
#pragma once

#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_context.h"
#include "framework/scene/scene_controller.h"
#include "math/support/pvp_define.h"

namespace zarn {

// A scene with at most one battle, which it advances once a frame.
template <class T> class BattleSceneController : public Moxa::Scene::ISceneBase<T> {
 public:
  PROPERTY Ref<zarn::BattleBase> BattleBase() const { return battle; }

  HIDDEN void Tick(float deltaTime) override {
    // The local reference keeps the battle alive if its own update empties the slot.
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
    // Stored before Init, so that code called from there already finds it through BattleBase.
    const Ref<zarn::BattleBase> made = battle = MakeRef<zarn::BattleBase>();
    made->Init(context);
    return made;
  }
  void ExitBattle() {
    // The slot is emptied before Exit runs, so a nested call does not exit the same battle twice.
    if (const Ref<zarn::BattleBase> running = std::exchange(battle, nullptr)) running->Exit();
  }

 private:
  Ref<zarn::BattleBase> battle;
};

}  // namespace zarn
