/*
 * Checks what a fighter keeps in mind: its targets, extra counters and replaced names, along with
 * the scans that find targets and the rest between equal sounds. Most classes are tried alone,
 * with a bare player whose clock is set by hand. The scans need a bench, because they search the
 * fighters of a battle; they place the monsters by writing positions directly.
 */
#include "app/audio/audio_event_limiter.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/bench.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_combo.h"
#include "app/battle/player/player_replace_mgr.h"
#include "app/battle/player/target_scan.h"

namespace zarn {
namespace {

// Lets a test decide whether this fighter can be aimed at, which otherwise depends on its state.
class Target : public PlayerObj {
 public:
  bool IsLockableTargetBy(Ptr<ActorBase>) override { return isLockable; }

  bool isLockable = true;
};

TEST(ActorTargetMgr, KeepsThoseWhoCanBeAimedAt) {
  Target owner, enemy;
  ActorTargetMgr targets(&owner);
  // Before any hit the elapsed time is huge, so a check for a recent hit fails without a special
  // case.
  EXPECT_GT(targets.GetLastHitEllaps(), 100000);
  owner.Time = 5;
  targets.SetTarget(&enemy);
  targets.SetTargetWithKey("prey", &enemy);
  targets.SetTargetWithKey(ActorTargetMgr::LastHitPlayerKey, &enemy);
  owner.Time = 7;
  // The empty key stands for the default target.
  EXPECT_EQ(targets.GetTarget(""), &enemy);
  EXPECT_EQ(targets.GetTarget("prey"), &enemy);
  EXPECT_EQ(targets.GetLastHit(), &enemy);
  // Set at time 5 and asked at 7.
  EXPECT_EQ(targets.GetLastHitEllaps(), 2);

  enemy.isLockable = false;
  // The last hit is checked on reading, before any update. The other targets are looked at after
  // an update, which has to drop them.
  EXPECT_FALSE(targets.GetLastHit());
  targets.DoUpdate(1);
  EXPECT_FALSE(targets.GetDefaultTarget());
  EXPECT_FALSE(targets.GetTarget("prey"));
}

class TargetScans : public testing::Test {
 protected:
  Ptr<ActorBase> Scan(ActorTargetSort sort, BattleTargetScanRange range = {BattleTargetScanShape::Rect, 10, 0, 5, 5}) {
    return BattleTargetScanUtil::ScanOnePlayer(hero, range, false, ActorTargetFactionFilter::enemy, sort);
  }

  BattleBench bench;
  // The monsters wait at 90, far outside the default range from 5 to 15, so a test moves in only
  // those it needs.
  Ptr<PlayerObj> hero = bench.Hero(10), first = bench.Monster(90), second = bench.Monster(90);
};

TEST_F(TargetScans, BordersBelongToEllipsesOnly) {
  using enum BattleTargetScanShape;
  struct Case {
    BattleTargetScanShape shape;
    Fp2 place;
    bool isHit;
  };
  const Fp half = Fp::Point5;
  // The area is centred on 10 and reaches 2 to each side and 1 up. At 12 a target is on the
  // border, which counts for the ellipse but not for the rectangle. The last place is 1.5 across
  // and 0.75 up; 0.75² + 0.75² = 1.125 is over 1, so it lies outside the ellipse, though a
  // rectangle would hold it.
  for (const Case& one : {Case{Rect, {12, 0}, false},
                          {Rect, {11 + half, 0}, true},
                          {Ellipse, {12, 0}, true},
                          {Ellipse, {11 + half, half + half / 2}, false}}) {
    first->m_logicPosition = one.place;
    EXPECT_EQ(static_cast<bool>(Scan(ActorTargetSort::Default, {one.shape, 10, 0, 2, 1})), one.isHit);
  }
}

TEST_F(TargetScans, NobodyIsTooLargeForAnEllipse) {
  const auto bodies = MakeOwn<TargetScanParamRarelyUsed>();
  bodies->TargetAreaCheck = ActorTargetAreaCheck::HitboxFull;
  first->DefaultBehitBoxSize = {12, 8};
  // The body is 12 wide, so its left edge is at 5, 9 and 13. The ellipse ends at 12 and is
  // therefore missed only by the last, even though the body is larger than the whole area.
  for (const int x : {11, 15, 19}) {
    first->m_logicPosition = {x, -4};
    // The position was written directly, so the boxes have to follow before the scan.
    first->BehitBoxMgr->RefreshHitBoxs();
    const BattleTargetScanRange range{BattleTargetScanShape::Ellipse, 10, 0, 2, 1};
    const auto found = BattleTargetScanUtil::ScanOnePlayer(hero, range, false, ActorTargetFactionFilter::enemy,
                                                           ActorTargetSort::Default, bodies);
    EXPECT_EQ(static_cast<bool>(found), x < 19) << x;
  }
}

TEST_F(TargetScans, OfEqualOnesTheFirst) {
  using enum ActorTargetSort;
  hero->m_logicPosition = first->m_logicPosition = {10, 0};
  EXPECT_EQ(Scan(Farest), first) << "it is alone";
  second->m_logicPosition = {10, 0};
  // Once there is a choice, Farest wants a distance above zero, and both stand where the hero
  // does.
  EXPECT_FALSE(Scan(Farest));
  first->m_logicPosition.x = 11;
  second->m_logicPosition.x = 9;
  // At 11 and 9 both are 1 away from the hero, and the first wins whatever the order asked for.
  for (const ActorTargetSort sort : {Default, Nearest, Farest}) EXPECT_EQ(Scan(sort), first);
  first->m_logicPosition.x = 12;
  EXPECT_EQ(Scan(Nearest), second);
  EXPECT_EQ(Scan(Farest), first);
}

TEST_F(TargetScans, OneAloneIsTakenWithoutADraw) {
  // Shows whether an action uses the shared random numbers: the seed is the same each time, so an
  // equal next number means that nothing was drawn. An extra draw would shift all later random
  // results of the battle.
  const auto drawAfter = [](auto&& act) {
    BattleUtils::InitBattleRandom(5);
    act();
    return BattleUtils::Random01();
  };
  first->m_logicPosition = {11, 0};
  const auto scan = [this] { EXPECT_TRUE(Scan(ActorTargetSort::Random)); };
  EXPECT_EQ(drawAfter(scan), drawAfter([] {}));
  second->m_logicPosition = {11, 0};
  EXPECT_NE(drawAfter(scan), drawAfter([] {}));
}

TEST(AudioEventLimiter, ACueRestsForAMoment) {
  AudioEventLimiter limiter;
  limiter.RecordPlayed("hit");
  EXPECT_FALSE(limiter.Check("hit"));
  EXPECT_TRUE(limiter.Check("step"));
  // One step of 0.033 is too short and two are enough, so the rest lies between them.
  limiter.Update(0.033f);
  EXPECT_FALSE(limiter.Check("hit"));
  limiter.Update(0.033f);
  EXPECT_TRUE(limiter.Check("hit"));
}

TEST(ExtraCounters, CountersOfScripts) {
  PlayerObj player;
  PlayerCombo combo(&player);
  // An unknown counter has a maximum of -1.
  EXPECT_EQ(combo.GetExtraCounterMaxCount(1), -1);
  combo.AddCounter(1, 2, 5);
  EXPECT_TRUE(combo.CheckHaveExtraCounter(1));
  EXPECT_EQ(combo.GetExtraCounterCurCount(1), 2);
  EXPECT_EQ(combo.GetExtraCounterMaxCount(1), 5);
  combo.RemoveCounter(1);
  EXPECT_FALSE(combo.CheckHaveExtraCounter(1));
}

TEST(ReplaceCategory, TheOldestPairWins) {
  ReplaceCategory<std::string> names;
  // Takes the name as a copy, because TryReplace changes its argument in place.
  const auto replaced = [&](std::string name) {
    names.TryReplace(name);
    return name;
  };
  EXPECT_EQ(replaced("a"), "a");
  names.AddItem("a", "b");
  names.AddItem("a", "c");
  names.AddItem("b", "d");
  // The first pair added for a key applies, and its result is not looked up again, or this would
  // be d.
  EXPECT_EQ(replaced("a"), "b") << "one step only";
  // No such pair exists, so both others must survive this.
  names.RemoveItem("a", "x");
  names.RemoveItem("a", "b");
  EXPECT_EQ(replaced("a"), "c");
  names.RemoveKey("a");
  EXPECT_EQ(replaced("a"), "a");
}

}  // namespace
}  // namespace zarn
