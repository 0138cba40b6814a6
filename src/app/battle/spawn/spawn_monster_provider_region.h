#pragma once

#include "app/battle/map/regions.h"
#include "app/battle/spawn/spawn_attempt.h"

namespace zarn {

// Where monsters come from. One that belongs to a group has no type and leaves it to the group.
class SpawnMonsterProviderRegion : public LogicRegion {
 public:
  using Attempts = List<SpawnMonsterAttemptItem>;

  virtual Attempts GetMonstersToSpawn() = 0;
  virtual Attempts GetMonstersForPreload() = 0;
  virtual int32_t GetMonsterToSpawnCount() = 0;
  virtual Attempts GetAllPossibleMonsters() = 0;
  virtual void MonsterSpawnCallBack(Ptr<PlayerObj> monster) = 0;
  virtual bool IsRandom() { return false; }
  virtual Fp2 GetSpawnPos(int32_t index) = 0;
  virtual void UpdateRegionPosition() = 0;
};

}  // namespace zarn
