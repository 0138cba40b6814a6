/*
 * Casts a moving box against a single body and reports the first contact. The sweep runs first,
 * with the body as its fixed shape. Its other outcomes, such as touching at the start or passing
 * by, go on to a manifold at the start position, which tells an overlap from a miss.
 */
#include "fixed/world/box_cast.h"

#include "fixed/world/distance.h"
#include "fixed/world/manifold.h"

namespace zarn::Corvex {
namespace {

// Against the motion, along the axis that it mostly follows. This stands in for the normals of corners.
Fp2 AxisNormal(Fp2 direction) {
  // The y axis has to lead by more than 0.1: (0.6, 0.8) gives (0, -1), while an even diagonal
  // falls to x and gives (-1, 0).
  if (MathFp::abs(direction.y) - MathFp::abs(direction.x) > Fp::Point1) return {0, direction.y > Fp() ? -1 : 1};
  return {direction.x > Fp() ? -1 : 1, 0};
}

// Corners of a turned body are looked for where they would be if it stood upright. All clients do so.
bool IsCorner(const Body& body, Fp2 point) {
  const auto& vertices = body.Shape().Vertices();
  const Fp2 local = point - body.GetB2Transform().Position;
  return std::any_of(vertices.begin(), vertices.end(), [local](Fp2 vertex) {
    const Fp2 difference = MathFp::abs(vertex - local);
    return difference.x < Fp::Point01 && difference.y < Fp::Point01;
  });
}

template <class Algorithm, class Transform> bool Sweep(ShapeCastOutput& output, const Transform& place,
                                                       const Transform& start, const PolygonShape& box, const Body& body,
                                                       Fp2 way) {
  return Algorithm::ShapeCast(output, {body.Shape(), box, place, start, way}) == Algorithm::Hit;
}

}  // namespace

std::optional<BoxCastHit> CastBox(const PolygonShape& box, const B2Transform& start, Fp2 direction, Fp distance,
                                  const Body& body) {
  const B2Transform& place = body.GetB2Transform();
  const Fp2 way = direction * distance;
  ShapeCastOutput output;
  const bool isHit = place.Rotation.IsNone() && start.Rotation.IsNone()
                         ? Sweep<DistanceAlgorithmNoRotation, B2TransformNoRotation>(output, {place.Position},
                                                                                     {start.Position}, box, body, way)
                         : Sweep<DistanceAlgorithm>(output, place, start, box, body, way);
  if (isHit) {
    const Fp2 normal = IsCorner(body, output.Point) ? AxisNormal(direction) : output.Normal;
    // Lambda is a share of the way: with direction (1, 0), distance 10 and Lambda 0.3, Distance is
    // 3.
    return BoxCastHit{output.Iterations, MathFp::length(output.Lambda * way), output.Lambda, normal, output.Point};
  }

  // The box goes in first here, so the normal is negated below to point away from the body.
  const Manifold manifold = CollisionUtils::CollidePolygons(box, start, body.Shape(), place);
  if (manifold.PointCount == 0) return {};
  WorldManifold world;
  world.Initialize(manifold, start, place);
  const auto& [first, second] = world.Points;
  const Fp2 difference = MathFp::abs(first - second);
  // Two points within 0.01 on both axes count as one and get the axis normal, as a corner does.
  if (manifold.PointCount == 2 && (difference.x > Fp::Point01 || difference.y > Fp::Point01)) {
    return BoxCastHit{1, 0, 0, -world.Normal, Fp::Point5 * (first + second)};
  }
  return BoxCastHit{1, 0, 0, AxisNormal(direction), first};
}

}  // namespace zarn::Corvex
