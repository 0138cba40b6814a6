#pragma once

#include "app/ui/events/event_handler.h"

namespace zarn::Moxa::UI {

// Keys and sticks that lead away from a control that is selected, whether or not there is another one.
class MoveHandler : public EventHandler, public IMoveHandler {
 public:
  HIDDEN void OnMove(MoveEvent& event) override { Handle(event); }
};

}  // namespace zarn::Moxa::UI
