#pragma once

#include <chrono>

namespace zarn {

class Window;

// Makes the frames of the main loop in real time, no more of them than one can see.
class FrameLoop {
 public:
  explicit FrameLoop(Window* window);  // null: there is none
  ~FrameLoop();
  FrameLoop(const FrameLoop&) = delete;
  FrameLoop& operator=(const FrameLoop&) = delete;

  void Step();  // a frame, and the wait for the next one

 private:
  using Clock = std::chrono::steady_clock;

  double UsualRate() const;
  void Wait() const;
  void Rest(std::chrono::duration<double> length, std::chrono::duration<double> pause) const;

  Window* const window;
  static inline Clock::time_point began;  // the present frame
};

}  // namespace zarn
