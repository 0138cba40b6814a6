/*
 * Queues what devices report about pointers, keys and typed text, and turns it into events of user
 * interface objects when Process runs. A press, release or scroll first moves its pointer, which
 * looks up what lies there, updates the hovered path and drags what is held; only then is it
 * carried out itself. Each button has its own event object, whose targets are chosen at the press
 * and kept until the release. Keys and text go to the selected object instead. Handlers run in the
 * middle of this and may report, select or deactivate objects, so the queues are swapped out
 * before they are walked.
 */
#include "engine/ui/events/event_system.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "engine/core/log.h"
#include "engine/gfx/sorting_layer.h"
#include "engine/ui/canvas_item.h"
#include "engine/ui/role.h"

namespace zarn {
namespace {

// Sizes the arrays in Pointer, which are indexed by the value of PointerButton; another button
// there needs a higher count here.
constexpr int buttonCount = 3;

// The system constructed last. An older one that is destroyed later leaves it alone.
EventSystem* current = nullptr;

void DropInactive(Ptr<GameObject>& object) {
  if (object && !object->activeInHierarchy()) object = nullptr;
}

}  // namespace

struct EventSystem::Report {
  // The order counts: Take treats everything from Navigate on as a key, so new kinds of pointer
  // reports belong before it.
  enum Kind { Move, Press, Release, Scroll, Remove, /* of keys: */ Navigate, Submit, Text };
  Kind kind;
  int id = 0;
  Vector2 position;
  PointerButton button = PointerButton::Left;
  Vector2 scroll;
  MoveDirection direction = MoveDirection::Left;
  std::string text;
};

// What is known of one finger or mouse between reports. There is an event for each button, so that
// a right press doesn't disturb the targets of a left one that is still held.
struct EventSystem::Pointer {
  explicit Pointer(int id, Vector2 position) : id(id), position(position) {
    for (int i = 0; i < buttonCount; ++i) Renew(static_cast<PointerButton>(i));
  }

  PointerEvent& Event(PointerButton button) { return *events[static_cast<size_t>(button)]; }
  // Whoever keeps the event of an earlier press finds it unchanged.
  PointerEvent& Renew(PointerButton button) {
    Ref<PointerEvent>& event = events[static_cast<size_t>(button)];
    // The hit is all that outlives the old event, since the pointer is still over the same object;
    // targets, press position and drag state start empty. In the constructor there is no old
    // event, and the hit is empty too.
    const PointerHit hit = event ? event->currentHit : PointerHit();
    event = MakeRef<PointerEvent>();
    event->id = id;
    event->button = button;
    event->position = position;
    event->currentHit = hit;
    return *event;
  }

  const int id;
  Vector2 position;
  Ref<PointerEvent> events[buttonCount];
  bool isDown[buttonCount] = {};
  std::vector<Ptr<GameObject>> hovered;  // the one under the pointer, then those above it
};

EventSystem::EventSystem() { current = this; }
EventSystem::~EventSystem() {
  if (current == this) current = nullptr;
}
Ptr<EventSystem> EventSystem::Current() { return current; }

// Reports

void EventSystem::MovePointer(int id, Vector2 position) {
  // A mouse can report many times a frame; only what lies between presses and releases matters.
  if (!reports.empty() && reports.back().kind == Report::Move && reports.back().id == id) {
    // Moves to 5 and then 8 before a press become one move to 8. The delta loses nothing, because
    // MoveTo measures it from the position the event had before.
    reports.back().position = position;
  } else {
    reports.push_back({.kind = Report::Move, .id = id, .position = position});
  }
}
void EventSystem::PressPointer(int id, Vector2 position, PointerButton button) {
  reports.push_back({.kind = Report::Press, .id = id, .position = position, .button = button});
}
void EventSystem::ReleasePointer(int id, Vector2 position, PointerButton button) {
  reports.push_back({.kind = Report::Release, .id = id, .position = position, .button = button});
}
void EventSystem::ScrollPointer(int id, Vector2 position, Vector2 delta) {
  reports.push_back({.kind = Report::Scroll, .id = id, .position = position, .scroll = delta});
}
void EventSystem::RemovePointer(int id) { reports.push_back({.kind = Report::Remove, .id = id}); }
void EventSystem::Navigate(MoveDirection direction) {
  reports.push_back({.kind = Report::Navigate, .direction = direction});
}
void EventSystem::Submit() { reports.push_back({.kind = Report::Submit}); }
void EventSystem::EnterText(std::string text) { reports.push_back({.kind = Report::Text, .text = std::move(text)}); }

void EventSystem::Process() {
  // An inactive object loses the selection without a Deselect, which Execute wouldn't deliver to
  // it anyway.
  DropInactive(selectedObject);
  // The queue is emptied first, so what a handler reports meanwhile waits for the next call
  // instead of changing the list that is being walked.
  for (const Report& report : std::exchange(reports, {})) Take(report);
  for (const Ptr<GameObject>& object : std::exchange(asking, {})) GiveFingers(object);
  // Objects may have moved under pointers that rest.
  for (size_t i = 0; i < pointers.size(); ++i) UpdateHover(*pointers[i]);
}

void EventSystem::Take(const Report& report) {
  if (report.kind == Report::Remove) Remove(report.id);
  else if (report.kind >= Report::Navigate) TakeKey(report);
  else TakePointer(report);
}

void EventSystem::TakePointer(const Report& report) {
  Pointer* pointer = Find(report.id);
  if (pointer == nullptr) {
    // A release of an unknown pointer has nothing to end, and must not create a pointer that
    // nobody would remove.
    if (report.kind == Report::Release) return;
    // It starts where it was reported, so MoveTo sees no movement: the objects below get Enter,
    // but no Move.
    pointer = pointers.emplace_back(std::make_unique<Pointer>(report.id, report.position)).get();
  }
  // Also for presses and releases, which may come at another place than the last move. A drag thus
  // reaches its final position before it ends.
  MoveTo(*pointer, report.position);
  if (report.kind == Report::Press) {
    Press(*pointer, report.button);
  } else if (report.kind == Report::Release) {
    Release(*pointer, report.button);
    const bool isFinger = report.id >= 0;
    // A lifted finger is nowhere, so its hover ends and it is forgotten. The mouse has a negative
    // id and stays.
    if (isFinger) Remove(report.id);
  } else if (report.kind == Report::Scroll) {
    PointerEvent& event = pointer->Event(PointerButton::Left);
    event.scrollDelta = report.scroll;
    ExecuteUpwards(event.currentHit.gameObject, UIEventKind::Scroll, event);
    // The left button's event lives on after the scroll, so the delta must not be seen by its
    // later handlers.
    event.scrollDelta = {};
  }
}

void EventSystem::TakeKey(const Report& report) {
  // Checked for each key, since a handler of an earlier report in the same frame may have
  // deactivated the object.
  DropInactive(selectedObject);
  if (!isOpen || !selectedObject) return;
  // On the heap, since a handler may keep it.
  if (report.kind == Report::Navigate) {
    Execute(selectedObject, UIEventKind::NavMove, *MakeRef<MoveEvent>(report.direction));
  } else if (report.kind == Report::Submit) {
    Execute(selectedObject, UIEventKind::Submit, *MakeRef<UIEvent>());
  } else {
    SendText(report.text);
  }
}

void EventSystem::SendText(const std::string& text) {
  // Text has no UIEventKind and so can't go through Execute. Each component is tested just before
  // its turn, as the one before it may have disabled it.
  for (const Ptr<Component>& component : selectedObject->GetComponents<Component>()) {
    if (!component || !component->isActiveAndEnabled()) continue;
    if (auto* handler = RoleOf<ITextHandler>(*component)) component->Guarded([&] { handler->OnText(text); });
  }
}

// Pointers

EventSystem::Pointer* EventSystem::Find(int id) const {
  for (const std::unique_ptr<Pointer>& pointer : pointers)
    if (pointer->id == id) return pointer.get();
  return nullptr;
}

void EventSystem::MoveTo(Pointer& pointer, Vector2 position) {
  // Has to be compared before the position is overwritten. The hover is updated even without
  // movement, since objects may have come or gone below.
  const bool isMoved = position.x != pointer.position.x || position.y != pointer.position.y;
  pointer.position = position;
  for (const Ref<PointerEvent>& event : pointer.events) {
    event->delta = position - event->position;
    event->position = position;
  }
  UpdateHover(pointer);
  if (!isMoved) return;
  const std::vector<Ptr<GameObject>> hovered = pointer.hovered;
  for (const Ptr<GameObject>& object : hovered) Execute(object, UIEventKind::Move, pointer.Event(PointerButton::Left));
  // Every held button drags with its own event, so two buttons can drag different objects at once.
  for (int i = 0; i < buttonCount; ++i)
    if (pointer.isDown[i]) Drag(*pointer.events[i]);
}

void EventSystem::UpdateHover(Pointer& pointer) {
  const PointerHit hit = FindTopmost(pointer.position);
  // All buttons get the new hit before Exit and Enter are sent, so those handlers already see
  // where the pointer is now.
  for (const Ref<PointerEvent>& event : pointer.events) event->currentHit = hit;
  Hover(pointer, hit.gameObject);
}

// Compares the old path from the object up to its root with the new one. When the pointer goes
// from button A to button B in the same panel, A gets Exit and B gets Enter, while the panel is in
// both paths and gets nothing.
void EventSystem::Hover(Pointer& pointer, Ptr<GameObject> target) {
  // Inactive objects leave without an Exit. If one becomes active again under the pointer, it
  // counts as new and gets another Enter.
  std::erase_if(pointer.hovered, [](const Ptr<GameObject>& object) { return !object || !object->activeInHierarchy(); });
  std::vector<Ptr<GameObject>> now;
  for (Ptr<Transform> above = target ? &target->transform() : nullptr; above; above = above->parent()) {
    now.push_back(&above->gameObject());
  }
  if (now == pointer.hovered) return;
  const std::vector<Ptr<GameObject>> before = std::exchange(pointer.hovered, now);
  const auto isIn = [](const std::vector<Ptr<GameObject>>& list, const Ptr<GameObject>& object) {
    return std::find(list.begin(), list.end(), object) != list.end();
  };
  PointerEvent& event = pointer.Event(PointerButton::Left);
  for (const auto& object : before)
    if (!isIn(now, object)) Execute(object, UIEventKind::Exit, event);
  for (const auto& object : now)
    if (!isIn(before, object)) Execute(object, UIEventKind::Enter, event);
}

void EventSystem::Press(Pointer& pointer, PointerButton button) {
  pointer.isDown[static_cast<size_t>(button)] = true;
  PointerEvent& event = pointer.Renew(button);
  // MoveTo has already brought the position and the hit up to date, so both are those of the press
  // itself.
  event.pressPosition = event.position;
  event.pressHit = event.currentHit;
  // Raised even when nothing was hit or the system is closed, and before any object hears of the
  // press.
  if (button == PointerButton::Left) Pressed.Raise(event.position);
  const Ptr<GameObject> target = event.currentHit.gameObject;

  // A press elsewhere, or on nothing, clears the selection. That happens before Down, so a handler
  // of Down can select its own object and keep it.
  const bool isInSelection = selectedObject && target && target->transform().IsChildOf(&selectedObject->transform());
  if (isOpen && selectedObject && !isInSelection) Select(nullptr, &event);

  // Both are found before Down is sent, so that its handler can set them to null and have no click
  // or drag follow.
  event.clickTarget = FindHandler(target, UIEventKind::Click);
  event.dragTarget = FindHandler(target, UIEventKind::Drag);
  const Ptr<GameObject> pressed = ExecuteUpwards(target, UIEventKind::Down, event);
  // When nobody on the way up handles Down, the object that would be clicked still gets the Up.
  event.pressTarget = pressed ? pressed : event.clickTarget;
  // Comes at the press, before any movement, so the handler can still clear useDragThreshold for
  // this drag.
  Execute(event.dragTarget, UIEventKind::InitPotentialDrag, event);
}

void EventSystem::Drag(PointerEvent& event) {
  DropInactive(event.dragTarget);
  if (!event.dragTarget) {
    // Without this, Release would take the drag for a running one.
    event.dragging = false;
    return;
  }
  if (!event.dragging) {
    // With a threshold of 10 and a press at (100, 100), the drag waits at (106, 107), about 9.2
    // away, and begins at (106, 108), exactly 10 away.
    const float way = (event.position - event.pressPosition).Magnitude();
    if (event.useDragThreshold && way < dragThreshold) return;
    // A button inside a list that is dragged gets its Up now and no click later. If the same
    // object is pressed and dragged, it keeps both. The target is cleared first, so Release
    // doesn't send a second Up.
    if (event.pressTarget != event.dragTarget) {
      Execute(std::exchange(event.pressTarget, nullptr), UIEventKind::Up, event);
      event.clickTarget = nullptr;
    }
    event.dragging = true;
    Execute(event.dragTarget, UIEventKind::BeginDrag, event);
  }
  Execute(event.dragTarget, UIEventKind::Drag, event);
}

// Takes pointers whose left button is down and that are held by nobody or by this object already.
// A free one must have gone down on the object, whatever covered it. The object gets Down and, if
// the pointer has come far enough since, BeginDrag and Drag at once.
void EventSystem::GiveFingers(const Ptr<GameObject>& object) {
  for (size_t i = 0; i < pointers.size(); ++i) {
    PointerEvent& event = pointers[i]->Event(PointerButton::Left);
    DropInactive(event.pressTarget);
    DropInactive(event.dragTarget);
    // Who drags comes before who is pressed.
    const Ptr<GameObject> holder = event.dragTarget ? event.dragTarget : event.pressTarget;
    if (!pointers[i]->isDown[static_cast<size_t>(PointerButton::Left)] || (holder && holder != object)) continue;
    if (!holder) event.pressHit = FindHit(event.pressPosition, object);
    if (!event.pressHit) continue;
    event.pressTarget = event.dragTarget = object;
    // A press that was handed over is no click.
    event.clickTarget = nullptr;
    event.dragging = false;
    Execute(object, UIEventKind::Down, event);
    Drag(event);
  }
}

void EventSystem::Release(Pointer& pointer, PointerButton button) {
  // A release without a press does nothing, which lets Remove call this for all buttons.
  if (!std::exchange(pointer.isDown[static_cast<size_t>(button)], false)) return;
  PointerEvent& event = pointer.Event(button);
  for (Ptr<GameObject>* target : {&event.pressTarget, &event.clickTarget, &event.dragTarget}) DropInactive(*target);
  Execute(event.pressTarget, UIEventKind::Up, event);
  // Both ends are compared by their handler, not by what was hit: pressed on a button's label and
  // released on its icon is still a click on the button.
  if (event.clickTarget && event.clickTarget == FindHandler(event.currentHit.gameObject, UIEventKind::Click)) {
    Execute(event.clickTarget, UIEventKind::Click, event);
  }
  // The flag is cleared only after this, so handlers of Up and Click can tell that a drag was
  // going on.
  if (event.dragging) Execute(event.dragTarget, UIEventKind::EndDrag, event);
  event.dragging = false;
  event.pressTarget = event.clickTarget = event.dragTarget = nullptr;
}

void EventSystem::Remove(int id) {
  Pointer* pointer = Find(id);
  if (pointer == nullptr) return;
  for (int i = 0; i < buttonCount; ++i) {
    // Lost while it was down: nobody gets a click for that.
    pointer->events[i]->clickTarget = nullptr;
    Release(*pointer, static_cast<PointerButton>(i));
  }
  // Sends Exit to the whole path. It needs the pointer's event, so the pointer is erased
  // afterwards.
  Hover(*pointer, nullptr);
  std::erase_if(pointers, [&](auto& own) { return own.get() == pointer; });
}

// Selection

void EventSystem::Select(Ptr<GameObject> object, UIEvent* event) {
  constexpr int mostInARow = 10;
  if (isSelecting) {
    nextSelected = object;
    isSelectionWaiting = true;
    return;
  }
  // The Ref keeps the cause alive through all rounds, which is why it has to stand on the heap.
  const Ref<UIEvent> cause = event != nullptr ? Ref<UIEvent>(event) : MakeRef<UIEvent>();
  isSelecting = true;
  for (int i = 0; i < mostInARow; ++i) {
    isSelectionWaiting = false;
    if (object != selectedObject) {
      // The new object is already the selected one when the old one hears of it.
      const Ptr<GameObject> before = std::exchange(selectedObject, object);
      Execute(before, UIEventKind::Deselect, *cause);
      Execute(object, UIEventKind::Select, *cause);
    }
    if (!isSelectionWaiting) break;
    object = nextSelected;
  }
  isSelecting = false;
  // After ten rounds the last selection stays and the open wish is dropped.
  if (isSelectionWaiting) Log(LogLevel::Error, "UI", "objects hand the selection to each other without end");
}

// What lies under a pointer

namespace {

struct Candidate {
  CanvasItem* item;
  Ptr<Camera> camera;
  float distance;  // of its canvas
  Vector2 local;

  // In the order of drawing.
  bool IsAbove(const Candidate& other) const {
    // Compared from left to right: overlays, which have no camera, lie above all others, then
    // layer and order decide, then the smaller distance, and last the place within the canvas.
    const auto place = [](const Candidate& c) {
      return std::tuple(!c.camera, SortingLayer::GetLayerValueFromID(c.item->sortingLayerID), c.item->sortingOrder,
                        -c.distance, c.item->sortingGroup, c.item->hierarchyOrder);
    };
    return place(*this) > place(other);
  }
};

bool IsLetThrough(const CanvasItem& item, Vector2 point, Ptr<Camera> camera) {
  bool isValid = true;
  // Answering true ends the walk, so the first enabled filter that refuses decides.
  item.VisitComponents(SearchIn::Parents, true, [&](Component& component) {
    if (!component.enabled()) return false;
    const auto* filter = RoleOf<IRaycastFilter>(component);
    isValid = filter == nullptr || filter->IsRaycastLocationValid(point, camera);
    return !isValid;
  });
  return isValid;
}

// Shows what the point hits, the topmost first, until `visit` answers true.
template <class F> void VisitHits(Vector2 point, F&& visit) {
  std::vector<Candidate> candidates;
  for (const Ptr<Canvas>& root : Canvas::Roots()) {
    const Ptr<Camera> camera = root->eventCamera();
    // Without a camera there is no ray for a canvas that stands in the scene.
    if (!camera && !root->isOverlay()) continue;
    const Ray ray = RectTransform::ScreenRay(point, camera);
    const Vector3 place = root->transform().position();
    const float distance = camera ? camera->worldToCameraMatrix().MultiplyPoint(place).z : place.z;
    for (const Ptr<CanvasItem>& item : root->Items()) {
      // Only the rectangle is tested here. The item's own shape and the filters wait until the
      // order is known, and are not asked for anything below the hit that ends the visit.
      const RectTransform* rect = item && item->TakesHits() ? RectOf(*item).Get() : nullptr;
      if (rect == nullptr) continue;
      const std::optional<Vector2> local = rect->FindHit(ray);
      if (local && rect->rect().Contains(*local)) candidates.push_back({item.Get(), camera, distance, *local});
    }
  }
  std::sort(candidates.begin(), candidates.end(), [](auto& a, auto& b) { return a.IsAbove(b); });
  for (const Candidate& candidate : candidates) {
    CanvasItem& item = *candidate.item;
    if (!item.IsHit(candidate.local) || !IsLetThrough(item, point, candidate.camera)) continue;
    const Vector3 world = item.transform().TransformPoint(candidate.local);
    if (visit(PointerHit{&item.gameObject(), candidate.camera, world})) return;
  }
}

}  // namespace

PointerHit EventSystem::FindTopmost(Vector2 point) const {
  PointerHit topmost;
  // An empty hit is what closes the system: hovering ends, and presses and scrolls find no object.
  // Targets of earlier presses are stored in their events, so Up and EndDrag still reach them.
  if (!isOpen) return topmost;
  VisitHits(point, [&](const PointerHit& hit) {
    topmost = hit;
    return true;
  });
  return topmost;
}

// Whatever covers it
PointerHit EventSystem::FindHit(Vector2 point, const Ptr<GameObject>& object) {
  PointerHit found;
  VisitHits(point, [&](const PointerHit& hit) {
    if (hit.gameObject == object) found = hit;
    // Goes on through everything above until the object itself is found.
    return static_cast<bool>(found);
  });
  return found;
}

std::vector<PointerHit> EventSystem::RaycastAll(const PointerEvent& event) const {
  std::vector<PointerHit> hits;
  VisitHits(event.position, [&](const PointerHit& hit) {
    hits.push_back(hit);
    return false;
  });
  return hits;
}

bool EventSystem::IsPointerOverObject(int id) const {
  // Answers from the path found at the last hover update and casts no new ray. A lifted finger is
  // unknown and gives false.
  const Pointer* pointer = Find(id);
  return pointer != nullptr && !pointer->hovered.empty();
}

}  // namespace zarn
