#pragma once

#include <vector>

#include "engine/core/main_loop.h"

namespace zarn {

// The part of tweens, animations, timelines and particles in the main loop. It runs as long as there is one of
// these.
class AnimationFrame {
 public:
  AnimationFrame();
  ~AnimationFrame();
  AnimationFrame(const AnimationFrame&) = delete;
  AnimationFrame& operator=(const AnimationFrame&) = delete;

 private:
  std::vector<MainLoop::Hook> hooks;
};

}  // namespace zarn
