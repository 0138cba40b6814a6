/*
 * Carries out the runs of an interpolator on a property that PropertyOf can read and write.
 * KindContext notes the value from before animation in a counter shared by the runs on that
 * property, sets the start values when the delay is over, then turns moments of the tween into
 * writes. Whole values are written as the tween shows them; split ones are gathered first and
 * written in the update that follows.
 */
#pragma once

#include "app/render/animation/comparer.h"
#include "app/render/animation/interpolator_context.h"
#include "app/render/animation/interpolator_kind.h"
#include "engine/core/format.h"

// For the sources of kinds only: how their runs reach and move the property.

namespace zarn::Moxa::VFXInterpolator {

// How a kind reaches its property; each specialises it. One lives as long as a run.
template <class Kind> struct PropertyOf;

// The base of these. Absolute values are written as they are.
template <class T> struct PropertyAccess {
  using Target = T;
  // A kind that sets this to true must also have identity() and Combine(), which this context then
  // uses for start values and writes.
  static constexpr bool isRelative = false;
  static std::string_view Name(const InterpolatorBase&) { return {}; }  // among the properties of the target
  void Begin(T&, const InterpolatorBase&) {}
  void End(Ptr<T>) {}
};

template <class Kind> class KindContext final : public InterpolatorContextBase {
  using Property = PropertyOf<Kind>;
  using Target = typename Property::Target;
  using Value = typename Kind::Value;
  static constexpr bool isNumber = std::is_trivially_copyable_v<Value>;
  // Numeric values are handled as float arrays through bit_cast, so such a Value must consist of
  // floats and nothing else.
  static constexpr size_t channels = isNumber ? sizeof(Value) / sizeof(float) : 1;
  using Numbers = std::array<float, channels>;

 public:
  // Both never end: what they hold may be needed until the program does.
  static ReferenceCounters<Value>& Counters() {
    static auto* counters = new ReferenceCounters<Value>;
    return *counters;
  }
  static Pool<KindContext>& Idle() {
    static auto* pool = new Pool<KindContext>;
    return *pool;
  }

  void Restart(Ptr<InterpolatorRunnerBase> newRunner, Ref<InterpolatorBase> newInterpolator) override {
    // The old run ends while its target and settings are still here. The new ones must stand
    // before the base Restart, which reads the property for the counter and takes the duration for
    // the tween.
    Stop();
    target = Cast<Target>(newRunner->target());
    settings = Ref<Kind>(static_cast<Kind*>(newInterpolator.Get()));
    if (target) property.Begin(*target, *settings);
    InterpolatorContextBase::Restart(newRunner, newInterpolator);
  }
  void Release() override {
    // The runner lets go of its reference during the base Release, so this one keeps the context
    // alive until it is back in the pool.
    const Ref<KindContext> self(this);
    property.End(target);
    InterpolatorContextBase::Release();
    property = {};
    target = nullptr;
    settings = nullptr;
    Idle().Release(self);
  }

  Value GetReferenceValue() const {
    if (const auto* counter = Counters().Find(targetInstanceId(), Property::Name(*settings))) return counter->referenceValue;
    throw InvalidOperationError(Format("Should not call here!Reference Not Found target:{0} :{1}:",
                                       target ? target->name() : std::string(), targetInstanceId()));
  }
  Value GetTargetCurrentValue() { return target ? property.Read(*target, *settings) : ZeroValue<Value>(); }
  void SetTargetValue(const Value& value) {
    if (target) property.Write(*target, *settings, value);
  }

 protected:
  void Obtain() override {
    m_tween = MakeTween(settings->duration);
    InterpolatorContextBase::Obtain();
  }
  void OnRestore() override {
    if (target) SetTargetValue(GetReferenceValue());
  }
  // Say a run took an opacity from 1 to 0 and left it there. The next run finds 0, equal to
  // finalInterpolationEndValue, and keeps 1 as the reference; had it found 0.7, that would be the
  // new reference. While other runs are active the value is in motion, so it isn't compared.
  void IncreaseReferenceCounter() override {
    if (!target) return;
    const Value now = GetTargetCurrentValue();
    const std::string_view name = Property::Name(*settings);
    ReferenceCounter<Value>* counter = Counters().Find(targetInstanceId(), name);
    const bool isNew = counter == nullptr;
    if (isNew) {
      counter = &Counters().Add(targetInstanceId(), name);
      counter->m_weakTargetRef = target;
    }
    // What somebody else has written meanwhile is what it goes back to.
    if (isNew || (counter->counter == 0 && !Comparer::Approximately(now, counter->finalInterpolationEndValue))) {
      counter->referenceValue = now;
    }
    ++counter->counter;
  }
  void DecreaseReferenceCounter() override {
    if (!target) return;
    auto* counter = Counters().Find(targetInstanceId(), Property::Name(*settings));
    // The last run out notes what it leaves. Finish and Abandon restore before they call this, so
    // a restored value is what gets noted.
    if (counter != nullptr && --counter->counter == 0) counter->finalInterpolationEndValue = GetTargetCurrentValue();
  }

  void BeginTween() override {
    if constexpr (isNumber) {
      start = std::bit_cast<Numbers>(settings->startValue);
      // Relative values begin at the reference value when they are neutral.
      const auto source = [&] {
        if constexpr (Property::isRelative) return std::bit_cast<Numbers>(Property::identity());
        else return target ? std::bit_cast<Numbers>(GetReferenceValue()) : start;
      };
      if (!settings->AnyFromSource()) return;
      const Numbers from = source();
      for (size_t i = 0; i < channels; ++i) {
        // Unsplit settings let the flag of channel 0 decide for all. Split ones ask each channel,
        // so one can begin at the reference and the next at startValue.
        if (settings->Channel(settings->IsSplit() ? i : 0).fromSource) start[i] = from[i];
      }
    }
  }
  void ShowTween(float time) override {
    if (!settings->IsSplit()) return ShowWhole(Progress(0, time));
    if constexpr (isNumber) {
      const Numbers end = std::bit_cast<Numbers>(settings->endValue);
      for (size_t i = 0; i < channels; ++i) {
        if (settings->Moves(i)) tweenValue[i] = start[i] + (end[i] - start[i]) * Progress(i, time);
      }
    }
  }
  // Channels that don't move keep what the property holds.
  void Update() override {
    if constexpr (isNumber) {
      if (!settings->IsSplit()) return;
      if (!target) return Stop();
      Write(Resolve(Neutral()));
    }
  }

 private:
  // How much of the change is done.
  float Progress(size_t channel, float time) const {
    const InterpolatorChannel how = settings->Channel(channel);
    if (how.easeType == InterpolatorEaseType::Const) return 1;
    // At 0.5 s of a 2 s cycle the curve is read at 0.25, or at 0.5 when it is absolute. A duration
    // of 0 can't be divided by, so it counts as no progress. Without keys the place itself is the
    // progress, which makes a straight line.
    if (!how.absoluteCurve && settings->duration == 0) return 0;
    const float place = how.absoluteCurve ? time : time / settings->duration;
    return how.curve.keys.empty() ? place : how.curve.Evaluate(place);
  }
  void ShowWhole(float progress) {
    if (!target) {
      InterpolatorBase::Error("target became null");
      if (settings->loops < 0) Stop();  // nothing else would ever end it
      return;
    }
    if (runner->Mute) return;
    if constexpr (isNumber) {
      const Numbers end = std::bit_cast<Numbers>(settings->endValue);
      Numbers now;
      for (size_t i = 0; i < channels; ++i) now[i] = start[i] + (end[i] - start[i]) * progress;
      Write(std::bit_cast<Value>(now));
    } else {
      // Values that can't be blended switch over as soon as progress is above 0, and switch back
      // if the curve returns to 0.
      SetTargetValue(progress > 0 ? settings->endValue : settings->startValue);
    }
  }
  void Write(const Value& value) {
    // Combines with the reference and not with the current value, or each step would build on the
    // one before and the change would pile up.
    if constexpr (Property::isRelative) SetTargetValue(Property::Combine(GetReferenceValue(), value));
    else SetTargetValue(value);
  }
  Value Neutral() {
    if constexpr (Property::isRelative) return Property::identity();
    else return GetTargetCurrentValue();
  }
  Value Resolve(const Value& others) const {
    Numbers resolved = std::bit_cast<Numbers>(others);
    for (size_t i = 0; i < channels; ++i) {
      // From (0.2, 0.4, 0.6, 1), with only the last channel moving and now at 0.5, this makes
      // (0.2, 0.4, 0.6, 0.5).
      if (settings->Moves(i)) resolved[i] = tweenValue[i];
    }
    return std::bit_cast<Value>(resolved);
  }

  Property property;
  Ptr<Target> target;
  Ref<Kind> settings;
  Numbers start{};
  Numbers tweenValue{};  // of channels that move apart
};

// A source that knows the way to a property makes the kind with `template struct KindRuns<…>;`.
template <class Kind> Ref<InterpolatorContextBase> KindRuns<Kind>::CreateContext() {
  return KindContext<Kind>::Idle().Rent();
}
template <class Kind> void KindRuns<Kind>::RemoveDeadCounters() { KindContext<Kind>::Counters().RemoveDead(); }
template <class Kind>
ReferenceCounter<typename Kind::Value>* KindRuns<Kind>::FindCounter(int32_t targetId, std::string_view name) {
  return KindContext<Kind>::Counters().Find(targetId, name);
}

}  // namespace zarn::Moxa::VFXInterpolator
