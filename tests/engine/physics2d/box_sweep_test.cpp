/*
 * Tests SweepBox(), which moves an unturned box along a direction and tells where it first meets a
 * body, on which side and after which part of the way. Each sweep builds a small world with one
 * wall at the origin. The first test goes through a table against an upright wall, with starts
 * that touch or overlap it; the second turns the wall by 45 degrees.
 */
#include "engine/physics2d/box_sweep.h"

#include <gtest/gtest.h>

#include <cmath>

#include "fixed/world/world.h"

namespace zarn {
namespace {

using Corvex::PolygonShape;

// Against a box around the origin.
std::optional<BoxSweepHit> Sweep(Fp2 wall, int degrees, Fp2 box, Fp2 origin, Fp2 direction, Fp distance) {
  Corvex::World world;
  Corvex::Dynamics::BodyDef definition;
  definition.Angle = degrees * Fp::PiOver180;
  definition.Shape = {wall.x / 2, wall.y / 2};
  return SweepBox({box.x / 2, box.y / 2}, {origin, {}}, direction, distance, *world.CreateBody(definition));
}

// A box of 1 × 1 against a wall of 4 × 2.
struct Case {
  const char* what;
  double x, y, dx, dy, distance;
  double expected;  // -1: no hit
  double normalX = 0, normalY = 0;
};

TEST(BoxSweep, StopsAtTheSurface) {
  // The wall reaches to 2 at the sides and 1 at the top, and the box adds 0.5. Its centre thus
  // stops at x = -2.5 or y = 1.5: from y = 5 that is a way of 3.5. On a corner both sides are met
  // at once, as in 3 / 0.6 = 4 / 0.8 = 5; the steeper part of the direction picks the side, and a
  // tie goes to x. From inside, the nearest surface gives the normal.
  for (const Case& c : std::initializer_list<Case>{
           {"from the left", -5, 0, 1, 0, 9, 2.5, -1, 0},
           {"from above", 0, 5, 0, -1, 9, 3.5, 0, 1},
           {"too short", 0, 5, 0, -1, 3, -1},
           {"just long enough", 0, 5, 0, -1, 3.5, 3.5, 0, 1},
           {"away", 0, 5, 0, 1, 9, -1},
           {"past", -5, 1.75, 1, 0, 9, -1},
           {"along the surface of the next wall", -5, 1.5, 1, 0, 9, 2.5, -1, 0},
           {"onto a corner, mostly down", -5.5, 5.5, 0.6, -0.8, 9, 5, 0, 1},
           {"onto a corner, both ways alike", -5.5, 4.5, 0.70710678, -0.70710678, 9, 4.24264069, -1, 0},
           {"touching, into it", 0, 1.5, 0, -1, 9, 0, 0, 1},
           {"touching, along it", 0, 1.5, 1, 0, 9, 0, 0, 1},
           {"touching, without a way", 0, 1.5, 0, -1, 0, 0, 0, 1},
           {"a hair above, into it", 0, 1.501, 0, -1, 9, 0.001, 0, 1},
           {"from inside", 0, 0.75, 0, -1, 9, 0, 0, 1},
           {"from inside, near the left end", -2.25, 0, 1, 0, 9, 0, -1, 0},
           {"corner at corner, into it", -2.5, 1.5, 0.8, -0.6, 9, 0, -1, 0},
           {"corner at corner, away", -2.5, 1.5, -0.8, 0.6, 9, -1},
           {"corner at corner, along", -2.5, 1.5, 0, 1, 9, -1},
       }) {
    SCOPED_TRACE(c.what);
    const auto hit = Sweep({4, 2}, 0, {1, 1}, {Fp(c.x), Fp(c.y)}, {Fp(c.dx), Fp(c.dy)}, Fp(c.distance));
    ASSERT_EQ(hit.has_value(), c.expected >= 0);
    if (!hit) continue;
    // Lambda is a share of the distance, so it is multiplied to compare lengths.
    EXPECT_NEAR(static_cast<double>(hit->Lambda) * c.distance, c.expected, 1e-6);
    EXPECT_NEAR(static_cast<double>(hit->Normal.x), c.normalX, 1e-9);
    EXPECT_NEAR(static_cast<double>(hit->Normal.y), c.normalY, 1e-9);
  }
}

TEST(BoxSweep, MeetsTurnedBoxes) {
  // Its corner points up.
  auto hit = Sweep({2, 2}, 45, {1, 1}, {0, 5}, {0, -1}, 9);
  // The corner is at √2 and the box's lower side 0.5 below its centre, so the way is 5 - 0.5 - √2.
  // The flat side of the moving box gives the normal, hence straight up.
  ASSERT_TRUE(hit);
  EXPECT_NEAR(9 * static_cast<double>(hit->Lambda), 4.5 - std::sqrt(2), 1e-5);
  EXPECT_EQ(hit->Normal.y, 1);
  EXPECT_NEAR(static_cast<double>(hit->Point.y), std::sqrt(2), 1e-5);
  // A corner of the moving box meets its slope.
  hit = Sweep({2, 2}, 45, {2, 1}, {2, 5}, {0, -1}, 9);
  // The box's lower left corner comes down at x = 1. The slope is the line x + y = √2, so they
  // meet at y = √2 - 1, and the normal is that of the slope.
  ASSERT_TRUE(hit);
  EXPECT_NEAR(static_cast<double>(hit->Normal.x), std::sqrt(0.5), 1e-5);
  EXPECT_NEAR(static_cast<double>(hit->Point.x), 1, 1e-5);
  EXPECT_NEAR(static_cast<double>(hit->Point.y), std::sqrt(2) - 1, 1e-5);
}

}  // namespace
}  // namespace zarn
