/*
 * Drives the frames of the program and brings work from other threads back to the main one. Step
 * runs the hooks phase by phase, with posted work and waits in between. Worker threads take
 * detached work from a queue, and what they post waits under a mutex until RunPosted takes it.
 * Hooks are held weakly, so their owners decide how long they live. Shutdown repeats waiting and
 * delivering until nothing is left or its patience ends.
 */
#include "engine/core/main_loop.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/core/wait.h"
#include "engine/core/workers.h"

namespace zarn {

namespace {

struct HookEntry {
  FramePhase phase;
  int order;
  std::function<void()> call;
};

// Threads that are made when work waits for them, and end when there is none.
class WorkerThreads {
 public:
  void Run(std::function<void()> work) {
    std::unique_lock lock(mutex);
    waiting.push_back(std::move(work));
    if (threads < most) {
      // The new thread needs the mutex held here, so it can't count itself out before it is
      // counted in.
      std::thread([this] { Work(); }).detach();
      ++threads;
    }
  }

  bool AreBusy() {
    std::lock_guard lock(mutex);
    return threads > 0;
  }
  void FinishUntil(std::chrono::steady_clock::time_point moment) {
    std::unique_lock lock(mutex);
    ended.wait_until(lock, moment, [this] { return threads == 0; });
  }

 private:
  void Work() {
    std::unique_lock lock(mutex);
    while (!waiting.empty()) {
      auto work = std::move(waiting.front());
      waiting.pop_front();
      lock.unlock();
      work();
      // Drops what the work captured while the mutex is free; at the end of the round it would be
      // held again.
      work = nullptr;
      lock.lock();
    }
    --threads;
    // Keeps the mutex until the thread's own thread-local objects are destroyed, so FinishUntil
    // can't see zero threads before that.
    std::notify_all_at_thread_exit(ended, std::move(lock));
  }

  // hardware_concurrency may return 0 when the number is unknown; there are still two then.
  const int most = std::max(2, static_cast<int>(std::thread::hardware_concurrency()));
  std::mutex mutex;
  std::condition_variable ended;
  std::deque<std::function<void()>> waiting;
  int threads = 0;
};

// Never destroyed: other threads may post until the process ends.
struct Shared {
  // Set when All first runs, which `made` brings about while statics are initialised.
  const std::thread::id mainThread = std::this_thread::get_id();
  // By phase and order. Whoever walks them keeps his list, and who changes it makes another one.
  using Hooks = std::vector<std::weak_ptr<HookEntry>>;
  std::shared_ptr<const Hooks> hooks = std::make_shared<Hooks>();
  std::optional<int> exitCode;
  std::mutex mutex;
  std::vector<std::function<void()>> posted;
  WorkerThreads workers;
};
Shared& All() {
  static auto* shared = new Shared;
  return *shared;
}
[[maybe_unused]] const Shared& made = All();  // on the main thread

std::vector<std::function<void()>> TakePosted() {
  std::lock_guard lock(All().mutex);
  // Takes the whole batch, so the work runs without the mutex and may post again; what it posts
  // waits for the next batch.
  return std::exchange(All().posted, {});
}
bool HasPosted() {
  std::lock_guard lock(All().mutex);
  return !All().posted.empty();
}

void Guarded(std::string_view what, const std::function<void()>& call) {
  try {
    call();
  } catch (...) {
    Log(LogLevel::Error, "MainLoop", std::string(what) + " failed: " + DescribeCurrentError());
  }
}

}  // namespace

void MainLoop::Step(double realSeconds) {
  const int fixedSteps = FrameTime::Advance(realSeconds);
  WaitList::BeginFrame();
  RunPosted();
  RunPhase(FramePhase::Input);
  RunPhase(FramePhase::UiEvents);
  for (int i = 0; i < fixedSteps; ++i) {
    FrameTime::BeginFixedStep();
    RunPhase(FramePhase::FixedUpdate);
  }
  FrameTime::EndFixedSteps();
  RunPhase(FramePhase::Update);
  WaitList::RunDue();
  for (FramePhase phase : {FramePhase::Tweens, FramePhase::SceneTick, FramePhase::Animation, FramePhase::LateUpdate,
                           FramePhase::SceneLateTick, FramePhase::Effects, FramePhase::Layout, FramePhase::Render}) {
    RunPhase(phase);
  }
  // Counted after Render, so waits for the end of the frame and Destruction already see the new
  // number.
  ++FrameTime::renderedFrameCount;
  WaitList::RunEndOfFrame();
  RunPhase(FramePhase::Destruction);
}

MainLoop::Hook MainLoop::AddHook(FramePhase phase, int order, std::function<void()> call) {
  auto hook = std::make_shared<HookEntry>(phase, order, std::move(call));
  Shared::Hooks hooks = *All().hooks;
  // Dropped hooks must go first, as the search below reads through each entry.
  std::erase_if(hooks, [](const auto& entry) { return entry.expired(); });
  const auto place = std::ranges::find_if(hooks, [&](const auto& entry) {
    const auto other = entry.lock();
    // Strictly greater, so equals keep the order in which they were added: within a phase, a new 5
    // among 0, 5, 7 goes between 5 and 7.
    return std::pair(other->phase, other->order) > std::pair(phase, order);
  });
  hooks.insert(place, hook);
  All().hooks = std::make_shared<Shared::Hooks>(std::move(hooks));
  return hook;
}

void MainLoop::RunPhase(FramePhase phase) {
  // A hook added during this walk isn't in this list and waits for the next walk of its phase; one
  // dropped meanwhile fails to lock and is skipped.
  const auto hooks = All().hooks;  // hooks may come and go meanwhile
  for (const auto& entry : *hooks) {
    const auto hook = entry.lock();
    if (hook && hook->phase == phase) Guarded("a part of the frame", hook->call);
  }
}

void MainLoop::Post(std::function<void()> work) {
  std::lock_guard lock(All().mutex);
  All().posted.push_back(std::move(work));
}

void MainLoop::RunPosted() {
  for (auto& next : TakePosted()) {
    Guarded("posted work", next);
    // Frees what this work captured before the next one runs, not at the end of the batch.
    next = nullptr;
  }
}

bool MainLoop::IsMainThread() { return std::this_thread::get_id() == All().mainThread; }
// Without workers the work is done before this returns, on the caller's thread.
void MainLoop::RunDetached(std::function<void()> work) { Workers::areUsed ? All().workers.Run(std::move(work)) : work(); }
void MainLoop::Quit(int exitCode) {
  std::optional<int>& code = All().exitCode;
  // Quit(0), Quit(3), Quit(1) leaves 3: a zero gives way, the first other code stays.
  if (code.value_or(0) == 0) code = exitCode;  // an error stays one
}
std::optional<int> MainLoop::ExitCode() { return All().exitCode; }

void MainLoop::Shutdown(std::chrono::milliseconds patience) {
  const auto end = std::chrono::steady_clock::now() + patience;
  // Workers first: they post before they end.
  while (All().workers.AreBusy() || HasPosted() || !WaitList::IsEmpty()) {
    if (std::chrono::steady_clock::now() > end) {
      Log(LogLevel::Error, "MainLoop", "Some work doesn't end and is left behind.");
      WaitList::ForgetAll();
      // The result is thrown away, so this work is dropped without being run.
      TakePosted();
      break;
    }
    // Cancelled waits and delivered results may start new work or waits, so the loop tests all
    // three again after each round.
    WaitList::CancelAll();
    All().workers.FinishUntil(end);
    RunPosted();
  }
  All().exitCode = std::nullopt;
  FrameTime::Reset();
}

}  // namespace zarn
