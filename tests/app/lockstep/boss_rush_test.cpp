#include "app/battle/bench.h"
#include "app/lockstep/modes/pvp_boss.h"
#include "typedef.pb.h"

namespace zarn {
namespace {

TEST(BossRush, GivesNothingForABuffThatTheTableLacks) {
  BattleBench bench;
  PvpBossLogic::ApplyReward(::EBossRushRewardType_Buff, 99, bench.Hero(0));
  EXPECT_THAT(bench.TakeErrors(), testing::HasSubstr("BreedDungeonSanBuffLevelConf"));
}

}  // namespace
}  // namespace zarn
