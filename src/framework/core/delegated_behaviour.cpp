/*
 * Keeps the things that a component must release at its end, and runs callbacks later. Each delay
 * is one of the routines below, started on the component itself. The requests to switch off the
 * component or its object are such delays, too, with the routine and a flag kept for each of the
 * two, so that a new request can stop the old one.
 */
#include "framework/core/delegated_behaviour.h"

#include <algorithm>

#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/core/type.h"
#include "engine/core/wait.h"
#include "engine/scene/game_object.h"

namespace zarn::Moxa::Core {

namespace {

std::string ClassName(const Object& object) {
  const Type* type = TypeOf(object);
  return type == nullptr ? "?" : std::string(type->Name());
}

// The hash is taken once and compared before Equals is asked. The result refers to `r`, so it may
// be used only while that lives.
auto IsSame(const Ref<AutoReleasable>& r) {
  return [&r, hash = r->GetHashCodeEx()](const auto& held) { return held->GetHashCodeEx() == hash && held->Equals(*r); };
}

void Invoke(const DelegatedBehaviour::Callback& callback) {
  // An empty callback is noticed only here, when the delay is over, not when it was asked for.
  if (callback == DelegatedBehaviour::Callback()) throw NullReferenceError();
  callback();
}

Routine AfterFrames(int32_t frames, DelegatedBehaviour::Callback callback) {
  for (int32_t i = 0; i < frames; ++i) co_await WaitNextFrame();
  Invoke(callback);
}

Routine AtEndOfFrame(DelegatedBehaviour::Callback callback) {
  co_await WaitEndOfFrame();
  Invoke(callback);
}

// The time of the frame in which it begins counts.
Routine AfterSeconds(float seconds, bool isScaled, DelegatedBehaviour::Callback callback) {
  // Time is added before the wait. With frames of 0.1 s, a delay of 0.25 s counts 0.1, 0.2, 0.3
  // and calls back three frames later.
  for (float elapsed = 0; elapsed < seconds;) {
    elapsed += isScaled ? FrameTime::deltaTime : FrameTime::unscaledDeltaTime;
    co_await WaitNextFrame();
  }
  Invoke(callback);
}

Routine AfterRealSeconds(float seconds, DelegatedBehaviour::Callback callback) {
  co_await WaitRealSeconds(seconds);
  Invoke(callback);
}

// With times = 2 the callback runs three times: here at once, then at the end of each of two
// delays. When seconds is 0, all three fall into the same frame.
Routine Repeat(float seconds, bool isScaled, DelegatedBehaviour::Callback callback, int32_t times) {
  if (times != 0) Invoke(callback);
  const bool isEndless = times < 0;
  for (int32_t i = 0; isEndless || i < times; ++i) {
    // Without a delay AfterSeconds never waits, and an endless loop would hold up the frame for
    // good. The negated test catches NaN as well.
    if (isEndless && !(seconds > 0)) co_await WaitNextFrame();
    co_await AfterSeconds(seconds, isScaled, callback);
  }
}

}  // namespace

bool DelegatedBehaviour::TryRegisterAutoReleasable(Ref<AutoReleasable> r) {
  if (std::ranges::any_of(releasables, IsSame(r))) return false;
  releasables.push_back(std::move(r));
  return true;
}

void DelegatedBehaviour::RegisterAutoReleasable(Ref<AutoReleasable> r) {
  // Hands over a copy, so that `r` can still be named in the error.
  if (TryRegisterAutoReleasable(r)) return;
  throw ArgumentError("Try to register an AutoReleasable more than once. (" + ClassName(*r) + ")");
}

void DelegatedBehaviour::UnrgisterAutoReleasable(const Ref<AutoReleasable>& r) {
  // Takes out the equal one, which need not be the same object. When there is none, that is only
  // logged.
  if (std::erase_if(releasables, IsSame(r)) > 0) return;
  Log(LogLevel::Warning, "Core",
      "UnrgisterAutoReleasable failed. It could cause a short-time memory leak. (" + ClassName(*r) + ")");
}

// Releases in the order of registration; a second call finds nothing left. Release must not
// register or unregister anything with this owner, since the loop is walking that very list.
void DelegatedBehaviour::ClenUp() {
  for (const Ref<AutoReleasable>& held : releasables) held->Release(*this);
  releasables.clear();
}

Ref<RunningRoutine> DelegatedBehaviour::DelayInvokeInFrames(int32_t frames, Callback callback) {
  return StartCoroutine(AfterFrames(frames, std::move(callback)));
}
Ref<RunningRoutine> DelegatedBehaviour::DelayInvokeEndOfFrame(Callback callback) {
  return StartCoroutine(AtEndOfFrame(std::move(callback)));
}
Ref<RunningRoutine> DelegatedBehaviour::DelayInvokeInSeconds(float seconds, Callback callback) {
  return StartCoroutine(AfterSeconds(seconds, false, std::move(callback)));
}
Ref<RunningRoutine> DelegatedBehaviour::DelayInvokeInScaledSeconds(float seconds, Callback callback) {
  return StartCoroutine(AfterSeconds(seconds, true, std::move(callback)));
}
Ref<RunningRoutine> DelegatedBehaviour::DelayInvokeInRealSeconds(float seconds, Callback callback) {
  return StartCoroutine(AfterRealSeconds(seconds, std::move(callback)));
}
Ref<RunningRoutine> DelegatedBehaviour::RepeatInvokeInSeconds(float seconds, Callback callback, int32_t times) {
  return StartCoroutine(Repeat(seconds, false, std::move(callback), times));
}
Ref<RunningRoutine> DelegatedBehaviour::RepeatInvokeInScaledSeconds(float seconds, Callback callback, int32_t times) {
  return StartCoroutine(Repeat(seconds, true, std::move(callback), times));
}

void DelegatedBehaviour::DisableInFrames(int32_t frames) {
  // An older request must be stopped first, or it would still switch the component off at its own
  // time.
  CancelDisable();
  // Set before the start, because a delay of nothing runs the callback within the next line, and
  // what that sets off should already see the request as pending.
  hasPendingDisable = true;
  pendingDisable = DelayInvokeInFrames(frames, {this, [this] { SetEnabled(false); }});
}
void DelegatedBehaviour::DisableInSeconds(float seconds) {
  CancelDisable();
  hasPendingDisable = true;
  pendingDisable = DelayInvokeInSeconds(seconds, {this, [this] { SetEnabled(false); }});
}
void DelegatedBehaviour::DisableInScaledSeconds(float seconds) {
  CancelDisable();
  hasPendingDisable = true;
  pendingDisable = DelayInvokeInScaledSeconds(seconds, {this, [this] { SetEnabled(false); }});
}
// Also needed after a request has been carried out: it clears the flag, which nothing else does.
void DelegatedBehaviour::CancelDisable() {
  StopCoroutine(std::exchange(pendingDisable, nullptr));
  hasPendingDisable = false;
}
// Does nothing after a delayed switch-off has happened, either, even if the component was enabled
// again since, until CancelDisable is called.
void DelegatedBehaviour::TryToDisable() {
  if (!hasPendingDisable) SetEnabled(false);
}

// Has a routine and a flag of its own, so a pending switch-off of the component alone runs on
// beside it.
void DelegatedBehaviour::DisableGameObjectInFramess(int32_t frames) {
  CleanDisableGameObjectCoroutine();
  hasPendingDeactivation = true;
  pendingDeactivation = DelayInvokeInFrames(frames, {this, [this] { gameObject().SetActive(false); }});
}
void DelegatedBehaviour::DisableGameObjectInSeconds(float seconds) {
  CleanDisableGameObjectCoroutine();
  hasPendingDeactivation = true;
  pendingDeactivation = DelayInvokeInSeconds(seconds, {this, [this] { gameObject().SetActive(false); }});
}
void DelegatedBehaviour::DisableGameObjectInScaledSeconds(float seconds, Callback del) {
  CleanDisableGameObjectCoroutine();
  hasPendingDeactivation = true;
  pendingDeactivation = DelayInvokeInScaledSeconds(seconds, {this, [this, del] {
                                                               gameObject().SetActive(false);
                                                               del();
                                                             }});
}
// The counterpart of CancelDisable for the object; each new request for the object begins with it.
void DelegatedBehaviour::CleanDisableGameObjectCoroutine() {
  StopCoroutine(std::exchange(pendingDeactivation, nullptr));
  hasPendingDeactivation = false;
}

}  // namespace zarn::Moxa::Core
