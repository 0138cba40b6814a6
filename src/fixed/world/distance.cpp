// The searches follow those of Box2D 2.4 (see BOX2D-LICENSE.txt in this folder).
#include "fixed/world/distance.h"

#include <tuple>
#include <utility>

#include "fixed/world/settings.h"

namespace zarn::Corvex::Collision {
namespace {

// Bounds both searches in case rounding keeps them from settling. One that uses up its rounds
// still returns what it has reached.
constexpr int maxIterations = 20;

// Positive when b lies counter-clockwise of a: (1, 0) and (0, 1) give 1.
Fp Cross(Fp2 a, Fp2 b) { return a.x * b.y - a.y * b.x; }

// Up to three corners, whose hull comes ever closer to the origin.
class Simplex {
 public:
  SimplexVertex Vertices[3];
  int Count = 0;

  // Keeps the corners that the point closest to the origin lies between. With three left, the origin is inside.
  void Solve() {
    if (Count == 2) Solve2();
    if (Count == 3) Solve3();
  }

  Fp2 GetSearchDirection() const {
    const Fp2 first = Vertices[0].W;
    if (Count == 1) return -first;
    const Fp2 edge = Vertices[1].W - first;
    // Picks the side of the edge on which the origin lies. From (1, -1) to (1, 1) the edge is (0,
    // 2), the cross product is 2 and the direction (-2, 0).
    return Cross(edge, -first) > Fp() ? Fp2(-edge.y, edge.x) : Fp2(edge.y, -edge.x);
  }

  Fp2 GetClosestPoint() const {
    if (Count == 1) return Vertices[0].W;
    return Vertices[0].A * Vertices[0].W + Vertices[1].A * Vertices[1].W;
  }

  // The closest points of the two shapes.
  std::pair<Fp2, Fp2> GetWitnessPoints() const {
    const auto& [a, b, c] = Vertices;
    if (Count == 1) return {a.Wa, a.Wb};
    if (Count == 2) return {a.A * a.Wa + b.A * b.Wa, a.A * a.Wb + b.A * b.Wb};
    // The weights put W at the origin, so the points of both shapes coincide and one sum serves
    // for both.
    const Fp2 common = a.A * a.Wa + b.A * b.Wa + c.A * c.Wa;
    return {common, common};
  }

  Fp GetMetric() const {
    const auto& [a, b, c] = Vertices;
    // The edge length for two corners, twice the signed area for three.
    if (Count == 2) return MathFp::length(a.W - b.W);
    return Count == 3 ? Cross(b.W - a.W, c.W - a.W) : Fp();
  }

 private:
  void Keep(int vertex) {
    Vertices[0] = Vertices[vertex];
    Vertices[0].A = 1;
    Count = 1;
  }
  void Keep(int first, int second, Fp weight1, Fp weight2) {
    // The third corner moves into the slot that first does not use. Keep(1, 2) leaves corner 1 in
    // place and puts corner 2 into slot 0, so the weights are assigned by slot.
    if (second == 2) Vertices[1 - first] = Vertices[2];
    const Fp inverse = Fp(1) / (weight1 + weight2);
    Vertices[first].A = weight1 * inverse;
    Vertices[1 - first].A = weight2 * inverse;
    Count = 2;
  }

  void Solve2() {
    const Fp2 w1 = Vertices[0].W, w2 = Vertices[1].W, e12 = w2 - w1;
    const Fp d12_2 = -MathFp::dot(w1, e12);
    if (d12_2 <= Fp()) return Keep(0);
    const Fp d12_1 = MathFp::dot(w2, e12);
    if (d12_1 <= Fp()) return Keep(1);
    // For corners (-1, 1) and (3, 1) the values are 12 and 4, so the weights are 0.75 and 0.25 and
    // the closest point is (0, 1).
    Keep(0, 1, d12_1, d12_2);
  }

  void Solve3() {
    const Fp2 w1 = Vertices[0].W, w2 = Vertices[1].W, w3 = Vertices[2].W;
    const Fp2 e12 = w2 - w1, e13 = w3 - w1, e23 = w3 - w2;
    const Fp d12_1 = MathFp::dot(w2, e12), d12_2 = -MathFp::dot(w1, e12);
    const Fp d13_1 = MathFp::dot(w3, e13), d13_2 = -MathFp::dot(w1, e13);
    const Fp d23_1 = MathFp::dot(w3, e23), d23_2 = -MathFp::dot(w2, e23);
    const Fp n123 = Cross(e12, e13);
    // The factor n123 makes the signs independent of the order in which the corners run round.
    const Fp d123_1 = n123 * Cross(w2, w3), d123_2 = n123 * Cross(w3, w1), d123_3 = n123 * Cross(w1, w2);
    const Fp zero;

    if (d12_2 <= zero && d13_2 <= zero) return Keep(0);
    if (d12_1 > zero && d12_2 > zero && d123_3 <= zero) return Keep(0, 1, d12_1, d12_2);
    if (d13_1 > zero && d13_2 > zero && d123_2 <= zero) return Keep(0, 2, d13_1, d13_2);
    if (d12_1 <= zero && d23_2 <= zero) return Keep(1);
    if (d13_1 <= zero && d23_1 <= zero) return Keep(2);
    if (d23_1 > zero && d23_2 > zero && d123_1 <= zero) return Keep(1, 2, d23_1, d23_2);
    // The sum is n123 squared. Corners (-1, -1), (1, -1) and (0, 1) give 4, 4 and 8, hence weights
    // of 0.25, 0.25 and 0.5, which meet at the origin.
    const Fp inverse = Fp(1) / (d123_1 + d123_2 + d123_3);
    Vertices[0].A = d123_1 * inverse;
    Vertices[1].A = d123_2 * inverse;
    Vertices[2].A = d123_3 * inverse;
  }
};

template <class Transform> Fp2 Place(const DistanceProxy& proxy, const Transform& transform, int vertex) {
  return transform * proxy.Vertices()[static_cast<size_t>(vertex)];
}

template <class Input> SimplexVertex MakeVertex(const Input& input, int a, int b) {
  const Fp2 wa = Place(input.ProxyA, input.B2TransformA, a), wb = Place(input.ProxyB, input.B2TransformB, b);
  return {wa, wb, wb - wa, Fp(), a, b};
}

// A start that has changed its size too much is of no use.
template <class Input> Simplex ReadCache(const SimplexCache& cache, const Input& input) {
  Simplex simplex;
  simplex.Count = cache.Count;
  for (int i = 0; i < cache.Count; ++i) simplex.Vertices[i] = MakeVertex(input, cache.IndexA[i], cache.IndexB[i]);
  if (simplex.Count > 1) {
    const Fp metric = simplex.GetMetric();
    // With a cached metric of 4, only 2 to 8 is accepted. Corners that now run clockwise have a
    // negative area and are dropped too.
    if (metric < Fp::Point5 * cache.Metric || 2 * cache.Metric < metric || metric < Settings::Epsilon) {
      simplex.Count = 0;
    }
  }
  if (simplex.Count == 0) {
    simplex.Vertices[0] = MakeVertex(input, 0, 0);
    simplex.Vertices[0].A = 1;
    simplex.Count = 1;
  }
  return simplex;
}

void WriteCache(SimplexCache& cache, const Simplex& simplex) {
  cache.Metric = simplex.GetMetric();
  cache.Count = static_cast<uint16_t>(simplex.Count);
  for (int i = 0; i < simplex.Count; ++i) {
    // Indices stay valid when the shapes move; ReadCache works out the positions again.
    cache.IndexA[i] = static_cast<uint8_t>(simplex.Vertices[i].IndexA);
    cache.IndexB[i] = static_cast<uint8_t>(simplex.Vertices[i].IndexB);
  }
}

}  // namespace

template <class Transform>
DistanceOutput BasicDistanceAlgorithm<Transform>::Distance(SimplexCache& cache, const DistanceInput& input) {
  Simplex simplex = ReadCache(cache, input);
  DistanceOutput output;
  while (output.Iterations < maxIterations) {
    // Solve may drop corners, so the copy keeps all that this round began with. Meeting one of
    // them again means no progress.
    const Simplex before = simplex;
    simplex.Solve();
    if (simplex.Count == 3) break;
    const Fp2 direction = simplex.GetSearchDirection();
    if (MathFp::length(direction) < Settings::Epsilon) break;
    // W is B minus A, so its farthest corner along the direction takes B along it and A against
    // it. Rotations are undone because the supports are looked for in local space.
    const int a = input.ProxyA.GetSupport(input.B2TransformA.Rotation.Inverse(-direction));
    const int b = input.ProxyB.GetSupport(input.B2TransformB.Rotation.Inverse(direction));
    // The corner is written behind the counted ones and counts only once it proves to be new.
    simplex.Vertices[simplex.Count] = MakeVertex(input, a, b);
    ++output.Iterations;
    const bool isKnown = std::any_of(before.Vertices, before.Vertices + before.Count,
                                     [&](const SimplexVertex& known) { return known.IndexA == a && known.IndexB == b; });
    if (isKnown) break;
    ++simplex.Count;
  }
  std::tie(output.PointA, output.PointB) = simplex.GetWitnessPoints();
  // Around the origin nothing is left between them; the weights of huge boxes would be out of range.
  output.Distance = simplex.Count == 3 ? Fp() : MathFp::length(output.PointA - output.PointB);
  WriteCache(cache, simplex);
  return output;
}

template <class Transform>
auto BasicDistanceAlgorithm<Transform>::ShapeCast(ShapeCastOutput& output, const ShapeCastInput& input) -> Status {
  const Fp tolerance = Fp::Point5 * Settings::LinearSlop;
  const Fp2 way = input.TranslationB;
  const auto findSupports = [&input](Fp2 direction) {  // of A against it, of B along it
    const int a = input.ProxyA.GetSupport(input.B2TransformA.Rotation.Inverse(-direction));
    const int b = input.ProxyB.GetSupport(input.B2TransformB.Rotation.Inverse(direction));
    return std::pair(a, b);
  };

  output = {};
  Simplex simplex;
  Fp lambda;
  Fp2 normal;
  const auto [firstA, firstB] = findSupports(way);
  Fp2 v = Place(input.ProxyA, input.B2TransformA, firstA) - Place(input.ProxyB, input.B2TransformB, firstB);
  Fp length = MathFp::length(v);
  while (length > tolerance && output.Iterations < maxIterations) {
    ++output.Iterations;
    const auto [a, b] = findSupports(v);
    const Fp2 wA = Place(input.ProxyA, input.B2TransformA, a), wB = Place(input.ProxyB, input.B2TransformB, b);
    v = Fp(1) / length * v;
    const Fp gap = MathFp::dot(v, wA - wB), speed = MathFp::dot(v, way);
    if (gap > lambda * speed) {
      // A gap along v that the motion does not close can never be crossed.
      if (speed <= Fp()) return MovesAway;
      // With v (1, 0), a gap of 3 and a way of (10, 0), the speed is 10 and lambda becomes 0.3. It
      // only grows, as the gap has to exceed what lambda already covers.
      lambda = gap / speed;
      if (lambda > Fp(1)) return TooFar;
      normal = -v;
      // The old corners were placed with the former lambda and do not fit the new one.
      simplex.Count = 0;
    }
    // The roles are changed here: A's corner comes second.
    const Fp2 moved = wB + lambda * way;
    simplex.Vertices[simplex.Count++] = {moved, wA, wA - moved, 1, b, a};
    simplex.Solve();
    const bool isAround = simplex.Count == 3;  // A, around this point of the way
    // When the corners enclose the origin, v keeps its unit direction, from which the normal is
    // taken below.
    if (!isAround) v = simplex.GetClosestPoint();
    length = MathFp::length(v);
    if (isAround) break;
  }
  if (output.Iterations == 0) return TouchesAtStart;
  if (length > Fp()) normal = Fp(1) / length * -v;
  // A's corners were stored second, so the second witness lies on A.
  output.Point = simplex.GetWitnessPoints().second;
  output.Normal = normal;
  output.Lambda = lambda;
  return Hit;
}

// The templates are defined here, out of sight of other sources, so both transforms have to be
// instantiated.
template struct BasicDistanceAlgorithm<B2Transform>;
template struct BasicDistanceAlgorithm<B2TransformNoRotation>;

}  // namespace zarn::Corvex::Collision
