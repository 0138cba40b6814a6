/*
 * Keeps suspended coroutines in ordered lists and resumes them from the frame loop. Enter lists a
 * wait, RunDue or RunEndOfFrame finds it due and resumes it, and await_resume throws if it was
 * cancelled. BeginFrame must come before RunDue, as it settles which waits are old enough. The
 * lists hold plain pointers, so a wait has to leave them before it is destroyed.
 */
#include "engine/core/wait.h"

#include <algorithm>
#include <limits>
#include <map>
#include <vector>

#include "engine/core/error.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"

namespace zarn {

namespace {

using For = FrameWait::For;

// By the moment they are due and then by their number. Conditions and frames are due at once.
struct Place {
  double due;
  uint64_t number;
  // Compares in the order of declaration, so `due` has to stay first.
  auto operator<=>(const Place&) const = default;
};
using Waits = std::map<Place, FrameWait*>;

struct Lists {
  // One list for each kind, indexed by its value; a new kind needs room here and a place in
  // CancelAll.
  Waits lists[5];
  uint64_t lastNumber = 0;
  uint64_t lastBeforeFrame = 0;
};
Lists& AllLists() {
  static auto* lists = new Lists;  // waits may end after static objects do
  return *lists;
}
Waits& ListOf(For what) { return AllLists().lists[static_cast<int>(what)]; }

}  // namespace

FrameWait::FrameWait(For what, double seconds, std::function<bool()> condition, const CancellationToken& token)
    : what(what), seconds(seconds), condition(std::move(condition)), token(token) {}

FrameWait::~FrameWait() {
  // Numbers start at 1, so 0 means that the wait is in no list.
  if (number != 0) WaitList::Remove(*this);
}

// A cancelled token skips the suspension, and await_resume then throws.
bool FrameWait::await_ready() const { return token.IsCancelled() || (what == For::Condition && condition()); }

void FrameWait::Enter() {
  const double now = what == For::RealTime ? FrameTime::RealTime() : what == For::Time ? FrameTime::time : 0;
  due = now + std::max(0.0, seconds);
  number = ++AllLists().lastNumber;
  ListOf(what).emplace(Place{due, number}, this);
  callback = token.OnCancel([this] {
    // It ends in the next frame: whoever cancels need not expect foreign code to run.
    ListOf(what).erase({due, number});
    // Changed only after the erase, which needs the old key. -1 is due at once and still lies
    // behind the -2 where RunList starts.
    due = -1;
    isCancelled = true;
    ListOf(what).emplace(Place{due, number}, this);
  });
}

void FrameWait::await_resume() const {
  if (isCancelled || token.IsCancelled()) throw CancelledError();
}

void WaitList::Remove(FrameWait& wait) {
  ListOf(wait.what).erase({wait.due, wait.number});
  // Otherwise a later cancellation would call back into a wait that may be gone.
  wait.token.Forget(wait.callback);
  wait.number = 0;
}

void WaitList::Resume(FrameWait& wait) {
  Remove(wait);
  wait.suspension.Resume();  // the wait may be gone afterwards
}

// Runs those whose time has come, up to a number.
static void RunList(For what, double now, uint64_t last, void (*resume)(FrameWait&)) {
  Waits& waits = ListOf(what);
  Place at{-2, 0};
  // Searches anew from the last key, because resumed code may add or remove any entry. With `last`
  // 7, a coroutine that waits again gets number 8 or more and is left for a later pass.
  for (auto next = waits.upper_bound(at); next != waits.end() && next->first.due <= now; next = waits.upper_bound(at)) {
    at = next->first;
    if (at.number <= last) resume(*next->second);
  }
}

void WaitList::BeginFrame() { AllLists().lastBeforeFrame = AllLists().lastNumber; }

void WaitList::RunDue() {
  const uint64_t last = AllLists().lastBeforeFrame;
  RunList(For::NextFrame, 0, last, &Resume);
  RunList(For::Time, FrameTime::time, last, &Resume);
  RunList(For::RealTime, FrameTime::RealTime(), last, &Resume);
  RunList(For::Condition, 0, last, [](FrameWait& wait) {
    bool isSo = true;
    try {
      isSo = wait.isCancelled || wait.condition();
    } catch (...) {
      // Caught here so that the other waits still run. isSo is still true, so the waiter resumes
      // and gets a CancelledError.
      Log(LogLevel::Error, "Wait", "A condition can't be asked, its wait is cancelled: " + DescribeCurrentError());
      wait.isCancelled = true;
    }
    if (isSo) Resume(wait);
  });
}

// Takes the newest number, so waits begun during this frame count too.
void WaitList::RunEndOfFrame() { RunList(For::EndOfFrame, 0, AllLists().lastNumber, &Resume); }

void WaitList::CancelAll() {
  // Fixed beforehand: waits that woken coroutines begin stay listed, so this ends.
  const uint64_t last = AllLists().lastNumber;
  for (For what : {For::NextFrame, For::EndOfFrame, For::Time, For::RealTime, For::Condition}) {
    RunList(what, std::numeric_limits<double>::infinity(), last, [](FrameWait& wait) {
      wait.isCancelled = true;
      Resume(wait);
    });
  }
}

// Resumes nobody; the coroutines stay suspended.
void WaitList::ForgetAll() {
  for (Waits& waits : AllLists().lists) {
    while (!waits.empty()) Remove(*waits.begin()->second);
  }
}

bool WaitList::IsEmpty() {
  return std::ranges::all_of(AllLists().lists, [](const Waits& waits) { return waits.empty(); });
}

Task<> Delay(int milliseconds, CancellationToken token) { co_await WaitRealSeconds(milliseconds / 1000.0, token); }

}  // namespace zarn
