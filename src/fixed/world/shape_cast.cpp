#include "fixed/world/shape_cast.h"

#include "fixed/world/segment_clip.h"

namespace zarn::Corvex::Collision {
namespace {

constexpr int edges = PolygonShape::Count;

// How far a box that is turned reaches along an axis of the other's frame.
Fp2 TurnedExtents(Fp2 extents, Rotation rotation) {
  const Fp sin = MathFp::abs(rotation.Sin), cos = MathFp::abs(rotation.Cos);
  return {cos * extents.x + sin * extents.y, sin * extents.x + cos * extents.y};
}

}  // namespace

// Two boxes meet where the centre of one enters the sum of both: a box as well, or an octagon when one is
// turned against the other. All this happens in the frame of A.
std::optional<ShapeCastOutput> ShapeCast(const PolygonShape& a, const B2Transform& transformA, const PolygonShape& b,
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
  ShapeCastOutput result{clip.Lower, {}, {}};
  if (clip.Entered >= 0) result.Normal = PolygonShape::Normals[clip.Entered % edges];
  if (clip.Entered >= edges) {
    // A corner of A meets an edge of B.
    result.Normal = turn * result.Normal;
    result.Point = a.GetSupport(result.Normal);
  } else if (clip.Entered >= 0 && !turn.IsNone()) {
    result.Point = centre + turn * b.GetSupport(turn.Inverse(-result.Normal));
  } else {
    const AABB common = AABB{-extentsA, extentsA}.Intersection({centre - extentsB, centre + extentsB});
    result.Point = Fp::Point5 * (common.LowerBound + common.UpperBound);
  }
  result.Point = transformA * result.Point;
  result.Normal = transformA.Rotation * result.Normal;
  return result;
}

}  // namespace zarn::Corvex::Collision
