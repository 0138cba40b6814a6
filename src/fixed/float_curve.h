/*
 * Describes by concepts which float curves and keys can be converted, so the converters are
 * templates that need no engine type. FromAuthoredFloat is their way from float to Fp, and reports
 * each number to a hook before converting it.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <concepts>
#include <iterator>

#include "fixed/fixed_hooks.h"
#include "fixed/fp.h"

namespace zarn {

// What the float curves of authored data look like from here.
template <class K>
concept FloatKey = requires(const K& key) {
  { key.time } -> std::convertible_to<float>;
  { key.value } -> std::convertible_to<float>;
  { key.inTangent } -> std::convertible_to<float>;
  { key.outTangent } -> std::convertible_to<float>;
  { key.inWeight } -> std::convertible_to<float>;
  { key.outWeight } -> std::convertible_to<float>;
  // Only an explicit cast is demanded, so scoped enums fit as well.
  static_cast<int32_t>(key.weightedMode);
  static_cast<int32_t>(key.tangentMode);
};
template <class C>
concept FloatCurve = requires(const C& curve) {
  { *std::begin(curve.keys) } -> FloatKey;
  { curve.Evaluate(0.0f) } -> std::convertible_to<float>;
  static_cast<int32_t>(curve.preWrapMode);
  static_cast<int32_t>(curve.postWrapMode);
};

inline Fp FromAuthoredFloat(float number) {
  if (fixedHooks.onAuthoredFloat != nullptr) fixedHooks.onAuthoredFloat();
  return Fp(number);
}

}  // namespace zarn
