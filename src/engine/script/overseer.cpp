#include "engine/script/overseer.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <string>

#include "engine/core/log.h"

namespace zarn {
namespace {

[[noreturn]] void EndProgram() {
  const std::string message = "Scripts never came back: a chain of promises has no end.";
  Log(LogLevel::Error, "Js", message);
  std::fprintf(stderr, "%s\n", message.c_str());  // whoever writes the log may not get to it any more
  std::fflush(stderr);
  std::_Exit(Overseer::exitCode);
}

}  // namespace

Overseer::Overseer(double seconds) : thread([this, seconds] { Watch(seconds); }) {}

Overseer::~Overseer() {
  {
    std::lock_guard lock(mutex);
    isEnding = true;
  }
  wake.notify_one();
  thread.join();
}

void Overseer::Watch(double seconds) {
  constexpr int looks = 10;
  const auto pause = std::chrono::duration<double>(seconds / looks);
  unsigned lastScript = 0, lastNative = 0;
  int stuck = 0;
  std::unique_lock lock(mutex);
  while (!wake.wait_for(lock, pause, [this] { return isEnding; })) {
    const unsigned script = scriptSteps.load(std::memory_order_relaxed);
    const unsigned native = nativeSteps.load(std::memory_order_relaxed);
    const bool isSameScript = script % 2 == 1 && script == lastScript;
    const bool isSlowNative = native % 2 == 1 && native == lastNative;
    if (!isSameScript) stuck = 0;
    else if (!isSlowNative && ++stuck >= looks) EndProgram();
    lastScript = script;
    lastNative = native;
  }
}

}  // namespace zarn
