/*
 * Compares raycasts, box casts, overlaps and contacts with a plain floating-point search, then
 * pins down single cases with known numbers. BuildScene fills the world with random boxes and
 * keeps an outline of each by identity. Expect puts a question to the enabled outlines that the
 * mask lets through, and CheckNearest holds the nearest answer against the hit. Cases that hang on
 * rounding are left out, so counters at the end make sure that enough were decided.
 */
#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

#include "fixed/world/physics_bench.h"

namespace zarn::CorvexPhysics {
namespace {

using testing::ElementsAre;

// The same questions answered without a world: corners in floating point, each box looked at.
struct Outline {
  double x = 0, y = 0, width = 0, height = 0, degrees = 0;

  // Directions of the box's own edges, each of length 1: 0 runs along the width, 1 along the
  // height. At 90 degrees they are (0, 1) and (-1, 0).
  std::pair<double, double> Axis(int i) const {
    const double angle = degrees * std::numbers::pi / 180;
    return i == 0 ? std::pair(std::cos(angle), std::sin(angle)) : std::pair(-std::sin(angle), std::cos(angle));
  }
  // Half the length of the box's shadow on an axis of length 1. A box of 2 × 2 turned by 45
  // degrees reaches 1.414 along x.
  double Reach(std::pair<double, double> axis) const {
    const auto along = [&](int i) { return std::abs(Axis(i).first * axis.first + Axis(i).second * axis.second); };
    return along(0) * width / 2 + along(1) * height / 2;
  }
  Outline Moved(double dx, double dy) const { return {x + dx, y + dy, width, height, degrees}; }
};

// The widest gap over the edge directions of both boxes, negative when they overlap. It never
// exceeds the true distance but may be less: boxes of 1 × 1 at (0, 0) and (2, 2) have a gap of 1,
// while their corners are 1.414 apart.
double Gap(const Outline& a, const Outline& b) {
  double gap = -1e9;
  for (int i = 0; i < 4; ++i) {
    const auto axis = i < 2 ? a.Axis(i) : b.Axis(i - 2);
    const double distance = std::abs((a.x - b.x) * axis.first + (a.y - b.y) * axis.second);
    gap = std::max(gap, distance - a.Reach(axis) - b.Reach(axis));
  }
  return gap;
}

constexpr double unclear = 1e-6;
constexpr double castGap = 0.0025;  // that box casts may leave before the contact

// How far `moving` gets, or a little more than `distance` when it misses; nothing when it depends on rounding.
std::optional<double> FreeWay(const Outline& moving, double dx, double dy, double distance, const Outline& other) {
  // Moves on by the gap again and again. As the gap is at most the true distance and the direction
  // has length 1, a move can't jump into the other box. From x = -5, a box of 1 × 1 is 2.5 away
  // from a wall of 4 × 2 at the origin, and after that one move the gap is 0.
  double way = 0, narrowest = 1e9;
  for (int i = 0; i < 10000 && way <= distance; ++i) {
    const double gap = Gap(moving.Moved(dx * way, dy * way), other);
    if (gap < unclear / 10) {
      // At the surface, a little further must lead inside, or the box may just be sliding along it
      // and the answer is open. Boxes that clearly overlap from the start get 0 here.
      const bool isThrough = Gap(moving.Moved(dx * (way + 1e-4), dy * (way + 1e-4)), other) < -unclear;
      return isThrough ? std::optional(way) : std::nullopt;
    }
    narrowest = std::min(narrowest, gap);
    way += gap;
  }
  // A near miss, or a way that ends about where the search does, stays undecided as well.
  return narrowest < unclear || std::abs(way - distance) < unclear ? std::nullopt : std::optional(distance + 1);
}

struct Target {
  Outline outline;
  uint32_t category;
  bool isEnabled;
};

class Queries : public PhysicsBench {
 protected:
  double Pick(double from, double to) { return std::uniform_real_distribution(from, to)(random); }

  Outline PickBox(bool isTurned) {
    // Whole quarters let edges meet exactly.
    const auto quarter = [](double value) { return std::round(value * 4) / 4; };
    Outline box{Pick(-20, 20), Pick(-20, 20), Pick(0.25, 9), Pick(0.25, 9), Pick(-180, 180)};
    // Rounding can't produce a box without size, since the smallest, 0.25, is a whole quarter
    // already.
    if (!isTurned) box = {quarter(box.x), quarter(box.y), quarter(box.width), quarter(box.height), 0};
    return box;
  }

  void BuildScene(bool isTurned) {
    // Identities begin at 1 again in the new world, so the outlines of the last scene must go too.
    physics.Initialize();
    targets.clear();
    boxes.clear();
    for (int i = 0; i < 60; ++i) {
      // The category is 1, 2 or 4, one box in eight is disabled on average, and in turned scenes
      // every second box is turned.
      const Target target{PickBox(isTurned && i % 2), 1u << random() % 3, random() % 8 != 0};
      const Outline& o = target.outline;
      BoxCollider2D& box = boxes.emplace_back();
      // Joins at the origin and moves afterwards, so the queries also depend on the world
      // following later changes.
      box.AddToWorld(physics, {0, 0}, {Fp(o.width), Fp(o.height)}, 0, target.category, 1, BodyType::StaticBody);
      box.SetB2Transform({Fp(o.x), Fp(o.y)}, Fp(o.degrees));
      box.SetEnabled(target.isEnabled);
      targets[box.WorldIdentify()] = target;
    }
  }

  // What each target should answer to a search for `mask`, by identity.
  template <class F> auto Expect(uint32_t mask, F&& answer) {
    std::map<uint32_t, decltype(answer(Outline()))> result;
    for (const auto& [identity, target] : targets) {
      if (target.isEnabled && (target.category & mask)) result[identity] = answer(target.outline);
    }
    return result;
  }

  // `early`: how much earlier than the surface the hit may be.
  void CheckNearest(const B2RaycastHit2D& hit, const std::map<uint32_t, std::optional<double>>& ways, double distance,
                    double early = 0) {
    double nearest = distance;
    for (const auto& [identity, way] : ways) {
      // One undecided box leaves the whole case open, since it might be the nearest.
      if (!way) return;
      // A miss was noted as more than the distance, so it never lowers this value.
      nearest = std::min(nearest, *way);
    }
    ASSERT_EQ(static_cast<bool>(hit), nearest < distance) << testing::PrintToString(hit);
    if (!hit) return;
    // Accepts anything from `early` before the surface up to the surface. For a surface at 2.5 and
    // an `early` of 0.01 that is 2.49 to 2.5, give or take 1e-5.
    EXPECT_NEAR(static_cast<double>(hit.distance), nearest - early / 2, early / 2 + 1e-5);
    // Judges the box by its way and not by its identity, as several may be equally near.
    EXPECT_NEAR(*ways.at(hit.worldIdentify), nearest, early + 1e-5);
    ++hits;
  }

  std::mt19937 random{7};
  std::map<uint32_t, Target> targets;
  int hits = 0;
};

TEST_F(Queries, AgreeWithASearchThroughAllBoxes) {
  for (int scene = 0; scene < 60; ++scene) {
    const bool isTurned = scene % 2;
    BuildScene(isTurned);
    for (int i = 0; i < 40; ++i) {
      SCOPED_TRACE(testing::Message() << "scene " << scene << ", query " << i);
      const Outline box = PickBox(isTurned);
      const uint32_t mask = 1 + random() % 7;
      // Every fourth query runs along an axis, where edges can meet exactly; the others go in any
      // direction.
      const double degrees = i % 4 ? Pick(0, 360) : 90 * (random() % 4), distance = Pick(0.5, 30);
      const double dx = std::cos(degrees * std::numbers::pi / 180), dy = std::sin(degrees * std::numbers::pi / 180);
      const Fp2 origin{Fp(box.x), Fp(box.y)}, size{Fp(box.width), Fp(box.height)}, direction{Fp(dx), Fp(dy)};

      auto ways = Expect(mask, [&](const Outline& o) { return FreeWay(box, dx, dy, distance, o); });
      const B2RaycastHit2D hit = physics.BoxCast(origin, size, Fp(box.degrees), direction, Fp(distance), mask);
      CheckNearest(hit, ways, distance, 4 * castGap);  // more on a slant
      // A cast that starts in contact reports distance 0 and may overlap, so only boxes that moved
      // are checked for the gap they leave.
      if (hit && hit.distance > Fp()) {
        const double way = static_cast<double>(hit.distance);
        const double gap = Gap(box.Moved(dx * way, dy * way), targets.at(hit.worldIdentify).outline);
        EXPECT_NEAR(gap, castGap / 2, castGap / 2 + 1e-5);
      }

      // An outline without size stands for a point, so the same functions serve rays and points.
      const Outline point{box.x, box.y};
      // A ray doesn't hit a box in which it starts, so that box counts as a miss.
      ways = Expect(
          mask, [&](const Outline& o) { return Gap(point, o) <= 0 ? distance + 1 : FreeWay(point, dx, dy, distance, o); });
      CheckNearest(physics.Raycast(origin, direction, Fp(distance), mask), ways, distance);

      std::vector<uint32_t> found(100), expected;
      // There are 60 boxes at most to find, so 100 entries cut nothing off; the count then trims
      // the rest.
      found.resize(physics.OverlapBoxNonAlloc(origin, size, Fp(box.degrees), found, mask));
      for (const auto& [identity, gap] : Expect(mask, [&](const Outline& o) { return Gap(box, o); })) {
        if (gap <= unclear) expected.push_back(identity);
      }
      EXPECT_THAT(found, testing::UnorderedElementsAreArray(expected));
      // The single answer is the last one of the list, or 0 when nothing overlaps.
      const uint32_t any = physics.OverlapBox(origin, size, Fp(box.degrees), mask);
      EXPECT_EQ(any, found.empty() ? 0 : found.back());

      const auto gaps = Expect(mask, [&](const Outline& o) { return Gap(point, o); });
      const uint32_t inside = physics.OverlapPoint(origin, mask);
      // A point on an edge may be answered either way. Only a box that clearly contains it must
      // not be missed.
      if (inside) {
        EXPECT_LE(gaps.at(inside), unclear);
      } else {
        for (const auto& [identity, gap] : gaps) EXPECT_GT(gap, -unclear) << identity;
      }
    }
  }
  EXPECT_GT(hits, 1000);
}

TEST_F(Queries, OfContactsAgreeWithASearchThroughAllPairs) {
  std::vector<Outline> outlines;
  for (int i = 0; i < 60; ++i) {
    const Outline o = outlines.emplace_back(PickBox(false));
    Add(o.x, o.y, o.width, o.height);
  }
  int contacts = 0;
  for (int step = 0; step < 200; ++step) {
    for (int i = 0; i < 60; ++i) {
      // About two thirds of the boxes stay as they are in a step, so lasting contacts are checked
      // along with new ones.
      if (random() % 3) continue;
      const Outline o = outlines[i] = PickBox(i % 2);
      boxes[i].SetSize({Fp(o.width), Fp(o.height)});
      boxes[i].SetB2Transform({Fp(o.x), Fp(o.y)}, Fp(o.degrees));
    }
    const auto stepped = Step();
    for (uint32_t a = 1; a <= 60; ++a) {
      for (uint32_t b = a + 1; b <= 60; ++b) {
        const double gap = Gap(outlines[a - 1], outlines[b - 1]);
        if (std::abs(gap) < unclear) continue;
        // Stay is also sent in the step of the first touch, so it alone tells whether a pair
        // touches. This looks for the side of the larger identity.
        const bool isTouching = std::find(stepped.begin(), stepped.end(), Event(Stay, b, a)) != stepped.end();
        ASSERT_EQ(isTouching, gap < 0) << a << " and " << b << " in step " << step;
        contacts += isTouching;
      }
    }
  }
  EXPECT_GT(contacts, 1000);
}

TEST_F(Queries, LookAtBothCategories) {
  BoxCollider2D box;
  box.AddToWorld(physics, {5, 0}, {2, 2}, 0, 4, 2, BodyType::StaticBody);
  // The box belongs to 4 and looks for 2, and a query must match both. (3, 2) fails because 3
  // lacks the 4, (4, 5) because 5 lacks the 2.
  const auto isFound = [&](uint32_t collidesWith, uint32_t belongsTo) {
    const bool found = physics.OverlapPoint({5, 0}, collidesWith, belongsTo);
    EXPECT_EQ(!!physics.OverlapBox({5, 0}, {1, 1}, 0, collidesWith, belongsTo), found);
    EXPECT_EQ(!!physics.Raycast({0, 0}, {1, 0}, 9, collidesWith, belongsTo), found);
    EXPECT_EQ(!!physics.BoxCast({0, 0}, {1, 1}, 0, {1, 0}, 9, collidesWith, belongsTo), found);
    return found;
  };
  EXPECT_TRUE(isFound(4, 2));
  EXPECT_FALSE(isFound(3, 2));
  EXPECT_FALSE(isFound(4, 5));
}

TEST_F(Queries, ARayHitsOnlyWhatItEnters) {
  Add(0, 0, 2, 2);
  Add(5, 0, 2, 2);
  // Starts inside the first box and passes out of it without a hit. The second begins at 5 - 1 =
  // 4, half of the distance of 8.
  const B2RaycastHit2D hit = physics.Raycast({0, 0}, {1, 0}, 8, Everything);
  EXPECT_EQ(hit.worldIdentify, 2u);
  EXPECT_EQ(hit.distance, 4);
  EXPECT_EQ(hit.fraction, Fp::Point5);
  EXPECT_TRUE(hit.normal.Equals({-1, 0}));
  EXPECT_TRUE(hit.point.Equals({4, 0}));
  EXPECT_FALSE(physics.Raycast({-3, 0}, {1, 0}, 0, Everything));
  EXPECT_FALSE(physics.Raycast({-3, 0}, {0, 0}, 9, Everything));
}

TEST_F(Queries, ArraysTakeWhatFitsAndAreCleared) {
  // The first box is the furthest, at 200, and the last stands at 2. The answers below still begin
  // with identity 1, so they aren't sorted by distance.
  for (int i = 0; i < 100; ++i) Add(200 - 2 * i, 0);
  std::vector<B2RaycastHit2D> hits(128);
  EXPECT_EQ(physics.BoxCastNonAlloc({0, 0}, {1, 1}, 0, {1, 0}, hits, 300, Everything), 100);
  for (int i = 0; i < 100; ++i) ASSERT_EQ(hits[i].worldIdentify, i + 1u);
  EXPECT_FALSE(hits[100]);
  EXPECT_EQ(physics.RaycastNonAlloc({0, 0}, {1, 0}, hits, 300, Everything), 100);

  hits.resize(3);
  EXPECT_EQ(physics.BoxCastNonAlloc({0, 0}, {1, 1}, 0, {1, 0}, hits, 300, Everything), 3);
  EXPECT_EQ(hits[2].worldIdentify, 3u);
  EXPECT_EQ(physics.RaycastNonAlloc({0, 0}, {1, 0}, hits, 300, Everything), 3);
  // Nothing lies at this height, and the entry left by the query before must be cleared.
  EXPECT_EQ(physics.RaycastNonAlloc({0, 9}, {1, 0}, hits, 300, Everything), 0);
  EXPECT_FALSE(hits[0]);
  EXPECT_EQ(physics.BoxCastNonAlloc({0, 0}, {1, 1}, 0, {1, 0}, {}, 300, Everything), 0);
}

TEST_F(Queries, FindNothingWithoutAWorld) {
  BoxCollider2D& box = Add(0, 0);
  physics.Dispose();
  B2RaycastHit2D hits[2];
  EXPECT_FALSE(physics.Raycast({-5, 0}, {1, 0}, 9, Everything));
  EXPECT_FALSE(physics.BoxCast({0, 0}, {1, 1}, 0, {1, 0}, 9, Everything));
  EXPECT_EQ(physics.BoxCastNonAlloc({0, 0}, {1, 1}, 0, {1, 0}, hits, 9, Everything), 0);
  EXPECT_EQ(physics.OverlapBox({0, 0}, {1, 1}, 0, Everything), 0u);
  EXPECT_EQ(physics.OverlapPoint({0, 0}, Everything), 0u);
  // Questions to a disposed world just find nothing, whereas reading a collider's bounds or
  // joining throws.
  EXPECT_FALSE(physics.Simulate(1));
  EXPECT_THROW(box.bounds(), std::logic_error);
  EXPECT_THROW(Place(box, 0, 0), std::logic_error);
}

// A box of 1 × 1 against a wall of 4 × 2 around the origin.
struct CastCase {
  const char* what;
  double x, y, dx, dy, distance;
  double expected;  // -1: no hit
  double normalX = 0, normalY = 0;
};

TEST_F(Queries, BoxCastsStopAtTheSurface) {
  // With half of the moving box added, its centre can't enter -2.5 to 2.5 by -1.5 to 1.5. From
  // (-5.5, 5.5) along (0.6, -0.8) it reaches the corner (-2.5, 1.5) after 5. At 1.501 the gap of
  // 0.001 already counts as contact.
  Add(0, 0, 4, 2);
  for (const CastCase& c : std::initializer_list<CastCase>{
           {"from the left", -5, 0, 1, 0, 9, 2.5, -1, 0},
           {"from above", 0, 5, 0, -1, 9, 3.5, 0, 1},
           {"too short", 0, 5, 0, -1, 3, -1},
           {"just long enough", 0, 5, 0, -1, 3.5, 3.5, 0, 1},
           {"away", 0, 5, 0, 1, 9, -1},
           {"past", -5, 1.75, 1, 0, 9, -1},
           {"along the surface of the next wall", -5, 1.5, 1, 0, 9, 2.5, -1, 0},
           {"onto a corner, mostly down", -5.5, 5.5, 0.6, -0.8, 9, 5, 0, 1},
           {"onto a corner, both ways alike", -5.5, 4.5, 0.70710678, -0.70710678, 9, 4.24264069, -1, 0},
           // What touches exactly has no normal.
           {"touching, into it", 0, 1.5, 0, -1, 9, 0},
           {"touching, along it", 0, 1.5, 1, 0, 9, 0},
           {"touching, without a way", 0, 1.5, 0, -1, 0, 0},
           {"a hair above, into it", 0, 1.501, 0, -1, 9, 0, 0, 1},
           {"corner at corner, into it", -2.5, 1.5, 0.8, -0.6, 9, -1},
           {"corner at corner, away", -2.5, 1.5, -0.8, 0.6, 9, 0, 1, 0},
           {"corner at corner, along", -2.5, 1.5, 0, 1, 9, 0, 0, -1},
       }) {
    SCOPED_TRACE(c.what);
    const auto hit = physics.BoxCast({Fp(c.x), Fp(c.y)}, {1, 1}, 0, {Fp(c.dx), Fp(c.dy)}, Fp(c.distance), Everything);
    ASSERT_EQ(static_cast<bool>(hit), c.expected >= 0);
    if (!hit) continue;
    EXPECT_NEAR(static_cast<double>(hit.distance), c.expected, 1e-6);
    EXPECT_NEAR(static_cast<double>(hit.normal.x), c.normalX, 2e-4);
    EXPECT_NEAR(static_cast<double>(hit.normal.y), c.normalY, 2e-4);
    EXPECT_GE(hit.iterations, 1);
  }
  // Both places overlap the wall, which is a hit without any way.
  for (const Fp2 inside : {Fp2(0, Fp::Point5), Fp2(-2, 0)}) {
    const auto hit = physics.BoxCast(inside, {1, 1}, 0, {0, -1}, 9, Everything);
    EXPECT_TRUE(hit);
    EXPECT_EQ(hit.distance, 0);
  }
}

TEST_F(Queries, OfTwoBoxesAtOneDistanceTheLaterIsHit) {
  Add(5, 1);
  Add(5, -1);
  // Both boxes have their left side at 4.5, and the moving one reaches 1 ahead, so it meets them
  // together after 3.5.
  EXPECT_EQ(physics.BoxCast({0, 0}, {2, 2}, 0, {1, 0}, 9, Everything).worldIdentify, 2u);
}

TEST_F(Queries, BoxCastsMeetTurnedBoxes) {
  BoxCollider2D& wall = Add(0, 0, 2, 2);
  wall.SetB2Transform({0, 0}, 45);
  // Its corner points up.
  auto hit = physics.BoxCast({0, 5}, {1, 1}, 0, {0, -1}, 9, Everything);
  // The corner is √2 above the centre and the moving box reaches 0.5 down from 5.
  EXPECT_NEAR(static_cast<double>(hit.distance), 4.5 - std::sqrt(2), 1e-5);
  EXPECT_NEAR(static_cast<double>(hit.normal.y), 1, 1e-5);
  EXPECT_NEAR(static_cast<double>(hit.point.y), std::sqrt(2), 1e-5);
  // A corner of the moving box meets its slope.
  hit = physics.BoxCast({2, 5}, {2, 1}, 0, {0, -1}, 9, Everything);
  // The left side of the moving box is at x = 1, where the slope x + y = √2 has the height √2 - 1.
  EXPECT_NEAR(static_cast<double>(hit.normal.x), std::sqrt(0.5), 1e-5);
  EXPECT_NEAR(static_cast<double>(hit.point.x), 1, 1e-5);
  EXPECT_NEAR(static_cast<double>(hit.point.y), std::sqrt(2) - 1, 1e-5);
}

}  // namespace
}  // namespace zarn::CorvexPhysics
