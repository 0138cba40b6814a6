#pragma once

#include "engine/ui/controls/wired_call.h"

namespace zarn::Moxa::UI {

// Calls what its template wires, when an animation clip asks for it by number.
class AnimatorEvent : public Component {
 public:
  struct Wires {
    List<WiredCall> calls;
  };
  List<Wires> events;

  void InvokeEvent(int32_t index);
};

}  // namespace zarn::Moxa::UI
