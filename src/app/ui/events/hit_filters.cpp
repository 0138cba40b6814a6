/*
 * Tests a screen point against a collider, by a ray in 3D or by a point in the world in 2D.
 * Without a collider every point is refused.
 */
#include "app/ui/events/hit_filters.h"

namespace zarn::Moxa::UI {

bool MeshColliderRaycastFilter::IsRaycastLocationValid(Vector2 screenPoint, Ptr<Camera> camera) const {
  return m_collider && m_collider->Raycast(RectTransform::ScreenRay(screenPoint, camera)).has_value();
}

void Collider2DRaycastFilter::Awake() {
  m_collider = GetComponent<Collider2D>();
  m_rectTransform = RectOf(*this);
}

bool Collider2DRaycastFilter::IsRaycastLocationValid(Vector2 screenPoint, Ptr<Camera> camera) const {
  // No place results if a component is missing or the point can't be projected; both count as a
  // miss.
  const auto place = m_collider && m_rectTransform ? m_rectTransform->ScreenToWorld(screenPoint, camera) : std::nullopt;
  return place && m_collider->OverlapPoint(place->XY());
}

}  // namespace zarn::Moxa::UI
