/*
 * Checks the walk from cell to cell and the queries of a grid world whose cells are 0.2 units
 * wide. A world gets its size from InitStartParams and then its cells from BlitContent, either
 * from a picture through Draw or from random cells. Rays, box casts and overlaps are compared with
 * distances worked out by hand or by a plain search over the cells. The grid's edge stops solid
 * queries too, but its hits carry no flags, which is how the tests tell them from cells.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <random>

#include "engine/bench.h"
#include "math/grid/grid_move_iterator.h"
#include "math/grid/stage_collide_grid_runtime_world.h"
#include "math/physics/layer_helper.h"

namespace zarn {
namespace {

using World = StageCollideGridRuntimeWorld;
constexpr int32_t solid = LayerHelper::LayerMaskEx::Solid, passable = LayerHelper::LayerMaskEx::Passable;

Fp F(double x) { return Fp(x); }
Fp2 F(double x, double y) { return {Fp(x), Fp(y)}; }
double D(Fp x) { return static_cast<double>(x); }

// A world that shows the picture.
World Draw(std::string_view picture) {
  StageCollideGridBuffer cells;
  cells.ReadJson(Json::Parse(picture, Json::Mode::Lenient));
  World world;
  // The size comes first, as BlitContent checks its bounds against it. The picture's last string
  // is the row y = 0.
  world.InitStartParams(cells.Width(), cells.Height());
  world.BlitContent(0, 0, cells);
  return world;
}

// Writes each step as an arrow until Next has no more. What is neither right, left nor up becomes
// 'v', so a zero step would show as one too.
std::string WalkedWay(Fp2 from, Fp2 to) {
  std::string way;
  GridMoveIterator walk(from, to);
  while (const std::optional<int2> step = walk.Next()) {
    way += step->x > 0 ? '>' : step->x < 0 ? '<' : step->y > 0 ? '^' : 'v';
  }
  return way;
}

TEST(GridMoveIterator, StepsAlongOneAxisAtATime) {
  // The way passes y = 0.2 after 0.01 of 0.18 and x = 0.2 only after 0.1 of 0.45, so it goes up
  // first.
  EXPECT_EQ(WalkedWay(F(0.1, 0.19), F(0.55, 0.37)), "^>>");
  EXPECT_EQ(WalkedWay(F(0.15, 0.15), F(0.65, 0.45)), ">^>^>");
  EXPECT_EQ(WalkedWay(F(0.65, 0.45), F(0.15, 0.15)), "<v<v<");
  EXPECT_EQ(WalkedWay(F(0.1, 0.1), F(0.1, 0.7)), "^^^");
  EXPECT_EQ(WalkedWay(F(0.7, 0.1), F(0.1, 0.1)), "<<<");
  EXPECT_EQ(WalkedWay(F(0.11, 0.1), F(0.12, 0.15)), "");
  EXPECT_EQ(WalkedWay(F(0.1, 0.1), F(0.5, 0.5)), "^>^>") << "through the corners of cells";
}

TEST(StageCollideGrid, RayHitsTheFaceOfACell) {
  const World world = Draw("['....', '...#']");
  const CollideGridRaycastHit2D hit = world.Raycast({Fp::Point1, Fp::Point1}, {1, 0}, 1, solid);
  ASSERT_TRUE(hit.hasHit);
  EXPECT_EQ(hit.cell.x, 3);
  EXPECT_EQ(hit.normal, Fp2(-1, 0));
  // Fixed point with 32 fractional bits: 2147483648 / 2^32 = 0.5, the way from x = 0.1 to the face
  // at 3 * 0.2 = 0.6. The point's raw x is that plus 429496729, the raw 0.1.
  EXPECT_EQ(hit.distance.value, 2147483648);
  EXPECT_EQ(hit.fraction.value, 2147483648);
  EXPECT_EQ(hit.point.x.value, 2576980377);
  EXPECT_FALSE(world.Raycast({Fp::Point1, Fp::Point1}, {1, 0}, 1, passable).hasHit) << "also not at the grid's edge";
}

TEST(StageCollideGrid, RayThatStartsInSomethingHitsAtOnce) {
  const World world = Draw("['#.']");
  // One origin lies in the cell, the other left of the grid. No face is crossed, so the normal is
  // the ray's direction reversed.
  for (const Fp2 origin : {F(0.1, 0.1), F(-3, 0.1)}) {
    const CollideGridRaycastHit2D hit = world.Raycast(origin, {1, 0}, 1, solid);
    EXPECT_TRUE(hit.hasHit && hit.distance == 0 && hit.normal == Fp2(-1, 0) && hit.point == origin);
  }
}

TEST(StageCollideGrid, CastsEndAfter200Units) {
  World world;
  // 2000 cells make 400 units, so the right edge is 399.9 away: within the 1000 asked for, but
  // past the limit. The left edge is 0.1 away, and its fraction is taken of 200, not of 1000.
  world.InitStartParams(2000, 1);
  const CollideGridRaycastHit2D hit = world.Raycast(F(0.1, 0.1), {-1, 0}, 1000, solid);
  EXPECT_NEAR(D(hit.fraction), 0.1 / 200, 1e-6);
  EXPECT_FALSE(world.Raycast(F(0.1, 0.1), {1, 0}, 1000, solid).hasHit);
}

// How far it is to a box along a way; infinite when the way misses it.
double WayToBox(double x, double y, double dx, double dy, double left, double bottom, double size) {
  // Each axis narrows the stretch of the way that lies in the box: from x = 0.1 at speed 1, a box
  // from 0.6 to 0.8 gives 0.5 to 0.7. As enter begins at 0, a start inside costs nothing, and a
  // box behind has a negative leave and is missed.
  double enter = 0, leave = std::numeric_limits<double>::infinity();
  for (const auto& [start, speed, low] : {std::tuple(x, dx, left), std::tuple(y, dy, bottom)}) {
    const double a = (low - start) / speed, b = (low + size - start) / speed;
    enter = std::max(enter, std::min(a, b));
    leave = std::min(leave, std::max(a, b));
  }
  return enter < leave ? enter : std::numeric_limits<double>::infinity();
}

TEST(StageCollideGrid, RaysFindWhatAllCellsSay) {
  std::mt19937 random(7);
  std::uniform_real_distribution<double> place(0, 8), turn(0, 6.28);
  StageCollideGridBuffer cells;
  cells.Allocate(40, 40);
  for (int i = 0; i < 60; ++i) cells.Set({static_cast<int>(random() % 40), static_cast<int>(random() % 40)}, 1);
  World world;
  world.InitStartParams(40, 40);
  world.BlitContent(0, 0, cells);
  int hits = 0;
  for (int i = 0; i < 2000; ++i) {
    const double x = place(random), y = place(random), angle = turn(random);
    const double dx = std::cos(angle), dy = std::sin(angle);
    const CollideGridRaycastHit2D hit = world.Raycast(F(x, y), F(dx, dy), 30, solid | passable);
    // Rays that graze a corner may go either way, so cells a bit larger and a bit smaller are the limits.
    double soonest = 30, latest = 30;
    for (int cy = 0; cy < 40; ++cy) {
      for (int cx = 0; cx < 40; ++cx) {
        if (cells.Get({cx, cy}, 0) == 0) continue;
        soonest = std::min(soonest, WayToBox(x, y, dx, dy, cx * 0.2 - 0.001, cy * 0.2 - 0.001, 0.202));
        latest = std::min(latest, WayToBox(x, y, dx, dy, cx * 0.2 + 0.001, cy * 0.2 + 0.001, 0.198));
      }
    }
    // The plain search knows only cells, so a hit on the grid's edge has to count as nothing
    // found. Get returns its second argument for a cell outside the grid.
    const bool isInside = hit.flags != 0 && world.Get(hit.cell, 255) != 255;
    const double found = isInside ? D(hit.distance) : 30;
    EXPECT_GE(found, soonest - 0.002) << x << " " << y << " " << angle;
    EXPECT_LE(found, latest + 0.002) << x << " " << y << " " << angle;
    hits += isInside;
  }
  // Without enough real hits the limits above would prove little.
  EXPECT_GT(hits, 500);
}

TEST(StageCollideGrid, BoxesStopAtTheFirstColumnThatBlocksThem) {
  std::mt19937 random(3);
  for (int i = 0; i < 500; ++i) {
    StageCollideGridBuffer cells;
    cells.Allocate(20, 10);
    // Columns 0 to 4 stay empty, because the box starts there with its right face at 0.5 + 0.2 =
    // 0.7.
    for (int k = 0; k < 6; ++k) cells.Set({5 + static_cast<int>(random() % 15), static_cast<int>(random() % 10)}, 1);
    World world;
    world.InitStartParams(20, 10);
    world.BlitContent(0, 0, cells);
    const int bottom = static_cast<int>(random() % 8), height = 1 + static_cast<int>(random() % 2);
    int column = 20;
    // Going from right to left leaves the first filled column in the box's rows; 20 stands for the
    // grid's edge.
    for (int x = 19; x >= 5; --x) {
      for (int y = bottom; y < bottom + height; ++y) column = cells.Get({x, y}, 0) != 0 ? x : column;
    }
    // Taking 0.02 off the height leaves 0.01 to the rows above and below, whose cells must not
    // stop the box.
    const Fp2 size = F(0.4, height * 0.2 - 0.02);
    const auto hit = world.BoxCast(F(0.5, (bottom + height * 0.5) * 0.2), size, {1, 0}, 10, solid);
    ASSERT_TRUE(hit.hasHit);
    // Column 5 begins at 1.0, which leaves 0.3 to go; the edge at 4.0 leaves 3.3.
    EXPECT_NEAR(D(hit.distance), column * 0.2 - 0.7, 1e-6);
    EXPECT_EQ(hit.flags, column < 20 ? 1 : 0) << "the edge has no flags";
  }
}

TEST(StageCollideGrid, BoxCastOverlooksWhatItCoversAtFirst) {
  const World world = Draw("['.#..#']");
  // The box reaches from 0.05 to 0.55 and covers cell 1. The next solid cell begins at 0.8, which
  // is 0.25 past its right face.
  EXPECT_NEAR(D(world.BoxCast(F(0.3, 0.1), F(0.5, 0.1), {1, 0}, 1, solid).distance), 0.25, 1e-6);
}

TEST(StageCollideGrid, OverlapsTakeTheCellBehindACommonEdge) {
  const World world = Draw("['..#']");
  EXPECT_FALSE(world.OverlapBox(F(0.25, 0.1), F(0.2, 0.1), solid).hasHit);
  const CollideGridOverlapResult hit = world.OverlapBox(F(0.3, 0.1), F(0.25, 0.1), solid);
  EXPECT_TRUE(hit.hasHit);
  EXPECT_EQ(hit.flags & 3, 1);
  // The box reaches 0.65 while the grid ends at 0.6. The '#' does not match the passable mask, so
  // this hit comes from outside the grid.
  EXPECT_TRUE(world.OverlapBox(F(0.5, 0.1), F(0.3, 0.1), passable).hasHit) << "outside everything is hit";
}

struct Push {
  bool shouldPush = false;
  Fp2 dest;
};
Push Resolve(const World& world, Fp2 point, Fp2 size) {
  Push push;
  world.ResolveBoxOverlap(point, size, solid | passable, push.shouldPush, push.dest);
  return push;
}

TEST(StageCollideGrid, StuckBoxLeavesByTheShortestFreeWay) {
  const Fp2 size{Fp::RawFp(1717986918), Fp::RawFp(1717986918)};
  // The floor's top at 0.2, half the box at 0.2 and a gap of 0.01 make 0.41. The raw values also
  // pin the rounding.
  const Push up = Resolve(Draw("['......', '......', '......', '......', '######']"), F(0.5, 0.3), size);
  EXPECT_TRUE(up.shouldPush);
  EXPECT_EQ(up.dest.y.value, 1760936590);
  EXPECT_EQ(up.dest.x, F(0.5));

  // The inner corner of two walls: only aslant is free.
  const Push aslant = Resolve(Draw("['#.....', '#.....', '#.....', '######']"), F(0.25, 0.25), F(0.2, 0.2));
  EXPECT_TRUE(aslant.shouldPush);
  // Both walls end at 0.2, so each axis gets 0.2 + 0.1 + 0.01.
  EXPECT_NEAR(D(aslant.dest.x), 0.31, 1e-6);
  EXPECT_NEAR(D(aslant.dest.y), 0.31, 1e-6);

  const Push none = Resolve(Draw("['###', '###', '###']"), F(0.3, 0.3), F(0.1, 0.1));
  EXPECT_FALSE(none.shouldPush) << "a cell in the middle of others has no free side";
}

TEST(StageCollideGrid, BoxOutsideComesBackInWhole) {
  const World world = Draw("['.....', '.....', '.....', '.....', '.....']");
  // The grid is 1.0 wide and the box 0.4, so with the gap of 0.01 its centre may lie from 0.21 to
  // 0.79.
  const struct {
    Fp2 point, dest;
  } cases[] = {
      {F(0.1, 0.5), F(0.21, 0.5)},
      {F(0.95, 0.5), F(0.79, 0.5)},
      {F(0.95, 0.95), F(0.79, 0.79)},
      {F(0.05, -3), F(0.21, 0.21)},
  };
  for (const auto& [point, dest] : cases) {
    const Push push = Resolve(world, point, F(0.4, 0.4));
    EXPECT_TRUE(push.shouldPush);
    EXPECT_NEAR(D(push.dest.x), D(dest.x), 1e-6);
    EXPECT_NEAR(D(push.dest.y), D(dest.y), 1e-6);
  }
}

TEST(StageCollideGrid, RoomsThatStickOutAreLeftOut) {
  Bench bench;
  StageCollideGridBuffer room;
  room.ReadJson(Json::Parse("['##']", Json::Mode::Lenient));
  World world;
  world.InitStartParams(3, 2);
  // One column too far right, one too far left, a row above the top, and a start where adding the
  // width would overflow an int32.
  for (const int2 start : {int2{2, 0}, int2{-1, 0}, int2{0, 2}, int2{INT32_MAX, 0}}) {
    world.BlitContent(start.x, start.y, room);
  }
  EXPECT_EQ(bench.TakeErrors(),
            "BlitContent invalid bounds\nBlitContent invalid bounds\nBlitContent invalid bounds\n"
            "BlitContent invalid bounds\n");
  // A refused room leaves nothing behind, not even the cell of the first start that would have
  // fitted.
  EXPECT_EQ(world.Get({2, 0}, 9), 0);
  world.BlitContent(1, 1, room);
  EXPECT_EQ(world.Get({2, 1}, 9) & 1, 1);
}

TEST(StageCollideGrid, OneColliderStandsForEveryCell) {
  Bench bench;
  const World world = Draw("['#=']");
  const Ptr<BoxCollider2D> first = world.GetColliderByGrid({0, 0}, world.Get({0, 0}, 0));
  // Has to be checked before the next call, which gives the same collider the other cell's layer,
  // even though another world is asked.
  EXPECT_EQ(first->gameObject().layer, 10);
  EXPECT_EQ(first->offset(), Vector2(0.1f, 0.1f));
  const Ptr<BoxCollider2D> second = World().GetColliderByGrid({1, 0}, world.Get({1, 0}, 0));
  EXPECT_EQ(first, second);
  EXPECT_EQ(second->gameObject().layer, 11);
  EXPECT_EQ(world.GetColliderByGrid({0, 0}, 0), nullptr) << "the grid's edge has none";
}

TEST(StageCollideGrid, PicturesGiveEachCellItsFreeSides) {
  StageCollideGridBuffer cells;
  const Json picture = Json::Parse("['....', '.=..', '##..']", Json::Mode::Lenient);
  cells.ReadJson(picture);
  // Bit 1 is solid and 2 passable; 16 marks a free top and 8 a free right side. What lies outside
  // the room counts as closed. The platform at (1, 1) gets only its top, although the cells beside
  // it are empty.
  EXPECT_EQ(cells.Get({0, 0}, 0), 1 | 16) << "nobody leaves the room";
  EXPECT_EQ(cells.Get({1, 0}, 0), 1 | 8) << "a platform lies on it";
  EXPECT_EQ(cells.Get({1, 1}, 0), 2 | 16);
  EXPECT_EQ(cells.WriteJson(), picture);
  EXPECT_THROW(cells.ReadJson(Json::Parse("['##', '#']", Json::Mode::Lenient)), JsonError);
  EXPECT_THROW(cells.ReadJson(Json::Parse("['#?']", Json::Mode::Lenient)), JsonError);
}

}  // namespace
}  // namespace zarn
