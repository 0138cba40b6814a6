#include "engine/physics2d/box_sweep.h"

#include "fixed/world/manifold.h"
#include "fixed/world/segment_clip.h"

namespace zarn {

using namespace Corvex;

namespace {

using Collision::SegmentClip;

constexpr int edges = PolygonShape::Count;
constexpr Fp cornerSize = Fp::Point01;

// How far a box that is turned reaches along an axis of the other's frame.
Fp2 TurnedExtents(Fp2 extents, Rotation rotation) {
  const Fp sin = MathFp::abs(rotation.Sin), cos = MathFp::abs(rotation.Cos);
  return {cos * extents.x + sin * extents.y, sin * extents.x + cos * extents.y};
}

Fp2 SupportOf(const PolygonShape& box, Fp2 direction) {
  return box.Vertices()[static_cast<size_t>(box.GetSupport(direction))];
}

// Two boxes meet where the centre of one enters the sum of both: a box as well, or an octagon when one is
// turned against the other. All this happens in the frame of A.
std::optional<BoxSweepHit> Sweep(const PolygonShape& a, const B2Transform& transformA, const PolygonShape& b,
                                 const B2Transform& transformB, Fp2 translationB) {
  const Rotation turn = transformA.Rotation.Inverse(transformB.Rotation);
  const Fp2 start = transformA.Inverse(transformB.Position);
  const Fp2 way = transformA.Rotation.Inverse(translationB);
  const Fp2 extentsA = a.HalfExtents();
  const Fp2 extentsB = turn.IsNone() ? b.HalfExtents() : TurnedExtents(b.HalfExtents(), turn);

  SegmentClip clip;
  const auto cut = [&clip](int first, Fp2 reach, Fp2 from, Fp2 along) {
    for (int i = 0; i < edges; ++i) {
      const Fp ahead = (i % 2 ? reach.x : reach.y) - PolygonShape::AlongNormal(i, from);
      if (!clip.Cut(first + i, ahead, PolygonShape::AlongNormal(i, along))) return false;
    }
    return true;
  };
  if (!cut(0, extentsA + extentsB, start, way)) return {};
  if (!turn.IsNone()) {
    const Fp2 reach = b.HalfExtents() + TurnedExtents(extentsA, turn);
    if (!cut(edges, reach, turn.Inverse(start), turn.Inverse(way))) return {};
  }
  if (clip.Upper == Fp()) return {};  // leaves at once

  const Fp2 centre = start + clip.Lower * way;
  BoxSweepHit result{clip.Lower, {}, {}};
  if (clip.Entered >= 0) result.Normal = PolygonShape::Normals[clip.Entered % edges];
  if (clip.Entered >= edges) {
    // A corner of A meets an edge of B.
    result.Normal = turn * result.Normal;
    result.Point = SupportOf(a, result.Normal);
  } else if (clip.Entered >= 0 && !turn.IsNone()) {
    result.Point = centre + turn * SupportOf(b, turn.Inverse(-result.Normal));
  } else {
    const AABB common = AABB{-extentsA, extentsA}.Intersection({centre - extentsB, centre + extentsB});
    result.Point = Fp::Point5 * (common.LowerBound + common.UpperBound);
  }
  result.Point = transformA * result.Point;
  result.Normal = transformA.Rotation * result.Normal;
  return result;
}

bool IsNear(Fp2 a, Fp2 b) {
  const Fp2 difference = MathFp::abs(a - b);
  return difference.x < cornerSize && difference.y < cornerSize;
}

// Against the motion, along the axis that it mostly follows. This stands in for the normals of corners.
Fp2 AxisNormal(Fp2 direction) {
  if (MathFp::abs(direction.y) - MathFp::abs(direction.x) > Fp::Point1) return {0, direction.y > Fp() ? -1 : 1};
  return {direction.x > Fp() ? -1 : 1, 0};
}

bool IsCorner(const Body& body, Fp2 point) {
  const auto& vertices = body.Shape().Vertices();
  const Fp2 local = body.GetB2Transform().Inverse(point);
  return std::any_of(vertices.begin(), vertices.end(), [&](Fp2 vertex) { return IsNear(vertex, local); });
}

}  // namespace

std::optional<BoxSweepHit> SweepBox(const PolygonShape& box, const B2Transform& start, Fp2 direction, Fp distance,
                                    const Body& body) {
  const Manifold manifold = CollisionUtils::CollidePolygons(box, start, body.Shape(), body.GetB2Transform());
  if (manifold.PointCount > 0) {
    WorldManifold world;
    world.Initialize(manifold, start, body.GetB2Transform());
    const auto& [first, second] = world.Points;
    if (manifold.PointCount == 2 && !IsNear(first, second)) {
      return BoxSweepHit{0, Fp::Point5 * (first + second), -world.Normal};
    }
    return BoxSweepHit{0, first, AxisNormal(direction)};
  }
  auto result = Sweep(body.Shape(), body.GetB2Transform(), box, start, direction * distance);
  if (result && IsCorner(body, result->Point)) result->Normal = AxisNormal(direction);
  return result;
}

}  // namespace zarn
