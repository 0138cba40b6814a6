#pragma once

#include "engine/scene/vectors.h"

namespace zarn {

inline constexpr float stickThreshold = 0.6f;  // a stick that is pushed less doesn't count

// Each component becomes -1, 0 or 1.
Vector2 Digitized(Vector2 value);

// Makes steps of a stick that is held: one at once, the next after a while, and more in quick succession.
class StickRepeat {
 public:
  Vector2 direction;  // of the stick; of length 1 once it counted

  bool TakeStep();  // once a frame
  void Reset() { *this = {}; }

 private:
  Vector2 lastDirection;
  double lastTime = 0;
  int32_t repeats = 0;
};

}  // namespace zarn
