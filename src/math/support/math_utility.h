#pragma once

#include <utility>

#include "engine/core/marks.h"
#include "engine/scene/vectors.h"

namespace zarn::Engine::Core {

// Floats for input and pictures. Battle logic never uses them.
struct MathUtility {
  static float Remap(float value, float from1, float to1, float from2, float to2) {
    return (value - from1) / (to1 - from1) * (to2 - from2) + from2;
  }
  static Vector2 Vector2Rotate(Vector2 v, float deltaRadian);

  // Each component becomes -1, 0 or 1; the edge of the dead zone belongs to it.
  static Vector2 Digitize(Vector2& v) { return Digitize(v, 0.5f, 0.5f); }
  static Vector2 Digitize(Vector2& v, float xDeadZone, float yDeadZone);

  static float TriangleArea(Vector2 pos1, Vector2 pos2, Vector2 pos3);  // positive when the points turn left
  // Of the endless lines through 1 and 2 and through 3 and 4; false and (0, 0) for parallel ones.
  static bool GetIntersection(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, Vector2& intersection);
  // Of the segments. Ends count; parallel ones never meet.
  static bool CheckLineSegment2DIntersect(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4);
  template <class T> HIDDEN static void Swap(T& a, T& b) { std::swap(a, b); }
};

}  // namespace zarn::Engine::Core
