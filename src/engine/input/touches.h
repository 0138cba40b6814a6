#pragma once

#include <cstdint>

#include "engine/core/list.h"
#include "engine/core/marks.h"
#include "engine/scene/vectors.h"

namespace zarn::Plexin {

// A finger on the screen.
struct Touch {
  int fingerId = 0;  // the smallest number that was free when it came
  Vector2 position;  // in pixels from the lower left
  Vector2 pressPosition;
  float pressure = 1;  // of devices that don't feel it
};

// The fingers that are on the screen now. Whoever wants to know what happened between two frames listens to the events of
// the user interface.
class Touches {
 public:
  PROPERTY static const List<Touch>& touches() { return present; }
  PROPERTY static int touchCount() { return present.Count(); }

  // Reports of devices, which number their fingers as they like. They return the finger's id, or -1.
  HIDDEN static int Press(int64_t deviceFinger, Vector2 position, float pressure = 1);
  HIDDEN static int Move(int64_t deviceFinger, Vector2 position, float pressure = 1);
  HIDDEN static int Release(int64_t deviceFinger);
  HIDDEN static void Clear();

 private:
  static int IndexOf(int64_t deviceFinger);

  static inline List<Touch> present;  // in the order in which they came
  static inline List<int64_t> deviceFingers;
};

}  // namespace zarn::Plexin
