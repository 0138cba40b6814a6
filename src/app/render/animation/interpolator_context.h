#pragma once

#include "app/render/animation/interpolator_runner.h"
#include "app/render/animation/pool.h"
#include "engine/anim/tween/tweens.h"

namespace zarn::Moxa::VFXInterpolator {

// One run of one interpolator on one target. It waits in the pool of its kind before and after.
//
// It ends when its tween does, or when it is stopped, and in both cases the same way: what should is put back, the
// runner is told, and the context goes back to its pool.
class HIDDEN InterpolatorContextBase : public Object, public IPoolObj {
 public:
  int32_t targetInstanceId() const { return runner ? runner->targetInstanceId() : 0; }
  bool Valid() const { return static_cast<bool>(runner); }
  const Ref<Tween>& tween() const { return m_tween; }
  bool HasFinished() const { return isFinishing; }

  virtual void Restart(Ptr<InterpolatorRunnerBase> newRunner, Ref<InterpolatorBase> newInterpolator);
  void Stop() { Finish(); }
  virtual void Release();
  void OnRelease() override {}

 protected:
  virtual void Obtain();  // kinds make the tween first
  virtual void Update() {}  // after each step of the tween
  virtual void OnRestore() = 0;
  virtual void IncreaseReferenceCounter() = 0;
  virtual void DecreaseReferenceCounter() = 0;
  // Of the tween: when its delay is over, and at each moment of a cycle.
  virtual void BeginTween() = 0;
  virtual void ShowTween(float time) = 0;

  // For kinds to make theirs. A tween that is killed by others ends its run without telling anybody.
  Ref<Tween> MakeTween(float duration);

  Ref<InterpolatorBase> m_interpolator;
  Ptr<InterpolatorRunnerBase> runner;
  Ref<Tween> m_tween;

 private:
  class RunTween;

  void OnUpdate();
  void Finish();
  void Abandon();

  const Delegate<void()> OnTweenComplete{this, &InterpolatorContextBase::Finish};
  const Delegate<void()> OnTweenUpdate{this, &InterpolatorContextBase::OnUpdate};
  bool isFinishing = false;  // then it is as good as gone for its runner
};

}  // namespace zarn::Moxa::VFXInterpolator
