// The tests follow those of Box2D 2.4 (see BOX2D-LICENSE.txt in this folder).
#include "fixed/world/manifold.h"

#include "fixed/world/settings.h"

namespace zarn::Corvex::Collision::Collider {
namespace {

struct Placed {
  const PolygonShape& shape;
  const B2Transform& transform;

  Fp2 Vertex(int i) const { return transform * shape.Vertices()[i % PolygonShape::Count]; }
};

struct Separation {
  int edge = 0;
  Fp distance = Fp::MinValue;
};

// The edge of `a` that `b` lies furthest outside of, or least inside of.
Separation FindMaxSeparation(const Placed& a, const Placed& b) {
  // From the frame of `a` to that of `b`.
  const B2Transform relative{b.transform.Inverse(a.transform.Position),
                             b.transform.Rotation.Inverse(a.transform.Rotation)};
  Separation best;
  for (int i = 0; i < PolygonShape::Count; ++i) {
    const Fp2 normal = relative.Rotation * PolygonShape::Normals[i];
    const Fp2 vertex = relative * a.shape.Vertices()[i];
    Fp deepest = Fp::MaxValue;
    for (const Fp2 other : b.shape.Vertices()) deepest = MathFp::min(deepest, MathFp::dot(normal, other - vertex));
    if (deepest > best.distance) best = {i, deepest};
  }
  return best;
}

// The edge that faces `normal` most directly.
int FindIncidentEdge(const Placed& box, Fp2 normal) {
  const Fp2 local = box.transform.Rotation.Inverse(normal);
  int best = 0;
  for (int i = 1; i < PolygonShape::Count; ++i) {
    if (MathFp::dot(local, PolygonShape::Normals[i]) < MathFp::dot(local, PolygonShape::Normals[best])) best = i;
  }
  return best;
}

// Cuts off what lies beyond a line; false when less than a segment is left.
bool ClipSegmentToLine(Fp2 (&segment)[2], Fp2 normal, Fp offset) {
  const Fp distance0 = MathFp::dot(normal, segment[0]) - offset;
  const Fp distance1 = MathFp::dot(normal, segment[1]) - offset;
  const bool isInside0 = distance0 <= Fp(), isInside1 = distance1 <= Fp();
  if (isInside0 && isInside1) return true;
  if (!(distance0 * distance1 < Fp())) return false;
  const Fp2 cut = segment[0] + distance0 / (distance0 - distance1) * (segment[1] - segment[0]);
  if (!isInside0) segment[0] = segment[1];
  segment[1] = cut;
  return true;
}

// Most boxes are, and need no products.
bool AreUpright(const B2Transform& a, const B2Transform& b) { return a.Rotation.IsNone() && b.Rotation.IsNone(); }

// How far two upright boxes stand apart along each axis.
Fp2 Gap(const PolygonShape& a, const B2Transform& transformA, const PolygonShape& b, const B2Transform& transformB) {
  return MathFp::abs(transformA.Position - transformB.Position) - (a.HalfExtents() + b.HalfExtents());
}

}  // namespace

WorldManifold CollidePolygons(const PolygonShape& shapeA, const B2Transform& transformA, const PolygonShape& shapeB,
                              const B2Transform& transformB) {
  const Placed a{shapeA, transformA}, b{shapeB, transformB};
  const Separation separationA = FindMaxSeparation(a, b);
  if (separationA.distance > Fp()) return {};
  const Separation separationB = FindMaxSeparation(b, a);
  if (separationB.distance > Fp()) return {};

  // The reference edge is one of A unless B's is clearly better, so that it doesn't flicker.
  const bool isOfB = separationB.distance > separationA.distance + Fp::Point1 * Settings::LinearSlop;
  const Placed &reference = isOfB ? b : a, &incident = isOfB ? a : b;
  const int edge = isOfB ? separationB.edge : separationA.edge;

  const Fp2 normal = reference.transform.Rotation * PolygonShape::Normals[edge];
  const Fp2 tangent = {-normal.y, normal.x};
  const int facing = FindIncidentEdge(incident, normal);
  Fp2 segment[] = {incident.Vertex(facing), incident.Vertex(facing + 1)};
  const Fp2 start = reference.Vertex(edge), end = reference.Vertex(edge + 1);
  if (!ClipSegmentToLine(segment, -tangent, -MathFp::dot(tangent, start))) return {};
  if (!ClipSegmentToLine(segment, tangent, MathFp::dot(tangent, end))) return {};

  WorldManifold result;
  result.Normal = isOfB ? -normal : normal;
  const Fp front = MathFp::dot(normal, start);
  for (const Fp2 point : segment) {
    const Fp separation = MathFp::dot(normal, point) - front;
    // Half way between the two surfaces.
    if (separation <= Fp()) result.Points[result.PointCount++] = point - Fp::Point5 * separation * normal;
  }
  return result;
}

bool Touches(const PolygonShape& a, const B2Transform& transformA, const PolygonShape& b,
             const B2Transform& transformB) {
  if (AreUpright(transformA, transformB)) {
    const Fp2 gap = Gap(a, transformA, b, transformB);
    if (gap.x > Fp() || gap.y > Fp()) return false;
    if (gap.x < Fp() && gap.y < Fp()) return true;
  }
  return CollidePolygons(a, transformA, b, transformB).PointCount > 0;
}

bool TestOverlap(const PolygonShape& a, const B2Transform& transformA, const PolygonShape& b,
                 const B2Transform& transformB) {
  const Fp limit = 10 * Settings::Epsilon;
  if (AreUpright(transformA, transformB)) {
    const Fp2 gap = Gap(a, transformA, b, transformB);
    return gap.x < limit && gap.y < limit;
  }
  const Placed placedA{a, transformA}, placedB{b, transformB};
  return FindMaxSeparation(placedA, placedB).distance < limit && FindMaxSeparation(placedB, placedA).distance < limit;
}

}  // namespace zarn::Corvex::Collision::Collider
