#pragma once

#include "fixed/fp.h"

namespace zarn::Corvex {
namespace Collision {

// What part of a way lies inside a convex shape, found by cutting it with one edge after another.
struct SegmentClip {
  Fp Lower, Upper = 1;
  int Entered = -1;  // the edge that it enters by; none when it starts inside

  // `ahead`: how far inside of the edge's line the way starts. `speed`: how far it goes out over its length.
  // False when nothing is left.
  bool Cut(int edge, Fp ahead, Fp speed) {
    if (speed == Fp()) return !(ahead < Fp());
    if (speed < Fp()) {
      if (ahead < Lower * speed) {
        Lower = ahead / speed;
        Entered = edge;
      }
    } else if (ahead < Upper * speed) {
      Upper = ahead / speed;
    }
    return !(Upper < Lower);
  }
};

}  // namespace Collision
}  // namespace zarn::Corvex
