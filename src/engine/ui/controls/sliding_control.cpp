/*
 * Turns presses, drags and keys into positions on a line, for either axis and either direction. A
 * press or drag goes through Follow to the derived class's SetPortion, a key goes to its MoveBy,
 * and the derived class places its rectangles with Stretch from Show.
 */
#include "engine/ui/controls/sliding_control.h"

namespace zarn {

void SlidingControl::SetDirection(Direction direction) {
  ownDirection = direction;
  Show();
}
void SlidingControl::SetHandleRect(Ptr<RectTransform> rect) {
  handle = rect;
  Show();
}

void SlidingControl::OnEnable() {
  Selectable::OnEnable();
  Show();
}

void SlidingControl::Stretch(const Ptr<RectTransform>& rect, float from, float to) const {
  if (!rect) return;
  Vector2 min(0, 0), max(1, 1);
  // Reversed, 0.2 to 0.5 becomes 0.5 to 0.8; the ends swap so that min stays below max.
  Along(min, Axis()) = IsReversed() ? 1 - to : from;
  Along(max, Axis()) = IsReversed() ? 1 - from : to;
  rect->SetAnchorMin(min);
  rect->SetAnchorMax(max);
}

void SlidingControl::OnPointerDown(PointerEvent& event) {
  Selectable::OnPointerDown(event);
  if (event.button != PointerButton::Left || !CanWork() || !handle) return;
  // Cleared first, so that a press beside the handle brings its middle under the pointer.
  grip = 0;
  // Taken at the handle, that stays under the finger; elsewhere it jumps there.
  if (handle->ContainsScreenPoint(event.position, event.pressCamera())) {
    const Vector2 point = handle->ScreenToLocal(event.position, event.pressCamera()).value_or(Vector2());
    grip = Along(point - handle->rect().center(), Axis());
  } else {
    Follow(event);
  }
}

void SlidingControl::OnDrag(PointerEvent& event) {
  if (event.button == PointerButton::Left && CanWork()) Follow(event);
}

void SlidingControl::Follow(const PointerEvent& event) {
  const Ptr<RectTransform> line = handle ? handle->parentRect() : nullptr;
  if (!line) return;
  const std::optional<Vector2> point = line->ScreenToLocal(event.position, event.pressCamera());
  const float length = Along(line->rect().size(), Axis());
  if (!point || !(length > 0)) return;
  const float middle = (Along(*point - line->rect().min(), Axis()) - grip) / length;
  const float handleLength = Along(handle->anchorMax() - handle->anchorMin(), Axis());
  // On a line of 200, a pointer at 120 without grip gives 0.6; a handle of 0.2 then begins at 0.5,
  // or at 0.3 if reversed.
  SetPortion((IsReversed() ? 1 - middle : middle) - handleLength / 2);
}

void SlidingControl::OnMove(MoveEvent& event) {
  const int axis = event.direction == MoveDirection::Left || event.direction == MoveDirection::Right ? 0 : 1;
  // A neighbour set for this direction wins over changing the value.
  if (!CanWork() || event.direction == MoveDirection::None || axis != Axis() || FindNeighbour(event.direction)) {
    return Selectable::OnMove(event);
  }
  const bool isForward = event.direction == MoveDirection::Right || event.direction == MoveDirection::Up;
  MoveBy(isForward != IsReversed() ? 1 : -1);
}

}  // namespace zarn
