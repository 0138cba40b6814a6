#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <map>
#include <string>

#include "app/render/animation/interpolator.h"
#include "engine/anim/curve/animation_curve.h"
#include "engine/gfx/color.h"
#include "engine/scene/named_object.h"

// What the kinds of interpolators are made of. A kind is a class with its settings, here or in one of the headers
// beside this, and in a source the way to its property: see interpolator_property.h.

namespace zarn::Moxa::VFXInterpolator {

template <class V> V ZeroValue() {
  if constexpr (std::is_trivially_copyable_v<V>) return std::bit_cast<V>(std::array<float, sizeof(V) / sizeof(float)>{});
  else return V();
}

// What is known about a property that was ever animated. It outlives the runs, until its target is gone.
template <class V> struct HIDDEN ReferenceCounter {
  V referenceValue = ZeroValue<V>();              // from before any of them touched it
  V finalInterpolationEndValue = ZeroValue<V>();  // as the last of them has left it
  int32_t counter = 0;                            // how many run
  Ptr<NamedObject> m_weakTargetRef;

  int32_t ActiveInterpolatorCount() const { return counter; }
  const Ptr<NamedObject>& WeakTarget() const { return m_weakTargetRef; }
  bool isAlive() const { return static_cast<bool>(m_weakTargetRef); }
};

// By target and property; kinds with one property only leave the name empty.
template <class V> class HIDDEN ReferenceCounters {
 public:
  ReferenceCounter<V>* Find(int32_t targetId, std::string_view name) {
    const auto found = counters.find(std::pair(targetId, name));
    return found != counters.end() ? &found->second : nullptr;
  }
  ReferenceCounter<V>& Add(int32_t targetId, std::string_view name) { return counters[{targetId, std::string(name)}]; }
  void RemoveDead() {
    std::erase_if(counters, [](const auto& entry) { return !entry.second.isAlive(); });
  }
  size_t Count() const { return counters.size(); }

 private:
  struct Less {
    using is_transparent = void;
    template <class A, class B> bool operator()(const A& a, const B& b) const {
      return a.first != b.first ? a.first < b.first : std::string_view(a.second) < std::string_view(b.second);
    }
  };
  std::map<std::pair<int32_t, std::string>, ReferenceCounter<V>, Less> counters;
};

// How one channel of a value moves.
struct HIDDEN InterpolatorChannel {
  bool fromSource;
  bool absoluteCurve;
  InterpolatorEaseType easeType;
  const AnimationCurve& curve;
};

// Settings of a value that moves as a whole.
template <class V> class WholeValueInterpolator : public InterpolatorBase, public IInterpolatorAssist {
 public:
  using Value = V;

  V startValue = ZeroValue<V>();
  V endValue = ZeroValue<V>();
  bool fromSource = false;     // begins at the reference value
  bool absoluteCurve = false;  // the curve goes by seconds, not by parts of the duration
  InterpolatorEaseType easeType = InterpolatorEaseType::Const;
  AnimationCurve curve;

  void SetFromSource(bool value) { fromSource = value; }
  void SetAbsoluteCurve(bool value) { absoluteCurve = value; }
  void SetEaseType(InterpolatorEaseType value) { easeType = value; }
  void SetCurve(AnimationCurve value) { curve = std::move(value); }
  bool AnyFromSource() const override { return fromSource; }

  HIDDEN static constexpr bool IsSplit() { return false; }
  HIDDEN static constexpr bool Moves(size_t) { return true; }
  HIDDEN InterpolatorChannel Channel(size_t) const { return {fromSource, absoluteCurve, easeType, curve}; }
};

// Settings of a value whose channels can also move apart (splitterMode). Otherwise the first of each list is for
// all of them.
template <class V> class ChannelInterpolator : public InterpolatorBase, public IInterpolatorAssist {
 public:
  using Value = V;
  static constexpr size_t channels = sizeof(V) / sizeof(float);

  V startValue = ZeroValue<V>();
  V endValue = ZeroValue<V>();
  std::array<bool, channels> fromSource{};
  std::array<bool, channels> absoluteCurve{};
  std::array<InterpolatorEaseType, channels> easeType{};
  std::array<AnimationCurve, channels> curve;
  std::array<bool, channels> enabledFields{};  // when split; the other channels are left alone
  bool splitterMode = false;

  // One value is for the first channel, and clears the others.
  void SetFromSource(bool value) { fromSource = {value}; }
  void SetFromSource(const List<bool>& values) { Take(fromSource, values); }
  void SetAbsoluteCurve(bool value) { absoluteCurve = {value}; }
  void SetAbsoluteCurve(const List<bool>& values) { Take(absoluteCurve, values); }
  void SetEaseType(InterpolatorEaseType value) { easeType = {value}; }
  void SetEaseType(const List<InterpolatorEaseType>& values) { Take(easeType, values); }
  void SetCurve(AnimationCurve value) { curve = {std::move(value)}; }
  void SetCurve(const List<AnimationCurve>& values) { Take(curve, values); }
  void SetEnabledFields(bool value) { enabledFields = {value}; }
  void SetEnabledFields(const List<bool>& values) { Take(enabledFields, values); }

  HIDDEN bool enabled() const override { return m_enabled && (!splitterMode || Any(enabledFields)); }
  bool AnyFromSource() const override { return splitterMode ? Any(fromSource) : fromSource[0]; }

  HIDDEN bool IsSplit() const { return splitterMode; }
  HIDDEN bool Moves(size_t channel) const { return !splitterMode || enabledFields[channel]; }
  HIDDEN InterpolatorChannel Channel(size_t i) const { return {fromSource[i], absoluteCurve[i], easeType[i], curve[i]}; }

 private:
  static bool Any(const std::array<bool, channels>& flags) { return std::ranges::find(flags, true) != flags.end(); }
  template <class T> static void Take(std::array<T, channels>& to, const List<T>& values) {
    to = {};
    std::copy_n(values.begin(), std::min(values.size(), channels), to.begin());
  }
};

// What all runs of a kind share; interpolator_property.h makes it.
template <class Kind> struct HIDDEN KindRuns {
  static Ref<InterpolatorContextBase> CreateContext();
  static void RemoveDeadCounters();
  static ReferenceCounter<typename Kind::Value>* FindCounter(int32_t targetId, std::string_view name);
};

template <class Self, class Settings, InterpolatorTargetType type> class InterpolatorKind : public Settings {
 public:
  static constexpr InterpolatorTargetType TargetType = type;

  Ref<InterpolatorBase> Clone() const override { return MakeRef<Self>(static_cast<const Self&>(*this)); }
  InterpolatorTargetType GetTargetType() const override { return type; }
  HIDDEN Ref<InterpolatorContextBase> CreateContext() override { return KindRuns<Self>::CreateContext(); }

  // Forgets targets that are gone.
  static void ClearReferenceCounterMap() { KindRuns<Self>::RemoveDeadCounters(); }
  // Whoever writes the property while it is animated writes its reference value instead. Null when it never was.
  HIDDEN static auto* TryGetReferenceCounter(int32_t targetId, std::string_view name = {}) {
    return KindRuns<Self>::FindCounter(targetId, name);
  }
};

}  // namespace zarn::Moxa::VFXInterpolator
