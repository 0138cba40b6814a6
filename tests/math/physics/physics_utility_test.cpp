/*
 * Puts the same questions to PhysicsUtility under several physics types and expects the same
 * answers. EveryPhysics builds one scene twice, as boxes and as cells; Enter loads it for a type,
 * the queries run, and UninitPhysics ends that world. Compare turns the answers into text and
 * holds them against those of type 0. PhysicsUtilityTest places boxes of its own to check full
 * buffers, pushes and random numbers.
 */
#include "math/physics/physics_utility.h"

#include <gtest/gtest.h>

#include <array>

#include "engine/core/format.h"
#include "math/physics/stage_bench.h"

namespace zarn {
namespace {

Fp2 F(double x, double y) { return {Fp(x), Fp(y)}; }
double D(Fp x) { return static_cast<double>(x); }

// A wall and a low block on a floor, in boxes and in cells.
class EveryPhysics : public StageBench {
 protected:
  EveryPhysics() {
    AddBox("floor", {10, 0.5f}, {20, 1});
    AddBox("wall", {15, 3}, {2, 4});
    AddBox("block", {6, 1.5f}, {2, 1});
    Json rows = Json::List();
    // Rows go from the top down, the order in which pictures are read. The cells repeat the boxes:
    // the wall from x = 14 to 16 is columns 70 to 79, and its top at 5 is row 25.
    for (int y = 49; y >= 0; --y) {
      std::string row(100, '.');
      for (int x = 0; x < 100; ++x) {
        const bool isWall = x >= 70 && x < 80 && y < 25, isBlock = x >= 25 && x < 35 && y < 10;
        if (y < 5 || isWall || isBlock) row[static_cast<size_t>(x)] = '#';
      }
      rows.Add(row);
    }
    stage->AddComponent<StageCollideGridData>()->m_Content.ReadJson(rows);
  }

  // The answer of each physics, which must be that of the first.
  template <class F> void Compare(F&& ask) {
    std::string first;
    for (const int32_t type : {0, 1, 2, 3}) {
      Enter(type);
      const std::string answer = ask();
      if (type == 0) first = answer;
      EXPECT_EQ(answer, first) << "type " << type;
      PhysicsUtility::UninitPhysics();
    }
    // An ask that returns nothing would agree under each type, so an empty answer fails.
    EXPECT_NE(first, "");
  }

  // Leaves out the collider, because cells answer with a shared one. Rounding to two places lets
  // tiny differences between the types pass.
  static std::string Describe(const RaycastHit2DWarp& hit) {
    if (!hit) return "miss ";
    // The sum keeps a rounded -0 from showing.
    const auto number = [](Fp x) { return Format("{0:F2} ", std::round(D(x) * 100) / 100 + 0.0); };
    return "hit " + number(hit.distance) + number(hit.fraction) + number(hit.normal.x) + number(hit.normal.y);
  }
};

TEST_F(EveryPhysics, RaysHitTheSame) {
  Compare([] {
    std::string answers;
    // The first ray meets the wall after 3.97, so the second, 3.5 long, misses. The fourth passes
    // above the block and ends at x = 1.03, before the grid's edge, which only the cells would
    // report.
    for (const auto& [origin, direction, distance] : {std::tuple(F(10.03, 3.1), F(1, 0), 10.),
                                                      {F(10.03, 3.1), F(1, 0), 3.5},
                                                      {F(10.03, 3.1), F(0, -1), 5.},
                                                      {F(10.03, 3.1), F(-1, 0), 9.},
                                                      {F(2.1, 2.9), F(0.8, -0.6), 9.},
                                                      {F(18.05, 6.05), F(-0.6, -0.8), 9.}}) {
      answers += Describe(PhysicsUtility::Raycast(origin, direction, Fp(distance), Solid));
      std::array<RaycastHit2DWarp, 1> hits;
      if (PhysicsUtility::RaycastNonAlloc(origin, direction, hits, Fp(distance), Solid) > 0) answers += "+ ";
    }
    return answers;
  });
}

TEST_F(EveryPhysics, BoxesHitTheSame) {
  Compare([] {
    std::string answers;
    // The last box has its lower side at 3.1 - 0.49 = 2.61, above the block, and its left side
    // stops at 1.71, short of the grid's edge.
    for (const auto& [origin, direction] :
         {std::pair(F(10.1, 3.1), F(1, 0)), {F(10.1, 3.1), F(0, -1)}, {F(10.1, 1.7), F(-1, 0)}, {F(10.1, 3.1), F(-1, 0)}}) {
      answers += Describe(PhysicsUtility::BoxCast(origin, F(0.78, 0.98), 0, direction, 8, Solid));
    }
    return answers;
  });
}

TEST_F(EveryPhysics, OverlapsAreTheSame) {
  Compare([] {
    std::string answers;
    // Half sizes are 0.45 and 0.48. The third box ends at 13.95, just before the wall; the fourth
    // and fifth reach down to 2.07 and 1.97, on either side of the block's top at 2.
    for (const Fp2 point : {F(10, 3), F(14.5, 3), F(13.5, 3), F(6, 2.55), F(6, 2.45), F(1, 1.2)}) {
      answers += PhysicsUtility::OverlapBox(point, F(0.9, 0.96), 0, Solid) ? "#" : ".";
    }
    return answers;
  });
}

TEST_F(EveryPhysics, StuckBoxesLeaveOnTheSameSide) {
  for (const int32_t type : {0, 2, 3}) {
    Enter(type);
    BoxOverlapResolve resolve;
    ASSERT_TRUE(PhysicsUtility::OverlapBoxAndResolve(F(13.9, 3.1), F(0.6, 0.6), 0, Solid, resolve)) << type;
    // The wall's face at 14 less half the box is 13.7; the tolerance leaves room for the gap,
    // which is not the same for boxes and cells.
    EXPECT_NEAR(D(resolve.PushDestPos.x), 13.7, 0.04) << type;
    EXPECT_NEAR(D(resolve.PushDestPos.y), 3.1, 1e-3) << type;
    EXPECT_FALSE(PhysicsUtility::OverlapBoxAndResolve(F(10, 3), F(0.6, 0.6), 0, Solid, resolve));
    // Without an overlap the point that was asked about comes back.
    EXPECT_EQ(resolve.PushDestPos, F(10, 3));
    PhysicsUtility::UninitPhysics();
  }
}

TEST_F(EveryPhysics, AnswersWithTheObjectThatWasHit) {
  for (const int32_t type : {0, 1, 2}) {
    Enter(type);
    EXPECT_EQ(PhysicsUtility::Raycast(F(10, 3), {1, 0}, 9, Solid).collider->name(), "wall");
    EXPECT_EQ(PhysicsUtility::OverlapPoint(F(6, 1.7), Solid)->name(), "block");
    EXPECT_EQ(PhysicsUtility::OverlapPoint(F(6, 2.7), Solid), nullptr);
  }
  Enter(3);
  const RaycastHit2DWarp hit = PhysicsUtility::Raycast(F(10, 3), {1, 0}, 9, Solid);
  // Cells answer with the collider that stands for their layer. With true as the last argument the
  // stage's own collider is found instead.
  EXPECT_EQ(hit.collider->gameObject().layer, 10);
  EXPECT_EQ(PhysicsUtility::Raycast(F(10, 3), {1, 0}, 9, Solid, true).collider->name(), "wall");
}

TEST_F(EveryPhysics, WithoutAWorldThereAreNoHits) {
  for (const int32_t type : {1, 2, 3}) {
    Enter(type);
    PhysicsUtility::UninitPhysics();
    EXPECT_FALSE(PhysicsUtility::Raycast(F(10, 3), {1, 0}, 9, Solid));
    EXPECT_FALSE(PhysicsUtility::BoxCast(F(10, 3), F(1, 1), 0, {1, 0}, 9, Solid));
    // The last argument makes the query do without the world that has just ended: the wall is
    // still found from the stage's colliders.
    EXPECT_TRUE(PhysicsUtility::BoxCast(F(10, 3), F(1, 1), 0, {1, 0}, 9, Solid, true));
    EXPECT_EQ(PhysicsUtility::OverlapPoint(F(15, 3), Solid), nullptr);
  }
}

class PhysicsUtilityTest : public StageBench {};

TEST_F(PhysicsUtilityTest, TakesAsManyHitsAsThereIsRoomFor) {
  for (int i = 0; i < 10; ++i) AddBox("box", {2.0f * static_cast<float>(i), 0}, {1, 1});
  for (const int32_t type : {0, 1, 2}) {
    Enter(type);
    std::array<RaycastHit2DWarp, 4> hits;
    EXPECT_EQ(PhysicsUtility::BoxCastNonAlloc(F(-3, 0), F(0.5, 0.5), 0, {1, 0}, hits, 40, Solid), 4);
    EXPECT_TRUE(hits[3].collider);
    EXPECT_EQ(PhysicsUtility::RaycastNonAlloc(F(-3, 0), {1, 0}, hits, 40, Solid), 4);
    std::array<Ptr<Component>, 3> found;
    // The box spans -6 to 24 and so covers all ten, but only as many are counted as were stored.
    EXPECT_EQ(PhysicsUtility::OverlapBoxNonAlloc(F(9, 0), F(30, 1), 0, found, Solid), 3);
    EXPECT_TRUE(found[2]);
    EXPECT_EQ(PhysicsUtility::RaycastNonAlloc(F(-3, 0), {1, 0}, {}, 40, Solid), 0);
  }
}

TEST_F(PhysicsUtilityTest, PushesOutWhereTheWayIsShortest) {
  const auto wall = AddBox("wall", {0, 0}, {4, 4});
  for (const int32_t type : {0, 2}) {
    Enter(type);
    BoxOverlapResolve resolve;
    const auto push = [&](double x) {
      // 0 stands for no push. It cannot be mistaken for one, as real pushes here end at 2 + 0.5 +
      // 0.03 = 2.53 on either side.
      return PhysicsUtility::OverlapBoxAndResolve(F(x, 0), F(1, 2), 0, Solid, resolve) ? D(resolve.PushDestPos.x) : 0;
    };
    EXPECT_NEAR(push(0.2), 2.53, 1e-3);
    EXPECT_NEAR(push(0), -2.53, 1e-3) << "of equal ways the left one";
    const auto sides = wall->AddComponent<ColliderOverlapResolve>();
    sides->PushLeft = false;
    EXPECT_NEAR(push(-0.5), 2.53, 1e-3);
    sides->PushRight = false;
    // A new component leaves only left and right open, so closing both ends the pushing. The flags
    // are read at each query, without a new Enter.
    EXPECT_EQ(push(-0.5), 0) << "no side is open";
    // Both types share the wall, so the next one has to begin without this component.
    NamedObject::DestroyImmediate(sides);
  }
}

TEST_F(PhysicsUtilityTest, DrawsFromTheFightsGenerator) {
  OnlineBattle battle;
  // 2147483648 is half of 2^32 and so gives half the range. A draw moves the state on, which is
  // why it is set again for the second one.
  battle.m_random.state = 2147483648;
  EXPECT_EQ(PhysicsUtility::RandomRangeForLog(0, 10), 5);
  EXPECT_EQ(battle.m_random.state, 2148024320);
  battle.m_random.state = 2147483648;
  EXPECT_EQ(PhysicsUtility::RandomRangeIntForLog(0, 10), 5);
}

}  // namespace
}  // namespace zarn
