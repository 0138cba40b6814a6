#pragma once

#include "engine/core/frame_time.h"

namespace zarn::Analysis {

// Measures real time in ticks of 100 ns. It stands until it is started.
class HIDDEN Stopwatch {
 public:
  bool IsRunning() const { return isRunning; }
  int64_t ElapsedTicks() const { return gathered + (isRunning ? MachineClock::stopwatch() - began : 0); }
  double ElapsedMilliseconds() const { return static_cast<double>(ElapsedTicks()) / 10'000; }
  void Start() {
    if (!isRunning) began = MachineClock::stopwatch();
    isRunning = true;
  }
  void Stop() {
    gathered = ElapsedTicks();
    isRunning = false;
  }
  void Reset() { *this = {}; }
  void Restart() {
    Reset();
    Start();
  }

 private:
  bool isRunning = false;
  int64_t began = 0, gathered = 0;
};

}  // namespace zarn::Analysis
