#include <gtest/gtest.h>

#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/audio_event_limiter.h"
#include "app/battle/player/player_combo.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_replace_mgr.h"
#include "app/battle/player/target_scan.h"

namespace zarn {
namespace {

class Target : public PlayerObj {
 public:
  bool IsLockableTargetBy(Ptr<ActorBase>) override { return isLockable; }

  bool isLockable = true;
};

TEST(ActorTargetMgr, KeepsThoseWhoCanBeAimedAt) {
  Target owner, enemy;
  ActorTargetMgr targets(&owner);
  EXPECT_GT(targets.GetLastHitEllaps(), 100000);
  owner.Time = 5;
  targets.SetTarget(&enemy);
  targets.SetTargetWithKey("prey", &enemy);
  targets.SetTargetWithKey(ActorTargetMgr::LastHitPlayerKey, &enemy);
  owner.Time = 7;
  EXPECT_EQ(targets.GetTarget(""), &enemy);
  EXPECT_EQ(targets.GetTarget("prey"), &enemy);
  EXPECT_EQ(targets.GetLastHit(), &enemy);
  EXPECT_EQ(targets.GetLastHitEllaps(), 2);

  enemy.isLockable = false;
  EXPECT_FALSE(targets.GetLastHit());
  targets.DoUpdate(1);
  EXPECT_FALSE(targets.GetDefaultTarget());
  EXPECT_FALSE(targets.GetTarget("prey"));
}

TEST(AudioEventLimiter, ACueRestsForAMoment) {
  AudioEventLimiter limiter;
  limiter.RecordPlayed("hit");
  EXPECT_FALSE(limiter.Check("hit"));
  EXPECT_TRUE(limiter.Check("step"));
  limiter.Update(0.033f);
  EXPECT_FALSE(limiter.Check("hit"));
  limiter.Update(0.033f);
  EXPECT_TRUE(limiter.Check("hit"));
}

TEST(ExtraCounters, CountersOfScripts) {
  PlayerObj player;
  PlayerCombo combo(&player);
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
  const auto replaced = [&](std::string name) {
    names.TryReplace(name);
    return name;
  };
  EXPECT_EQ(replaced("a"), "a");
  names.AddItem("a", "b");
  names.AddItem("a", "c");
  names.AddItem("b", "d");
  EXPECT_EQ(replaced("a"), "b") << "one step only";
  names.RemoveItem("a", "x");
  names.RemoveItem("a", "b");
  EXPECT_EQ(replaced("a"), "c");
  names.RemoveKey("a");
  EXPECT_EQ(replaced("a"), "a");
}

}  // namespace
}  // namespace zarn
