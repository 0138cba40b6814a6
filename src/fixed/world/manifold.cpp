// The tests follow those of Box2D 2.4 (see BOX2D-LICENSE.txt in this folder).
#include "fixed/world/manifold.h"

#include "fixed/world/distance.h"

namespace zarn::Corvex::Collision::Collider {
namespace {

// Holds references only, so the shape and the transform must outlive it. Corner numbers wrap
// around: edge i runs from Local(i) to Local(i + 1), and for the last edge 4 becomes 0.
template <class Transform> struct Placed {
  const PolygonShape& shape;
  const Transform& transform;

  Fp2 Local(int i) const { return shape.Vertices()[static_cast<size_t>(i % PolygonShape::Count)]; }
  Fp2 Vertex(int i) const { return transform * Local(i); }
};

// Starts below any real distance, so that the first edge tried replaces it.
struct Separation {
  int edge = 0;
  Fp distance = -Settings::MaxFloat;
};

// The edge of `a` that `b` lies furthest outside of, or least inside of.
template <class Transform> Separation FindMaxSeparation(const Placed<Transform>& a, const Placed<Transform>& b) {
  // From the frame of `a` to that of `b`.
  const Fp2 offset = b.transform.Inverse(a.transform.Position);
  // Edges of `a` are carried into the frame of `b`, so the corners of `b` can be used as they are
  // stored.
  const auto turn = b.transform.Rotation.Inverse(a.transform.Rotation);
  Separation best;
  for (int i = 0; i < PolygonShape::Count; ++i) {
    const Fp2 normal = turn * PolygonShape::Normals[static_cast<size_t>(i)];
    const Fp2 vertex = turn * a.Local(i) + offset;
    // The corner of `b` nearest to the edge, or furthest behind it, decides. A positive result
    // means that all of `b` lies outside this edge, so the boxes are apart. Of equal edges the one
    // with the lowest number stays.
    Fp deepest = Settings::MaxFloat;
    for (const Fp2 other : b.shape.Vertices()) deepest = MathFp::min(deepest, MathFp::dot(normal, other - vertex));
    if (deepest > best.distance) best = {i, deepest};
  }
  return best;
}

// Without rotation the products are with 1, -1 and 0.
Separation FindMaxSeparation(const Placed<B2TransformNoRotation>& a, const Placed<B2TransformNoRotation>& b) {
  const Fp2 offset = a.transform.Position - b.transform.Position;
  const Fp2 low = offset + a.Local(0), high = offset + a.Local(2);
  // The order is that of the edges: bottom, right, top, left. It must stay so, since the index
  // becomes an edge number in the manifold. With half extents of 1, `a` at the origin and `b` at
  // (1.5, 0), the values are -2, -0.5, -2 and -3.5, so the right edge wins with an overlap of 0.5.
  const Fp distances[] = {low.y - b.Local(2).y, b.Local(0).x - high.x, b.Local(0).y - high.y, low.x - b.Local(2).x};
  Separation best;
  for (int i = 0; i < PolygonShape::Count; ++i) {
    if (distances[i] > best.distance) best = {i, distances[i]};
  }
  return best;
}

struct ClipVertex {
  Fp2 V;
  ContactId Id;
};

// The edge that faces `normal` most directly.
template <class Transform> int FindIncidentEdge(const Placed<Transform>& box, Fp2 normal) {
  // Turning the one normal into the frame of the box spares turning all of its edges. The smallest
  // product belongs to the edge that points most against `normal`.
  const Fp2 local = box.transform.Rotation.Inverse(normal);
  int best = 0;
  for (int i = 1; i < PolygonShape::Count; ++i) {
    if (PolygonShape::AlongNormal(i, local) < PolygonShape::AlongNormal(best, local)) best = i;
  }
  return best;
}

// Cuts off what lies beyond a line; false when less than a segment is left.
bool ClipSegmentToLine(ClipVertex (&segment)[2], Fp2 normal, Fp offset, int vertexOfA) {
  // A copy, because the kept points are written back from slot 0 on, over the input.
  const ClipVertex in[] = {segment[0], segment[1]};
  const Fp distance0 = MathFp::dot(normal, in[0].V) - offset;
  const Fp distance1 = MathFp::dot(normal, in[1].V) - offset;
  int count = 0;
  if (distance0 <= Fp()) segment[count++] = in[0];
  if (distance1 <= Fp()) segment[count++] = in[1];
  // Only ends on strictly opposite sides give a negative product, and then just one of them was
  // kept, so there are never more than two points. With distances -1 and 3 the part is -1 / -4 =
  // 0.25, a quarter of the way from the first end. The new point is named after the corner whose
  // side line cut it.
  if (distance0 * distance1 < Fp()) {
    const Fp part = distance0 / (distance0 - distance1);
    segment[count++] = {in[0].V + part * (in[1].V - in[0].V),
                        {static_cast<uint8_t>(vertexOfA), in[0].Id.IndexB, ContactId::Vertex, ContactId::Face}};
  }
  return count == 2;
}

// A very short edge comes back as it is, because dividing by its length would fail or blow up.
Fp2 DirectionOf(Fp2 edge) {
  const Fp length = MathFp::length(edge);
  return length < Settings::Epsilon ? edge : Fp(1) / length * edge;
}

// How far two upright boxes stand apart along each axis.
Fp2 Gap(const PolygonShape& a, Fp2 positionA, const PolygonShape& b, Fp2 positionB) {
  // Negative where they overlap: with half extents of 1 each and centres 1.5 apart along x, the x
  // gap is -0.5.
  return MathFp::abs(positionA - positionB) - (a.HalfExtents() + b.HalfExtents());
}

}  // namespace

// Picks the edge with the greatest separation as reference, takes the facing edge of the other
// box, clips it to the sides of the reference edge and keeps what isn't in front of it. Each early
// return leaves PointCount at 0.
template <class Transform>
Manifold BasicCollisionUtils<Transform>::CollidePolygons(const PolygonShape& shapeA, const Transform& transformA,
                                                         const PolygonShape& shapeB, const Transform& transformB) {
  if constexpr (std::is_same_v<Transform, B2Transform>) {
    // Most boxes are not turned.
    if (transformA.Rotation.IsNone() && transformB.Rotation.IsNone()) {
      return CollisionUtilsNoRotation::CollidePolygons(shapeA, {transformA.Position}, shapeB, {transformB.Position});
    }
  }
  const Placed<Transform> a{shapeA, transformA}, b{shapeB, transformB};
  Manifold result;
  // Either box may own the edge that separates them, so both are asked. A distance of exactly 0
  // goes on, since touching counts.
  const Separation separationA = FindMaxSeparation(a, b);
  if (separationA.distance > Fp()) return result;
  const Separation separationB = FindMaxSeparation(b, a);
  if (separationB.distance > Fp()) return result;

  // The reference edge is one of A unless B's is clearly better, so that it doesn't flicker.
  const bool isOfB = separationB.distance > separationA.distance + Fp::Point1 * Settings::LinearSlop;
  const Placed<Transform>&reference = isOfB ? b : a, &incident = isOfB ? a : b;
  const int edge = isOfB ? separationB.edge : separationA.edge, nextEdge = (edge + 1) % PolygonShape::Count;

  const int facing =
      FindIncidentEdge(incident, reference.transform.Rotation * PolygonShape::Normals[static_cast<size_t>(edge)]);
  ClipVertex segment[2];
  // Here IndexA is the reference edge and IndexB a corner of the other box, even when the
  // reference is B. The ids are swapped at the end.
  for (int i = 0; i < 2; ++i) {
    const int corner = (facing + i) % PolygonShape::Count;
    segment[i] = {incident.Vertex(corner),
                  {static_cast<uint8_t>(edge), static_cast<uint8_t>(corner), ContactId::Face, ContactId::Vertex}};
  }

  const Fp2 localTangent = DirectionOf(reference.Local(nextEdge) - reference.Local(edge));
  // Corners run counter-clockwise, so a quarter turn clockwise points outwards: the bottom edge's
  // (1, 0) gives (0, -1).
  const Fp2 tangent = reference.transform.Rotation * localTangent, normal = {tangent.y, -tangent.x};
  const Fp2 start = reference.Vertex(edge), end = reference.Vertex(nextEdge);
  if (!ClipSegmentToLine(segment, -tangent, -MathFp::dot(tangent, start), edge)) return result;
  if (!ClipSegmentToLine(segment, tangent, MathFp::dot(tangent, end), nextEdge)) return result;

  result.Type = isOfB ? ManifoldType::FaceB : ManifoldType::FaceA;
  result.LocalNormal = {localTangent.y, -localTangent.x};
  result.LocalPoint = Fp::Point5 * (reference.Local(edge) + reference.Local(nextEdge));
  const Fp front = MathFp::dot(normal, start);
  for (const ClipVertex& point : segment) {
    // A clipped end may still lie in front of the edge, so one point can remain of two.
    if (MathFp::dot(normal, point.V) - front > Fp()) continue;
    const ContactId id = point.Id;
    result.Points[result.PointCount++] = {
        incident.transform.Inverse(point.V), {}, {}, isOfB ? ContactId{id.IndexB, id.IndexA, id.TypeB, id.TypeA} : id};
  }
  return result;
}

template <class Transform>
bool BasicCollisionUtils<Transform>::TestOverlap(const PolygonShape& a, const Transform& transformA, const PolygonShape& b,
                                                 const Transform& transformB) {
  if constexpr (std::is_same_v<Transform, B2Transform>) {
    if (transformA.Rotation.IsNone() && transformB.Rotation.IsNone()) {
      return CollisionUtilsNoRotation::TestOverlap(a, {transformA.Position}, b, {transformB.Position});
    }
  } else {
    // What is clear needs no search.
    const Fp2 gap = Gap(a, transformA.Position, b, transformB.Position);
    // Only gaps within Point01 of touching are left to the slower distance search, whose small
    // tolerance then decides.
    if (gap.x > Fp::Point01 || gap.y > Fp::Point01) return false;
    if (gap.x < -Fp::Point01 && gap.y < -Fp::Point01) return true;
  }
  SimplexCache cache;
  return BasicDistanceAlgorithm<Transform>::Distance(cache, {a, b, transformA, transformB}).Distance <
         10 * Settings::Epsilon;
}

// Without points nothing is written, and otherwise only the first PointCount entries are, so
// callers must go by the manifold's count.
template <class Transform> void BasicWorldManifold<Transform>::Initialize(const Manifold& manifold,
                                                                          const Transform& transformA,
                                                                          const Transform& transformB) {
  if (manifold.PointCount == 0) return;
  const bool isOfB = manifold.Type == ManifoldType::FaceB;
  const Transform &reference = isOfB ? transformB : transformA, &incident = isOfB ? transformA : transformB;
  Normal = reference.Rotation * manifold.LocalNormal;
  const Fp2 plane = reference * manifold.LocalPoint;
  for (int i = 0; i < manifold.PointCount; ++i) {
    const Fp2 corner = incident * manifold.Points[i].LocalPoint;
    // Drops the corner onto the line of the edge. With the edge at x = 1, normal (1, 0) and the
    // corner at x = 0.5, this gives x = 1, the contact point is at 0.75 and the separation is
    // -0.5: negative means overlap.
    const Fp2 onEdge = corner + -MathFp::dot(corner - plane, Normal) * Normal;
    Points[i] = Fp::Point5 * (onEdge + corner);
    Separations[i] = MathFp::dot(corner - onEdge, Normal);
  }
  // Only after the loop, which needs the normal to point out of the reference box.
  if (isOfB) Normal = -Normal;
}

// The templates are defined in this source file, so other files can link only to the kinds
// instantiated here.
template struct BasicCollisionUtils<B2Transform>;
template struct BasicCollisionUtils<B2TransformNoRotation>;
template struct BasicWorldManifold<B2Transform>;
template struct BasicWorldManifold<B2TransformNoRotation>;

}  // namespace zarn::Corvex::Collision::Collider
