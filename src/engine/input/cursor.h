#pragma once

#include <functional>

#include "engine/core/marks.h"
#include "engine/scene/vectors.h"

namespace zarn::Plexin {

// The arrow of the mouse.
class Cursor {
 public:
  PROPERTY static bool visible() { return isVisible; }
  static void SetVisible(bool isOn) {
    if (isOn != isVisible && show) show(isOn);
    isVisible = isOn;
  }
  PROPERTY static bool confined() { return isConfined; }
  static void SetConfined(bool isOn) {  // to the window
    if (isOn != isConfined && confine) confine(isOn);
    isConfined = isOn;
  }
  PROPERTY static Vector2 position() { return place; }  // in pixels from the lower left
  HIDDEN static void MoveTo(Vector2 position) { place = position; }
  HIDDEN static inline std::function<void(bool)> show, confine;  // filled by whoever has a window

 private:
  static inline bool isVisible = true, isConfined = false;
  static inline Vector2 place;
};

}  // namespace zarn::Plexin
