#pragma once

#include "app/battle/core/battle_context.h"
#include "app/lockstep/modes/fight_scene.h"

namespace zarn {

class WorldRoomModelLogic;

// The arena's scene. Its battle has a world of rooms, and exists before the room is known.
class ScenePvp : public FightScene<ScenePvp> {
 public:
  Ref<BattleContextBase> battleContext = MakeRef<BattleContextBase>();
  int64_t lastLogicTime = 0, intervalTime = 0;  // milliseconds: when the last step ended, and how long after the one before
  float costTime = 0;  // seconds that it took
  int32_t m_lastRefreshVisibilityFrame = -9999, m_RefreshVisibilityFrameInterval = 20;
  int32_t debugJumpRoomIndex = 0;

  Task<> Enter() override;
  Task<> Exit() override;
  HIDDEN void Tick(float delta) override;
  void InitPlayerList(std::shared_ptr<const FieldInfo> roomData);
  void LogicFrameUpdate(Fp dt) override;

 protected:
  FightMode& Logic() const override;
  const char* SceneName() const override { return "ScenePvp"; }
  void ReadFighter(const std::string& id, const std::string& userData, PvpNetPlayerInfo& member) const override;
  void UpdateMode(uint32_t frame, Fp dt) override;
  void EndNormally() const override { Logic().QuitFight(0); }

 private:
  void DebugTest();  // alone, one key leads from room to room
};

}  // namespace zarn
