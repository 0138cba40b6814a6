#pragma once

#include "engine/anim/curve/animation_curve.h"
#include "engine/anim/curve/gradient.h"

namespace zarn {

enum class ParticleCurveMode : int32_t { Constant = 0, Curve = 1, TwoCurves = 2, TwoConstants = 3 };

// A number that may change with the time, and differ from particle to particle between two limits.
//
//   5     [1, 3]     {curve: {keys: […]}, multiplier: 2}     {min: {keys: […]}, max: {keys: […]}}
struct MinMaxCurve {
  ParticleCurveMode mode = ParticleCurveMode::Constant;
  float constantMin = 0;
  float constantMax = 0;  // also the only constant
  AnimationCurve curveMin;
  AnimationCurve curveMax;  // also the only curve
  float curveMultiplier = 1;

  MinMaxCurve() = default;
  MinMaxCurve(float constant) : constantMin(constant), constantMax(constant) {}
  MinMaxCurve(float min, float max) : mode(ParticleCurveMode::TwoConstants), constantMin(min), constantMax(max) {}
  explicit MinMaxCurve(AnimationCurve curve, float multiplier = 1)
      : mode(ParticleCurveMode::Curve), curveMax(std::move(curve)), curveMultiplier(multiplier) {}

  // At a time from 0 to 1; `share` tells where between the limits.
  float Evaluate(float time, float share = 1) const;
  // The largest constant, or what the curves are multiplied with.
  PROPERTY float multiplier() const;
  void SetMultiplier(float multiplier);  // the smaller constant keeps its proportion

  HIDDEN void ReadJson(const Json& data);
  HIDDEN Json WriteJson() const;
};

// A colour, or any one between two.
struct MinMaxColor {
  Color colorMin{1, 1, 1, 1};
  Color colorMax{1, 1, 1, 1};

  MinMaxColor() = default;
  MinMaxColor(Color color) : colorMin(color), colorMax(color) {}
  MinMaxColor(Color min, Color max) : colorMin(min), colorMax(max) {}

  PROPERTY Color color() const { return colorMax; }
  void SetColor(Color color) { colorMin = colorMax = color; }
  Color Evaluate(float share) const { return Color::Lerp(colorMin, colorMax, share); }
};

}  // namespace zarn
