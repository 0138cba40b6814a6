#pragma once

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>

namespace zarn {

// Ends the program when scripts never come back. The engine itself stops a script that computes for too
// long; but promises that follow each other without end are many short scripts, and nothing stops those.
class Overseer {
 public:
  static constexpr int exitCode = 70;

  explicit Overseer(double seconds);
  ~Overseer();

  // The main thread enters or leaves scripts, and native functions that they call.
  void StepScript() { Step(scriptSteps); }
  void StepNative() { Step(nativeSteps); }

 private:
  static void Step(std::atomic<unsigned>& steps) {
    steps.store(steps.load(std::memory_order_relaxed) + 1, std::memory_order_relaxed);
  }
  void Watch(double seconds);

  std::atomic<unsigned> scriptSteps = 0;  // odd: inside
  std::atomic<unsigned> nativeSteps = 0;
  std::mutex mutex;
  std::condition_variable wake;
  bool isEnding = false;
  std::thread thread;
};

}  // namespace zarn
