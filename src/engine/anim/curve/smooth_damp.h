#pragma once

#include <algorithm>
#include <cmath>
#include <type_traits>

namespace zarn {

namespace detail {

inline float Dot(float a, float b) { return a * b; }
template <class V> float Dot(V a, V b) { return a.Dot(b); }

}  // namespace detail

// Moves a number or vector towards a target that may move itself, like a spring that never swings over. It gets
// there in about `smoothTime`; `velocity` is kept from step to step.
template <class V>
V SmoothDamp(V current, std::type_identity_t<V> target, V& velocity, float smoothTime, float maxSpeed, float seconds) {
  if (seconds <= 0) return current;
  smoothTime = std::max(smoothTime, 0.0001f);
  const float omega = 2 / smoothTime, x = omega * seconds;
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  V change = current - target;
  const float length = std::sqrt(detail::Dot(change, change)), longest = maxSpeed * smoothTime;
  if (length > longest) change = change * (longest / length);
  const V pull = (velocity + change * omega) * seconds;
  velocity = (velocity - pull * omega) * decay;
  const V next = current - change + (change + pull) * decay;
  if (detail::Dot(V(target - current), V(next - target)) <= 0) return next;
  velocity = V{};  // it would have overshot
  return target;
}

}  // namespace zarn
