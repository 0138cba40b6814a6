#pragma once

#include <memory>
#include <optional>
#include <string>

#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_context.h"
#include "app/lockstep/driver/fight_mode.h"
#include "app/lockstep/driver/lock_step_manager.h"
#include "app/lockstep/modes/fight_debug_overlay.h"
#include "app/root/scene_controller.h"

namespace zarn {

enum class PvpRoomState : int32_t { None = 0, Ready = 1, Run = 2, Exit = 3 };

// What the scenes of all online fights do. The clock drives the battle: the scene only hands it each frame.
class FightSceneParts {
 public:
  using FieldInfo = ::orvane::orvservice::fight::FieldInfo;

  PvpRoomState m_roomState = PvpRoomState::None;
  bool m_showDebugUI = false;  // of the team modes

  // Scripts make it once the room is known, and then the players.
  Ref<zarn::BattleBase> CreateBattleBase(Ref<BattleContextBase> param);
  void CreatePlayerList();
  virtual void LogicFrameUpdate(Fp dt);
  void RenderFrameUpdate(float deltaTime);

 protected:
  virtual ~FightSceneParts() = default;
  virtual FightMode& Logic() const = 0;
  virtual const char* SceneName() const = 0;
  virtual void ReadFighter(const std::string& id, const std::string& userData, PvpNetPlayerInfo& member) const = 0;
  virtual void ForgetFighters() const {}
  virtual std::string DescribeFighter(const PvpPreparedDataCS& prepared) const;  // as the others read it
  virtual void UpdateMode(uint32_t /*frame*/, Fp dt) { Logic().UpdatePVPLogic(dt); }
  virtual void EndNormally() const;  // scripts decide what follows

  void Begin(GameObject& scene, LockStepManager::RoomCallback onLogin);
  void ReadPlayerList(const FieldInfo* roomData) const;
  void Advance(float delta) const;
  void EndWhenDue() const;
  void EndOnlineParts();
  static bool IsDebugKeyDown(int32_t key);  // an enumerator of KeyCode; only without a relay
  List<Ptr<PlayerObj>> BringOthersHere(Fp height) const;
  void DrawDebugUI(GameObject& scene) { overlay.Show(scene, m_showDebugUI && m_roomState == PvpRoomState::Run); }
  void LeaveOnline();

  Ref<zarn::BattleBase> battle;

 private:
  FightDebugOverlay overlay;
  std::optional<std::string> roomId;  // that it has entered
};

template <class T> class FightScene : public Moxa::Scene::ISceneBase<T>, public FightSceneParts {
 public:
  PROPERTY Ref<zarn::BattleBase> BattleBase() const { return battle; }

  HIDDEN void Tick(float delta) override { Advance(delta); }
  HIDDEN void LateTick(float) override { EndWhenDue(); }
  Task<> Exit() override {
    const Ref<FightScene> self(this);
    self->EndOnlineParts();
    co_await Moxa::Scene::SceneController::Exit();
    if (const Ref<zarn::BattleBase> running = std::exchange(self->battle, nullptr)) running->Exit();
  }
  HIDDEN void OnDestroy() override {
    LeaveOnline();
    Moxa::Scene::ISceneBase<T>::OnDestroy();
  }
};

}  // namespace zarn
