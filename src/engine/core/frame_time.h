#pragma once

#include <chrono>
#include <cstdint>

namespace zarn {

// The times of the current frame. The main loop writes them; settings may be written by anybody.
struct FrameTime {
  static inline double time = 0;           // game time, in seconds
  static inline double unscaledTime = 0;
  static inline double fixedTime = 0;          // of the latest fixed step
  static inline double fixedUnscaledTime = 0;
  static inline double realtimeSinceStartup = 0;  // when the frame began
  static inline float deltaTime = 0;       // in a fixed step: the length of the step
  static inline float frameDeltaTime = 0;  // the frame's, also in a fixed step
  static inline float unscaledDeltaTime = 0;
  static inline float smoothDeltaTime = 0;
  static inline int32_t frameCount = 0;
  static inline int32_t renderedFrameCount = 0;
  static inline bool isInFixedStep = false;

  // Settings.
  static inline float timeScale = 1;
  static inline float fixedDeltaTime = 0.02f;
  static inline float maximumDeltaTime = 1.0f / 3;  // a longer frame counts as this one

  static inline float maximumParticleDeltaTime = 0.03f;  // a longer step of particles is split
  static inline float captureDeltaTime = 0;  // unless 0, every frame is that long, whatever it really takes

  // Real time at this very moment. It stands still during a frame until the program that shows the frames
  // sets a clock that tells how long the current one has taken, in seconds.
  static double RealTime() { return realtimeSinceStartup + sinceFrameBegan(); }
  static inline double (*sinceFrameBegan)() = [] { return 0.0; };

  // Moves on by a frame; returns how many fixed steps it holds.
  static int Advance(double realSeconds);
  static void BeginFixedStep();
  static void EndFixedSteps();
  static void Reset();

 private:
  static inline double unspentFixedTime = 0;
};

// The machine's clocks. Tests put their own in place.
struct MachineClock {
  using WallTime = std::chrono::system_clock::time_point;

  static inline WallTime (*now)() = &std::chrono::system_clock::now;
  static inline int64_t (*stopwatch)() = [] {  // ticks of 100 ns since any moment, never going back
    return std::chrono::steady_clock::now().time_since_epoch().count() / 100;
  };
};

inline constexpr int64_t ticksPerSecond = 10'000'000;
int64_t ToTicks(MachineClock::WallTime time);     // of 100 ns since the year 1
MachineClock::WallTime FromTicks(int64_t ticks);
int64_t ToFileTime(MachineClock::WallTime time);  // of 100 ns since 1601

}  // namespace zarn
