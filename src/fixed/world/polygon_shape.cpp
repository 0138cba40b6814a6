/*
 * Describes a box by four corners around its own origin, and tests points and segments by carrying
 * them into that frame, where the edge normals are fixed.
 */
#include "fixed/world/polygon_shape.h"

#include "fixed/world/segment_clip.h"

namespace zarn::Corvex::Collision::Shapes {

// Signs don't matter. Corner 0 must stay the lowest and corner 2 the highest, as collision code
// relies on it.
void PolygonShape::SetAsBox(Fp hx, Fp hy) {
  hx = MathFp::abs(hx);
  hy = MathFp::abs(hy);
  vertices = {Fp2(-hx, -hy), Fp2(hx, -hy), Fp2(hx, hy), Fp2(-hx, hy)};
}

AABB PolygonShape::ComputeAABB(const B2Transform& transform) const {
  if (transform.Rotation.IsNone()) return {transform.Position - HalfExtents(), transform.Position + HalfExtents()};
  const Fp2 first = transform * vertices[0];
  AABB result{first, first};
  for (int i = 1; i < Count; ++i) {
    const Fp2 v = transform * vertices[i];
    result = result.Union({v, v});
  }
  return result;
}

bool PolygonShape::TestPoint(const B2Transform& transform, Fp2 point) const {
  const Fp2 local = transform.Inverse(point);
  for (int i = 0; i < Count; ++i) {
    // Exactly on an edge counts as inside.
    if (AlongNormal(i, local - vertices[i]) > Fp()) return false;
  }
  return true;
}

std::optional<RayCastOutput> PolygonShape::RayCast(const B2Transform& transform, Fp2 from, Fp2 to) const {
  const Fp2 start = transform.Inverse(from);
  const Fp2 way = transform.Inverse(to) - start;
  SegmentClip clip;
  for (int i = 0; i < Count; ++i) {
    if (!clip.Cut(i, AlongNormal(i, vertices[i] - start), AlongNormal(i, way))) return {};
  }
  // No edge was entered, as when the segment starts inside, so there is no normal to report.
  if (clip.Entered < 0) return {};
  return RayCastOutput{transform.Rotation * Normals[clip.Entered], clip.Lower};
}

}  // namespace zarn::Corvex::Collision::Shapes
