/*
 * Holds what the scenes of the team modes share and ties it to the engine's scene callbacks.
 * TeamFightParts is no template, so its code exists once, while TeamFightScene adds the base that
 * depends on the scene's type and forwards Tick, LateTick, Exit and OnDestroy. Both work on the
 * one battle, which Exit gives up.
 */
#pragma once

#include <memory>
#include <string>

#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_context.h"
#include "app/lockstep/driver/lock_step_manager.h"
#include "app/lockstep/modes/team_fight.h"
#include "app/root/scene_controller.h"

namespace zarn {

// What the scenes of both team modes do. The clock drives the battle: the scene only hands it each frame.
class TeamFightParts {
 public:
  using FieldInfo = ::orvane::orvservice::fight::FieldInfo;

  PvpRoomState m_roomState = PvpRoomState::None;

  // Scripts make it once the room is known, and then the players.
  Ref<zarn::BattleBase> CreateBattleBase(Ref<BattleContextBase> param);
  void CreatePlayerList();
  void LogicFrameUpdate(Fp dt);
  void RenderFrameUpdate(float deltaTime);

 protected:
  virtual ~TeamFightParts() = default;
  virtual TeamFight& Logic() const = 0;
  virtual const char* SceneName() const = 0;
  virtual void ReadFighter(const std::string& id, const std::string& userData, PvpNetPlayerInfo& member) const = 0;
  virtual void ForgetFighters() const = 0;

  void Begin(GameObject& scene, LockStepManager::RoomCallback onLogin);
  void ReadPlayerList(const FieldInfo* roomData) const;
  void Advance(float delta) const;
  void EndWhenDue() const;
  void EndOnlineParts();
  void LeaveOnline();

  Ref<zarn::BattleBase> battle;
};

template <class T> class TeamFightScene : public Moxa::Scene::ISceneBase<T>, public TeamFightParts {
 public:
  PROPERTY Ref<zarn::BattleBase> BattleBase() const { return battle; }

  HIDDEN void Tick(float delta) override { Advance(delta); }
  HIDDEN void LateTick(float) override { EndWhenDue(); }
  Task<> Exit() override {
    // Keeps the scene alive while the coroutine is suspended below.
    const Ref<TeamFightScene> self(this);
    self->EndOnlineParts();
    co_await Moxa::Scene::SceneController::Exit();
    // The battle ends only after the base has finished its exit. The member is emptied first, so
    // BattleBase() already returns null while the battle runs its own Exit.
    if (const Ref<zarn::BattleBase> running = std::exchange(self->battle, nullptr)) running->Exit();
  }
  HIDDEN void OnDestroy() override {
    // Comes before the base's OnDestroy, while the scene is still whole.
    LeaveOnline();
    Moxa::Scene::ISceneBase<T>::OnDestroy();
  }
};

}  // namespace zarn
