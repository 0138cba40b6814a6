/*
 * Leads the press, drag and lift of each finger to the handlers that belong to the colliders below
 * it. A press collects its targets into the TouchData for the event's id, a drag may add more of
 * the same kind, and a lift tells the held ones and empties the record. Colliders are gathered
 * once in Awake, so UpdateTouch and FindNearest skip those that are gone or inactive by then.
 */
#include "app/hud/touch/touch_dispatcher.h"

#include <algorithm>

#include "engine/physics2d/collider2d.h"
#include "engine/ui/events/event_system.h"
#include "engine/ui/rect_transform.h"

namespace zarn {
namespace {

template <class T> Ptr<T> HandlerOf(const Ptr<GameObject>& target) {
  return target ? target->GetComponentInChildren<T>() : nullptr;
}

TouchTargetType KindOf(const Ptr<GameObject>& target) {
  // Dragging is asked for first, so a control that handles both presses and drags counts as
  // draggable.
  if (HandlerOf<IDragHandler>(target)) return TouchTargetType::Draggable;
  return HandlerOf<IPointerDownHandler>(target) ? TouchTargetType::Clickable : TouchTargetType::None;
}

// Handlers may change what the finger holds.
template <class T, class Call> void ForEach(const List<Ptr<GameObject>>& targets, const Call& call) {
  for (const Ptr<GameObject>& target : List<Ptr<GameObject>>(targets)) {
    if (const Ptr<T> handler = HandlerOf<T>(target)) call(*handler);
  }
}

}  // namespace

bool TouchData::Take(const Ptr<GameObject>& target, TouchTargetType type) {
  // A target already held leaves the type as it is, and the false result keeps UpdateTouch from
  // reporting something new.
  if (targets.Contains(target)) return false;
  targetType = type;
  targets.push_back(target);
  return true;
}

bool TouchData::HoldsAny() const {
  return std::ranges::any_of(targets, [](const Ptr<GameObject>& target) { return target && target->activeInHierarchy(); });
}

void TouchDispatcher::Awake() {
  for (const Ptr<Collider2D>& collider : GetComponentsInChildren<Collider2D>(true)) colliders.push_back(collider);
  // The order matters in UpdateTouch, where the first fitting collider sets the kind, and in
  // FindNearest, where it wins a tie.
  std::ranges::reverse(colliders);
}

void TouchDispatcher::OnDisable() {
  for (auto& [id, data] : touchDataDict) {
    // A lift is made up for each finger, so that no button stays pressed while the dispatcher is
    // off. The records are emptied but stay in the map, which keeps this loop valid.
    PointerEvent lifted;
    lifted.id = id;
    ForEach<IPointerUpHandler>(data.targets, [&](IPointerUpHandler& handler) { handler.OnPointerUp(lifted); });
    data.Reset();
  }
}

void TouchDispatcher::TakeFingers() {
  if (const auto events = EventSystem::Current()) events->AskForFingers(&gameObject());
}

std::optional<Vector2> TouchDispatcher::PlaceOf(Vector2 screenPoint, const Ptr<Camera>& camera) const {
  const Ptr<RectTransform> own = RectOf(*this);
  const auto place = own ? own->ScreenToWorld(screenPoint, camera) : std::nullopt;
  return place ? std::optional(place->XY()) : std::nullopt;
}

Ptr<Collider2D> TouchDispatcher::FindNearest(Vector2 place) const {
  Ptr<Collider2D> nearest;
  float least = tolerance;
  for (const Ptr<Collider2D>& collider : colliders) {
    if (!collider || !collider->gameObject().activeInHierarchy()) continue;
    const float distance = (collider->ClosestPoint(place) - place).Magnitude();
    // A distance equal to the tolerance still counts for the first hit, but later ties lose. With
    // tolerance 5 and distances 5, 3 and 3, the second collider is returned.
    if (distance > least || (nearest && distance == least)) continue;
    nearest = collider;
    least = distance;
  }
  return nearest;
}

bool TouchDispatcher::IsRaycastLocationValid(Vector2 screenPoint, Ptr<Camera> camera) const {
  const auto place = PlaceOf(screenPoint, camera);
  // A point too far from every active collider is no hit here, so the touch can reach what lies
  // behind.
  return place && FindNearest(*place);
}

// The first control fixes whether the finger drags or clicks.
bool TouchDispatcher::UpdateTouch(PointerEvent& event, TouchData& data) {
  const auto place = PlaceOf(event.dragging ? event.position : event.pressPosition, event.pressCamera());
  if (!place) return false;
  bool isNew = false, isInside = false;
  for (const Ptr<Collider2D>& collider : colliders) {
    if (!collider || !collider->gameObject().activeInHierarchy() || !collider->OverlapPoint(*place)) continue;
    isInside = true;
    const Ptr<GameObject> target = &collider->gameObject();
    const TouchTargetType kind = KindOf(target);
    // Take sets the type during this loop. If the first collider is a stick, a button overlapping
    // it at the same point is already left out.
    const bool isWanted = data.targetType == TouchTargetType::None || data.targetType == kind;
    if (kind != TouchTargetType::None && isWanted) isNew |= data.Take(target, kind);
  }
  // The nearest control is only a help for a press that missed. A sliding finger must really reach
  // a collider.
  if (isInside || event.dragging) return isNew;
  const Ptr<Collider2D> nearest = FindNearest(*place);
  const Ptr<GameObject> target = nearest ? Ptr<GameObject>(&nearest->gameObject()) : nullptr;
  return target && KindOf(target) != TouchTargetType::None && data.Take(target, KindOf(target));
}

void TouchDispatcher::OnPointerDown(PointerEvent& event) {
  TouchData& data = touchDataDict[event.id];
  // A repeated press of the same finger keeps its targets as long as one of them is still active;
  // otherwise it starts afresh.
  if (!data.HoldsAny()) {
    data.Reset();
    UpdateTouch(event, data);
  }
  ForEach<IPointerDownHandler>(data.targets, [&](IPointerDownHandler& handler) { handler.OnPointerDown(event); });
}

void TouchDispatcher::OnDrag(PointerEvent& event) {
  const auto found = touchDataDict.find(event.id);
  if (found == touchDataDict.end()) return;
  TouchData& data = found->second;
  // One new target makes the whole list hear a press again, so handlers must bear a second press
  // from the same finger.
  if (UpdateTouch(event, data)) {
    ForEach<IPointerDownHandler>(data.targets, [&](IPointerDownHandler& handler) { handler.OnPointerDown(event); });
  }
  if (data.targetType != TouchTargetType::Draggable) return;
  ForEach<IDragHandler>(data.targets, [&](IDragHandler& handler) { handler.OnDrag(event); });
}

void TouchDispatcher::OnPointerUp(PointerEvent& event) {
  const auto found = touchDataDict.find(event.id);
  if (found == touchDataDict.end()) return;
  ForEach<IPointerUpHandler>(found->second.targets, [&](IPointerUpHandler& handler) { handler.OnPointerUp(event); });
  found->second.Reset();
}

}  // namespace zarn
