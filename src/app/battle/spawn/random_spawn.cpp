/*
 * Draws monsters from config tables by weight and, for explore rooms, finds them places. There the
 * stage's points are moved to the stage's position, the rows of the pool are collected, and each
 * region in turn spends a score budget on the points inside it. Regions depend on those before
 * them: they share the shrinking list of rows and see the places already taken through the
 * battle's SpawnOccupyMgr. Stages with a table of their own split a total score among kinds first,
 * and a row is then drawn for a kind and a highest score.
 */
#include "app/battle/spawn/random_spawn.h"

#include <algorithm>
#include <array>

#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/map/fixed_mirrors.h"
#include "app/battle/map/stage_map_model.h"
#include "app/battle/spawn/battle_spawn_occupy_mgr.h"
#include "app/worldgen/stage/stage_boundary_gen_comp.h"
#include "config/xlsx_fixed_point/monster_in_explore_config.h"
#include "config/xlsx_fixed_point/monster_in_stage_config.h"
#include "engine/core/format.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using Explore = MonsterInExploreConfigFixedPointWrap;

// The point is the middle, not the corner: (10, 5) with a size of 4 by 2 gives a rectangle from
// (8, 4).
RectFp Around(Fp2 center, const Explore& monster) {
  const Fp2 size(monster.OccupyWidth(), monster.OccupyHeight());
  return {center.x - size.x * Fp::Point5, center.y - size.y * Fp::Point5, size.x, size.y};
}

int32_t RoundToInt(Fp value) { return static_cast<int32_t>(MathFp::round(value)); }

// Scales the score by a random ratio of the region: 100 with a draw of 1.1 makes 110. Online the
// bounds come from the fixed twin; without one the score stays as it is and no draw is made.
int32_t BudgetOf(const SpawnRegionByPoolAndScore& region, int32_t score) {
  Fp least(region.ScoreRatioMin), most(region.ScoreRatioMax);
  if (PvpDefine::IsOnlineMode()) {
    const auto fixed = region.GetComponent<SpawnRegionByPoolAndScoreFixed>();
    if (!fixed) {
      WarnOfMissing(region);
      return score;
    }
    least = fixed->ScoreRatioMin;
    most = fixed->ScoreRatioMax;
  }
  return RoundToInt(Fp(score) * BattleUtils::RandomRange(least, most));
}

SpawnMonsterAttemptItem AttemptOf(const PointAndMonsterConfig& pick, ActorFaction faction) {
  const Explore& row = *pick.Config;
  const auto monster = MakeRef<SpawnRegionMonsterItem>();
  monster->MonsterID = row.MonsterId();
  monster->Tag = row.Tags();
  monster->Faction = faction;
  monster->AI = row.AiRes();
  monster->BornAct = row.BornAction();
  SpawnMonsterAttemptItem attempt{.Pos = pick.Point.Pos, .Data = monster, .MonsterScore = Fp(row.MonsterScore())};
  attempt.Buffs = BuffsFromBriefStrings(row.BuffList());
  return attempt;
}

// `crowds` tells how many stand at each point.
BattleRandomSpawnUtils::Points LeastCrowded(const BattleRandomSpawnUtils::Points& points, const List<int32_t>& crowds) {
  // Points with more than this many on them are never returned, so the result is empty if that
  // holds for all. Crowds of 2, 0, 1, 0 give the second and the fourth point.
  constexpr int32_t fullest = 99;
  int32_t least = fullest;
  for (const int32_t crowd : crowds) least = std::min(least, crowd);
  BattleRandomSpawnUtils::Points free;
  for (int i = 0; i < points.Count(); ++i) {
    if (crowds[i] <= least) free.push_back(points[i]);
  }
  return free;
}

// By their own weights and how well they fit: 0 is not at all. None, and no draw, when nobody does.
template <class Fit> Ref<Explore> DrawMonster(const List<Ref<Explore>>& possible, Fit&& fit) {
  using Weighed = std::pair<Fp, Ref<Explore>>;
  std::vector<Weighed> fitting;
  for (const Ref<Explore>& row : possible) {
    // Both weights multiply: a fit of 2 with a RandomWeight of 5 enters the draw with 10.
    if (const Fp weight = fit(*row); weight > Fp::Zero) fitting.emplace_back(weight * row->RandomWeight(), row);
  }
  if (fitting.empty()) return {};
  const Fp draw = BattleUtils::Random01();
  return GameUtility::SingleRandom(
             fitting, [](const Weighed& entry) { return entry.first; }, draw)
      .second;
}

}  // namespace

BattleRandomSpawnUtils::Attempts BattleRandomSpawnUtils::GetRandomNpcSpawnsByPoolAndSpawnPoints(
    const std::string& pool, int32_t score, const List<Ptr<SpawnRegionByPoolAndScore>>& regions, const Points& spawnPoints) {
  FSP_TRACK(467, score);
  Attempts attempts;
  // One list for all regions: what a pick removes from it stays removed for the regions that
  // follow.
  RandomNpcSpawnGeneratingData data;
  for (const auto& row : XlsxFixedPoint::Xlsx::MonsterInExploreConfigFixedPoint()) {
    if (row->Pool() == pool) data.Possible.push_back(row);
  }
  for (const Ptr<SpawnRegionByPoolAndScore>& region : regions) {
    const RectFp area = region->GetGlobalRectFp();
    Points inside;
    std::ranges::copy_if(spawnPoints, std::back_inserter(inside),
                         [&](const auto& point) { return area.Contains(point.Pos); });
    // Has to come before the budget, which takes a draw: a region without points must leave the
    // random sequence alone.
    if (inside.empty()) continue;
    const int32_t budget = BudgetOf(*region, score);
    for (const auto& pick :
         GetAllRandomSpawnsFromPoints(region->RandCates, region->MinScore, budget, region->MaxCount, inside, data)) {
      attempts.push_back(AttemptOf(*pick, region->Faction));
      // For the regions that follow
      if (pick->Config->OccupyWidth() > Fp::Zero) {
        // The place stays occupied until the fight time has passed 1.
        BattleBase::Cur->SpawnOccupyMgr->AddSpawnOccupy(Around(pick->Point.Pos, *pick->Config), 1);
      }
    }
  }
  return attempts;
}

List<Ref<PointAndMonsterConfig>> BattleRandomSpawnUtils::GetAllRandomSpawnsFromPoints(const List<std::string>& cates,
                                                                                      int32_t minScore, int32_t totalScore,
                                                                                      int32_t maxCount, const Points& points,
                                                                                      RandomNpcSpawnGeneratingData& data) {
  // With no generator handed over, the draws come from the battle.
  return GetAllRandomSpawnsFromPoints("", cates, minScore, totalScore, maxCount, points, nullptr, data);
}

List<Ref<PointAndMonsterConfig>> BattleRandomSpawnUtils::GetAllRandomSpawnsFromPoints(
    const std::string&, const List<std::string>& cates, int32_t minScore, int32_t totalScore, int32_t maxCount,
    const Points& points, Delegate<int32_t(int32_t min, int32_t max)> randGen, RandomNpcSpawnGeneratingData& data) {
  FSP_TRACK(468, minScore, totalScore, maxCount);
  // Ends the search when nothing more fits. A pass without a pick changes neither the crowds nor
  // the rows, but it has used up a draw for its point, and the next pass may land on another one.
  constexpr int32_t mostPasses = 999;
  List<int32_t> crowds;  // how many stand at each point
  for (const StageGenSpawnPointData& point : points) {
    const auto& occupies = BattleBase::Cur->SpawnOccupyMgr->Occupies;
    // Starts with what earlier spawns occupy, so their places are taken last.
    crowds.push_back(static_cast<int32_t>(
        std::ranges::count_if(occupies, [&](const BattleSpawnOccupy& occupy) { return occupy.Rect.Contains(point.Pos); })));
  }

  List<Ref<PointAndMonsterConfig>> picks;
  int32_t score = 0;
  for (int32_t pass = 0; pass < mostPasses; ++pass) {
    const Points free = LeastCrowded(points, crowds);
    if (free.empty()) continue;
    // The upper bound is exclusive, which keeps the index inside the list. The point is drawn
    // before the monster, and that order must stay.
    const StageGenSpawnPointData point =
        free[randGen ? randGen(0, free.Count()) : BattleUtils::RandomRangeInt(0, free.Count())];

    const Ref<Explore> chosen = DrawMonster(data.Possible, [&](const Explore& row) {
      // Each monster is held against the whole budget, not against what is left of it. With a
      // budget of 10 and monsters worth 6, the second one still comes and the sum ends at 12.
      const bool isMeant = cates.Contains(row.Cate()) && minScore <= row.MonsterScore() && row.MonsterScore() <= totalScore;
      return isMeant ? pointMatchTagWeightCalc(*row.MatchTag(), point.Flags) : Fp::Zero;
    });
    if (!chosen) continue;
    const auto pick = MakeRef<PointAndMonsterConfig>();
    pick->Point = point;
    pick->Config = chosen;
    picks.push_back(pick);
    // Fixes the row for this kind: others of the same Cate go, while the chosen one stays and can
    // be drawn again.
    std::erase_if(data.Possible, [&](const Ref<Explore>& row) { return row != chosen && row->Cate() == chosen->Cate(); });
    score += chosen->MonsterScore();
    if (score >= totalScore || picks.Count() >= maxCount) break;
    const RectFp taken = Around(point.Pos, *chosen);
    // Adds one to every point under the new monster, its own included if the rectangle contains
    // it, so the next passes turn to emptier points first.
    for (int i = 0; i < points.Count(); ++i) crowds[i] += taken.Contains(points[i].Pos);
  }
  return picks;
}

// Sums the weights of the flags that are set. The array must keep the order of the bits: flags of
// 5 have bits 0 and 2, which gives Ground plus Platformhigh. A point without flags gets 0, so no
// monster fits there.
Fp BattleRandomSpawnUtils::pointMatchTagWeightCalc(
    const MonsterInExploreConfigFixedPoint_MatchTagWeightFixedPointWrap& weights, StageGenSpawnPointFlags flags) {
  // By the bits of the flags
  const std::array parts{weights.Ground(), weights.Platform(), weights.Platformhigh(), weights.Shortrun(), weights.Longrun(),
                         weights.Spot(),   weights.Corner(),   weights.Notrap(),       weights.Nostuff()};
  Fp sum;
  for (size_t i = 0; i < parts.size(); ++i) {
    if ((static_cast<int32_t>(flags) >> i & 1) != 0) sum += parts[i];
  }
  return sum;
}

BattleRandomSpawnUtils::Points BattleRandomSpawnUtils::GetSpawnPointsByBounds(Ptr<StageMapModel> stage,
                                                                              const RectFp& bounds) {
  FSP_TRACK(469);
  Points inside;
  // Without a stage, its logic or the cache the result is an empty list.
  const auto cache = stage && stage->Logic ? stage->Logic->GetComponentInChildren<StageSpawnPointsCache>() : nullptr;
  if (!cache) return inside;
  std::ranges::copy_if(cache->SpawnPoints, std::back_inserter(inside),
                       [&](const auto& point) { return bounds.Contains(point.Pos); });
  return inside;
}

BattleExploreModeUtil::Attempts BattleExploreModeUtil::GetRandomNpcSpawnsByRegion(const std::string& pool, int32_t score,
                                                                                  Ptr<GameObject> logicalRoot,
                                                                                  Ptr<StageBoundaryGenComp> stage,
                                                                                  int32_t seed) {
  List<Ptr<SpawnRegionByPoolAndScore>> regions;
  // The order in which the regions are found is the order in which they get to choose.
  for (const auto& region : logicalRoot->GetComponentsInChildren<SpawnRegionByPoolAndScore>()) regions.push_back(region);
  return GetRandomNpcSpawnsByRegion(pool, score, regions, stage, seed);
}

BattleExploreModeUtil::Attempts BattleExploreModeUtil::GetRandomNpcSpawnsByRegion(
    const std::string& pool, int32_t score, const List<Ptr<SpawnRegionByPoolAndScore>>& regions,
    Ptr<StageBoundaryGenComp> stage, int32_t seed) {
  FSP_TRACK(470, score, seed);
  BattleRandomSpawnUtils::Points placed = stage->SpawnPoints;
  const Fp2 origin = PvpDefine::GetFp2Unknown(stage->transform().position().XY());
  // The regions are compared in global coordinates, so the points need the stage's position added.
  // This is done on a local list; shifting the stage's own would add up with each call.
  for (StageGenSpawnPointData& point : placed) point.Pos += origin;
  return BattleRandomSpawnUtils::GetRandomNpcSpawnsByPoolAndSpawnPoints(pool, score, regions, placed);
}

// ---- Stages with a table of their own

std::string BattleSpawnMonsterInStageConfigUtil::CateWeightScore::ToString() const {
  return Format("cate={0}, w={1}, score={2}", Cate, Weight, Score);
}

List<Ref<BattleSpawnMonsterInStageConfigUtil::CateWeightScore>>
BattleSpawnMonsterInStageConfigUtil::CateWeightMapFromRegions(const List<Ptr<SpawnRegion>>& regions, int32_t totalScore) {
  FSP_TRACK(471, totalScore);
  List<Ref<CateWeightScore>> kinds;
  for (const Ptr<SpawnRegion>& region : regions) {
    Fp weight(region->RandomWeight);
    if (PvpDefine::IsOnlineMode()) {
      // Unlike in BudgetOf, a missing twin only brings a warning here, and the region's own weight
      // goes on being used.
      if (const auto fixed = region->GetComponent<SpawnRegionFixed>()) weight = fixed->RandomWeight;
      else WarnOfMissing(*region);
    }
    for (const std::string& cate : region->MonsterCates) {
      // A region's weight is split evenly: 6 over three kinds adds 2 to each. Kinds named by
      // several regions collect their shares in one entry.
      const Fp share = weight / Fp(region->MonsterCates.Count());
      const auto known = std::ranges::find_if(kinds, [&](const auto& kind) { return kind->Cate == cate; });
      if (known != kinds.end()) (*known)->Weight += share;
      else kinds.push_back(MakeRef<CateWeightScore>(cate, share));
    }
  }
  Fp total;
  for (const auto& kind : kinds) total += kind->Weight;
  // Each score is rounded by itself, so the sum can miss the total: three equal kinds share 100 as
  // 33 each, which makes 99.
  for (const auto& kind : kinds) kind->Score = RoundToInt(kind->Weight / total * Fp(totalScore));
  return kinds;
}

Ref<MonsterInStageConfigFixedPointWrap> BattleSpawnMonsterInStageConfigUtil::GetRandomSpawnByCateAndScore(
    const std::string& cate, int32_t maxScore) {
  FSP_TRACK(472, maxScore);
  std::vector<Ref<MonsterInStageConfigFixedPointWrap>> candidates;
  for (const auto& row : XlsxFixedPoint::Xlsx::MonsterInStageConfigFixedPoint()) {
    if (row->Cate() == cate && row->MonsterScore() <= maxScore) candidates.push_back(row);
  }
  // Null when the kind has no row within maxScore, and then no draw is made either. Callers have
  // to check for it.
  if (candidates.empty()) return {};
  const Fp draw = BattleUtils::Random01();
  return GameUtility::SingleRandom(
      candidates, [](const auto& row) { return row->RandomWeight(); }, draw);
}

}  // namespace zarn
