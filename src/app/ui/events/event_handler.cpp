/*
 * Delivers UI events to callbacks, at once or when a tween completes, and then passes them on to
 * tagged captors under the pointer. HandleAfter ends in HandleAndPass, which calls back first and
 * passes on only if the handler still exists and has a tag.
 */
#include "app/ui/events/event_handler.h"

#include "engine/anim/tween/tween.h"
#include "engine/anim/tween/tween_animation.h"
#include "engine/ui/events/event_system.h"

namespace zarn::Moxa::UI {

void EventHandler::HandleAndPass(PointerEvent& event, UIEventKind kind) {
  const Ptr<EventHandler> self(this);  // the callback may end it
  Handle(event);
  if (self && !PassEventTag.empty()) PassEvent(event, kind);
}

void EventHandler::PassEvent(PointerEvent& event, UIEventKind kind) const {
  const Ptr<EventSystem> events = EventSystem::Current();
  if (!events) return;
  const std::string tag = PassEventTag;  // this may end meanwhile
  const Ptr<GameObject> first = event.currentHit.gameObject;
  for (const PointerHit& hit : events->RaycastAll(event)) {
    if (!hit.gameObject || hit.gameObject == first) continue;
    const auto captor = hit.gameObject->GetComponent<EventCaptor>();
    if (captor && captor->PassEventTag == tag) EventSystem::Execute(hit.gameObject, kind, event);
  }
}

void EventHandler::HandleAfter(const std::string& animation, PointerEvent& event, UIEventKind kind) {
  bool isWaiting = false;
  for (const Ptr<TweenAnimation>& tween : GetComponents<TweenAnimation>()) {
    if (tween->id != animation) continue;
    // Several tweens may share the id: all restart, but only the first carries the callback, so
    // one press is handled once.
    if (!std::exchange(isWaiting, true)) {
      tween->onComplete.Clear();  // only the latest press counts
      tween->onComplete.Add({this, [this, event = Ref<PointerEvent>(&event), kind] { HandleAndPass(*event, kind); }});
    }
    tween->NeedTween()->Restart();
  }
  if (!isWaiting) HandleAndPass(event, kind);
}

void PointerSubmitHandler::OnPointerClick(PointerEvent& event) {
  // Uses the selection noted at the press, as the press itself may select the object. Clearing it
  // lets one press confirm only once.
  if (std::exchange(wasSelected, false)) Handle(event);
}

}  // namespace zarn::Moxa::UI
