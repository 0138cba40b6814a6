#pragma once

#include <chrono>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

namespace zarn::NetModule {

// Calls a function on a thread of its own at fixed intervals; two calls never overlap. The destructor
// waits for a running call, so it may not run inside one.
class PeriodicTimer {
 public:
  using Duration = std::chrono::milliseconds;

  PeriodicTimer(Duration first, Duration period, std::function<void()> tick)
      : thread([this, first, period, tick = std::move(tick)] { Run(first, period, tick); }) {}

  ~PeriodicTimer() {
    {
      std::lock_guard lock(mutex);
      stopped = true;
    }
    wake.notify_one();
    thread.join();
  }

 private:
  void Run(Duration first, Duration period, const std::function<void()>& tick) {
    auto next = std::chrono::steady_clock::now() + first;
    std::unique_lock lock(mutex);
    while (!wake.wait_until(lock, next, [this] { return stopped; })) {
      lock.unlock();
      tick();
      lock.lock();
      next = std::max(next + period, std::chrono::steady_clock::now());
    }
  }

  std::mutex mutex;
  std::condition_variable wake;
  bool stopped = false;
  std::thread thread;  // last: it uses the others
};

}  // namespace zarn::NetModule
