/*
 * Reports to Space when a collider is enabled, disabled, changed or destroyed, and answers
 * questions about its shape from a box that it asks PlaceOf for in each call.
 */
#include "engine/physics2d/collider2d.h"

#include <utility>

#include "engine/physics2d/space.h"
#include "fixed/world/manifold.h"

namespace zarn {

Collider2D::~Collider2D() { Space::Get().Forget(*this); }

void Collider2D::OnEnable() { Space::Get().Enter(*this); }
void Collider2D::OnDisable() { Space::Get().Leave(*this); }

void Collider2D::MarkChanged() {
  // The exchange reports a collider once for as long as the flag is set, however often it moves.
  // Since isFound is tested first, one that queries don't find leaves the flag alone.
  if (isFound && !std::exchange(isChanged, true)) Space::Get().AddChanged(*this);
}

void Collider2D::SetOffset(Vector2 offset) {
  ownOffset = offset;
  MarkChanged();
}

void Collider2D::SetSize(Vector2 size) {
  ownSize = size;
  MarkChanged();
}

Bounds Collider2D::bounds() const {
  const PlacedBox box = PlaceOf(*this);
  const Corvex::AABB around = box.shape.ComputeAABB(box.transform);
  return {Vector3(ToFloat(box.transform.Position), transform().position().z),
          ToFloat(around.UpperBound - around.LowerBound)};
}

bool Collider2D::OverlapPoint(Vector2 point) const {
  const PlacedBox box = PlaceOf(*this);
  return box.shape.TestPoint(box.transform, ToFixed(point));
}

Vector2 Collider2D::ClosestPoint(Vector2 point) const {
  const PlacedBox box = PlaceOf(*this);
  const Fp2 extents = box.shape.HalfExtents();
  const Fp2 local = box.transform.Inverse(ToFixed(point));
  // With extents (1, 1), local (3, 0.5) becomes (1, 0.5). A point inside is returned as it came,
  // without the rounding of a trip through fixed point.
  const Fp2 closest = MathFp::clamp(local, -extents, extents);
  return closest == local ? point : ToFloat(box.transform * closest);
}

bool Collider2D::IsTouching(Ptr<Collider2D> other) const {
  const PlacedBox box = PlaceOf(*this), otherBox = PlaceOf(*other);
  return Corvex::CollisionUtils::TestOverlap(box.shape, box.transform, otherBox.shape, otherBox.transform);
}

}  // namespace zarn
