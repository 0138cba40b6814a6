/*
 * Turns a finger's place on a stick or a d-pad into a direction and draws it. A press or drag is
 * converted to local coordinates, passed through the dead zone axis by axis, and ends in Show,
 * which stores the value and updates the picture together. Both share the pressed flag: while it
 * is set, TrySyncDirection refuses directions from elsewhere, and release and disabling both clear
 * it through OnDisable.
 */
#include "app/hud/touch/direction_controls.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "app/ui/binding/optional_parts.h"

namespace zarn {
namespace {

// A dead zone below 1 lets a full push along an axis still get through. Two full axes have a
// length of about 1.41 and one has 1, so 1.1 tells them apart.
constexpr float largestDeadZone = 0.99f, diagonal = 1.1f;  // the length of a diagonal is above this

Vector2 Limited(Vector2 zone) { return {std::min(zone.x, largestDeadZone), std::min(zone.y, largestDeadZone)}; }

}  // namespace

float DegreesOf(Vector2 direction) { return std::atan2(direction.y, direction.x) * 180 / std::numbers::pi_v<float>; }

// ---- The stick

void VirtualStick::Awake() {
  rectTransform = RectOf(*this);
  if (rectTransform) initialPosition = rectTransform->anchoredPosition();
  Show({}, {});
}

void VirtualStick::SetDeadZone(Vector2 zone) { deadZone = Limited(zone); }

void VirtualStick::Show(Vector2 direction, Vector2 knob) {
  value = direction;
  if (pointer) pointer->SetLocalPosition(Vector3(knob * pointerRange, 0));
  const bool hasDirection = direction != Vector2();
  Parts::Show(arrow, hasDirection);
  if (hasDirection && arrow) arrow->transform().SetLocalEulerAngles({0, 0, DegreesOf(direction)});
}

void VirtualStick::OnPointerDown(PointerEvent& event) {
  pressed = true;
  // A fixed stick reacts to the press itself. A free one moves under the finger first, and its
  // value stays as it was until a drag.
  if (fixedOrigin) return OnDrag(event);
  const Ptr<RectTransform> parent = rectTransform ? rectTransform->parentRect() : nullptr;
  const auto place = parent ? parent->ScreenToWorld(event.pressPosition, event.pressCamera()) : std::nullopt;
  if (!place) return;
  rectTransform->SetPosition(*place);
  OnPositionChanged.Raise();
}

void VirtualStick::OnDrag(PointerEvent& event) {
  const auto point = rectTransform ? rectTransform->ScreenToLocal(event.position, event.pressCamera()) : std::nullopt;
  if (!point) return;
  // With a range of 50, a finger at (30, 40) is 50 away and gives a push of 1 and a knob at (0.6,
  // 0.8); farther out the push stays 1. The floor of 1 prevents division by zero.
  const float push = std::min(point->Magnitude() / std::max(pointerRange, 1.0f), 1.0f);
  Vector2 knob = point->Normalized() * push;
  if (!enableAxisX) knob.x = 0;
  if (!enableAxisY) knob.y = 0;
  const Vector2 zone = DeadZone();
  const auto output = [this](float axis, float dead) {
    // An axis past its dead zone keeps its full value and is not rescaled: with 0.2, a push of 0.2
    // gives 0 and 0.3 gives 0.3. The knob is drawn from the raw push either way.
    if (std::abs(axis) <= std::abs(dead)) return 0.0f;
    return analog ? axis : std::copysign(1.0f, axis);
  };
  Show({output(knob.x, zone.x), output(knob.y, zone.y)}, knob);
}

void VirtualStick::OnPointerUp(PointerEvent&) { OnDisable(); }

void VirtualStick::OnDisable() {
  // Disabling can follow a release, so the flag makes the reset and OnPositionRestored happen once
  // per press.
  if (!std::exchange(pressed, false)) return;
  Show({}, {});
  if (fixedOrigin || !rectTransform) return;
  rectTransform->SetAnchoredPosition(initialPosition);
  OnPositionRestored.Raise();
}

bool VirtualStick::TrySyncDirection(Vector2 direction) {
  if (pressed) return false;
  if (value != direction) Show(direction, direction);
  return true;
}

// ---- The d-pad

void VirtualDPad::Awake() {
  rectTransform = RectOf(*this);
  SetSkin("");
  Show({});
}

void VirtualDPad::SetDeadZone(Vector2 zone) { deadZone = Limited(zone); }

void VirtualDPad::SetMode(OutputMode next) {
  if (next == mode) return;
  mode = next;
  // The held direction is filtered again, so a diagonal vanishes at once on a change to FourWay.
  Show(Allowed(value));
}

Vector2 VirtualDPad::Allowed(Vector2 direction) const {
  // In FourWay a diagonal gives no direction at all, rather than the stronger of its axes.
  return mode == OutputMode::FourWay && direction.Magnitude() > diagonal ? Vector2() : direction;
}

void VirtualDPad::Show(Vector2 direction) {
  value = direction;
  for (const auto& pattern : patterns) {
    if (pattern) pattern->UpdateUI(direction);
  }
}

void VirtualDPad::OnPointerDown(PointerEvent& event) {
  pressed = true;
  OnDrag(event);
}

void VirtualDPad::OnDrag(PointerEvent& event) {
  const auto point = rectTransform ? rectTransform->ScreenToLocal(event.position, event.pressCamera()) : std::nullopt;
  if (!point) return;
  const auto output = [this](float place, float dead) {
    // Distance from the middle counts, not push: a dead zone of 0.5 with a range of 50 ends at 25,
    // and beyond it the axis is -1 or 1 however far the finger goes.
    return std::abs(dead * deadZoneRange) >= std::abs(place) ? 0 : std::copysign(1.0f, place);
  };
  Show(Allowed({output(point->x, deadZone.x), output(point->y, deadZone.y)}));
}

void VirtualDPad::OnPointerUp(PointerEvent&) { OnDisable(); }

void VirtualDPad::OnDisable() {
  if (std::exchange(pressed, false)) Show({});
}

bool VirtualDPad::TrySyncDirection(Vector2 direction) {
  if (pressed) return false;
  if (value != direction) Show(direction);
  return true;
}

void VirtualDPad::SetSkin(const std::string& name) {
  const std::string shown = name.empty() ? "Default" : "Skinned";
  for (const auto& pattern : patterns) {
    if (!pattern) continue;
    Parts::Show(pattern, pattern->name() == shown);
    pattern->SetSkin(name);
  }
}

void VirtualDPadPattern::UpdateUI(Vector2 direction) {
  const auto show = [](const Ptr<GameObject>& mark, float axis) {
    Parts::Show(mark, axis != 0);
    if (!mark) return;
    const Vector3 scale = mark->transform().localScale();
    // One picture serves both ways of an axis, mirrored through its y scale when the axis is
    // negative.
    mark->transform().SetLocalScale({scale.x, axis >= 0 ? 1.0f : -1.0f, scale.z});
  };
  show(highlightHorizontal, direction.x);
  show(highlightVertical, direction.y);
  const bool isDiagonal = direction.Magnitude() > diagonal;
  Parts::Show(highlightDiagonal, isDiagonal);
  constexpr float upLeft = 135;  // as it is drawn
  // Up left (135) needs no turn; up right (45) is turned by -90.
  if (isDiagonal && highlightDiagonal)
    highlightDiagonal->transform().SetLocalEulerAngles({0, 0, DegreesOf(direction) - upLeft});
}

void VirtualDPadPattern::SetSkin(const std::string& name) {
  for (const auto& skin : skins) Parts::Show(skin, skin && skin->name() == name);
}

}  // namespace zarn
