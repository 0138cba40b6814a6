#include "fixed/world/box_cast.h"

#include "fixed/world/manifold.h"

namespace zarn::Corvex {
namespace {

using Collision::ShapeCastOutput;

constexpr Fp cornerSize = Fp::Point01;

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

std::optional<ShapeCastOutput> CastBox(const PolygonShape& box, const B2Transform& start, Fp2 direction, Fp distance,
                                       const Body& body) {
  if (Touches(box, start, body.Shape(), body.GetB2Transform())) {
    const WorldManifold manifold = CollidePolygons(box, start, body.Shape(), body.GetB2Transform());
    const auto& [first, second] = manifold.Points;
    if (manifold.PointCount == 2 && !IsNear(first, second)) {
      return ShapeCastOutput{0, Fp::Point5 * (first + second), -manifold.Normal};
    }
    return ShapeCastOutput{0, first, AxisNormal(direction)};
  }
  auto result = ShapeCast(body.Shape(), body.GetB2Transform(), box, start, direction * distance);
  if (result && IsCorner(body, result->Point)) result->Normal = AxisNormal(direction);
  return result;
}

}  // namespace zarn::Corvex
