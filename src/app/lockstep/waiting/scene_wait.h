#pragma once

#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_context.h"
#include "app/lockstep/modes/fight_scene.h"
#include "app/root/scene_controller.h"

namespace orvane::orvservice::lobby {
class RoomFastJoinRes;
}

namespace zarn {

// The scene of the room where players wait for a fight.
class SceneWait : public Moxa::Scene::ISceneBase<SceneWait> {
 public:
  using JoinResult = ::orvane::orvservice::lobby::RoomFastJoinRes;

  Ref<BattleContextBase> battleContext = MakeRef<BattleContextBase>();
  PvpRoomState m_roomState = PvpRoomState::None;
  bool TestBattleRuning = true;  // the battle goes on

  PROPERTY Ref<zarn::BattleBase> BattleBase() const { return battle; }
  Task<> Enter() override;
  Task<> Exit() override;
  HIDDEN void Tick(float deltaTime) override;
  HIDDEN void LateTick(float deltaTime) override;
  HIDDEN void OnDestroy() override;

  Ref<zarn::BattleBase> CreateBattleBase(Ref<BattleContextBase> context);
  // Both without a result: alone, to try the room out.
  HIDDEN void InitPlayerList(const JoinResult* result);
  HIDDEN static void ReadPlayerList(const JoinResult* result);

 private:
  bool IsRunning() const { return battle && m_roomState == PvpRoomState::Run && TestBattleRuning; }

  Ref<zarn::BattleBase> battle;
};

}  // namespace zarn
