#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "fixed/float_curve.h"
#include "fixed/fp_vector.h"

// Curves that battle logic evaluates. They are converted once from the float curves that designers draw.
namespace zarn {

enum class CurveWrapMode : int32_t { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 };

struct KeyFrameFp {
  Fp m_Time, m_Value;
  Fp m_InTangent, m_OutTangent;  // an infinite one makes its segment a step
  int32_t m_TangentMode = 0;
  int32_t m_WeightedMode = 0;  // 1: in, 2: out, 3: both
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
  template <FloatKey K> explicit KeyFrameFp(const K& key)
      : KeyFrameFp(FromAuthoredFloat(key.time), FromAuthoredFloat(key.value), FromAuthoredFloat(key.inTangent),
                   FromAuthoredFloat(key.outTangent), FromAuthoredFloat(key.inWeight), FromAuthoredFloat(key.outWeight)) {
    m_WeightedMode = static_cast<int32_t>(key.weightedMode);
    m_TangentMode = static_cast<int32_t>(key.tangentMode);
  }

#define EACH(Type, name, Name, field) \
  PROPERTY Type name() const { return field; } \
  void Set##Name(Type newValue) { field = newValue; }
  EACH(Fp, time, Time, m_Time)
  EACH(Fp, value, Value, m_Value)
  EACH(Fp, inTangent, InTangent, m_InTangent)
  EACH(Fp, outTangent, OutTangent, m_OutTangent)
  EACH(Fp, inWeight, InWeight, m_InWeight)
  EACH(Fp, outWeight, OutWeight, m_OutWeight)
  EACH(int32_t, weightedMode, WeightedMode, m_WeightedMode)
  EACH(int32_t, tangentMode, TangentMode, m_TangentMode)
  EACH(int32_t, tangentModeInternal, TangentModeInternal, m_TangentMode)
#undef EACH
};

class AnimationCurveFp {
 public:
  using KeyList = std::vector<KeyFrameFp>;
  struct KeyframeComparer {
    int32_t Compare(const KeyFrameFp& a, const KeyFrameFp& b) const { return a.m_Time.CompareTo(b.m_Time); }
  };

  static constexpr KeyframeComparer s_comparer{};
  static constexpr Fp Eps = Fp::OneEMinus6;
  // From the four points of a cubic segment to its coefficients, and the same for its slope.
  static constexpr Fp4x4 curveMatrix{1, 0, 0, 0, -3, 3, 0, 0, 3, -6, 3, 0, -1, 3, -3, 1};
  static constexpr Fp3x3 curveMatrixPrime{1, 0, 0, -2, 2, 0, 1, -2, 1};

  AnimationCurveFp() = default;
  explicit AnimationCurveFp(KeyList keys)
      : preWrapMode(CurveWrapMode::Default),
        postWrapMode(CurveWrapMode::Default),
        dataTransformed(true),
        keys(std::make_shared<KeyList>(std::move(keys))) {}
  template <FloatCurve C> explicit AnimationCurveFp(const C& curve)
      : preWrapMode(static_cast<CurveWrapMode>(curve.preWrapMode)),
        postWrapMode(static_cast<CurveWrapMode>(curve.postWrapMode)),
        dataTransformed(true) {
    for (const auto& key : curve.keys) keys->emplace_back(key);
  }
  // `convert` changes the values only, neither tangents nor weights.
  template <FloatCurve C, class Convert> AnimationCurveFp(const C& curve, Convert&& convert) : AnimationCurveFp(curve) {
    for (KeyFrameFp& key : *keys) key.m_Value = convert(key.m_Value);
  }

  CurveWrapMode preWrapMode = CurveWrapMode::Once;
  CurveWrapMode postWrapMode = CurveWrapMode::Once;
  bool dataTransformed = false;  // the keys hold converted data; else the curve refuses to evaluate

  SAVED PROPERTY const KeyList& Keys() const { return *keys; }
  void SetKeys(KeyList newKeys) { keys = std::make_shared<KeyList>(std::move(newKeys)); }
  void AddKey(Fp time, Fp value);  // at the end, whatever its time
  PROPERTY bool DataTransformed() const { return dataTransformed; }
  void ManuallySetDataTransformed(bool transformed) { dataTransformed = transformed; }

  Fp Evaluate(Fp time) const;
  // Copies share their keys, and curves are equal when they do.
  AnimationCurveFp Clone() const { return *this; }
  bool Equals(const AnimationCurveFp& other) const { return keys == other.keys; }
  int32_t GetHashCode() const;

  // With other modes than loop and ping-pong the time stays outside of the keys, where the curve is 0.
  static Fp Wrap(Fp t, CurveWrapMode mode, const KeyFrameFp& first, const KeyFrameFp& last);
  static Fp EvaluateBetweenKeyFrame(Fp time, const KeyFrameFp& left, const KeyFrameFp& right);
  // The cubic segment from (a, y1) to (b, y2) with its slopes and weights.
  static Fp AnimationCurveInterpolant(Fp a, Fp y1, Fp tg1, Fp wt1, Fp b, Fp y2, Fp tg2, Fp wt2, Fp time);

  // Bézier segments by their coefficients: where a segment has a given time, by halving or by its slope.
  // `diff` is how far the time at t is off; the answer lies between the limits.
  static Fp CubicBezier(Fp4 coefficients, Fp t);
  static Fp CubicBezier(Fp3 coefficients, Fp t);
  static Fp DeCasteljauBezier(int32_t degree, std::vector<Fp>& coords, Fp t);
  static void UpdateTLimits(Fp x, Fp time, Fp t, Fp& tBottom, Fp& tTop);
  static void GetTWithBisectionMethod(Fp time, Fp4 curveXCoords, Fp& t, Fp& tBottom, Fp& tTop, Fp& diff);
  static void GetTWithNewtonMethod(Fp time, Fp4 xCoords, Fp4 curveXCoords, Fp& t, Fp& tBottom, Fp& tTop, Fp& diff);
  static Fp UseNewtonMethod(Fp4 curveCoords, Fp coord, Fp t, Fp3 curvePrimeCoords, Fp2 primePrimeCoords, Fp& coordAtT);

 private:
  std::shared_ptr<KeyList> keys = std::make_shared<KeyList>();
};

struct Fp2AnimationCurveFp {
  AnimationCurveFp curveX, curveY;
  Fp2 Evaluate(Fp time) const { return {curveX.Evaluate(time), curveY.Evaluate(time)}; }
};

struct CurveFpExtension {
  // Straightens the curve: each tangent becomes the slope to the neighbouring key.
  EXTENSION static void ToLinearCurveFp(AnimationCurveFp& curveFp);
};

struct CurveKeyInfo {
  Fp m_time, m_value;

  PROPERTY Fp Time() const { return m_time; }
  void SetTime(Fp time) { m_time = time; }
  PROPERTY Fp Value() const { return m_value; }
  void SetValue(Fp value) { m_value = value; }
  int32_t CompareTo(const CurveKeyInfo& other) const { return m_time.CompareTo(other.m_time); }
  bool operator==(const CurveKeyInfo&) const = default;
};

// A curve as a polyline.
class LerpBasedAnimationCurveFp {
 public:
  // A new key comes where the value has changed by this much.
  static constexpr Fp SPrecisionMax = Fp::Point04, SPrecisionMin = Fp::Point02;
  static constexpr int32_t MaxNewKeyPerSample = 25;

  std::vector<CurveKeyInfo> m_keys;  // by time
  CurveWrapMode preWrapMode = CurveWrapMode::Default;  // neither is used: outside it keeps its end values
  CurveWrapMode postWarpMode = CurveWrapMode::Default;
  bool dataTransformed = false;

  PROPERTY std::vector<CurveKeyInfo> Keys() const { return m_keys; }
  void SetKeys(std::vector<CurveKeyInfo> keys) { m_keys = std::move(keys); }

  Fp Evaluate(Fp time) const;
  void MostRelevantKeyPair(Fp time, int32_t& keyIndex1, int32_t& keyIndex2) const;
  template <FloatCurve C> void InitializeFromAnimationCurve(const C& animationCurve);

  bool Equals(const LerpBasedAnimationCurveFp& other) const { return m_keys == other.m_keys; }
  int32_t GetHashCode() const;

 private:
  template <FloatCurve C> void AddSamples(const C& curve, float start, float startValue, float slope, float end);
  void SortKeys();
};

// A curve over [0, 1] as 51 evenly spaced samples.
class SimpleAnimationCurveFp {
 public:
  static constexpr int32_t KeyCount = 50;

  bool dataTransformed = false;
  std::vector<Fp> values;

  PROPERTY bool DataTransformed() const { return dataTransformed; }
  PROPERTY const std::vector<Fp>& Values() const { return values; }

  Fp Evaluate(Fp time) const;
  template <FloatCurve C> void InitializeFromAnimationCurve(const C& curve);
  // Only the curve itself: two with the same samples differ.
  bool Equals(const SimpleAnimationCurveFp& other) const { return this == &other; }
};

template <FloatCurve C> void LerpBasedAnimationCurveFp::InitializeFromAnimationCurve(const C& curve) {
  dataTransformed = true;
  if (std::empty(curve.keys)) return;
  m_keys.clear();
  preWrapMode = static_cast<CurveWrapMode>(curve.preWrapMode);
  postWarpMode = static_cast<CurveWrapMode>(curve.postWrapMode);
  for (auto key = std::begin(curve.keys); key != std::end(curve.keys); ++key) {
    m_keys.push_back({FromAuthoredFloat(key->time), FromAuthoredFloat(key->value)});
    const auto next = std::next(key);
    if (next != std::end(curve.keys)) AddSamples(curve, key->time, key->value, key->outTangent, next->time);
  }
  SortKeys();
}

// Walks from one key to the next in steps that shrink and grow until the value has changed as wanted.
template <FloatCurve C>
void LerpBasedAnimationCurveFp::AddSamples(const C& curve, float start, float startValue, float slope, float end) {
  const auto limit = [end](float step, float from) { return std::max(std::min(step, end - from), 0.01f); };
  float from = start, lastValue = startValue;
  float step = limit((2 - 2 * std::min(std::abs(slope) * 0.5f, 1.0f)) * 0.04f, start);
  int32_t refinements = 0;
  for (float to = from + step; to <= end;) {
    const float middle = (to + from) / 2, value = curve.Evaluate(middle);
    const Fp change = FromAuthoredFloat(std::abs(value - lastValue));
    if (refinements < MaxNewKeyPerSample && (change < SPrecisionMin || change > SPrecisionMax)) {
      ++refinements;
      if (change > SPrecisionMax) {
        to = middle;
      } else {
        from = middle;
        to += step;
      }
      continue;
    }
    m_keys.push_back({FromAuthoredFloat(middle), FromAuthoredFloat(value)});
    refinements = 0;
    step = limit(step, middle);
    from = middle;
    lastValue = value;
    to = middle + step;
  }
}

template <FloatCurve C> void SimpleAnimationCurveFp::InitializeFromAnimationCurve(const C& curve) {
  dataTransformed = true;
  if (std::empty(curve.keys)) return;
  values.clear();
  for (int32_t i = 0; i <= KeyCount; ++i) {
    values.push_back(FromAuthoredFloat(curve.Evaluate(static_cast<float>(i) / KeyCount)));
  }
}

}  // namespace zarn
