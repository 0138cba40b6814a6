/*
 * Builds, shifts, merges and smooths rectangles kept as four edges. Y grows upward, so the upper
 * edge is the larger number, and sizes come out positive only in that order.
 */
#include "framework/gameplay/math_ex.h"

#include <limits>

#include "engine/anim/curve/smooth_damp.h"

namespace zarn::Moxa::GamePlay {

Bounds MathEx::Cerate2DBounds(float top, float bottom, float left, float right) {
  return {{(left + right) / 2, (top + bottom) / 2}, {right - left, top - bottom}};
}

Vector4 MathEx::Create2DBound(Vector3 pos, Vector3 size) {
  // A position of {10, 5} with a size of {4, 2} gives {6, 4, 8, 12}.
  return {pos.y + size.y / 2, pos.y - size.y / 2, pos.x - size.x / 2, pos.x + size.x / 2};
}

Vector4 MathEx::WorldTolocal(Vector4 UDLR, Vector3 parentPos) {
  return UDLR - Vector4(parentPos.y, parentPos.y, parentPos.x, parentPos.x);
}

Vector4 MathEx::Encapsulate(Vector4 a, Vector4 b) {
  // Up and right take the larger value, down and left the smaller: {6, 4, 8, 12} with {5, 1, 9,
  // 15} gives {6, 1, 8, 15}.
  return {a.x > b.x ? a.x : b.x, a.y < b.y ? a.y : b.y, a.z < b.z ? a.z : b.z, a.w > b.w ? a.w : b.w};
}

Vector4 MathEx::Vector4SmothDamp(Vector4 from, Vector4 to, Vector4& speed, float smoothTime, float delta) {
  const auto step = [&](float start, float target, float& velocity) {
    // Infinity as the top speed means no limit.
    return SmoothDamp(start, target, velocity, smoothTime, std::numeric_limits<float>::infinity(), delta);
  };
  return {step(from.x, to.x, speed.x), step(from.y, to.y, speed.y), step(from.z, to.z, speed.z),
          step(from.w, to.w, speed.w)};
}

}  // namespace zarn::Moxa::GamePlay
