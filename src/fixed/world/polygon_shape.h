#pragma once

#include <array>
#include <optional>

#include "fixed/world/aabb.h"
#include "fixed/world/transform.h"

namespace zarn::Corvex {
namespace Collision::Shapes {

struct RayCastOutput {
  Fp2 Normal;
  Fp Fraction;
};

// A box around the origin of its own frame. Nothing else collides in this system.
class PolygonShape {
 public:
  static constexpr int Count = 4;
  // Edge i runs from vertex i to the next one, counter-clockwise from the lower edge.
  static constexpr std::array<Fp2, Count> Normals = {Fp2(0, -1), Fp2(1, 0), Fp2(0, 1), Fp2(-1, 0)};
  // The product of a normal and a vector, without multiplying.
  static Fp AlongNormal(int edge, Fp2 v) {
    const Fp length = edge % 2 ? v.x : v.y;
    return edge == 1 || edge == 2 ? length : -length;
  }

  PolygonShape() = default;
  PolygonShape(Fp hx, Fp hy) { SetAsBox(hx, hy); }
  void SetAsBox(Fp hx, Fp hy);

  const std::array<Fp2, Count>& Vertices() const { return vertices; }
  Fp2 HalfExtents() const { return vertices[2]; }

  AABB ComputeAABB(const B2Transform& transform) const;
  bool TestPoint(const B2Transform& transform, Fp2 point) const;  // edges count
  // Where the segment enters; a segment that starts inside doesn't.
  std::optional<RayCastOutput> RayCast(const B2Transform& transform, Fp2 from, Fp2 to) const;
  // The vertex that lies furthest along a direction; of equal ones the first.
  int GetSupport(Fp2 direction) const;

 private:
  std::array<Fp2, Count> vertices;
};

inline int PolygonShape::GetSupport(Fp2 direction) const {
  const Fp left = vertices[0].x * direction.x, right = vertices[1].x * direction.x;
  const Fp below = vertices[0].y * direction.y, above = vertices[2].y * direction.y;
  const Fp reach[] = {left + below, right + below, right + above, left + above};
  int best = 0;
  for (int i = 1; i < Count; ++i) {
    if (reach[i] > reach[best]) best = i;
  }
  return best;
}

}  // namespace Collision::Shapes
using Collision::Shapes::PolygonShape;
}  // namespace zarn::Corvex
