#pragma once

#include <array>

#include "app/render/animation/interpolator_runner.h"
#include "engine/core/list.h"

namespace zarn::Moxa::VFXInterpolator {

// Plays a list of interpolators on one target at the same time.
//
//   set.Init(material, MaterialInterpolators, nullptr);
//   set.Restart();                          from the beginning; what still plays ends first
//   set.Stop();                             what should is put back, and OnComplete is called
class InterpolatorSet final : public InterpolatorRunnerBase {
 public:
  using Interpolators = List<Ref<InterpolatorBase>>;

  InterpolatorSet() = default;
  InterpolatorSet(Ptr<NamedObject> target, const List<Ref<InterpolatorBase>>& interpolators, Delegate<void()> onComplete,
                  bool autoStart);
  ~InterpolatorSet() override;

  Delegate<void()> OnComplete;  // when the last one has ended

  void Init(Ptr<NamedObject> target, const List<Ref<InterpolatorBase>>& interpolators, Delegate<void()> onComplete = nullptr,
            bool autoStart = false);
  void Reset() { Init(nullptr, {}); }
  bool CheckIsValid() const { return !m_interpolators.empty() && m_target; }
  // Whether anything has started. What is disabled is left out.
  bool Restart();
  bool Restart(Delegate<void()> onComplete);
  void Stop() override;
  void Kill() { Stop(); }
  // Nothing without a list or a living target, as the next ones.
  void Goto(float time, bool andPlay = false);
  void Pause(bool pause);
  void SetTimeScale(float timeScale);  // also of later runs

  PROPERTY const List<Ref<InterpolatorBase>>& interpolators() const { return m_interpolators; }
  PROPERTY int32_t activeCount() const { return m_activeCount; }  // those that haven't ended

  // What plays in a slot of the present run; null when it has ended. InvalidOperationError for another kind.
  template <class T = InterpolatorContextBase> HIDDEN Ref<T> GetContext(int index) const {
    const Ref<InterpolatorContextBase> context = ContextAt(index);
    if (!context) return nullptr;
    T* found = dynamic_cast<T*>(context.Get());
    if (found == nullptr) ThrowOtherKind(index);
    return Ref<T>(found);
  }
  HIDDEN int ContextCount() const { return m_count; }

  HIDDEN void OnContextRelease(InterpolatorContextBase& context) override;
  HIDDEN void OnTweenFinished() override;

 private:
  Ref<InterpolatorContextBase> ContextAt(int index) const;
  [[noreturn]] static void ThrowOtherKind(int index);
  bool DoRestart();
  void StopContexts();
  void EndRuns();

  Interpolators m_interpolators;
  int32_t m_activeCount = 0;
  std::vector<Ref<InterpolatorContextBase>> m_contexts;  // only grows; of these the first `m_count` belong to the run
  int m_count = 0;
  uint32_t m_run = 0;
};

// Sets on different targets that end as one.
template <size_t count> class HIDDEN InterpolatorSets : public Object {
 public:
  void Pause(bool pause) {
    for (InterpolatorSet& set : sets) set.Pause(pause);
  }
  void Stop() {
    for (InterpolatorSet& set : sets) set.Stop();
  }
  void Kill() { Stop(); }
  void Goto(float time, bool play = false) {
    for (InterpolatorSet& set : sets) set.Goto(time, play);
  }
  void SetTimeScale(float timeScale) {
    for (InterpolatorSet& set : sets) set.SetTimeScale(timeScale);
  }
  PROPERTY int32_t interpolatorCount() const { return playing; }

 protected:
  void Begin(Delegate<void()> callback) {
    onComplete = std::move(callback);
    // What never started never ended either.
    bool isIdle = true;
    for (const InterpolatorSet& set : sets) isIdle = isIdle && set.activeCount() == 0;
    if (isIdle) playing = 0;
  }
  void Play(size_t index, Ptr<NamedObject> target, const List<Ref<InterpolatorBase>>& interpolators) {
    if (interpolators.empty()) return;
    sets[index].Init(target, interpolators);
    ++playing;
    sets[index].Restart(onRunnerFinished);
  }

  std::array<InterpolatorSet, count> sets;

 private:
  void OnRunnerFinished() {
    if (--playing == 0) onComplete();
  }

  int32_t playing = 0;
  Delegate<void()> onComplete;
  const Delegate<void()> onRunnerFinished{this, &InterpolatorSets::OnRunnerFinished};
};

// The callback comes when both have ended. A play that interrupts another one takes its place: Stop first to have
// the former callback called.
class DualInterpolator final : public InterpolatorSets<2> {
 public:
  void Play(Ptr<NamedObject> target1, const List<Ref<InterpolatorBase>>& interpolators1, Ptr<NamedObject> target2,
            const List<Ref<InterpolatorBase>>& interpolators2, Delegate<void()> callback) {
    Begin(std::move(callback));
    InterpolatorSets::Play(0, target1, interpolators1);
    InterpolatorSets::Play(1, target2, interpolators2);
  }
  HIDDEN InterpolatorSet& interpolator1() { return sets[0]; }
  HIDDEN InterpolatorSet& interpolator2() { return sets[1]; }
};

class TriInterpolator final : public InterpolatorSets<3> {
 public:
  void Play(Ptr<NamedObject> target1, const List<Ref<InterpolatorBase>>& interpolators1, Ptr<NamedObject> target2,
            const List<Ref<InterpolatorBase>>& interpolators2, Ptr<NamedObject> target3,
            const List<Ref<InterpolatorBase>>& interpolators3, Delegate<void()> callback) {
    Begin(std::move(callback));
    InterpolatorSets::Play(0, target1, interpolators1);
    InterpolatorSets::Play(1, target2, interpolators2);
    InterpolatorSets::Play(2, target3, interpolators3);
  }
  HIDDEN InterpolatorSet& interpolator1() { return sets[0]; }
  HIDDEN InterpolatorSet& interpolator2() { return sets[1]; }
  HIDDEN InterpolatorSet& interpolator3() { return sets[2]; }
};

}  // namespace zarn::Moxa::VFXInterpolator
