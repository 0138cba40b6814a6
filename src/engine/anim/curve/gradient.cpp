/*
 * Looks up the colour and the alpha at a time by two separate searches and joins them into one
 * colour. Both key lists must be sorted by time, since the search halves them.
 */
#include "engine/anim/curve/gradient.h"

#include <algorithm>

namespace zarn {

namespace {

// The value at a time, given how two keys mix.
template <class Key, class Value, class Mix>
Value ValueAt(const List<Key>& keys, float time, GradientMode mode, Value none, Value Key::*value, Mix mix) {
  if (keys.empty()) return none;
  // The first key at or after the time, so left.time < time <= right->time below and the division
  // never meets 0, even if two keys share a time.
  const auto right =
      std::lower_bound(keys.begin(), keys.end(), time, [](const Key& key, float moment) { return key.time < moment; });
  if (right == keys.end()) return keys.back().*value;
  if (right == keys.begin() || mode == GradientMode::Fixed) return (*right).*value;
  const Key& left = *(right - 1);
  return mix(left.*value, (*right).*value, (time - left.time) / (right->time - left.time));
}

}  // namespace

Color Gradient::Evaluate(float time) const {
  const auto mixAlpha = [](float a, float b, float t) { return a + (b - a) * t; };
  const Color color = ValueAt(colorKeys, time, mode, Color::White(), &GradientColorKey::color, &Color::Lerp);
  return color.WithAlpha(ValueAt(alphaKeys, time, mode, 1.0f, &GradientAlphaKey::alpha, mixAlpha));
}

}  // namespace zarn
