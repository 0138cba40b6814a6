#pragma once

#include <functional>

#include "engine/core/pointers.h"
#include "fixed/fp.h"
#include "framework/scene/scene_controller.h"

namespace zarn {

// What a scene needs of the battle that runs in it.
class SceneBattle : public Object {
 public:
  virtual void Update(Fp deltaTime) = 0;
  virtual void LateUpdate(float deltaTime) = 0;
  virtual void Exit() = 0;
  virtual void Destroy() = 0;
};

// Makes a battle from what the scripts filled in; set by the battle.
inline std::function<Ref<SceneBattle>(const Ref<Object>& context)> makeBattle;

// A scene with at most one battle, which it advances once a frame.
template <class T> class BattleScene : public Moxa::Scene::ISceneBase<T> {
 public:
  PROPERTY Ref<SceneBattle> BattleBase() const { return battle; }

  HIDDEN void Tick(float deltaTime) override {
    constexpr int32_t steps = 10000;  // whole ones, so that equal times give equal battles
    if (battle) battle->Update(Fp(static_cast<int32_t>(deltaTime * steps)) / Fp(steps));
  }
  HIDDEN void LateTick(float deltaTime) override {
    if (battle) battle->LateUpdate(deltaTime);
  }
  HIDDEN void OnDestroy() override {
    if (battle) battle->Destroy();
    Moxa::Scene::ISceneBase<T>::OnDestroy();
  }

 protected:
  void ExitBattle() {
    if (const Ref<SceneBattle> running = std::exchange(battle, nullptr)) running->Exit();
  }

  Ref<SceneBattle> battle;
};

}  // namespace zarn
