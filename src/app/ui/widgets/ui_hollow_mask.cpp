#include "app/ui/widgets/ui_hollow_mask.h"

namespace zarn::Moxa::UI {
namespace {

bool IsNearlySame(Vector3 a, Vector3 b) {
  const Vector3 way = a - b;
  return way.x * way.x + way.y * way.y + way.z * way.z < 9.9999994e-11f;
}

}  // namespace

void UIHollowMask::SetTarget(Ptr<RectTransform> target) {
  _target = target;
  Refresh();
}

void UIHollowMask::OnEnable() {
  Graphic::OnEnable();
  Refresh();
}

void UIHollowMask::Refresh() {
  if (!_target) return _SetTarget({}, {});
  const Bounds hole = _target->GetBoundsIn(transform());
  _SetTarget(hole.min(), hole.max());
}

void UIHollowMask::_SetTarget(Vector3 min, Vector3 max) {
  if (IsNearlySame(min, _targetMin) && IsNearlySame(max, _targetMax)) return;
  _targetMin = min;
  _targetMax = max;
  SetAllDirty();
}

void UIHollowMask::PopulateMesh(MeshBuilder& mesh) {
  if (IsNearlySame(_targetMin, {}) && IsNearlySame(_targetMax, {})) return Graphic::PopulateMesh(mesh);
  mesh.Clear();
  const Rect own = rectTransform().rect();
  const auto addCorners = [&](Vector2 min, Vector2 max) {
    for (const Vector2 corner : {Vector2(min.x, max.y), max, Vector2(max.x, min.y), min}) {
      mesh.AddVert(Vector3(corner, 0), Color32(color()), Vector4());
    }
  };
  addCorners(own.min(), own.max());
  addCorners(_targetMin.XY(), _targetMax.XY());
  constexpr int frame[][3] = {{4, 0, 1}, {4, 1, 5}, {5, 1, 2}, {5, 2, 6}, {6, 2, 3}, {6, 3, 7}, {7, 3, 0}, {7, 0, 4}};
  for (const auto& [a, b, c] : frame) mesh.AddTriangle(a, b, c);
}

bool UIHollowMask::IsRaycastLocationValid(Vector2 screenPoint, Ptr<Camera> camera) const {
  return !_target || !_target->ContainsScreenPoint(screenPoint, camera);
}

}  // namespace zarn::Moxa::UI
