/*
 * Checks the values and records that the battle core works with: seeded random numbers, slow
 * motion, parsed texts, monster attributes by level, pooled hit results, fight statistics and
 * faction filters. The random generator and the caches are static state shared between tests, so a
 * test seeds or clears what it relies on before it starts. Where a fight is needed, a BattleBench
 * supplies the battle and its actors.
 */
#include <gmock/gmock.h>

#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/bench.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/core/battle_define.h"
#include "app/battle/core/battle_parse_result_cache.h"
#include "app/battle/core/battle_statistic.h"
#include "app/battle/core/battle_time_control.h"
#include "app/battle/spawn/monster_attr_conf_cache.h"
#include "config/xlsx_fixed_point/monster_attr_config.h"
#include "engine/graph/graph.h"

namespace zarn {
namespace {

using testing::Each;
using testing::ElementsAre;

TEST(BattleChance, FollowsTheSeed) {
  BattleUtils::InitBattleRandom(1);
  constexpr uint32_t first = 270369, second = 67634689;
  EXPECT_EQ(BattleUtils::s_random.state, first);
  EXPECT_EQ(Treelet::CurrentSeed(), 1) << "those of behaviour trees, too";
  // Random01 hands out the state as it stands and then steps on, so this draw is first and leaves
  // second behind. The empty range 4 to 4 has to step once more, or the state would still equal
  // second below.
  EXPECT_EQ(BattleUtils::Random01(), Fp::RawFp(first));
  EXPECT_EQ(BattleUtils::RandomRangeInt(4, 4), 4);  // a draw all the same
  EXPECT_NE(BattleUtils::s_random.state, second);
  for (int i = 0; i < 100; ++i) {
    const int32_t drawn = BattleUtils::RandomRangeInt(-3, 5);
    EXPECT_TRUE(drawn >= -3 && drawn < 5) << drawn;
  }

  // Without randomness a range gives its lower bound and leaves the state alone. The switch is
  // static, so it has to be set back before the next draws.
  BattleUtils::USE_RANDOM = false;
  const uint32_t state = BattleUtils::s_random.state;
  EXPECT_EQ(BattleUtils::RandomRange(2, 3), Fp(2));
  EXPECT_EQ(BattleUtils::s_random.state, state);
  BattleUtils::USE_RANDOM = true;

  BattleUtils::InitBattleRandom(0);
  EXPECT_EQ(BattleUtils::Random01() + BattleUtils::Random01(), Fp::Zero);
}

TEST(BattleTime, RunsAsSlowlyAsTheSlowestPeriod) {
  BattleTimeControl time;
  // The first argument is how long the period lasts, the next two are the scales it runs from and
  // to. Where periods overlap the lowest scale counts, here 0.2 against 0.5.
  time.SetSlowMotion(1, Fp::Point2, Fp::Point2, true);
  time.SetSlowMotion(1, Fp::Point5, Fp::Point5, true);
  EXPECT_EQ(time.GetCurTimeScale(), Fp::Point2);
  time.OverallTimeScale = 0;
  time.Update(1);  // they pass in real time
  time.OverallTimeScale = 1;
  EXPECT_EQ(time.GetCurTimeScale(), Fp::One);

  // Halfway from scale 0 to scale 1 the result is 0.5. Reset must drop this period, or it would
  // still slow the time when the one of length zero is checked, which has to be over after the
  // first update.
  time.SetSlowMotion(1, 0, 1, true);
  time.Update(Fp::Point5);
  EXPECT_EQ(time.GetCurTimeScale(), Fp::Point5);
  time.Reset();
  time.SetSlowMotion(0, 0, 0, true);
  time.Update(Fp::Point01);
  EXPECT_EQ(time.GetCurTimeScale(), Fp::One);
}

TEST(BattleTexts, AreParsedOnce) {
  Bench log;
  BattleParseResultCache::Clear();
  std::array<Fp, 12> times;
  EXPECT_TRUE(BattleParseResultCache::ParseMuteListString("all:2", times));
  EXPECT_THAT(times, Each(Fp(2)));
  // Places that the text doesn't name become -1, so nothing of the earlier "all:2" stays in the
  // array.
  EXPECT_TRUE(BattleParseResultCache::ParseMuteListString("3:0.5", times));
  EXPECT_EQ(times[3], Fp::Point5);
  EXPECT_EQ(times[4], Fp(-1));
  // The failed result is cached as well: the first call reports false, the second true, both with
  // zeros. That is why the cache had to be cleared at the start.
  for (const bool isRead : {false, true}) {  // the second time nobody looks at it again
    EXPECT_EQ(BattleParseResultCache::ParseMuteListString("}{", times), isRead);
    EXPECT_THAT(times, Each(Fp::Zero));
  }
  EXPECT_NE(log.TakeErrors(), "");

  EXPECT_THAT(BattleParseResultCache::StringSplit("a,,b", ',', false), ElementsAre("a", "", "b"));
  EXPECT_THAT(BattleParseResultCache::StringSplit("a,,b", ',', true), ElementsAre("a", "", "b"));
  // Empty and unknown names are passed over, while a name given twice stays twice.
  EXPECT_THAT(BattleParseResultCache::ParseResistanceList("NoHitFly,,Nonsense,NoHitFly"),
              ElementsAre(ActorAttrResistance::NoHitFly, ActorAttrResistance::NoHitFly));
  EXPECT_EQ(BattleParseResultCache::ParseParamSet("a=1"), BattleParseResultCache::ParseParamSet("a=1"));
}

TEST(MonsterAttributes, AreInterpolatedBetweenLevels) {
  MonsterAttrConfCache::ClearCache();
  const auto cache = MakeOwn<MonsterAttrConfCache>();
  for (const auto& [level, hp] : {std::pair(1, 10), {5, 100}, {10, 200}}) {
    const auto row = MonsterAttrConfigFixedPointWrap::Create();
    row->SetLevel(level);
    row->SetHp(Fp(hp));
    row->SetAttack(7);
    cache->ConfigByIdx[3].push_back(row);
  }
  EXPECT_EQ(cache->GetMonsterAttr(3, 5), cache->ConfigByIdx[3][1]);
  // Level 7 lies two fifths of the way from 5 to 10: 100 + (200 - 100) * 2 / 5 = 140, rounded
  // because two fifths has no exact binary form. The result is a row of its own, so the stored row
  // of level 5 keeps its 100.
  const auto between = cache->GetMonsterAttr(3, 7);
  EXPECT_EQ(static_cast<int32_t>(MathFp::round(between->Hp())), 140);
  EXPECT_EQ(between->Attack(), Fp(7));
  EXPECT_EQ(cache->ConfigByIdx[3][1]->Hp(), Fp(100));
  // Above the highest level the last row serves. Below the lowest, or for an index without rows,
  // the result is null.
  EXPECT_EQ(cache->GetMonsterAttr(3, 12), cache->ConfigByIdx[3][2]);
  EXPECT_FALSE(cache->GetMonsterAttr(3, 0));
  EXPECT_FALSE(cache->GetMonsterAttr(4, 1));
}

TEST(HitResults, ShareTheirDamageWithCopies) {
  const Ref<ActorHitResult> hit = ActorHitResult::New(), copy = ActorHitResult::New();
  copy->DestActionType = ActionType::Dead;
  hit->DestActionType = ActionType::Passive;
  hit->HitFreeze->FreezeAttacker = 1;
  // The copy shares the damage detail, so the 5 written afterwards shows up in it. It has its own
  // HitFreeze, which stays at 1, and it keeps its own DestActionType.
  copy->CopyFrom(*hit);
  hit->DamageDetail->PhsycalDamageTotal = 5;
  hit->HitFreeze->FreezeAttacker = 2;
  EXPECT_EQ(copy->DamageTotal(), Fp(5));
  EXPECT_EQ(copy->HitFreeze->FreezeAttacker, Fp::One);
  EXPECT_EQ(copy->DestActionType, ActionType::Dead);
  EXPECT_EQ(copy->BehitBoxIndex(), -1);
  hit->DestActionName = "hurt";
  // Recycle returns the object to the pool and the next New hands out the same one, so its fields
  // must be blank again by then.
  hit->Recycle();
  const Ref<ActorHitResult> again = ActorHitResult::New();
  EXPECT_EQ(again, hit);
  EXPECT_EQ(again->DestActionName, "");
}

TEST(BattleStatistics, CountWhatDiesInTheFight) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0), monster = bench.Monster(3), barrel = bench.Monster(5);
  BattleStatistic& statistics = *bench.battle->Statistics;
  statistics.OnPlayerKill(hero, monster);
  EXPECT_EQ(statistics.Data->EnemyDieCountInStage, 0);  // not yet begun

  bench.battle->BattleStart();
  // The tag moves the barrel from the enemies to the stuff, yet it still counts in the kills by id
  // and by tag, which is why those come to 2.
  barrel->TagMgr->AppendTag("Stuff");
  monster->GroupID = 2;
  statistics.OnPlayerKill(hero, monster);
  statistics.OnPlayerKill(nullptr, barrel);
  statistics.OnPlayerKill(monster, hero);
  statistics.OnActorDamage(monster, {.HPDelta = -10});
  // Healing must not count: the loss of 10 alone makes the quarter expected below, where adding
  // the heal would double it and subtracting it would leave 0.
  statistics.OnActorDamage(monster, {.HPDelta = 10});
  const BattleStatisticsRec& data = *statistics.Data;
  EXPECT_EQ(data.EnemyDieCountInStage, 1);
  EXPECT_EQ(data.StuffDieCountInStage, 1);
  EXPECT_EQ(data.KillMonsterCountById.at(900001), 2);
  EXPECT_EQ(data.KillMonsterCountByTag.at("Monster"), 2);
  EXPECT_EQ(data.DamageHPROnMonsterGroupInStage.at(2), Fp(1) / 4);
  EXPECT_EQ(data.DamageHPROnMonsterWithTagInStage.at("Monster"), Fp(1) / 4);

  // The record is emptied in place rather than replaced, so a pointer taken before the change
  // stays valid and reads zeros.
  const Ptr<BattleStatisticsRec> kept = statistics.Data;
  statistics.ClearOnStageChange();
  ASSERT_TRUE(kept) << "a script may hold it";
  EXPECT_EQ(kept->EnemyDieCountInStage, 0);
  EXPECT_TRUE(kept->KillMonsterCountById.empty());
}

TEST(BattleDefine, TellsFriendFromFoe) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0), monster = bench.Monster(3);
  using Filter = ActorTargetFactionFilter;
  // For each filter: whether the hero may target himself, and whether he may target the monster.
  const struct {
    Filter filter;
    bool self, other;
  } cases[] = {{Filter::allyAndSelf, true, false}, {Filter::ally, false, false},         {Filter::enemy, false, true},
               {Filter::all, true, true},          {Filter::allExceptSelf, false, true}, {Filter::self, true, false},
               {Filter::mainPlayer, true, false}};
  for (const auto& [filter, self, other] : cases) {
    EXPECT_EQ(BattleDefine::CheckTargetFactionFilter(hero, hero, filter), self) << static_cast<int>(filter);
    EXPECT_EQ(BattleDefine::CheckTargetFactionFilter(hero, monster, filter), other) << static_cast<int>(filter);
  }
}

}  // namespace
}  // namespace zarn
