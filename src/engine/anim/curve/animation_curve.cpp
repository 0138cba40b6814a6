/*
 * Evaluates curves made of keys: a time outside of them is brought inside by Wrap, the two
 * neighbouring keys are searched, and Between runs a cubic from one to the other. With weighted
 * tangents time is a cubic of the same parameter too, so SolveCubic first finds the parameter for
 * the time. The search needs keys sorted by time, an order that AddKey keeps. Keys are also read
 * from and written to short lists here.
 */
#include "engine/anim/curve/animation_curve.h"

#include <algorithm>
#include <cmath>

namespace zarn {

namespace {

constexpr float thirdWeight = 1.0f / 3;

bool Has(WeightedMode mode, WeightedMode part) { return (static_cast<int>(mode) & static_cast<int>(part)) != 0; }

float Wrap(float time, CurveWrapMode mode, float start, float end) {
  const float length = end - start;
  // One key, or keys at one time, have no length to repeat, and fmod by 0 would give no number.
  if (length <= 0 || (mode != CurveWrapMode::Loop && mode != CurveWrapMode::PingPong)) {
    return std::clamp(time, start, end);
  }
  const float period = mode == CurveWrapMode::Loop ? length : length * 2;
  float offset = std::fmod(time - start, period);
  if (offset < 0) offset += period;
  // Only PingPong gets past the length: from 0 to 2 the time 3 has offset 3 of 4 and runs back to
  // 1.
  return start + (offset > length ? period - offset : offset);
}

// A cubic from 0 to 1 with its two middle points, and its slope.
float Cubic(float a, float b, float u) {
  const float v = 1 - u;
  return 3 * v * v * u * a + 3 * v * u * u * b + u * u * u;
}
float CubicSlope(float a, float b, float u) {
  const float v = 1 - u;
  return 3 * v * v * a + 6 * v * u * (b - a) + 3 * u * u * (1 - b);
}

// The place where the cubic has the value t. It rises all the way, so halving always gets there; Newton's
// steps are faster where they stay inside.
float SolveCubic(float a, float b, float t) {
  float low = 0, high = 1, u = t;
  for (int round = 0; round < 24; ++round) {
    const float off = Cubic(a, b, u) - t;
    if (std::abs(off) < 1e-6f) break;
    (off > 0 ? high : low) = u;
    const float slope = CubicSlope(a, b, u);
    // A nearly flat slope gives -1, which is outside of the interval, so the step falls back to
    // halving.
    const float next = slope > 1e-6f ? u - off / slope : -1;
    u = next > low && next < high ? next : (low + high) / 2;
  }
  return u;
}

float Between(const Keyframe& left, const Keyframe& right, float time) {
  // As in the curves of battle logic: up at the end of the segment, down at its beginning.
  if (std::max(left.outTangent, right.inTangent) == INFINITY) return left.value;
  if (std::min(left.outTangent, right.inTangent) == -INFINITY) return right.value;
  const auto weight = [](const Keyframe& key, WeightedMode side, float own) {
    // Within 0 to 1 the weights keep time from running backwards, which SolveCubic relies on.
    return Has(key.weightedMode, side) ? std::clamp(own, 0.0f, 1.0f) : thirdWeight;
  };
  // Evaluate passes a time after the left key and before the right one, so the length is above 0.
  const float length = right.time - left.time;
  const float outWeight = weight(left, WeightedMode::Out, left.outWeight);
  const float inWeight = weight(right, WeightedMode::In, right.inWeight);
  const float t = (time - left.time) / length;
  // With thirds the middle points in time are 1/3 and 2/3, and the time cubic is then just u, so t
  // needs no solving.
  const bool isEven = outWeight == thirdWeight && inWeight == thirdWeight;
  const float u = isEven ? t : SolveCubic(outWeight, 1 - inWeight, t);
  const float v = 1 - u;
  // The middle points follow the tangents for their share of the length: from value 0 with slope 3
  // over 2 seconds, a third leads to 2.
  const float first = left.value + left.outTangent * length * outWeight;
  const float second = right.value - right.inTangent * length * inWeight;
  return v * v * v * left.value + 3 * v * v * u * first + 3 * v * u * u * second + u * u * u * right.value;
}

}  // namespace

void Keyframe::ReadJson(const Json& data) {
  const size_t size = data.Size();
  if (size != 2 && size != 3 && size != 4 && size != 6) data.Fail("a key is [time, value, inTangent, outTangent]");
  *this = Keyframe(data[0].ToFloat(), data[1].ToFloat());
  if (size > 2) inTangent = outTangent = data[2].ToFloat();
  if (size > 3) outTangent = data[3].ToFloat();
  if (size < 6) return;
  inWeight = data[4].ToFloat(0);
  outWeight = data[5].ToFloat(0);
  // A null weight leaves its side out: [0, 1, 0, 0, 0.5, null] gives 1, which is In.
  weightedMode = static_cast<WeightedMode>((data[4].IsNull() ? 0 : 1) + (data[5].IsNull() ? 0 : 2));
}

Json Keyframe::WriteJson() const {
  Json data = Json::List({time, value});
  // Numbers are known by their place, so weights bring both tangents with them, even if these are
  // 0 or equal.
  if (inTangent != 0 || outTangent != 0 || weightedMode != WeightedMode::None) data.Add(inTangent);
  if (inTangent != outTangent || weightedMode != WeightedMode::None) data.Add(outTangent);
  if (weightedMode != WeightedMode::None) {
    data.Add(Has(weightedMode, WeightedMode::In) ? Json(inWeight) : Json());
    data.Add(Has(weightedMode, WeightedMode::Out) ? Json(outWeight) : Json());
  }
  return data;
}

AnimationCurve AnimationCurve::Linear(float startTime, float startValue, float endTime, float endValue) {
  const float slope = endTime != startTime ? (endValue - startValue) / (endTime - startTime) : 0;
  return AnimationCurve({{startTime, startValue, slope, slope}, {endTime, endValue, slope, slope}});
}

int AnimationCurve::AddKey(Keyframe key) {
  // A key goes behind others of the same time, and Evaluate then takes the last of them at that
  // time.
  const auto place = std::upper_bound(keys.begin(), keys.end(), key.time,
                                      [](float time, const Keyframe& other) { return time < other.time; });
  return static_cast<int>(keys.insert(place, key) - keys.begin());
}

float AnimationCurve::Evaluate(float time) const {
  if (keys.empty()) return 0;
  const Keyframe& first = keys.front();
  const Keyframe& last = keys.back();
  if (time < first.time) time = Wrap(time, preWrapMode, first.time, last.time);
  // The last time itself isn't wrapped: with Loop from 0 to 2, 2 gives the last key but 4 the
  // first.
  if (time > last.time) time = Wrap(time, postWrapMode, first.time, last.time);
  const auto right =
      std::upper_bound(keys.begin(), keys.end(), time, [](float moment, const Keyframe& key) { return moment < key.time; });
  if (right == keys.end()) return last.value;
  if (right == keys.begin()) return first.value;  // also when the time is no number
  const Keyframe& left = *(right - 1);
  // A key's own time gives its own value, even when an infinite tangent makes the curve jump right
  // after it.
  return left.time == time ? left.value : Between(left, *right, time);
}

}  // namespace zarn
