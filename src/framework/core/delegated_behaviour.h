#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/delegate.h"
#include "engine/core/routine.h"
#include "engine/scene/component.h"

namespace zarn::Moxa::Core {

class DelegatedBehaviour;

// Something that a component holds and lets go of when it is destroyed.
class AutoReleasable : public Object {
 public:
  virtual void Release(DelegatedBehaviour& owner) = 0;
  virtual int32_t GetHashCodeEx() const = 0;
  virtual bool Equals(const AutoReleasable& other) const = 0;  // the same resource
};

// Base of managers and most game components: releases what it holds, and does things later.
class DelegatedBehaviour : public Component {
 public:
  // ArgumentError when an equal one is there.
  void RegisterAutoReleasable(Ref<AutoReleasable> r);
  bool TryRegisterAutoReleasable(Ref<AutoReleasable> r);
  void UnrgisterAutoReleasable(const Ref<AutoReleasable>& r);  // without releasing it
  virtual void ClenUp();

  // Each starts a routine of this component, which ends with it. A delay of nothing runs `callback` at once.
  using Callback = Delegate<void()>;
  Ref<RunningRoutine> DelayInvokeInFrames(int32_t frames, Callback callback);
  Ref<RunningRoutine> DelayInvokeEndOfFrame(Callback callback);
  Ref<RunningRoutine> DelayInvokeInSeconds(float seconds, Callback callback);        // unscaled
  Ref<RunningRoutine> DelayInvokeInScaledSeconds(float seconds, Callback callback);
  Ref<RunningRoutine> DelayInvokeInRealSeconds(float seconds, Callback callback);
  // At once and then `times` more; without end when that is negative, then at most once a frame; never when it is 0.
  Ref<RunningRoutine> RepeatInvokeInSeconds(float seconds, Callback callback, int32_t times = -1);
  Ref<RunningRoutine> RepeatInvokeInScaledSeconds(float seconds, Callback callback, int32_t times = -1);

  // Switching the component off later. A new request takes the place of a pending one, which stays
  // "pending" after it has happened, until it is cancelled.
  void DisableInFrames(int32_t frames);
  void DisableInSeconds(float seconds);
  void DisableInScaledSeconds(float seconds);
  void CancelDisable();
  bool IsPendingDisable() const { return hasPendingDisable; }
  void TryToDisable();  // now, unless one is pending

  // The same for its whole object.
  void DisableGameObjectInFramess(int32_t frames);
  void DisableGameObjectInSeconds(float seconds);
  void DisableGameObjectInScaledSeconds(float seconds, Callback del = nullptr);
  void CleanDisableGameObjectCoroutine();
  bool IsPendingDisableGameObject() const { return hasPendingDeactivation; }

  HIDDEN void OnDestroy() override { ClenUp(); }

 private:
  std::vector<Ref<AutoReleasable>> releasables;
  Ref<RunningRoutine> pendingDisable, pendingDeactivation;
  bool hasPendingDisable = false, hasPendingDeactivation = false;
};

}  // namespace zarn::Moxa::Core
