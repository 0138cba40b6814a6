/*
 * Changes or combines vectors component by component. Each method returns a new vector and leaves
 * its arguments as they were, so the caller has to store the result.
 */
#pragma once

#include "engine/core/marks.h"
#include "engine/scene/vectors.h"

namespace zarn::Moxa {

struct VectorExtension {
  EXTENSION static Vector3 Multiple(const Vector3& a, const Vector3& b) { return a * b; }
  EXTENSION static Vector3 SetX(const Vector3& v, float x) { return {x, v.y, v.z}; }
  EXTENSION static Vector3 SetY(const Vector3& v, float y) { return {v.x, y, v.z}; }
  EXTENSION static Vector3 SetZ(const Vector3& v, float z) { return {v.x, v.y, z}; }
  // By 0 nothing is divided.
  EXTENSION static Vector3 Divide(const Vector3& a, const Vector3& b) {
    // {6, 6, 6} by {2, 0, 3} gives {3, 6, 2}.
    return {b.x == 0 ? a.x : a.x / b.x, b.y == 0 ? a.y : a.y / b.y, b.z == 0 ? a.z : a.z / b.z};
  }
};

}  // namespace zarn::Moxa

namespace zarn::Moxa::Utility {

struct Happy {};

}  // namespace zarn::Moxa::Utility
