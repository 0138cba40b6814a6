#pragma once

#include "engine/core/json.h"
#include "engine/core/list.h"
#include "engine/core/marks.h"
#include "fixed/curve_fp.h"

namespace zarn {

enum class WeightedMode : int32_t { None = 0, In = 1, Out = 2, Both = 3 };

// A point of a curve. Tangents are slopes; next to an infinite one the curve jumps.
struct Keyframe {
  float time = 0;
  float value = 0;
  float inTangent = 0;
  float outTangent = 0;
  // How far the tangents reach into their segments, from 0 to 1. Where the mode leaves them out: a third.
  float inWeight = 0;
  float outWeight = 0;
  WeightedMode weightedMode = WeightedMode::None;
  int32_t tangentMode = 0;  // means something to editors only

  Keyframe() = default;
  Keyframe(float time, float value, float inTangent = 0, float outTangent = 0)
      : time(time), value(value), inTangent(inTangent), outTangent(outTangent) {}

  // [time, value], [time, value, tangent], [time, value, inTangent, outTangent], and with weights behind
  // them [0, 1, 0, 0, 0.5, null].
  HIDDEN void ReadJson(const Json& data);
  HIDDEN Json WriteJson() const;
  bool operator==(const Keyframe&) const = default;
};

// A value over time, smooth between its keys: {keys: [[0, 0], [0.5, 2, 4], [1, 0]]}
struct AnimationCurve {
  List<Keyframe> keys;  // by time
  // Outside of the keys. All but Loop and PingPong keep the value of the nearest one.
  CurveWrapMode preWrapMode = CurveWrapMode::ClampForever;
  CurveWrapMode postWrapMode = CurveWrapMode::ClampForever;

  AnimationCurve() = default;
  explicit AnimationCurve(List<Keyframe> keys) : keys(std::move(keys)) {}
  static AnimationCurve Constant(float value) { return AnimationCurve({{0, value}}); }
  static AnimationCurve Linear(float startTime, float startValue, float endTime, float endValue);
  static AnimationCurve EaseInOut(float startTime, float startValue, float endTime, float endValue) {
    return AnimationCurve({{startTime, startValue}, {endTime, endValue}});
  }

  float Evaluate(float time) const;  // 0 without keys
  int AddKey(Keyframe key);          // returns its place
  PROPERTY int length() const { return keys.Count(); }
  PROPERTY float endTime() const { return keys.empty() ? 0 : keys.back().time; }

  bool operator==(const AnimationCurve&) const = default;
};

}  // namespace zarn
