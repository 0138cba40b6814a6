#pragma once

#include <cstdint>

#include "app/battle/fwd.h"
#include "engine/core/marks.h"
#include "engine/core/pointers.h"
#include "fixed/fp.h"

namespace zarn {

class WorldRoomModelLogic;

// How hard the next room becomes. Kills and lost hit points fill a meter; when it is full, two hard rooms follow, then
// two easy ones.
class WorldMgrScoreLogic : public Object {
 public:
  enum class Status : int32_t { Normal = 0, Hard = 1, Easy = 2 };

  int32_t BaseScore = 10, FullScore = 22;  // what the monsters of a normal and of a hard room are worth
  float MultiplyScore = 1;
  Status CurStatus = Status::Normal;
  int32_t CurStatusRoomCount = 0;
  int32_t CurStatusKillScores = 0;         // the meter
  Fp m_lastRoomHPR = 1, m_lastKillHPR = 1;
  int32_t m_perfectKillCount = 0;          // kills in a row without being hurt

  void InitStart();
  void MonsterKilled(Ptr<PlayerObj> monster);
  void OnRoomOpening(Ptr<BattleBase> battle, Ptr<WorldRoomModelLogic> room);
  void GetNextRoomScoreSettings(int32_t& scoreBudget, int32_t& spawnIncrease) const;

 private:
  void Enter(Status status);
};

}  // namespace zarn
