#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "fixed/fp_vector.h"

// Curves that battle logic evaluates. They are converted once from the curves that designers draw.
namespace zarn {

enum class CurveWrapMode : int32_t { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 };

struct KeyFrameFp {
  Fp m_Time, m_Value;
  Fp m_InTangent, m_OutTangent;  // an infinite one makes its segment a step
  int32_t m_TangentMode = 0;
  int32_t m_WeightedMode = 0;    // 1: in, 2: out, 3: both
  Fp m_InWeight, m_OutWeight;

  KeyFrameFp() = default;
  KeyFrameFp(Fp time, Fp value, Fp inTangent = 0, Fp outTangent = 0)
      : m_Time(time), m_Value(value), m_InTangent(inTangent), m_OutTangent(outTangent) {}
  KeyFrameFp(Fp time, Fp value, Fp inTangent, Fp outTangent, Fp inWeight, Fp outWeight)
      : KeyFrameFp(time, value, inTangent, outTangent) {
    m_WeightedMode = 3;
    m_InWeight = inWeight;
    m_OutWeight = outWeight;
  }
};

class AnimationCurveFp {
 public:
  using KeyList = std::vector<KeyFrameFp>;

  AnimationCurveFp() = default;
  explicit AnimationCurveFp(KeyList keys)
      : preWrapMode(CurveWrapMode::Default), postWrapMode(CurveWrapMode::Default), dataTransformed(true),
        keys(std::make_shared<KeyList>(std::move(keys))) {}

  CurveWrapMode preWrapMode = CurveWrapMode::Once;
  CurveWrapMode postWrapMode = CurveWrapMode::Once;
  bool dataTransformed = false;  // the keys hold converted data; else the curve refuses to evaluate

  const KeyList& Keys() const { return *keys; }
  void SetKeys(KeyList newKeys) { keys = std::make_shared<KeyList>(std::move(newKeys)); }
  void AddKey(Fp time, Fp value);  // at the end, whatever its time
  void ManuallySetDataTransformed(bool transformed) { dataTransformed = transformed; }

  Fp Evaluate(Fp time) const;
  // Copies share their keys, and curves are equal when they do.
  bool Equals(const AnimationCurveFp& other) const { return keys == other.keys; }

  static Fp EvaluateBetweenKeyFrame(Fp time, const KeyFrameFp& left, const KeyFrameFp& right);
  // The cubic segment from (a, y1) to (b, y2) with its slopes and weights.
  static Fp AnimationCurveInterpolant(Fp a, Fp y1, Fp tg1, Fp wt1, Fp b, Fp y2, Fp tg2, Fp wt2, Fp time);

 private:
  std::shared_ptr<KeyList> keys = std::make_shared<KeyList>();
};

struct Fp2AnimationCurveFp {
  AnimationCurveFp curveX, curveY;
  Fp2 Evaluate(Fp time) const { return {curveX.Evaluate(time), curveY.Evaluate(time)}; }
};

// Straightens the curve: each tangent becomes the slope to the neighbouring key.
void ToLinearCurveFp(AnimationCurveFp& curve);

struct CurveKeyInfo {
  Fp m_time, m_value;
};

// A curve as a polyline.
class LerpBasedAnimationCurveFp {
 public:
  std::vector<CurveKeyInfo> m_keys;  // by time
  CurveWrapMode preWrapMode = CurveWrapMode::Default;
  CurveWrapMode postWarpMode = CurveWrapMode::Default;
  bool dataTransformed = false;

  Fp Evaluate(Fp time) const;
  void MostRelevantKeyPair(Fp time, int32_t& keyIndex1, int32_t& keyIndex2) const;
};

// A curve over [0, 1] as 51 evenly spaced samples.
class SimpleAnimationCurveFp {
 public:
  static constexpr int32_t KeyCount = 50;

  bool dataTransformed = false;
  std::vector<Fp> values;

  Fp Evaluate(Fp time) const;
};

}  // namespace zarn
