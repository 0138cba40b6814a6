#pragma once

#include "engine/anim/animation_frame.h"
#include "engine/bench.h"

namespace zarn {

// A Bench in which things are animated. Its frames are a tenth of a second long.
class AnimationBench : public Bench {
 public:
  AnimationBench() { FrameTime::fixedDeltaTime = 0.1f; }

 private:
  AnimationFrame animation;
};

}  // namespace zarn
