#pragma once

#include <string>

#include "app/battle/spawn/spawn_regions.h"

namespace zarn {

class MonsterInExploreConfigFixedPointWrap;
class MonsterInExploreConfigFixedPoint_MatchTagWeightFixedPointWrap;
class MonsterInStageConfigFixedPointWrap;

enum class StageGenSpawnPointFlags : int32_t {
  None = 0, Ground = 1, Platform = 2, PlatformHigh = 4, ShortRun = 8, LongRun = 16, Spot = 32, Corner = 64,
  NoTrap = 128, NoStuff = 256,
};

// Where a monster may stand, and what that place is like.
struct StageGenSpawnPointData {
  Fp2 Pos;
  StageGenSpawnPointFlags Flags = StageGenSpawnPointFlags::None;
};

// The places of a stage, with its logic.
class StageSpawnPointsCache : public Component {
 public:
  List<StageGenSpawnPointData> SpawnPoints;
};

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
  static List<Ref<PointAndMonsterConfig>> GetAllRandomSpawnsFromPoints(const std::string& pool, const List<std::string>& cates,
                                                                       int32_t minScore, int32_t totalScore, int32_t maxCount,
                                                                       const Points& points,
                                                                       Delegate<int32_t(int32_t min, int32_t max)> randGen,
                                                                       RandomNpcSpawnGeneratingData& data);
  HIDDEN static List<Ref<PointAndMonsterConfig>> GetAllRandomSpawnsFromPoints(const List<std::string>& cates, int32_t minScore,
                                                                              int32_t totalScore, int32_t maxCount,
                                                                              const Points& points,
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

struct BattleExploreModeUtil {
  // Points are seen from where their stage was generated.
  static BattleRandomSpawnUtils::Attempts GetRandomNpcSpawnsByRegion(const std::string& pool, int32_t score,
                                                                            GameObject& logicalRoot,
                                                                            const BattleRandomSpawnUtils::Points& points,
                                                                            Vector2 origin, int32_t seed);
  static BattleRandomSpawnUtils::Attempts GetRandomNpcSpawnsByRegion(const std::string& pool, int32_t score,
                                                                     const List<Ptr<SpawnRegionByPoolAndScore>>& regions,
                                                                     const BattleRandomSpawnUtils::Points& points,
                                                                     Vector2 origin, int32_t seed);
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
