#pragma once

#include <string_view>

#include "engine/anim/tween/tween_sequence.h"
#include "engine/core/list.h"
#include "engine/gfx/color.h"

namespace zarn {

// Makes tweens and moves them. Where a change begins is asked when its delay is over, so that one may follow
// another on the same value.
class Tweens {
 public:
  template <class T> using Getter = Delegate<T()>;
  template <class T> using Setter = Delegate<void(T)>;

  static Ref<Tween> AnimateFloat(Getter<float> get, Setter<float> set, float end, float duration);
  static Ref<Tween> AnimateVector2(Getter<Vector2> get, Setter<Vector2> set, Vector2 end, float duration);
  static Ref<Tween> AnimateVector3(Getter<Vector3> get, Setter<Vector3> set, Vector3 end, float duration);
  static Ref<Tween> AnimateVector4(Getter<Vector4> get, Setter<Vector4> set, Vector4 end, float duration);
  static Ref<Tween> AnimateColor(Getter<Color> get, Setter<Color> set, Color end, float duration);
  // A field or property of an object by name: "localScale", "color.a". It ends with the object. ArgumentError
  // when there is no such thing, or when it has another count of numbers. Without a start it begins as it is.
  static Ref<Tween> AnimateMember(Ptr<Object> object, std::string_view member, List<float> end, float duration,
                                  List<float> start = {});
  static Ref<TweenSequence> Sequence();
  // A kind of one's own.
  HIDDEN static void Add(Ref<Tween> tween) { all.push_back(std::move(tween)); }

  static void KillAll();
  static void KillOf(Ptr<Object> target);

  HIDDEN static void Advance(TweenUpdate update, float seconds, float unscaledSeconds);
  // For whoever takes care of those with TweenUpdate::Manual, once a frame.
  static void AdvanceManual(float seconds, float unscaledSeconds) { Advance(TweenUpdate::Manual, seconds, unscaledSeconds); }

 private:
  template <class T> static Ref<Tween> Start(T* tween);
  static void AdvanceOne(Tween& tween, float seconds);

  static std::vector<Ref<Tween>> all;
  static int running;  // walks through the list
};

}  // namespace zarn
