/*
 * Checks two rules of the boss rush: a reward that isn't in the table, and the place where a
 * fallen player comes back. The second test builds a platform and a wall from solid blocks, puts
 * the living player at different places and revives the other one each time. Expected places
 * follow from the edges of the blocks.
 */
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/bench.h"
#include "app/lockstep/modes/pvp_boss.h"
#include "fixed/fp_math.h"
#include "typedef.pb.h"

namespace zarn {
namespace {

TEST(BossRush, GivesNothingForABuffThatTheTableLacks) {
  BattleBench bench;
  // An unknown number has to end in an error that names the table, and not in a crash.
  PvpBossLogic::ApplyReward(::EBossRushRewardType_Buff, 99, bench.Hero(0));
  EXPECT_THAT(bench.TakeErrors(), testing::HasSubstr("BreedDungeonSanBuffLevelConf"));
}

// Beside whom they join, but neither in the air nor behind a wall.
TEST(BossRush, RevivesWhereOneCanStand) {
  BattleBench bench;
  const auto rules = GameObject::Create("Rules")->AddComponent<PvpBossLogic>();
  const auto addBlock = [](float x, float y, float width, float height) {
    const Ptr<GameObject> block = GameObject::Create("Block");
    // Blocks are solid, which makes them both a floor to stand on and a wall that separates. The
    // position is the block's middle.
    block->layer = static_cast<int>(LayerHelper::ObjectLayer::Solid);
    block->transform().SetPosition({x, y, 0});
    block->AddComponent<BoxCollider2D>()->SetSize({width, height});
  };
  addBlock(5, 3, 4, 1);      // from 3 to 7
  // From 8.75 to 9.25, and 2 high from the floor.
  addBlock(9, 1, 0.5f, 2);
  const Ptr<PlayerObj> standing = bench.Hero(0);
  const Ptr<PlayerObj> fallen = rules->CreatePlayer(103501, {}, "stand", "");
  ASSERT_TRUE(fallen);
  const struct {
    const char* where;
    Fp2 standing;
    Fp2 revived;
  } cases[] = {
      {"on the floor", {2, Fp::Point05}, {Fp::Point5, Fp::Point05}},
      {"in the middle of a platform", {6, 3 + Fp::Point5 + Fp::Point05}, {4 + Fp::Point5, 3 + Fp::Point5 + Fp::Point05}},
      {"beside a ledge", {4, 3 + Fp::Point5 + Fp::Point05}, {4, 3 + Fp::Point5 + Fp::Point05}},
      {"beside a wall", {10, Fp::Point05}, {10, Fp::Point05}}};
  for (const auto& one : cases) {
    standing->SetPositionFp(one.standing);
    // Each case revives him, so he has to fall again before the next.
    fallen->Attr->SetHP(0);
    EXPECT_EQ(rules->ReviveAllPlayer().Count(), 1) << one.where;
    EXPECT_EQ(fallen->PositionFp().x, one.revived.x) << one.where;
    EXPECT_LT(MathFp::abs(fallen->PositionFp().y - one.revived.y), Fp::Point001) << one.where;
  }
  bench.TakeErrors();  // of buffs that the sample lacks
}

}  // namespace
}  // namespace zarn
