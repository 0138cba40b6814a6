/*
 * Delivers an event to the components of an object that implement the handler for its kind. Each
 * kind has a function in a table, indexed by the value of UIEventKind, so both must keep the same
 * order and length. Called without an event, such a function only tells whether the component is a
 * handler; FindHandler uses that to search upwards and Execute to decide its answer.
 */
#include <array>

#include "engine/core/error.h"
#include "engine/ui/events/event_system.h"
#include "engine/ui/role.h"

namespace zarn {
namespace {

// Whether the component handles events of a kind; with an event, it gets it.
using Deliver = bool (*)(Component& component, UIEvent* event);

// Takes a handler's method apart, so that a line in the table needs only its name and the
// interface and event class follow from it.
template <class> struct Signature;
template <class H, class E> struct Signature<void (H::*)(E&)> {
  using Handler = H;
  using Event = E;
};

template <auto method> bool DeliverTo(Component& component, UIEvent* event) {
  using Handler = typename Signature<decltype(method)>::Handler;
  using Event = typename Signature<decltype(method)>::Event;
  auto* handler = RoleOf<Handler>(component);
  if (handler == nullptr || event == nullptr) return handler != nullptr;
  auto* fitting = dynamic_cast<Event*>(event);
  // For example a NavMove that was sent with a plain UIEvent instead of a MoveEvent.
  if (fitting == nullptr) throw ArgumentError("this kind of event needs other data");
  (handler->*method)(*fitting);
  return true;
}

// In the order of UIEventKind.
constexpr std::array<Deliver, 15> kinds{
    &DeliverTo<&IPointerEnterHandler::OnPointerEnter>,
    &DeliverTo<&IPointerExitHandler::OnPointerExit>,
    &DeliverTo<&IPointerMoveHandler::OnPointerMove>,
    &DeliverTo<&IPointerDownHandler::OnPointerDown>,
    &DeliverTo<&IPointerUpHandler::OnPointerUp>,
    &DeliverTo<&IPointerClickHandler::OnPointerClick>,
    &DeliverTo<&IInitPotentialDragHandler::OnInitPotentialDrag>,
    &DeliverTo<&IBeginDragHandler::OnBeginDrag>,
    &DeliverTo<&IDragHandler::OnDrag>,
    &DeliverTo<&IEndDragHandler::OnEndDrag>,
    &DeliverTo<&IScrollHandler::OnScroll>,
    &DeliverTo<&ISelectHandler::OnSelect>,
    &DeliverTo<&IDeselectHandler::OnDeselect>,
    &DeliverTo<&IMoveHandler::OnMove>,
    &DeliverTo<&ISubmitHandler::OnSubmit>,
};

bool IsHandledBy(const GameObject& object, Deliver deliver) {
  bool isHandled = false;
  object.VisitComponents(SearchIn::Self, true, [&](Component& component) {
    // True ends the visit at the first enabled handler.
    return isHandled = component.enabled() && deliver(component, nullptr);
  });
  return isHandled;
}

}  // namespace

bool EventSystem::Execute(Ptr<GameObject> object, UIEventKind kind, UIEvent& event) {
  const Deliver deliver = kinds.at(static_cast<size_t>(kind));
  // Settled before anything is delivered, so the answer stays true even if a handler disables the
  // others.
  if (!object || !object->activeInHierarchy() || !IsHandledBy(*object, deliver)) return false;
  for (const Ptr<Component>& component : object->GetComponents<Component>()) {
    // Tested again for each, since an earlier handler may have disabled it or its object.
    if (component && component->isActiveAndEnabled()) component->Guarded([&] { deliver(*component, &event); });
  }
  return true;
}

Ptr<GameObject> EventSystem::FindHandler(Ptr<GameObject> from, UIEventKind kind) {
  const Deliver deliver = kinds.at(static_cast<size_t>(kind));
  for (Ptr<Transform> above = from ? &from->transform() : nullptr; above; above = above->parent()) {
    GameObject& object = above->gameObject();
    // Inactive objects are passed over, and the search goes on above them.
    if (object.activeInHierarchy() && IsHandledBy(object, deliver)) return &object;
  }
  return nullptr;
}

Ptr<GameObject> EventSystem::ExecuteUpwards(Ptr<GameObject> from, UIEventKind kind, UIEvent& event) {
  const Ptr<GameObject> handler = FindHandler(from, kind);
  // With no handler found this gets null and does nothing.
  Execute(handler, kind, event);
  return handler;
}

}  // namespace zarn
