#pragma once

#include "app/battle/values.h"
#include "engine/core/list.h"

namespace zarn {

// Where monsters have just been put, so that the next ones come elsewhere.
class BattleSpawnOccupyMgr : public Object {
 public:
  List<BattleSpawnOccupy> Occupies;

  void AddSpawnOccupy(RectFp rect, Fp expire);
  void OnUpdate(Fp fightTime);
  void DebugDump(std::string&) {}
};

}  // namespace zarn
