#pragma once

#include <chrono>
#include <utility>

#include "engine/core/frame_time.h"

namespace zarn {

// How many frames a second are worth their power. Whoever makes them asks; whoever moves something tells.
class FrameRate {
 public:
  static constexpr double usual = 60, calm = 30, unseen = 1;

  static inline bool isQuietPlace = false;  // where hardly anything moves unless somebody does something

  // Something has begun to move that should look smooth; for a moment it will.
  static void Stir() { stirred = Clock::now(); }
  static bool IsCalm() {
    constexpr auto moment = std::chrono::seconds(1);
    return (isQuietPlace || FrameTime::timeScale == 0) && Clock::now() - stirred > moment;
  }

  // For whoever has work that doesn't wait until the player comes back to the window: in each frame.
  static void GoOnUnseen() { goesOn = true; }
  static bool TakeGoesOn() { return std::exchange(goesOn, false); }

 private:
  using Clock = std::chrono::steady_clock;
  static inline Clock::time_point stirred{};
  static inline bool goesOn = false;
};

}  // namespace zarn
