/*
 * Draws a rectangle with a hole, rounded if wanted, where the target lies. Refresh measures the
 * target, _SetTarget stores the bounds and asks for a new mesh only if they changed, and
 * PopulateMesh builds it from them. The raycast test asks the target itself instead of the stored
 * bounds.
 */
#include "app/ui/widgets/ui_hollow_mask.h"

#include <array>
#include <cmath>
#include <numbers>

namespace zarn::Moxa::UI {
namespace {

bool IsNearlySame(Vector3 a, Vector3 b) {
  const Vector3 way = a - b;
  // Compares the squared distance, so points less than about 0.00001 apart count as the same.
  return way.x * way.x + way.y * way.y + way.z * way.z < 9.9999994e-11f;
}

// Clockwise from the upper left
std::array<Vector2, 4> CornersOf(Vector2 min, Vector2 max) {
  return {Vector2(min.x, max.y), max, Vector2(max.x, min.y), min};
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
  const auto add = [&](Vector2 place) { mesh.AddVert(Vector3(place, 0), Color32(color()), Vector4()); };
  // These become vertices 0 to 3; the points of the hole start at 4.
  for (const Vector2 corner : CornersOf(own.min(), own.max())) add(corner);

  // Around the hole, clockwise as the corners are
  constexpr float quarter = std::numbers::pi_v<float> / 2;
  const int steps = CornerRadius > 0 ? 6 : 0, points = steps + 1;
  const Vector2 inset(CornerRadius, CornerRadius);
  const auto centers = CornersOf(_targetMin.XY() + inset, _targetMax.XY() - inset);
  for (int corner = 0; corner < 4; ++corner) {
    for (int step = 0; step <= steps; ++step) {
      const float turn = steps > 0 ? static_cast<float>(step) / static_cast<float>(steps) : 0;
      // Corner 0 runs from 180 to 90 degrees, corner 1 from 90 to 0, and so on clockwise.
      const float angle = quarter * (2 - static_cast<float>(corner) - turn);
      add(centers[static_cast<size_t>(corner)] + Vector2(std::cos(angle), std::sin(angle)) * CornerRadius);
    }
  }
  // A fan joins each outer corner to its arc, and two triangles bridge to the next corner. With 6
  // steps, corner 0 has points 4 to 10 and the bridge is 10, 0, 1 and 10, 1, 11.
  for (int corner = 0; corner < 4; ++corner) {
    const int first = 4 + corner * points, last = first + steps, next = (corner + 1) % 4;
    for (int point = first; point < last; ++point) mesh.AddTriangle(point, corner, point + 1);
    mesh.AddTriangle(last, corner, next);
    mesh.AddTriangle(last, next, 4 + next * points);
  }
}

bool UIHollowMask::IsRaycastLocationValid(Vector2 screenPoint, Ptr<Camera> camera) const {
  return !_target || !_target->ContainsScreenPoint(screenPoint, camera);
}

}  // namespace zarn::Moxa::UI
