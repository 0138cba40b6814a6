#pragma once

#include "engine/core/marks.h"
#include "engine/scene/vectors.h"

namespace zarn::Moxa::GamePlay {

// Rectangles as their edges: up, down, left, right.
struct MathEx {
  static Bounds Cerate2DBounds(float top, float bottom, float left, float right);
  static Vector4 Create2DBound(Vector3 pos, Vector3 size);
  static Vector4 Create2DBounds(Vector2 minPoint, Vector2 maxPoint) {
    return {maxPoint.y, minPoint.y, minPoint.x, maxPoint.x};
  }
  static Vector4 WorldTolocal(Vector4 UDLR, Vector3 parentPos);
  static Vector2 GetCenter(Vector4 UDLR) { return {(UDLR.z + UDLR.w) / 2, (UDLR.x + UDLR.y) / 2}; }
  static Vector2 GetSize(Vector4 UDLR) { return {UDLR.w - UDLR.z, UDLR.x - UDLR.y}; }
  static Vector4 Encapsulate(Vector4 a, Vector4 b);  // both of them

  static Vector3 XYZMultiply(Vector3 a, Vector3 b) { return a * b; }
  static Vector3 XYZDivide(Vector3 dividend, Vector3 divisor) {
    return {dividend.x / divisor.x, dividend.y / divisor.y, dividend.z / divisor.z};
  }
  // Each component by itself; `speed` is kept from step to step.
  static Vector4 Vector4SmothDamp(Vector4 from, Vector4 to, Vector4& speed, float smoothTime, float delta);
};

}  // namespace zarn::Moxa::GamePlay
