/*
 * Copies a battle context and puts it into words.
 */
#include "app/battle/core/battle_context.h"

#include "engine/core/format.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

Ref<BattleContextBase> BattleContextBase::Clone() const {
  FSP_TRACK(54);
  // The copy starts from the defaults and takes over only the fields named here, so a field added
  // to the class keeps its default in copies until it is added here as well.
  const auto copy = MakeRef<BattleContextBase>();
  copy->BattleJsClass = BattleJsClass;
  copy->HeroID = HeroID;
  copy->RandSeed = RandSeed;
  copy->Stage = Stage;
  copy->TestMonsterLevelStageIndex = TestMonsterLevelStageIndex;
  copy->DefaultMonsterLevel = DefaultMonsterLevel;
  copy->DefaultMonsterBossLevel = DefaultMonsterBossLevel;
  copy->UseDynamicMap = UseDynamicMap;
  return copy;
}

std::string BattleContextBase::ToString() const { return Format("BattleContextBase:{0},{1},{2}", HeroID, Stage, RandSeed); }

}  // namespace zarn
