/*
 * Works out a value from one of four modes, and reads and writes it as JSON. The mode follows from
 * the form of the data: a number, a list of two, or an object with either "curve" or "min" and
 * "max". Writing gives the same forms back.
 */
#include "engine/anim/particles/min_max.h"

#include "engine/core/data_reader.h"
#include "engine/core/data_writer.h"

namespace zarn {

float MinMaxCurve::Evaluate(float time, float share) const {
  // The share isn't clamped, so one outside 0 to 1 leads beyond the limits.
  const auto between = [share](float min, float max) { return min + (max - min) * share; };
  const auto valueOf = [&](const AnimationCurve& curve) { return curve.Evaluate(time) * curveMultiplier; };
  switch (mode) {
    case ParticleCurveMode::Constant: return constantMax;
    case ParticleCurveMode::Curve: return valueOf(curveMax);
    case ParticleCurveMode::TwoCurves: return between(valueOf(curveMin), valueOf(curveMax));
    case ParticleCurveMode::TwoConstants: return between(constantMin, constantMax);
  }
  // Reached only if the mode holds a number that the enum doesn't name.
  return 0;
}

float MinMaxCurve::multiplier() const {
  const bool hasCurves = mode == ParticleCurveMode::Curve || mode == ParticleCurveMode::TwoCurves;
  return hasCurves ? curveMultiplier : constantMax;
}

void MinMaxCurve::SetMultiplier(float multiplier) {
  // Must come before constantMax changes, as it needs the old one: 1 and 3 set to 6 give 1 * 6 / 3
  // = 2 and 6. From a largest of 0 there is no proportion, so both become the new number.
  constantMin = constantMax != 0 ? constantMin * multiplier / constantMax : multiplier;
  constantMax = curveMultiplier = multiplier;
}

void MinMaxCurve::ReadJson(const Json& data) {
  if (data.IsNumber()) {
    *this = MinMaxCurve(data.ToFloat());
    return;
  }
  if (data.IsList()) {
    if (data.Size() != 2) data.Fail("two numbers are missing");
    *this = MinMaxCurve(data[0].ToFloat(), data[1].ToFloat());
    return;
  }
  *this = {};
  const bool isOne = data.Has("curve");
  mode = isOne ? ParticleCurveMode::Curve : ParticleCurveMode::TwoCurves;
  curveMultiplier = data["multiplier"].ToFloat(1);
  DataReader reader("a curve");
  reader.Fill(curveMax, data.At(isOne ? "curve" : "max"));
  if (!isOne) reader.Fill(curveMin, data.At("min"));
  // The first problem ends the reading with an exception.
  for (const DataProblem& problem : reader.Problems()) throw JsonError(problem.text, problem.position);
}

Json MinMaxCurve::WriteJson() const {
  if (mode == ParticleCurveMode::Constant) return constantMax;
  if (mode == ParticleCurveMode::TwoConstants) return Json::List({constantMin, constantMax});
  DataWriter writer;
  Json data;
  if (mode == ParticleCurveMode::TwoCurves) data.Set("min", writer.Write(curveMin));
  data.Set(mode == ParticleCurveMode::TwoCurves ? "max" : "curve", writer.Write(curveMax));
  data.Set("multiplier", curveMultiplier);
  return data;
}

}  // namespace zarn
