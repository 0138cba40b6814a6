#include "engine/anim/tween/ease.h"

#include <cmath>
#include <iterator>
#include <numbers>

namespace zarn {

namespace {

constexpr float pi = std::numbers::pi_v<float>;

float Sine(float t) { return 1 - std::cos(t * pi / 2); }
template <int exponent> float Power(float t) {
  float result = 1;
  for (int i = 0; i < exponent; ++i) result *= t;
  return result;
}
float Expo(float t) { return t > 0 ? std::exp2(10 * (t - 1)) : 0; }
float Circ(float t) { return 1 - std::sqrt(1 - t * t); }
float Back(float t) { return t * t * (2.70158f * t - 1.70158f); }
float Elastic(float t) {
  if (t <= 0 || t >= 1) return t;
  return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * pi / 0.3f);
}
float Bounce(float t) {
  // From its end: a fall, then three jumps, each lower.
  const float u = 1 - t;
  if (u < 1 / 2.75f) return 1 - 7.5625f * u * u;
  const auto jump = [u](float middle, float height) { return 1 - (7.5625f * (u - middle) * (u - middle) + height); };
  if (u < 2 / 2.75f) return jump(1.5f / 2.75f, 0.75f);
  if (u < 2.5f / 2.75f) return jump(2.25f / 2.75f, 0.9375f);
  return jump(2.625f / 2.75f, 0.984375f);
}

// In the order of the enumeration, each for its In, Out and InOut.
constexpr float (*families[])(float) = {&Sine, &Power<2>, &Power<3>, &Power<4>, &Power<5>,
                                        &Expo, &Circ,     &Back,     &Elastic,  &Bounce};

}  // namespace

float ApplyEase(Ease ease, float part) {
  const int index = static_cast<int>(ease) - 1;
  if (index < 0 || index / 3 >= static_cast<int>(std::size(families))) return part;
  const auto in = families[index / 3];
  const auto out = [in](float t) { return 1 - in(1 - t); };
  if (index % 3 == 0) return in(part);
  if (index % 3 == 1) return out(part);
  return part < 0.5f ? in(part * 2) / 2 : (1 + out(part * 2 - 1)) / 2;
}

}  // namespace zarn
