#pragma once

#include <optional>
#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"

namespace zarn {

class SpawnMonsterProviderRegion;

// What a monster is in modes that treat some of them apart.
enum class BattlePlayerObjTypeForSpecialMode : int32_t {
  None = 0,
  Portal = 1,
  Boss = 2,
  Door = 3,
  Treasure = 4,
  Destructible = 5,
};

// A monster as the authors of a stage enter it.
class SpawnRegionMonsterItem : public Object {
 public:
  int32_t MonsterID = 0;
  std::string Tag;
  ActorFaction Faction = ActorFaction::Monster;
  std::string AI, BornAct;
  List<BuffAddConfig> Buffs;
  BattlePlayerObjTypeForSpecialMode TypeForSpecialMode = BattlePlayerObjTypeForSpecialMode::None;
  std::string IdForSpecialMode;
  bool IsPortalTeleport = true;

  Ref<SpawnRegionMonsterItem> Clone() const { return MakeRef<SpawnRegionMonsterItem>(*this); }
};

// One monster to bring into the battle, and where.
struct SpawnMonsterAttemptItem {
  Ptr<SpawnMonsterProviderRegion> Source;
  int32_t IndexInRegion = 0;
  Fp2 Pos;
  Fp Dir;  // 0: towards the hero
  Ref<SpawnRegionMonsterItem> Data;
  Fp MonsterScore;
  std::optional<List<BuffAddConfigFp>> Buffs;  // of tables and fixed twins: instead of those of the entry
};

}  // namespace zarn
