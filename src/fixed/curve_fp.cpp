/*
 * Evaluates three kinds of fixed-point curves: cubic segments between keys, straight lines between
 * keys, and evenly spaced samples. Each Evaluate returns 0 for a curve that isn't marked as
 * converted or has no data. The cubic one then wraps the time, finds the neighbouring keys by
 * halving and solves the segment between them. The straight one halves too, but accepts a key
 * within a tolerance. Both searches need keys in time order, which AddKey and SetKeys don't
 * establish.
 */
#include "fixed/curve_fp.h"

#include <algorithm>

#include "fixed/fixed_hooks.h"
#include "fixed/fp_extra.h"

namespace zarn {

namespace {

bool IsReady(bool dataTransformed) {
  if (!dataTransformed && fixedHooks.logError != nullptr) {
    fixedHooks.logError(
        "CurveFp 没初始化，请不要使用；考虑通过全局更新' 将 Curve Fp 化. -> Tools/FixedPointUtil/"
        "FloatAssetToFixedPointControlWindow");
  }
  return dataTransformed;
}

bool Holds(CurveWrapMode mode) { return mode == CurveWrapMode::Once || mode == CurveWrapMode::ClampForever; }

}  // namespace

// Builds a new list rather than appending in place, since copies of the curve may share the old
// one. Afterwards they no longer compare equal to this curve.
void AnimationCurveFp::AddKey(Fp time, Fp value) {
  KeyList more = *keys;
  more.emplace_back(time, value);
  SetKeys(std::move(more));
}

// Equal curves share one list, so hashing its contents still gives them the same hash.
int32_t AnimationCurveFp::GetHashCode() const {
  int32_t hash = static_cast<int32_t>(keys->size());
  for (const KeyFrameFp& key : *keys) hash = hash * 31 + (key.m_Time.GetHashCode() ^ key.m_Value.GetHashCode());
  return hash;
}

// Works relative to the first key: with keys from 2 to 5, a looping time of 6 goes to Repeat as 4
// with length 3, and 2 is added back.
Fp AnimationCurveFp::Wrap(Fp t, CurveWrapMode mode, const KeyFrameFp& first, const KeyFrameFp& last) {
  const Fp length = last.m_Time - first.m_Time;
  if (mode == CurveWrapMode::Loop) return first.m_Time + MathFpExtra::Repeat(t - first.m_Time, length);
  if (mode == CurveWrapMode::PingPong) return first.m_Time + MathFpExtra::PingPong(t - first.m_Time, length);
  return t;
}

Fp AnimationCurveFp::Evaluate(Fp time) const {
  if (!IsReady(dataTransformed) || keys->empty()) return 0;
  const KeyFrameFp& first = keys->front();
  const KeyFrameFp& last = keys->back();
  if (first.m_Time > time) {
    if (Holds(preWrapMode)) return first.m_Value;
    time = Wrap(time, preWrapMode, first, last);
  }
  if (last.m_Time <= time) {
    if (Holds(postWrapMode)) return last.m_Value;
    time = Wrap(time, postWrapMode, first, last);
  }
  auto low = 0, high = static_cast<int32_t>(keys->size()) - 1;
  // Without an exact hit the loop ends with high just below low, the keys on either side. For keys
  // at 0, 1, 2, 3 and time 1.5 it ends with high = 1 and low = 2.
  while (low <= high) {
    const int32_t middle = low + (high - low) / 2;
    const KeyFrameFp& key = (*keys)[static_cast<size_t>(middle)];
    if (key.m_Time == time) return key.m_Value;
    if (key.m_Time < time) low = middle + 1;
    else high = middle - 1;
  }
  if (high < 0 || low >= static_cast<int32_t>(keys->size())) return last.m_Time == time ? last.m_Value : 0;
  return EvaluateBetweenKeyFrame(time, (*keys)[static_cast<size_t>(high)], (*keys)[static_cast<size_t>(low)]);
}

Fp AnimationCurveFp::EvaluateBetweenKeyFrame(Fp time, const KeyFrameFp& left, const KeyFrameFp& right) {
  // Positive infinity holds the left value until the next key, negative infinity takes the right
  // value at once; if both occur, the positive one wins.
  if (left.m_OutTangent == Fp::Inf || right.m_InTangent == Fp::Inf) return left.m_Value;
  if (left.m_OutTangent == Fp::NegInf || right.m_InTangent == Fp::NegInf) return right.m_Value;
  const Fp leftWeight = left.m_WeightedMode >= 2 ? left.m_OutWeight : Fp::OneOver3;
  const Fp rightWeight = right.m_WeightedMode != 0 ? right.m_InWeight : Fp::OneOver3;
  return AnimationCurveInterpolant(left.m_Time, left.m_Value, left.m_OutTangent, leftWeight, right.m_Time, right.m_Value,
                                   right.m_InTangent, rightWeight, time);
}

Fp AnimationCurveFp::AnimationCurveInterpolant(Fp a, Fp y1, Fp tg1, Fp wt1, Fp b, Fp y2, Fp tg2, Fp wt2, Fp time) {
  // Must come first, as the slopes below are divided by dy.
  if (y1 == y2) return y1;
  const Fp one = 1, two = 2, three = 3, six = 6, eighteen = 18;
  // Moves the segment into a unit square. From (2, 10) to (4, 30), time 3 becomes t = 0.5, and a
  // slope of 5 becomes 5 * 2 / 20 = 0.5.
  const Fp dx = b - a, t = (time - a) / dx, dy = y2 - y1;
  const Fp s1 = tg1 * dx / dy, s2 = tg2 * dx / dy, d = one - wt2;

  // The curve's parameter where its time is t: with even weights t itself, else by Halley's steps.
  Fp u = t;
  // With both weights a third, the time polynomial is v*v*u + 2*v*u*u + u*u*u, which equals u
  // because u + v = 1. Then nothing needs solving.
  if (wt1 != Fp::OneOver3 || wt2 != Fp::OneOver3) {
    u = Fp::Point5;
    for (int round = 0; round < 8; ++round) {
      const Fp v = one - u;
      const Fp x = three * v * v * u * wt1 + three * v * u * u * d + u * u * u - t;
      if (Fp::Abs(x) < two * Eps) break;
      // x1, x2 and x3 are the first three derivatives of x by u.
      const Fp x1 = three * v * v * wt1 + six * v * u * (d - wt1) + three * u * u * (one - d);
      const Fp x2 = six * v * (d - two * wt1) + six * u * (one - two * d + wt1);
      const Fp x3 = eighteen * wt1 - eighteen * d + six;
      u = u - (six * x * x1 * x1 - three * x * x * x2) / (six * x1 * x1 * x1 - six * x * x1 * x2 + x * x * x3);
    }
  }
  const Fp v = one - u;
  return (three * v * v * u * wt1 * s1 + three * v * u * u * (one - wt2 * s2) + u * u * u) * dy + y1;
}

void CurveFpExtension::ToLinearCurveFp(AnimationCurveFp& curve) {
  AnimationCurveFp::KeyList keys = curve.Keys();
  for (size_t i = 1; i < keys.size(); ++i) {
    // Neighbouring keys need different times, or this divides by zero. Keys (0, 0) and (2, 6) get
    // a slope of 3 between them; the outermost two tangents stay as they were.
    const Fp slope = (keys[i].m_Value - keys[i - 1].m_Value) / (keys[i].m_Time - keys[i - 1].m_Time);
    keys[i - 1].m_OutTangent = keys[i].m_InTangent = slope;
  }
  if (!keys.empty()) curve.SetKeys(std::move(keys));
}

Fp LerpBasedAnimationCurveFp::Evaluate(Fp time) const {
  if (!IsReady(dataTransformed) || m_keys.empty()) return 0;
  if (time <= m_keys.front().m_time) return m_keys.front().m_value;
  if (time >= m_keys.back().m_time) return m_keys.back().m_value;
  int32_t first, second;
  MostRelevantKeyPair(time, first, second);
  const CurveKeyInfo& left = m_keys[static_cast<size_t>(first)];
  const CurveKeyInfo& right = m_keys[static_cast<size_t>(second)];
  // Both indices are the same when a key matches the time; interpolating would divide by zero.
  if (first == second) return left.m_value;
  return left.m_value + (time - left.m_time) / (right.m_time - left.m_time) * (right.m_value - left.m_value);
}

void LerpBasedAnimationCurveFp::MostRelevantKeyPair(Fp time, int32_t& keyIndex1, int32_t& keyIndex2) const {
  const auto count = static_cast<int32_t>(m_keys.size());
  int32_t low = 0, high = count - 1;
  while (low <= high) {
    const int32_t middle = low + (high - low) / 2;
    const Fp keyTime = m_keys[static_cast<size_t>(middle)].m_time;
    if (Fp::Abs(keyTime - time) <= Fp::Epsilon) {
      keyIndex1 = keyIndex2 = middle;
      return;
    }
    if (keyTime < time) low = middle + 1;
    else high = middle - 1;
  }
  // Clamping gives a time outside of the keys the end key twice. An empty list yields index 0
  // twice, so callers must check for that first.
  keyIndex1 = std::clamp(high, 0, std::max(0, count - 1));
  keyIndex2 = std::clamp(low, 0, std::max(0, count - 1));
}

int32_t LerpBasedAnimationCurveFp::GetHashCode() const {
  int32_t hash = static_cast<int32_t>(m_keys.size());
  for (const CurveKeyInfo& key : m_keys) hash = hash * 31 + (key.m_time.GetHashCode() ^ key.m_value.GetHashCode());
  return hash;
}

void LerpBasedAnimationCurveFp::SortKeys() {
  // Stable, so keys with equal times keep the order in which they were added.
  std::stable_sort(m_keys.begin(), m_keys.end(), [](const auto& a, const auto& b) { return a.CompareTo(b) < 0; });
}

Fp SimpleAnimationCurveFp::Evaluate(Fp time) const {
  if (!IsReady(dataTransformed) || values.empty()) return 0;
  // Time 0.25 becomes 12.5, halfway between samples 12 and 13. Time 1 becomes 50, which has no
  // right neighbour among 51 samples and takes the last.
  const Fp at = MathFpExtra::Clamp01(time) * KeyCount;
  const auto i = static_cast<size_t>(static_cast<int32_t>(at));
  if (i + 1 >= values.size()) return values.back();
  return values[i] + (at - Fp(static_cast<int>(i))) * (values[i + 1] - values[i]);
}

}  // namespace zarn
