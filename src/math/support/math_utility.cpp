/*
 * Plane geometry on floats, for input and pictures; the functions share no state and work on their
 * arguments alone.
 */
#include "math/support/math_utility.h"

#include "fixed/float_geometry.h"

namespace zarn::Engine::Core {

Vector2 MathUtility::Vector2Rotate(Vector2 v, float deltaRadian) {
  const float sine = std::sin(deltaRadian), cosine = std::cos(deltaRadian);
  return {v.x * cosine - v.y * sine, v.x * sine + v.y * cosine};
}

Vector2 MathUtility::Digitize(Vector2& v, float xDeadZone, float yDeadZone) {
  // The difference of two tests: with a dead zone of 0.5, 0.7 gives 1 - 0 = 1, -0.7 gives 0 - 1 =
  // -1, and 0.5 gives 0.
  const auto digit = [](float x, float deadZone) { return static_cast<float>((x > deadZone) - (x < -deadZone)); };
  return v = {digit(v.x, xDeadZone), digit(v.y, yDeadZone)};
}

float MathUtility::TriangleArea(Vector2 pos1, Vector2 pos2, Vector2 pos3) {
  return (pos3.x * (pos1.y - pos2.y) + (pos1.x * (pos2.y - pos3.y) + pos2.x * (pos3.y - pos1.y))) * 0.5f;
}

bool MathUtility::GetIntersection(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, Vector2& intersection) {
  intersection = {};
  const Vector2 first = p1 - p2, second = p3 - p4;
  // The cross product of both directions is 0 when they are parallel, and it is the divisor below.
  const float d = first.x * second.y - first.y * second.x;
  if (d == 0) return false;
  const float b = p1.x * p2.y - p1.y * p2.x, c = p3.x * p4.y - p3.y * p4.x;
  intersection = (second * b - first * c) / d;
  return true;
}

bool MathUtility::CheckLineSegment2DIntersect(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4) {
  return ColliderMath2D::CheckLineSegment2DIntersection(p1.x, p1.y, p2.x, p2.y, p3.x, p3.y, p4.x, p4.y);
}

}  // namespace zarn::Engine::Core
