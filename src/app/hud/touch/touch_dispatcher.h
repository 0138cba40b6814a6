#pragma once

#include <optional>
#include <unordered_map>

#include "engine/core/list.h"
#include "engine/ui/events/event_handlers.h"

namespace zarn {

class Collider2D;

enum class TouchTargetType : int32_t { None = 0, Clickable = 1, Draggable = 2 };

// What a finger holds, from its press until it lifts.
class TouchData {
 public:
  TouchTargetType targetType = TouchTargetType::None;
  List<Ptr<GameObject>> targets;

  bool Take(const Ptr<GameObject>& target, TouchTargetType type);  // false when it has it already
  bool HoldsAny() const;                                           // that still is there
  void Reset() { *this = {}; }
};

// Leads each finger to the controls below it, whose colliders tell where they are. A finger may slide from button to
// button, and a stick follows it everywhere.
class TouchDispatcher : public Component,
                        public IPointerDownHandler,
                        public IPointerUpHandler,
                        public IDragHandler,
                        public IRaycastFilter {
 public:
  float tolerance = 5;  // how far beside a control a press still counts, in units of the world

  HIDDEN bool IsRaycastLocationValid(Vector2 screenPoint, Ptr<Camera> camera) const override;
  HIDDEN bool UpdateTouch(PointerEvent& event, TouchData& data);  // whether it has found something new

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void TakeFingers();  // those that are down already go on with the controls as they are now

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override { TakeFingers(); }
  HIDDEN void OnDisable() override;

 private:
  std::optional<Vector2> PlaceOf(Vector2 screenPoint, const Ptr<Camera>& camera) const;
  Ptr<Collider2D> FindNearest(Vector2 place) const;

  List<Ptr<Collider2D>> colliders;  // those that are drawn last come first
  HIDDEN std::unordered_map<int32_t, TouchData> touchDataDict;
};

}  // namespace zarn
