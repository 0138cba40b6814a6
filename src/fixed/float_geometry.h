#pragma once

#include <cmath>
#include <utility>

// Plane geometry in floats, for input and pictures. Battle logic never uses it.
namespace zarn {

struct ColliderMath2D {
  static float Vec2Cross(float dx1, float dy1, float dx2, float dy2) { return dx1 * dy2 - dy1 * dx2; }
  static float Vec2Dot(float dx1, float dy1, float dx2, float dy2) { return dx1 * dx2 + dy1 * dy2; }
  static float Distance(float dx, float dy);

  // Whether the segment from 1 to 2 meets that from 3 to 4. Ends count; parallel segments never meet.
  static bool CheckLineSegment2DIntersection(float x1, float y1, float x2, float y2, float x3, float y3, float x4,
                                             float y4);
  // Also where; (0, 0) if they don't meet.
  static bool CalcLineSegment2DIntersection(float x1, float y1, float x2, float y2, float x3, float y3, float x4,
                                            float y4, float& x, float& y);

  // From the line through 1 and 2: negative on its left.
  static float Point2LineDistance(float x1, float y1, float x2, float y2, float x, float y);
  // The point of the segment that is nearest, and whether it lies between the ends.
  static void Point2LineSegmentDistance(float x1, float y1, float x2, float y2, float x, float y, float& nearestX,
                                        float& nearestY, float& distance, bool& inside);
};

namespace Engine::Core {

// For any vector with float members x and y.
struct MathUtility {
  static float Remap(float value, float from1, float to1, float from2, float to2) {
    return (value - from1) / (to1 - from1) * (to2 - from2) + from2;
  }
  template <class V> static V Vector2Rotate(V v, float deltaRadian) {
    const float sine = std::sin(deltaRadian), cosine = std::cos(deltaRadian);
    return V{v.x * cosine - v.y * sine, v.x * sine + v.y * cosine};
  }

  // Each component becomes -1, 0 or 1; the edge of the dead zone belongs to it.
  template <class V> static V Digitize(V& v) { return Digitize(v, 0.5f, 0.5f); }
  template <class V> static V Digitize(V& v, float xDeadZone, float yDeadZone) {
    const auto digit = [](float x, float deadZone) { return static_cast<float>((x > deadZone) - (x < -deadZone)); };
    return v = V{digit(v.x, xDeadZone), digit(v.y, yDeadZone)};
  }

  // Positive when the points turn left.
  template <class V> static float TriangleArea(V p1, V p2, V p3) {
    return (p3.x * (p1.y - p2.y) + (p1.x * (p2.y - p3.y) + p2.x * (p3.y - p1.y))) * 0.5f;
  }
  // Of the endless lines through 1 and 2 and through 3 and 4; false and (0, 0) for parallel ones.
  template <class V> static bool GetIntersection(V p1, V p2, V p3, V p4, V& intersection) {
    intersection = V{0.0f, 0.0f};
    const float d = (p1.x - p2.x) * (p3.y - p4.y) - (p1.y - p2.y) * (p3.x - p4.x);
    if (d == 0) return false;
    const float b = p1.x * p2.y - p1.y * p2.x, c = p3.x * p4.y - p3.y * p4.x;
    intersection = V{(b * (p3.x - p4.x) - (p1.x - p2.x) * c) / d, (b * (p3.y - p4.y) - (p1.y - p2.y) * c) / d};
    return true;
  }
  template <class V> static bool CheckLineSegment2DIntersect(V p1, V p2, V p3, V p4) {
    return ColliderMath2D::CheckLineSegment2DIntersection(p1.x, p1.y, p2.x, p2.y, p3.x, p3.y, p4.x, p4.y);
  }
  template <class T> static void Swap(T& a, T& b) { std::swap(a, b); }
};

}  // namespace Engine::Core
}  // namespace zarn
