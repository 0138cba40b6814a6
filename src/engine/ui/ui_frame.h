#pragma once

#include <vector>

#include "engine/core/main_loop.h"
#include "engine/ui/events/event_system.h"

namespace zarn {

// The user interface's part in the main loop: events, fades, layout. It runs as long as there is one of these.
class UIFrame {
 public:
  UIFrame();
  UIFrame(const UIFrame&) = delete;
  UIFrame& operator=(const UIFrame&) = delete;

 private:
  EventSystem events;
  std::vector<MainLoop::Hook> hooks;
};

}  // namespace zarn
