#include "engine/script/overseer.h"

#include <link.h>
#include <ucontext.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/log.h"

namespace zarn {
namespace {

constexpr int signalNumber = SIGURG;  // ignored by those who don't expect it

[[noreturn]] void EndProgram() {
  const std::string message = "Scripts never came back: a chain of promises has no end.";
  Log(LogLevel::Error, "Js", message);
  std::fprintf(stderr, "%s\n", message.c_str());  // whoever writes the log may not get to it any more
  std::fflush(stderr);
  std::_Exit(Overseer::exitCode);
}

// Where the code of the program and its libraries lies. Code outside of it was compiled from scripts; a thread
// that is there holds no lock, so a signal handler may do what it likes.
using Ranges = std::vector<std::pair<uintptr_t, uintptr_t>>;
Ranges FindLibraryCode() {
  Ranges ranges;
  const auto add = [](dl_phdr_info* library, size_t, void* data) {
    for (int i = 0; i < library->dlpi_phnum; ++i) {
      const auto& segment = library->dlpi_phdr[i];
      if (segment.p_type != PT_LOAD || (segment.p_flags & PF_X) == 0) continue;
      const uintptr_t start = library->dlpi_addr + segment.p_vaddr;
      static_cast<Ranges*>(data)->emplace_back(start, start + segment.p_memsz);
    }
    return 0;
  };
  dl_iterate_phdr(add, &ranges);
  return ranges;
}
const Ranges& LibraryCode() {
  static const Ranges ranges = FindLibraryCode();
  return ranges;
}

uintptr_t ProgramCounter(const void* machine) {
  const auto& registers = static_cast<const ucontext_t*>(machine)->uc_mcontext;
#if defined(__x86_64__)
  return static_cast<uintptr_t>(registers.gregs[REG_RIP]);
#elif defined(__aarch64__)
  return registers.pc;
#endif
}

}  // namespace

Overseer::Overseer(const ScriptLimits& limits, std::function<void()> stop) : limits(limits), stop(std::move(stop)) {
  LibraryCode();  // the signal handler can't look for it
  struct sigaction action = {};
  action.sa_sigaction = OnSignal;
  action.sa_flags = SA_SIGINFO | SA_RESTART;
  sigaction(signalNumber, &action, nullptr);
  thread = std::thread([this] { Watch(); });
}

Overseer::~Overseer() {
  {
    std::lock_guard lock(mutex);
    isEnding = true;
  }
  wake.notify_one();
  thread.join();
}

void Overseer::OnSignal(int, siginfo_t* info, void* machine) {
  const uintptr_t place = ProgramCounter(machine);
  const bool isLibrary =
      std::ranges::any_of(LibraryCode(), [&](const auto& range) { return place >= range.first && place < range.second; });
  if (isLibrary || info->si_code != SI_QUEUE) return;
  auto* self = static_cast<Overseer*>(info->si_value.sival_ptr);
  if (self->natives % 2 == 0) self->stop();
}

void Overseer::Watch() {
  using Seconds = std::chrono::duration<double>;
  const Seconds usualPause(std::min(limits.runSeconds, limits.promiseSeconds) / 20), shortPause(0.002);
  Seconds pause = usualPause, busy(0);
  unsigned lastCall = 0, lastNative = 0;
  std::unique_lock lock(mutex);
  while (!wake.wait_for(lock, pause, [this] { return isEnding; })) {
    const unsigned call = calls.load(std::memory_order_relaxed), native = natives.load(std::memory_order_relaxed);
    const bool isSlowNative = native % 2 == 1 && native == lastNative;  // not the script's fault
    if (call % 2 == 0 || call != lastCall) busy = Seconds(0);
    else if (!isSlowNative) busy += pause;
    lastCall = call;
    lastNative = native;
    if (busy.count() >= limits.promiseSeconds) EndProgram();
    const bool isLate = busy.count() >= limits.runSeconds;
    if (isLate) pthread_sigqueue(owner, signalNumber, {.sival_ptr = this});
    pause = isLate ? shortPause : usualPause;
  }
}

}  // namespace zarn
