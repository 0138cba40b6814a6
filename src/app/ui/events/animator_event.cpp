/*
 * Raises the calls wired at an index; an index out of range does nothing.
 */
#include "app/ui/events/animator_event.h"

namespace zarn::Moxa::UI {

void AnimatorEvent::InvokeEvent(int32_t index) {
  if (index >= 0 && index < events.Count()) RaiseWired(events[index].calls, Event<>());
}

}  // namespace zarn::Moxa::UI
