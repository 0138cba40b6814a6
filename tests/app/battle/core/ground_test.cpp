/*
 * Lays flat slabs as collider ground and asks the battle helpers where the ground is, how far one
 * can walk on it and which platforms the move checker remembers. Each test places its slabs first,
 * since queries read the colliders present at that moment. Walks start at x 0 just above height 0
 * and head for a given x.
 */
#include "app/battle/bench.h"
#include "app/battle/core/battle_level_move_checker.h"
#include "app/battle/map/stage_map_model.h"
#include "engine/allocations.h"

namespace zarn {
namespace {

using ResType = BattleUtils::CheckGroundHeightContinuityResult::ResType;

// Slabs whose tops lie at the given heights. The bench's own stage is moved out of the way.
class Ground : public testing::Test {
 protected:
  Ground() { bench.battle->CurStageModel()->SetActive(false); }
  void Slab(float left, float right, float top = 0) {
    const Ptr<GameObject> slab = GameObject::Create("Slab");
    slab->layer = 10;
    // The collider is 2 high, so its centre lies 1 below the wanted top. Slab(2, 5, 0.2f) has its
    // centre at (3.5, -0.8).
    slab->transform().SetPosition({(left + right) / 2, top - 1, 0});
    slab->AddComponent<BoxCollider2D>()->SetSize({right - left, 2});
  }
  static auto Walk(Fp destX) {
    return BattleUtils::CheckGroundHeightContinuity({0, Fp::Point05}, destX, 1, Fp::Point3, Fp::Point3);
  }
  // Rounds to hundredths, so that small remainders of fixed-point results don't fail an exact
  // comparison.
  static float Near(Fp x) { return std::round(static_cast<float>(x) * 100) / 100; }

  BattleBench bench;
};

TEST_F(Ground, IsFoundBelow) {
  Slab(-5, 5);
  EXPECT_EQ(Near(BattleUtils::GroundHeight({0, 3})), 3);
  // The slab ends at 5. Without ground below x 9 the answer is the height 100, not an error.
  EXPECT_EQ(BattleUtils::GroundHeight({9, 3}), Fp(100));
  Fp2 place(1, 3);
  EXPECT_TRUE(BattleUtils::SnapToGround(place));
  EXPECT_EQ(Near(place.y), 0.05f);
  EXPECT_EQ(BattleUtils::SnapToGroundSimple({9, 3}, 1), Fp2(9, 4));
  const auto range = BattleUtils::QueryMovableRangeX({0, 1}, 1, 20);
  EXPECT_EQ(range.GroundX.Max, Fp(5));
  EXPECT_EQ(Near(range.GroundY), 0);
}

TEST_F(Ground, IsWalkedUntilItEnds) {
  Slab(-5, 5);
  EXPECT_EQ(Walk(3).Res, ResType::Movable);
  EXPECT_EQ(Walk(9).Res, ResType::Blocked);
  EXPECT_LE(Walk(9).LastMovableX, Fp(5));
  EXPECT_EQ(Walk(Fp::Point2).Res, ResType::Movable);
}

#ifdef COUNTS_ALLOCATIONS
// Whoever moves asks in every frame.
TEST_F(Ground, IsWalkedInTheMemoryOfTheLastWalk) {
  Slab(-5, 9);
  Walk(8);
  // Counted after a first walk, which may still allocate its buffers.
  const int before = allocations;
  Walk(8);
  EXPECT_EQ(allocations, before);
}
#endif

TEST_F(Ground, MayHaveAGapOfOneStep) {
  Slab(-5, 2);
  Slab(2.4f, 9);
  EXPECT_EQ(Walk(6).Res, ResType::Movable);
}

TEST_F(Ground, EndsAtAGapOfTwoSteps) {
  Slab(-5, 2);
  Slab(3.4f, 9);
  EXPECT_EQ(Walk(6).Res, ResType::Blocked);
}

TEST_F(Ground, MayRiseByLowStepsOnly) {
  Slab(-5, 2);
  // The first rise is 0.2, the second 0.8, from 0.2 to 1. Walking to 4 meets only the first.
  Slab(2, 5, 0.2f);
  Slab(5, 9, 1);
  EXPECT_EQ(Walk(4).Res, ResType::Movable);
  EXPECT_EQ(Walk(8).Res, ResType::Blocked);
}

TEST_F(Ground, IsRememberedAsPlatforms) {
  Slab(-5, 5);
  BattleLevelMoveChecker& checker = *bench.battle->BattleLevelMoveChecker;
  checker.Clear();
  EXPECT_EQ(checker.QueryOneSideMove({0, Fp::Point05}, 1, 3), Fp(3));
  EXPECT_LE(checker.QueryOneSideMove({0, Fp::Point05}, 1, 20), Fp(5));
  EXPECT_EQ(checker.m_Platforms.Count(), 1);
  EXPECT_FALSE(checker.m_Platforms[0]->RightOpen);
  // Nothing lies under x 50, so the reachable x is reported as zero, not as the start.
  EXPECT_EQ(checker.QueryOneSideMove({50, Fp::Point05}, 1, 60), Fp::Zero);
  checker.Clear();
  // The range begins at -1 and is 3 wide, so it ends at 2, short of the wanted 4.
  checker.AddClosedRange(RectFp(-1, -1, 3, 2));
  EXPECT_EQ(checker.QueryOneSideMove({0, Fp::Point05}, 1, 4), Fp(2));
}

}  // namespace
}  // namespace zarn
