/*
 * Moves the content by drag, wheel, scrollbar or leftover speed, and springs it back or holds it
 * at its ends. Measure brings view and content into one space, and WayBack derives from that how
 * far a move would leave the content beyond an end; dragging, wheel and gliding share this answer.
 * The pointer handlers move the content at once, while LateUpdate glides or samples the speed of a
 * drag, then updates the bars and raises the event if the measured frame has changed. OnDrag needs
 * the start points that OnBeginDrag stores.
 */
#include "engine/ui/controls/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "engine/core/frame_time.h"

namespace zarn {
namespace {

constexpr float stillness = 1;  // units a second: slower counts as standing

// How far content follows that is pulled over its end by `way`: less and less, and never by a whole view.
float Stretched(float way, float viewSize) {
  if (!(viewSize > 0)) return 0;
  // A pull of 100 in a view of 100 gives 1 - 1 / 1.55, so the content follows by about 35.
  const float followed = (1 - 1 / (std::abs(way) * 0.55f / viewSize + 1)) * viewSize;
  return way < 0 ? -followed : followed;
}

}  // namespace

ScrollView::Frame ScrollView::Measure() const {
  const Ptr<RectTransform> view = View();
  if (!view || !content) return {};
  const Matrix4x4 toView = view->worldToLocalMatrix();
  Vector2 min(INFINITY, INFINITY), max(-INFINITY, -INFINITY);
  for (Vector3 corner : content->GetWorldCorners()) {
    const Vector2 point = toView.MultiplyPoint(corner).XY();
    min = {std::min(min.x, point.x), std::min(min.y, point.y)};
    max = {std::max(max.x, point.x), std::max(max.y, point.y)};
  }
  return {view->rect(), {min, max - min}};
}

Vector2 ScrollView::WayBack(Vector2 move) const {
  Vector2 back;
  if (movementType == MovementType::Unrestricted || !content) return back;
  const Frame frame = Measure();
  for (int axis : {0, 1}) {
    if (!Scrolls(axis)) continue;
    float min = Along(frame.content.min() + move, axis), max = Along(frame.content.max() + move, axis);
    const float viewMin = Along(frame.view.min(), axis), viewMax = Along(frame.view.max(), axis);
    // Content that is smaller than the view counts as large as that; its pivot says where it stands in it.
    const float unused = (viewMax - viewMin) - (max - min);
    // Content of 60 in a view of 100 with pivot 1 gets the missing 40 added below it, so it rests
    // with its upper edge at the view's upper edge.
    if (unused > 0) {
      min -= unused * Along(content->pivot(), axis);
      max = min + (viewMax - viewMin);
    }
    if (max < viewMax) Along(back, axis) = viewMax - max;
    else if (min > viewMin) Along(back, axis) = viewMin - min;
  }
  return back;
}

void ScrollView::MoveContent(Vector2 move) {
  if (!horizontal) move.x = 0;
  if (!vertical) move.y = 0;
  if (content && (move.x != 0 || move.y != 0)) content->SetAnchoredPosition(content->anchoredPosition() + move);
}

Vector2 ScrollView::normalizedPosition() const {
  const Frame frame = Measure();
  Vector2 position;
  for (int axis : {0, 1}) {
    const float hidden = Along(frame.content.size() - frame.view.size(), axis);
    // Content of 300 that begins 50 below a view of 100 gives 50 / 200 = 0.25. Content pulled over
    // an end gives a value outside 0 to 1.
    if (hidden > 0) Along(position, axis) = Along(frame.view.min() - frame.content.min(), axis) / hidden;
  }
  return position;
}

void ScrollView::SetNormalizedPosition(Vector2 position) {
  if (!content) return;
  const Frame frame = Measure();
  Vector2 move;
  for (int axis : {0, 1}) {
    const float hidden = std::max(0.0f, Along(frame.content.size() - frame.view.size(), axis));
    const float wanted = Along(frame.view.min(), axis) - Along(position, axis) * hidden;
    Along(move, axis) = wanted - Along(frame.content.min(), axis);
    // Leftover speed would carry the content away from the place just set.
    if (hidden > 0) Along(velocity, axis) = 0;
    else Along(move, axis) = 0;
  }
  content->SetAnchoredPosition(content->anchoredPosition() + move);
}

// What the user does

void ScrollView::OnInitPotentialDrag(PointerEvent& event) {
  if (event.button == PointerButton::Left) StopMovement();
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
  if (event.button != PointerButton::Left || !isActiveAndEnabled() || !content) return;
  const std::optional<Vector2> point = View()->ScreenToLocal(event.position, event.pressCamera());
  if (!point) return;
  isDragging = true;
  dragStart = *point;
  contentAtStart = content->anchoredPosition();
}

void ScrollView::OnDrag(PointerEvent& event) {
  if (!isDragging || event.button != PointerButton::Left || !content) return;
  const std::optional<Vector2> point = View()->ScreenToLocal(event.position, event.pressCamera());
  if (!point) return;
  // Reckoned from the start of the drag, not from the last event, so neither the elastic pull nor
  // the clamping adds up over many events.
  Vector2 move = contentAtStart + (*point - dragStart) - content->anchoredPosition();
  const Vector2 back = WayBack(move);
  move += back;
  // The move now ends exactly where the content meets its end; taking off the stretched part of
  // the way back leaves it pulled over a little.
  if (movementType == MovementType::Elastic) {
    const Vector2 viewSize = View()->rect().size();
    move += {-Stretched(back.x, viewSize.x), -Stretched(back.y, viewSize.y)};
  }
  MoveContent(move);
}

void ScrollView::OnEndDrag(PointerEvent& event) {
  if (event.button == PointerButton::Left) isDragging = false;
}

void ScrollView::OnScroll(PointerEvent& event) {
  Vector2 turned(event.scrollDelta.x, -event.scrollDelta.y);
  // A wheel that turns one way also moves a view that scrolls only the other way.
  if (!horizontal && turned.y == 0) turned.y = turned.x;
  if (!vertical && turned.x == 0) turned.x = turned.y;
  const Vector2 move = turned * scrollSensitivity;
  MoveContent(movementType == MovementType::Clamped ? move + WayBack(move) : move);
}

// What it does by itself

void ScrollView::LateUpdate() {
  if (!content) return;
  const float seconds = FrameTime::unscaledDeltaTime;
  if (!isDragging) {
    Glide(seconds);
  } else if (inertia && seconds > 0) {
    const Vector2 latest = (content->anchoredPosition() - contentBefore) / seconds;
    // At 0.02 seconds a frame the velocity takes over a fifth of the difference, which evens out a
    // jerky hand; the limit of 1 keeps long frames from overshooting.
    velocity += (latest - velocity) * std::min(1.0f, seconds * 10);
  }
  contentBefore = content->anchoredPosition();

  const Frame now = Measure();
  if (now == shown) return;
  // Stored before the handlers run: if they move the content, it differs from this and is reported
  // in the next frame.
  shown = now;
  ShowScrollbars(now);
  RaiseWired(wiredValueChanged, onValueChanged, normalizedPosition());
}

void ScrollView::Glide(float seconds) {
  const Vector2 back = WayBack({});
  if (back.x == 0 && back.y == 0 && velocity.x == 0 && velocity.y == 0) return;
  Vector2 move;
  for (int axis : {0, 1}) GlideAlong(axis, Along(back, axis), seconds, move);
  if (movementType == MovementType::Clamped) move += WayBack(move);
  MoveContent(move);
}

void ScrollView::GlideAlong(int axis, float wayBack, float seconds, Vector2& move) {
  float& speed = Along(velocity, axis);
  if (movementType == MovementType::Elastic && wayBack != 0) {
    // A critically damped spring that rests at the end.
    const float rate = 2 / std::max(elasticity, 0.001f);
    const float decay = std::exp(-rate * seconds);
    const float push = speed - rate * wayBack;
    // With elasticity 0.1 the rate is 20: content 10 from its end and at rest has about 7.4 left
    // after 0.05 seconds. The formula is exact for a step of any length, so the frame rate doesn't
    // change the curve.
    const float left = (wayBack - push * seconds) * decay;
    speed = (speed - rate * push * seconds) * decay;
    // The curve only nears the end, so the last hundredth is skipped and the speed cleared.
    const bool isThere = std::abs(left) < 0.01f;
    Along(move, axis) = isThere ? wayBack : wayBack - left;
    if (isThere) speed = 0;
  } else if (inertia) {
    // A power of the time, so two short frames slow it as much as one long one: at 0.135, a speed
    // of 1000 becomes about 367 after half a second.
    speed *= std::pow(decelerationRate, seconds);
    if (std::abs(speed) < stillness) speed = 0;
    Along(move, axis) = speed * seconds;
  } else {
    speed = 0;
  }
}

void ScrollView::ShowScrollbars(const Frame& frame) {
  const Vector2 position = normalizedPosition();
  for (int axis : {0, 1}) {
    const Ptr<Scrollbar> bar = axis == 0 ? horizontalScrollbar : verticalScrollbar;
    if (!bar) continue;
    const float whole = Along(frame.content.size(), axis);
    bar->SetSize(whole > 0 ? Along(frame.view.size(), axis) / whole : 1);
    // Without notice, or the bar would call FollowScrollbar and move the content it has just been
    // fitted to.
    bar->SetValueWithoutNotify(Along(position, axis));
  }
}

void ScrollView::FollowScrollbar(int axis, float value) {
  Vector2 position = normalizedPosition();
  Along(position, axis) = value;
  SetNormalizedPosition(position);
}

void ScrollView::OnEnable() {
  if (horizontalScrollbar) horizontalScrollbar->onValueChanged.Add({this, &ScrollView::FollowHorizontalBar});
  if (verticalScrollbar) verticalScrollbar->onValueChanged.Add({this, &ScrollView::FollowVerticalBar});
}

void ScrollView::OnDisable() {
  if (horizontalScrollbar) horizontalScrollbar->onValueChanged.Remove({this, &ScrollView::FollowHorizontalBar});
  if (verticalScrollbar) verticalScrollbar->onValueChanged.Remove({this, &ScrollView::FollowVerticalBar});
  isDragging = false;
  StopMovement();
}

}  // namespace zarn
