#pragma once

#include "engine/ui/events/event_handlers.h"
#include "engine/ui/graphics/graphic.h"

namespace zarn::Moxa::UI {

// Covers everything but a hole around its target, and lets pointers through there only.
class UIHollowMask : public Graphic, public IRaycastFilter {
 public:
  float CornerRadius = 0;  // of the hole

  void SetTarget(Ptr<RectTransform> target);
  void Refresh();  // after the target has moved
  void _SetTarget(Vector3 min, Vector3 max);

  HIDDEN void OnEnable() override;
  HIDDEN void PopulateMesh(MeshBuilder& mesh) override;
  HIDDEN bool IsRaycastLocationValid(Vector2 screenPoint, Ptr<Camera> camera) const override;

 private:
  Ptr<RectTransform> _target;
  Vector3 _targetMin, _targetMax;  // both zero: no hole
};

}  // namespace zarn::Moxa::UI
