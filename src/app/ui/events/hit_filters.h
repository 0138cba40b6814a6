/*
 * Two raycast filters that look up a collider on their own object once, keep it, and ask it about
 * each screen point.
 */
#pragma once

#include "engine/gfx/mesh_collider.h"
#include "engine/physics2d/collider2d.h"
#include "engine/ui/events/event_handlers.h"
#include "engine/ui/rect_transform.h"

// Let pointers reach an object only where its collider is.
namespace zarn::Moxa::UI {

class MeshColliderRaycastFilter : public Component, public IRaycastFilter {
 public:
  // Points are refused until this has run, since the collider is still null.
  HIDDEN void Start() override { m_collider = GetComponent<MeshCollider>(); }
  HIDDEN bool IsRaycastLocationValid(Vector2 screenPoint, Ptr<Camera> camera) const override;

 private:
  Ptr<MeshCollider> m_collider;
};

class Collider2DRaycastFilter : public Component, public IRaycastFilter {
 public:
  HIDDEN void Awake() override;
  HIDDEN bool IsRaycastLocationValid(Vector2 screenPoint, Ptr<Camera> camera) const override;

 private:
  Ptr<Collider2D> m_collider;
  // Turns the screen point into a world position, which the 2D collider needs.
  Ptr<RectTransform> m_rectTransform;
};

}  // namespace zarn::Moxa::UI
