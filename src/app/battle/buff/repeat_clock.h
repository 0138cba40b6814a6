#pragma once

#include "fixed/fp.h"
#include "fixed/marks.h"

namespace zarn {

// Tells when an effect that comes again and again is due: once for each whole interval, and at most once a frame.
class HIDDEN RepeatClock {
 public:
  Fp interval;

  void Start(Fp newInterval, Fp delay = {}) {
    interval = newInterval;
    passed = -delay;
  }
  void Restart() { passed = {}; }
  bool IsDueAfter(Fp time) {
    passed += time;
    if (passed < interval) return false;
    passed -= interval;
    return true;
  }

 private:
  Fp passed;
};

}  // namespace zarn
