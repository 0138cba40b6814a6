#pragma once

#include <functional>

#include "engine/core/marks.h"

namespace zarn::Plexin {

// The arrow of the mouse.
class Cursor {
 public:
  PROPERTY static bool visible() { return isVisible; }
  static void SetVisible(bool isOn) {
    if (isOn != isVisible && show) show(isOn);
    isVisible = isOn;
  }
  HIDDEN static inline std::function<void(bool)> show;  // filled by whoever has a window

 private:
  static inline bool isVisible = true;
};

}  // namespace zarn::Plexin
