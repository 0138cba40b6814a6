#pragma once

#include <pthread.h>
#include <signal.h>

#include <atomic>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

#include "engine/script/script_env.h"

namespace zarn {

// Watches from a thread of its own that scripts come back. The engine can limit their time by itself, but
// then it asks two clocks at each call, which takes longer than most scripts do. So it is told to only when a
// script is late, by a signal to the main thread.
//
// Promises that follow each other without end are many short scripts, and no limit stops those. The program
// ends then.
class Overseer {
 public:
  static constexpr int exitCode = 70;

  // `stop` runs on the calling thread, between two steps of a script's machine code. It comes again until the
  // script has returned.
  Overseer(const ScriptLimits& limits, std::function<void()> stop);
  ~Overseer();

  void StepCall() { Step(calls); }      // the outermost call into scripts begins or ends
  void StepNative() { Step(natives); }  // it enters or leaves native code, at any depth

 private:
  static void Step(std::atomic<unsigned>& steps) {
    steps.store(steps.load(std::memory_order_relaxed) + 1, std::memory_order_relaxed);
  }
  static void OnSignal(int signal, siginfo_t* info, void* machine);
  void Watch();

  const ScriptLimits limits;
  const std::function<void()> stop;
  const pthread_t owner = pthread_self();
  std::atomic<unsigned> calls = 0;    // odd: inside
  std::atomic<unsigned> natives = 0;
  std::mutex mutex;
  std::condition_variable wake;
  bool isEnding = false;
  std::thread thread;
};

}  // namespace zarn
