/*
 * Holds the fixed-point shape tests against other ways to the same answers. Distances, overlaps
 * and manifolds are compared with Box2D in floats, within a tolerance. The variant for boxes that
 * aren't turned must agree exactly, and so must a plain rewrite of the sweep, which is built here
 * from small vector helpers and two simplex solvers. One Box supplies the shapes and places for
 * both libraries. Counters make sure that the random pairs reach the interesting outcomes often
 * enough.
 */
#include <box2d/b2_collision.h>
#include <box2d/b2_distance.h>
#include <box2d/b2_polygon_shape.h>
#include <gtest/gtest.h>

#include <map>
#include <random>

#include "fixed/world/distance.h"
#include "fixed/world/manifold.h"

namespace zarn::Corvex {
namespace {

double D(Fp x) { return static_cast<double>(x); }

// One box, for both libraries.
struct Box {
  double x, y, halfWidth, halfHeight, radians;

  PolygonShape Fixed() const { return {Fp(halfWidth), Fp(halfHeight)}; }
  B2Transform Place() const { return {{Fp(x), Fp(y)}, radians == 0 ? Rotation() : Rotation(Fp(radians))}; }
  b2PolygonShape Float() const {
    b2PolygonShape shape;
    shape.SetAsBox(static_cast<float>(halfWidth), static_cast<float>(halfHeight));
    // Box2D gives polygons a thin skin. Without it, distances and separations count from the bare
    // edges, as on the other side.
    shape.m_radius = 0;
    return shape;
  }
  b2Transform FloatPlace() const {
    return {{static_cast<float>(x), static_cast<float>(y)}, b2Rot(static_cast<float>(radians))};
  }
};

class ShapeTests : public testing::Test {
 protected:
  double Pick(double from, double to) { return std::uniform_real_distribution(from, to)(random); }
  Box PickBox(bool isTurned) { return {Pick(-3, 3), Pick(-3, 3), Pick(0.2, 2), Pick(0.2, 2), isTurned ? Pick(-3, 3) : 0}; }
  std::mt19937 random{5};
};

void ExpectNear(Fp2 ours, b2Vec2 theirs) {
  EXPECT_NEAR(D(ours.x), theirs.x, 1e-4);
  EXPECT_NEAR(D(ours.y), theirs.y, 1e-4);
}

TEST_F(ShapeTests, AgreeWithBox2DInFloats) {
  int manifolds = 0, distances = 0;
  for (int i = 0; i < 4000; ++i) {
    SCOPED_TRACE(i);
    // Of three rounds, one turns neither box, one turns both and one only the second.
    const Box a = PickBox(i % 3 == 1), b = PickBox(i % 3 != 0);
    const b2PolygonShape shapeA = a.Float(), shapeB = b.Float();
    const b2Transform placeA = a.FloatPlace(), placeB = b.FloatPlace();

    b2DistanceInput input;
    input.proxyA.Set(&shapeA, 0);
    input.proxyB.Set(&shapeB, 0);
    input.transformA = placeA;
    input.transformB = placeB;
    input.useRadii = false;
    b2SimplexCache theirCache;
    // Box2D reads the cache before it fills it, and a count of 0 tells it to start afresh.
    theirCache.count = 0;
    b2DistanceOutput theirs;
    b2Distance(&theirs, &theirCache, &input);
    Collision::SimplexCache cache;
    const PolygonShape boxA = a.Fixed(), boxB = b.Fixed();
    const auto ours = DistanceAlgorithm::Distance(cache, {boxA, boxB, a.Place(), b.Place()});
    EXPECT_NEAR(D(ours.Distance), theirs.distance, 1e-4);
    EXPECT_EQ(CollisionUtils::TestOverlap(boxA, a.Place(), boxB, b.Place()), theirs.distance < 1e-5f);
    // Started where it ended, it takes no longer.
    const auto again = DistanceAlgorithm::Distance(cache, {boxA, boxB, a.Place(), b.Place()});
    EXPECT_NEAR(D(again.Distance), D(ours.Distance), 1e-7);
    // A first run may need no iteration at all, so the second is allowed one.
    EXPECT_LE(again.Iterations, std::max(ours.Iterations, 1));
    distances += theirs.distance > 0.1f;

    b2Manifold expected;
    b2CollidePolygons(&expected, &shapeA, placeA, &shapeB, placeB);
    const Manifold manifold = CollisionUtils::CollidePolygons(boxA, a.Place(), boxB, b.Place());
    ASSERT_EQ(manifold.PointCount, expected.pointCount);
    if (manifold.PointCount == 0) continue;
    ++manifolds;
    // The type tells which box owns the reference face, and the local normal and point are given
    // in that box's frame. They can only agree if this does.
    EXPECT_EQ(manifold.Type == Collision::Collider::ManifoldType::FaceB, expected.type == b2Manifold::e_faceB);
    ExpectNear(manifold.LocalNormal, expected.localNormal);
    ExpectNear(manifold.LocalPoint, expected.localPoint);
    WorldManifold world;
    world.Initialize(manifold, a.Place(), b.Place());
    b2WorldManifold expectedWorld;
    expectedWorld.Initialize(&expected, placeA, 0, placeB, 0);
    ExpectNear(world.Normal, expectedWorld.normal);
    for (int p = 0; p < manifold.PointCount; ++p) {
      ExpectNear(manifold.Points[p].LocalPoint, expected.points[p].localPoint);
      const b2ContactFeature id = expected.points[p].id.cf;
      const auto own = manifold.Points[p].Id;
      // The ids name the corner or edge of each box that made the point, so the order of points
      // and the numbering of corners must agree as well.
      EXPECT_EQ(std::tuple(own.IndexA, own.IndexB, own.TypeA, own.TypeB),
                std::tuple(id.indexA, id.indexB, id.typeA, id.typeB));
      ExpectNear(world.Points[p], expectedWorld.points[p]);
      EXPECT_NEAR(D(world.Separations[p]), expectedWorld.separations[p], 1e-4);
    }
  }
  EXPECT_GT(manifolds, 1000);
  EXPECT_GT(distances, 1000);
}

TEST_F(ShapeTests, BoxesThatAreNotTurnedGetTheSameAnswersWithoutProducts) {
  for (int i = 0; i < 2000; ++i) {
    const Box a = PickBox(false), b = PickBox(false);
    const PolygonShape boxA = a.Fixed(), boxB = b.Fixed();
    const B2TransformNoRotation placeA{a.Place().Position}, placeB{b.Place().Position};
    // Two caches, so that neither run can start from the result of the other.
    Collision::SimplexCache cache, other;
    EXPECT_EQ(DistanceAlgorithm::Distance(cache, {boxA, boxB, a.Place(), b.Place()}).Distance,
              DistanceAlgorithmNoRotation::Distance(other, {boxA, boxB, placeA, placeB}).Distance);
    ShapeCastOutput ours, theirs;
    const Fp2 way{Fp(Pick(-5, 5)), Fp(Pick(-5, 5))};
    ASSERT_EQ(static_cast<int>(DistanceAlgorithm::ShapeCast(ours, {boxA, boxB, a.Place(), b.Place(), way})),
              static_cast<int>(DistanceAlgorithmNoRotation::ShapeCast(theirs, {boxA, boxB, placeA, placeB, way})));
    EXPECT_EQ(ours.Lambda, theirs.Lambda);
    EXPECT_TRUE(ours.Point.Equals(theirs.Point));
  }
}

// ---- The sweep again, word for word and without any short cut

struct Corner {
  // `wa` lies on the moving shape, already shifted by its way so far, and `wb` on the resting one;
  // `w` is `wb` minus `wa`.
  Fp2 wa, wb, w;
  // Its share in the nearest point; the shares of a solved simplex add up to 1, apart from
  // rounding.
  Fp a;
};

Fp Dot(Fp2 a, Fp2 b) { return a.x * b.x + a.y * b.y; }
Fp CrossOf(Fp2 a, Fp2 b) { return a.x * b.y - a.y * b.x; }
Fp2 Turn(const B2Transform& t, Fp2 v) {
  const Fp s = t.Rotation.Sin, c = t.Rotation.Cos;
  return {c * v.x - s * v.y, s * v.x + c * v.y};
}
Fp2 TurnBack(const B2Transform& t, Fp2 v) {
  const Fp s = t.Rotation.Sin, c = t.Rotation.Cos;
  return {c * v.x + s * v.y, -s * v.x + c * v.y};
}
Fp2 Furthest(const PolygonShape& shape, const B2Transform& t, Fp2 direction) {
  // Turning the direction back once spares turning all the corners.
  const Fp2 local = TurnBack(t, direction);
  Fp2 best = shape.Vertices()[0];
  for (const Fp2 v : shape.Vertices()) {
    // A tie keeps the earlier corner. Another choice could change the later steps and thus the
    // last bits.
    if (Dot(v, local) > Dot(best, local)) best = v;
  }
  return Turn(t, best) + t.Position;
}

// Finds the point of a segment that is nearest to the origin and drops an end that has no share in
// it. For (-1, 1) and (3, 1), d1 is 12 and d2 is 4, so the shares are 0.75 and 0.25 and the point
// is (0, 1).
void SolveTwo(std::vector<Corner>& s) {
  const Fp2 e12 = s[1].w - s[0].w;
  const Fp d2 = -Dot(s[0].w, e12), d1 = Dot(s[1].w, e12);
  if (d2 <= Fp()) {
    s = {s[0]};
    s[0].a = 1;
  } else if (d1 <= Fp()) {
    s = {s[1]};
    s[0].a = 1;
  } else {
    // Both parts are positive here, so the sum can't be zero.
    const Fp inverse = Fp::One / (d1 + d2);
    s[0].a = d1 * inverse;
    s[1].a = d2 * inverse;
  }
}

void SolveThree(std::vector<Corner>& s) {
  const Fp2 w1 = s[0].w, w2 = s[1].w, w3 = s[2].w, e12 = w2 - w1, e13 = w3 - w1, e23 = w3 - w2;
  const Fp d12_1 = Dot(w2, e12), d12_2 = -Dot(w1, e12), d13_1 = Dot(w3, e13), d13_2 = -Dot(w1, e13);
  const Fp d23_1 = Dot(w3, e23), d23_2 = -Dot(w2, e23), n = CrossOf(e12, e13), zero;
  // Multiplying by `n` makes the signs independent of the sense in which the corners run around
  // the triangle.
  const Fp d1 = n * CrossOf(w2, w3), d2 = n * CrossOf(w3, w1), d3 = n * CrossOf(w1, w2);
  // Takes the corners by value, because the assignment to `s` replaces the elements they come
  // from.
  const auto edge = [&s](Corner first, Corner second, Fp weight1, Fp weight2) {
    const Fp inverse = Fp::One / (weight1 + weight2);
    first.a = weight1 * inverse;
    second.a = weight2 * inverse;
    s = {first, second};
  };
  const auto corner = [&s](Corner only) {
    only.a = 1;
    s = {only};
  };
  // Asks in turn whether a corner or an edge is nearest to the origin. What is left is a triangle
  // around the origin, which keeps all three corners.
  if (d12_2 <= zero && d13_2 <= zero) {
    corner(s[0]);
  } else if (d12_1 > zero && d12_2 > zero && d3 <= zero) {
    edge(s[0], s[1], d12_1, d12_2);
  } else if (d13_1 > zero && d13_2 > zero && d2 <= zero) {
    edge(s[0], s[2], d13_1, d13_2);
  } else if (d12_1 <= zero && d23_2 <= zero) {
    corner(s[1]);
  } else if (d13_1 <= zero && d23_1 <= zero) {
    corner(s[2]);
  } else if (d23_1 > zero && d23_2 > zero && d1 <= zero) {
    // The third corner moves to the front and takes its weight along. This order matters for later
    // ties and rounding.
    edge(s[2], s[1], d23_2, d23_1);
  } else {
    const Fp inverse = Fp::One / (d1 + d2 + d3);
    s[0].a = d1 * inverse;
    s[1].a = d2 * inverse;
    s[2].a = d3 * inverse;
  }
}

int CastInWords(ShapeCastOutput& output, const PolygonShape& a, const B2Transform& placeA, const PolygonShape& b,
                const B2Transform& placeB, Fp2 r) {
  // `b` moves by `r` while `a` rests, and `lambda` is the part of `r` covered so far. The result
  // is 0 for a contact, -1 if the shapes begin too close to take a step, -3 if the way is too
  // short and -4 if they don't approach.
  output = {};
  Fp2 n;
  Fp lambda;
  std::vector<Corner> simplex;
  Fp2 v = Furthest(a, placeA, -r) - Furthest(b, placeB, r);
  const Fp sigma, tolerance = Fp::RawFp(10737418);
  int iter = 0;
  while (iter < 20 && Fp::Sqrt(Dot(v, v)) - sigma > tolerance) {
    output.Iterations += 1;
    const Fp2 wA = Furthest(a, placeA, -v), wB = Furthest(b, placeB, v), p = wA - wB;
    const Fp inverse = Fp::One / Fp::Sqrt(Dot(v, v));
    v = {inverse * v.x, inverse * v.y};
    const Fp vp = Dot(v, p), vr = Dot(v, r);
    // The shapes are still apart along `v` at this `lambda`, so the moving one may advance until
    // that gap is closed.
    if (vp - sigma > lambda * vr) {
      if (vr <= Fp()) return -4;
      // For boxes of 2 × 2 centred at x = 0 and 4, the second moving by -4, the gap is 2 and the
      // way along `v` is 4, which makes 0.5.
      lambda = (vp - sigma) / vr;
      if (lambda > Fp::One) return -3;
      n = -v;
      // The corners gathered so far belong to the earlier position and say nothing about the new
      // one.
      simplex.clear();
    }
    const Fp2 wa = wB + lambda * r;
    simplex.push_back({wa, wA, wA - wa, 1});
    if (simplex.size() == 2) {
      SolveTwo(simplex);
    } else if (simplex.size() == 3) {
      SolveThree(simplex);
    }
    ++iter;
    // Three corners enclose the origin, so the shapes meet. `v` keeps the direction of this round,
    // from which the normal is made below.
    if (simplex.size() == 3) break;
    v = simplex.size() == 1 ? simplex[0].w : simplex[0].a * simplex[0].w + simplex[1].a * simplex[1].w;
  }
  if (iter == 0) return -1;
  // One or two corners give the point on the resting shape.
  Fp2 point = simplex[0].wb;
  if (simplex.size() > 1) point = simplex[0].a * simplex[0].wb + simplex[1].a * simplex[1].wb;
  // A triangle has one point for both shapes, taken from the moving one.
  if (simplex.size() == 3) {
    point = simplex[0].a * simplex[0].wa + simplex[1].a * simplex[1].wa + simplex[2].a * simplex[2].wa;
  }
  // A `v` of zero has no direction; the normal then stays the one of the last advance.
  if (Dot(v, v) > Fp()) {
    const Fp inverse = Fp::One / Fp::Sqrt(Dot(v, v));
    n = {inverse * -v.x, inverse * -v.y};
  }
  output.Point = point;
  output.Normal = n;
  output.Lambda = lambda;
  return 0;
}

TEST_F(ShapeTests, SweepsGoTheirStepsInEveryBit) {
  std::map<int, int> counts;
  for (int i = 0; i < 20'000; ++i) {
    SCOPED_TRACE(i);
    const Box a = PickBox(i % 3 == 1), b = PickBox(i % 3 != 0);
    const PolygonShape boxA = a.Fixed(), boxB = b.Fixed();
    // One way in five has no vertical part and runs exactly along x.
    const Fp2 way{Fp(Pick(-5, 5)), i % 5 ? Fp(Pick(-5, 5)) : 0};
    ShapeCastOutput ours, expected;
    const int status = DistanceAlgorithm::ShapeCast(ours, {boxA, boxB, a.Place(), b.Place(), way});
    ASSERT_EQ(status, CastInWords(expected, boxA, a.Place(), boxB, b.Place(), way));
    ++counts[status];
    // Steps are counted before a sweep gives up, so they must agree for failures too. The other
    // results are only set on success.
    EXPECT_EQ(ours.Iterations, expected.Iterations);
    if (status != 0) continue;
    EXPECT_EQ(ours.Lambda.value, expected.Lambda.value);
    EXPECT_TRUE(ours.Normal.Equals(expected.Normal));
    EXPECT_TRUE(ours.Point.Equals(expected.Point));
  }
  EXPECT_GT(counts[0], 3000);
  EXPECT_GT(counts[-3], 500);
  EXPECT_GT(counts[-4], 3000);
  // Two that touch at the corners which lead the way.
  ShapeCastOutput output;
  // The corner (1, 1) of the first box meets 2 - 1 = 1 both ways on the second. The first
  // difference is zero and the loop never runs.
  EXPECT_EQ(DistanceAlgorithm::ShapeCast(output, {{1, 1}, {1, 1}, {}, {{2, 2}, {}}, {-1, -1}}), -1);
}

}  // namespace
}  // namespace zarn::Corvex
