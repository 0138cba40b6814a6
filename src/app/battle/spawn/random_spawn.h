#pragma once

#include <string>

#include "app/battle/spawn/spawn_regions.h"
#include "app/worldgen/stage/spawn_points.h"

namespace zarn {

class MonsterInExploreConfigFixedPointWrap;
class MonsterInExploreConfigFixedPoint_MatchTagWeightFixedPointWrap;
class MonsterInStageConfigFixedPointWrap;
class StageBoundaryGenComp;

class RandomNpcSpawnGeneratingData : public Object {
 public:
  List<Ref<MonsterInExploreConfigFixedPointWrap>> Possible;  // of a kind of monsters only one row is used
};

class PointAndMonsterConfig : public Object {
 public:
  StageGenSpawnPointData Point;
  Ref<MonsterInExploreConfigFixedPointWrap> Config;
};

// Fights that nobody has laid out: monsters worth a score, drawn from a pool and put where they fit and where there
// is room. Draws and their order are part of a battle's state.
struct BattleRandomSpawnUtils {
  using Points = List<StageGenSpawnPointData>;
  using Attempts = SpawnMonsterProviderRegion::Attempts;

  static Attempts GetRandomNpcSpawnsByPoolAndSpawnPoints(const std::string& pool, int32_t score,
                                                         const List<Ptr<SpawnRegionByPoolAndScore>>& regions,
                                                         const Points& spawnPoints);
  // Whoever has a generator passes its draws from `min` to below `max`; else the battle draws. The pool doesn't matter.
  static List<Ref<PointAndMonsterConfig>> GetAllRandomSpawnsFromPoints(
      const std::string& pool, const List<std::string>& cates, int32_t minScore, int32_t totalScore, int32_t maxCount,
      const Points& points, Delegate<int32_t(int32_t min, int32_t max)> randGen, RandomNpcSpawnGeneratingData& data);
  HIDDEN static List<Ref<PointAndMonsterConfig>> GetAllRandomSpawnsFromPoints(const List<std::string>& cates,
                                                                              int32_t minScore, int32_t totalScore,
                                                                              int32_t maxCount, const Points& points,
                                                                              RandomNpcSpawnGeneratingData& data);
  static Fp pointMatchTagWeightCalc(const MonsterInExploreConfigFixedPoint_MatchTagWeightFixedPointWrap& weights,
                                    StageGenSpawnPointFlags flags);
  static Points GetSpawnPointsByBounds(Ptr<StageMapModel> stage, const RectFp& bounds);
};

// From rows of tables: "id,duration,strength,stack" each.
template <class Texts> HIDDEN List<BuffAddConfigFp> BuffsFromBriefStrings(const Texts& texts) {
  List<BuffAddConfigFp> buffs;
  for (int i = 0; i < texts.Count(); ++i) {
    BuffStartParam buff;
    buff.ParseBriefString(texts[i]);
    buffs.push_back({.Idx = buff.Idx, .Duration = buff.Duration, .Strength = buff.StrengthInit, .Stack = buff.Stack});
  }
  return buffs;
}

// For rooms whose stage was generated: its places, and the regions in it.
struct BattleExploreModeUtil {
  using Attempts = BattleRandomSpawnUtils::Attempts;

  static Attempts GetRandomNpcSpawnsByRegion(const std::string& pool, int32_t score, Ptr<GameObject> logicalRoot,
                                             Ptr<StageBoundaryGenComp> stage, int32_t seed);
  static Attempts GetRandomNpcSpawnsByRegion(const std::string& pool, int32_t score,
                                             const List<Ptr<SpawnRegionByPoolAndScore>>& regions,
                                             Ptr<StageBoundaryGenComp> stage, int32_t seed);
};

// Divides what the monsters of a stage are worth among their kinds.
struct BattleSpawnMonsterInStageConfigUtil {
  class CateWeightScore : public Object {
   public:
    std::string Cate;
    Fp Weight;
    int32_t Score = 0;

    CateWeightScore(std::string cate, Fp weight) : Cate(std::move(cate)), Weight(weight) {}
    std::string ToString() const;
  };

  static List<Ref<CateWeightScore>> CateWeightMapFromRegions(const List<Ptr<SpawnRegion>>& regions, int32_t totalScore);
  static Ref<MonsterInStageConfigFixedPointWrap> GetRandomSpawnByCateAndScore(const std::string& cate, int32_t maxScore);
};

}  // namespace zarn
