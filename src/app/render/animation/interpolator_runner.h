#pragma once

#include "app/render/animation/interpolator.h"
#include "engine/core/delegate.h"
#include "engine/scene/named_object.h"

namespace zarn::Moxa::VFXInterpolator {

// Binds settings to a target and plays them. Whoever ends a runner ends what it plays.
class InterpolatorRunnerBase : public Object {
 public:
  InterpolatorRunnerBase(const InterpolatorRunnerBase&) = delete;  // what it plays knows it
  InterpolatorRunnerBase& operator=(const InterpolatorRunnerBase&) = delete;

  bool Mute = false;  // what it plays writes nothing and puts nothing back

  PROPERTY Ptr<NamedObject> target() const { return m_target; }
  PROPERTY int32_t targetInstanceId() const { return m_targetInstanceId; }  // 0 without one
  PROPERTY float timeScale() const { return m_timeScale; }

  virtual void Stop() = 0;
  HIDDEN virtual void OnContextRelease(InterpolatorContextBase& context) = 0;
  HIDDEN virtual void OnTweenFinished() {}  // once for each run that has come to its end

  void Warning(std::string_view message) const;
  void Error(std::string_view message) const;

 protected:
  InterpolatorRunnerBase() = default;
  void InitBase(Ptr<NamedObject> target);

  Ptr<NamedObject> m_target;
  int32_t m_targetInstanceId = 0;
  float m_timeScale = 1;
};

// Plays one interpolator. A run that is stopped ends like any other: it puts back what it should, then
// `OnComplete` is called.
class InterpolatorRunner final : public InterpolatorRunnerBase {
 public:
  InterpolatorRunner() = default;
  InterpolatorRunner(Ptr<NamedObject> target, Ref<InterpolatorBase> interpolator);
  ~InterpolatorRunner() override;

  Delegate<void()> OnComplete;
  Ref<InterpolatorBase> interpolator;

  void Init(Ptr<NamedObject> target, Ref<InterpolatorBase> interpolator, Delegate<void()> onComplete);
  void Reset() { Init(nullptr, nullptr, nullptr); }
  void Restart(Ptr<NamedObject> target, Ref<InterpolatorBase> interpolator, Delegate<void()> onComplete);
  // False, and nothing happens, without an interpolator or a living target.
  bool Restart();
  bool Restart(Delegate<void()> onComplete);
  void Stop() override;
  void Goto(float time, bool andPlay = false);
  void Pause(bool pause);
  void SetTimeScale(float timeScale);

  HIDDEN const Ref<InterpolatorContextBase>& Context() const { return m_context; }
  HIDDEN void OnContextRelease(InterpolatorContextBase& context) override;
  HIDDEN void OnTweenFinished() override { OnComplete(); }

 private:
  bool IsValid() const { return interpolator && m_target; }
  void EndRuns();
  void DoRestart();

  Ref<InterpolatorContextBase> m_context;
};

}  // namespace zarn::Moxa::VFXInterpolator
