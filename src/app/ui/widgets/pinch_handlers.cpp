/*
 * Turns touches into movement and scale of a target. Both components remember the state at the
 * start of a gesture and derive place and scale from it, so rounding doesn't add up and a limited
 * value recovers once the fingers come back. The drag handler starts anew when the gesture
 * changes, and applies its bounds last. The other one scales around a fixed centre, by fingers or
 * by a timed zoom, and both ways lead to ApplyScale, which also keeps the parent covered.
 */
#include "app/ui/widgets/pinch_handlers.h"

#include <algorithm>

#include "app/ui/window/ui_manager.h"
#include "engine/core/frame_time.h"
#include "engine/gfx/camera.h"
#include "engine/input/touches.h"

namespace zarn::Moxa::UI {
namespace {

// Without a camera, the world is measured in pixels of the screen.
Ptr<Camera> CameraOfWindows() {
  const auto windows = UIManager::Instance();
  return windows ? windows->MainCamera() : nullptr;
}
Vector3 WorldToScreen(Vector3 point) {
  const Ptr<Camera> camera = CameraOfWindows();
  return camera ? camera->WorldToScreenPoint(point) : point;
}
Vector3 ScreenToWorld(Vector3 point) {
  const Ptr<Camera> camera = CameraOfWindows();
  return camera ? camera->ScreenToWorldPoint(point) : point;
}

// What brings the target back: into the area, or over all of it when it is larger.
float WayInto(float areaMin, float areaMax, float min, float max) {
  // In an area of 0 to 100, a target at -10 to 30 moves by 10, one at 80 to 120 by -20.
  if (max - min <= areaMax - areaMin) return min <= areaMin ? areaMin - min : std::min(areaMax - max, 0.0f);
  // Here a target at 10 to 210 moves by -10, and one at -150 to 50 by 50, which closes the gap.
  return min > areaMin ? areaMin - min : std::max(areaMax - max, 0.0f);
}

}  // namespace

void ScaleAndDragHandler::SetRestrictCorners(Vector2 bottomLeft, Vector2 upperRight) {
  RestrictLocalBottomLeft = bottomLeft;
  RestrictLocalUpperRight = upperRight;
}

void ScaleAndDragHandler::SetEnableDrag(bool enable) {
  m_enableDrag = enable;
  status = HandlerStatus::Stop;
}

void ScaleAndDragHandler::Begin(HandlerStatus gesture, Vector2 point) {
  status = gesture;
  m_originClickScreenPos = point;
  if (TargetMoveRect) m_originTargetScreenPos = WorldToScreen(TargetMoveRect->position());
  if (TargetScaleRect) m_originScale = TargetScaleRect->localScale().x;
}

void ScaleAndDragHandler::Update() {
  if (!m_enableDrag || (!TargetMoveRect && !TargetScaleRect)) return;
  const List<Plexin::Touch>& touches = Plexin::Touches::touches();
  if (touches.empty()) {
    status = HandlerStatus::Stop;
  } else if (touches.size() == 1) {
    const Vector2 point = touches[0].position;
    // Lifting one of two fingers starts anew here; with their old middle as the reference, the
    // target would jump.
    if (status != HandlerStatus::Dragging) return Begin(HandlerStatus::Dragging, point);
    DragTo(point);
    ApplyBounds();
  } else {
    const Vector2 a = touches[0].position, b = touches[1].position, middle = (a + b) * 0.5f;
    const float distance = (b - a).Magnitude();
    if (status != HandlerStatus::Scaling) {
      originDistance = distance;
      return Begin(HandlerStatus::Scaling, middle);
    }
    DragTo(middle);
    // Fingers that began at the same point give no ratio, so they only drag.
    if (originDistance > 0) Scale(distance / originDistance);
    ApplyBounds();
  }
}

void ScaleAndDragHandler::DragTo(Vector2 point) const {
  if (!TargetMoveRect) return;
  // A target at 100 whose finger went from 200 to 230 goes to 130.
  const Vector2 place = m_originTargetScreenPos.XY() + point - m_originClickScreenPos;
  const Vector3 world = ScreenToWorld({place.x, place.y, m_originTargetScreenPos.z});
  TargetMoveRect->SetPosition({world.x, world.y, TargetMoveRect->position().z});
}

void ScaleAndDragHandler::Scale(float portion) {
  if (!TargetScaleRect) return;
  // The change is added, not multiplied: from scale 2, fingers 1.5 times as far apart give 2.5 at
  // speed 1.
  float scale = (portion - 1) * ScaleSpeed + m_originScale;
  if (RestrictScaleRange) scale = scale < MinScale ? MinScale : std::min(scale, MaxScale);
  TargetScaleRect->SetLocalScale({scale, scale, scale});
  onScaleAction.Raise();
}

void ScaleAndDragHandler::ApplyBounds() const {
  if (RestrictBoundsType == RestrictType::RestrictMovement && TargetMoveRect) {
    const Vector2 a = RestrictLocalBottomLeft, b = RestrictLocalUpperRight;
    Vector3 place = TargetMoveRect->localPosition();
    // The two corners may come in either order.
    place.x = std::max(std::min(a.x, b.x), std::min(place.x, std::max(a.x, b.x)));
    place.y = std::max(std::min(a.y, b.y), std::min(place.y, std::max(a.y, b.y)));
    TargetMoveRect->SetLocalPosition(place);
  } else if (RestrictBoundsType == RestrictType::RestrictInRect && RestrictRect && TargetScaleRect) {
    // Read after Scale, as the corners depend on the new size. Corners 0 and 2 serve as the lower
    // and upper ends.
    const List<Vector3> area = RestrictRect->GetWorldCorners(), own = TargetScaleRect->GetWorldCorners();
    const Vector3 way(WayInto(area[0].x, area[2].x, own[0].x, own[2].x), WayInto(area[0].y, area[2].y, own[0].y, own[2].y),
                      0);
    TargetScaleRect->SetPosition(TargetScaleRect->position() + way);
  }
}

// Around the fingers

void ScaleEventHandler::Start() {
  m_scaleOn = false;
  if (!Parent || !Target || !RectOf(*Target)) return;
  const Vector2 size = Parent->rect().size(), middle = Parent->position().XY();
  m_parentMin = middle - size * 0.5f;
  m_parentMax = middle + size * 0.5f;
  m_childSize = RectOf(*Target)->rect().size();
  LimitScaleRange = true;
  for (int axis : {0, 1}) {
    // A parent 800 wide and a target 400 wide raise MinScale to 2, below which the target wouldn't
    // cover the parent.
    if (Along(m_childSize, axis) > 0) MinScale = std::max(MinScale, Along(size, axis) / Along(m_childSize, axis));
  }
}

void ScaleEventHandler::OnDisable() { m_scaleOn = m_simulating = false; }

void ScaleEventHandler::Update() {
  if (!Target) return;
  if (m_simulating) Simulate();
  else Pinch();
}

void ScaleEventHandler::Begin(Vector3 center) {
  m_oriTargetPos = Target->position();
  m_oriScale = Target->localScale().x;
  m_posToTouchCenter = center;
}

void ScaleEventHandler::Pinch() {
  const List<Plexin::Touch>& touches = Plexin::Touches::touches();
  if (touches.size() < 2) {
    if (std::exchange(m_scaleOn, false)) OnScaleEnd.Raise();
    return;
  }
  // While a pinch lasts, the depth of its start is kept, so distances are compared on one plane.
  const float depth = WorldToScreen(m_scaleOn ? m_oriTargetPos : Target->position()).z;
  const auto toWorld = [&](Vector2 point) { return ScreenToWorld({point.x, point.y, depth}); };
  const Vector3 a = toWorld(touches[0].position), b = toWorld(touches[1].position);
  const float distance = (b - a).Magnitude();
  if (!std::exchange(m_scaleOn, true)) {
    Begin((a + b) * 0.5f);
    startDistance = distance;
    OnScaleStart.Raise();
  }
  // A listener of OnScaleStart may have cleared the target.
  if (!(startDistance > 0) || !Target) return;
  float scale = m_oriScale + (distance / startDistance - 1) * ScaleSpeed;
  if (LimitScaleRange && scale < MinScale) {
    OnScaleReachLimit.Raise();
    scale = MinScale;
  }
  if (LimitScaleRange && scale > MaxScale) {
    OnScaleReachLimit.Raise();
    scale = MaxScale;
  }
  ApplyScale(scale);
}

void ScaleEventHandler::SimulateScale(Vector3 center, float scale, float duration) {
  if (m_simulating || !Target) return;
  Begin(center);
  m_simuFrom = m_oriScale;
  // Limited here even where LimitScaleRange is off.
  m_simuTo = std::min(MaxScale, std::max(scale, MinScale));
  m_simuDuration = duration;
  m_simuPass = 0;
  m_simulating = true;
  OnScaleStart.Raise();
}

void ScaleEventHandler::Simulate() {
  const float time = m_simuDuration > 0 ? std::min(1.0f, m_simuPass / m_simuDuration) : 1;
  const AnimationCurve& curve = m_simuFrom < m_simuTo ? SimulateEnlarge : SimulateLessen;
  // Curves that overshoot are cut off, so the scale stays between its two ends.
  const float part = std::max(0.0f, std::min(curve.Evaluate(time), 1.0f));
  ApplyScale(m_simuFrom + (m_simuTo - m_simuFrom) * part);
  // Only a time beyond the duration ends the zoom, so the end scale has been applied by then.
  if (m_simuPass > m_simuDuration) {
    m_simulating = false;
    OnScaleEnd.Raise();
  } else {
    m_simuPass += FrameTime::deltaTime;
  }
}

void ScaleEventHandler::ApplyScale(float scale) {
  if (!Target || m_oriScale == 0) return;
  Target->SetLocalScale({scale, scale, scale});
  const Vector2 start = m_oriTargetPos.XY();
  // Keeps the point at the centre in place: with the target at 0, the centre at 10 and a scale
  // from 1 to 2, the target goes to -10.
  Vector2 place = start - (m_posToTouchCenter.XY() - start) * ((scale - m_oriScale) / m_oriScale);
  if (Parent) {
    const Vector2 half = m_childSize * (0.5f * scale);
    for (int axis : {0, 1}) {
      // Positive values are gaps inside the parent. If it begins at 0, a target at 90 with a half
      // size of 80 leaves 10 and moves to 80. Both can't be positive while the target is at least
      // as large as the parent.
      const float low = Along(place - half - m_parentMin, axis), high = Along(m_parentMax - place - half, axis);
      if (low > 0) Along(place, axis) -= low;
      if (high > 0) Along(place, axis) += high;
    }
  }
  Target->SetPosition({place.x, place.y, m_oriTargetPos.z});
  OnScaling.Raise();
}

}  // namespace zarn::Moxa::UI
