#include "engine/anim/tween/tweens.h"

#include <algorithm>

#include "engine/anim/clip/animated_member.h"
#include "engine/core/format.h"
#include "engine/core/log.h"

namespace zarn {

namespace {

using Numbers = AnimatedMember::Numbers;

Numbers operator+(const Numbers& a, const Numbers& b) { return {a[0] + b[0], a[1] + b[1], a[2] + b[2], a[3] + b[3]}; }
Numbers operator*(const Numbers& a, float f) { return {a[0] * f, a[1] * f, a[2] * f, a[3] * f}; }

template <class T> class ValueTween final : public Tween {
 public:
  ValueTween(Delegate<T()> get, Delegate<void(T)> set, T end, float duration)
      : get(std::move(get)), set(std::move(set)), end(end), length(std::max(duration, shortest)) {}

 protected:
  double CycleLength() const override { return static_cast<double>(length); }
  void Begin() override { start = get(); }
  void Show(const Moment& moment) override {
    const float time = static_cast<float>(moment.time);
    const float done = easeFunction ? easeFunction(time, length) : ApplyEase(ease, time / length);
    set(start * (isRelative ? 1 : 1 - done) + end * done);
  }

 private:
  // Also a change at once has a beginning and an end.
  static constexpr float shortest = 1e-9f;

  const Delegate<T()> get;
  const Delegate<void(T)> set;
  T start{};
  const T end;
  const float length;
};

}  // namespace

std::vector<Ref<Tween>> Tweens::all;
int Tweens::running = 0;

template <class T> Ref<Tween> Tweens::Start(T* tween) {
  Ref<Tween> made(tween);
  all.push_back(made);
  return made;
}

Ref<Tween> Tweens::AnimateFloat(Getter<float> get, Setter<float> set, float end, float duration) {
  return Start(new ValueTween<float>(std::move(get), std::move(set), end, duration));
}
Ref<Tween> Tweens::AnimateVector2(Getter<Vector2> get, Setter<Vector2> set, Vector2 end, float duration) {
  return Start(new ValueTween<Vector2>(std::move(get), std::move(set), end, duration));
}
Ref<Tween> Tweens::AnimateVector3(Getter<Vector3> get, Setter<Vector3> set, Vector3 end, float duration) {
  return Start(new ValueTween<Vector3>(std::move(get), std::move(set), end, duration));
}
Ref<Tween> Tweens::AnimateVector4(Getter<Vector4> get, Setter<Vector4> set, Vector4 end, float duration) {
  return Start(new ValueTween<Vector4>(std::move(get), std::move(set), end, duration));
}
Ref<Tween> Tweens::AnimateColor(Getter<Color> get, Setter<Color> set, Color end, float duration) {
  return Start(new ValueTween<Color>(std::move(get), std::move(set), end, duration));
}

Ref<Tween> Tweens::AnimateMember(Ptr<Object> object, std::string_view name, List<float> end, float duration,
                                 List<float> start) {
  const AnimatedMember member(object, name);
  const auto toNumbers = [&](const List<float>& list) {
    if (member.Count() == 0 || member.Count() != list.Count()) {
      throw ArgumentError(Format("{0} has {1} numbers that can be animated, not {2}", name, member.Count(), list.Count()));
    }
    Numbers numbers{};
    std::copy(list.begin(), list.end(), numbers.begin());
    return numbers;
  };
  Getter<Numbers> get = [member] { return member.Read(); };
  if (!start.empty()) get = [from = toNumbers(start)] { return from; };
  Ref<Tween> tween = Start(new ValueTween<Numbers>(
      std::move(get), [member](const Numbers& value) { member.Write(value); }, toNumbers(end), duration));
  tween->SetTarget(object);
  return tween;
}

Ref<TweenSequence> Tweens::Sequence() {
  Ref<TweenSequence> sequence = MakeRef<TweenSequence>();
  all.push_back(sequence);
  return sequence;
}

void Tweens::KillAll() {
  for (size_t i = 0; i < all.size(); ++i) {
    if (all[i]) all[i]->Kill();
  }
  if (running == 0) all.clear();
}

void Tweens::KillOf(Ptr<Object> target) {
  for (size_t i = 0; i < all.size(); ++i) {
    if (all[i] && all[i]->hasOwner && all[i]->owner == target) all[i]->Kill();
  }
}

void Tweens::AdvanceOne(Tween& tween, float seconds) {
  try {
    tween.Advance(static_cast<double>(seconds));
  } catch (...) {
    Log(LogLevel::Error, "Tween", "A tween failed and was killed: " + DescribeCurrentError());
    tween.Kill();
  }
}

void Tweens::Advance(TweenUpdate update, float seconds, float unscaledSeconds) {
  ++running;
  const size_t count = all.size();  // those that are made meanwhile begin with the next frame
  for (size_t i = 0; i < count; ++i) {
    const Ref<Tween> tween = all[i];
    if (!tween || tween->isPart || tween->update != update) continue;
    AdvanceOne(*tween, tween->ignoresTimeScale ? unscaledSeconds : seconds);
  }
  if (--running > 0) return;
  std::erase_if(all, [](const Ref<Tween>& tween) { return !tween || tween->isPart; });
}

}  // namespace zarn
