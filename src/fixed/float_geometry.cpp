/*
 * Computes intersections of segments and distances to lines and segments in the plane, with cross
 * and dot products. The yes-or-no intersection test runs the full calculation and drops the point.
 */
#include "fixed/float_geometry.h"

#include <algorithm>
#include <cmath>

namespace zarn {

namespace {

bool RangesOverlap(float a1, float a2, float b1, float b2) {
  return std::max(a1, a2) >= std::min(b1, b2) && std::max(b1, b2) >= std::min(a1, a2);
}

}  // namespace

float ColliderMath2D::Distance(float dx, float dy) { return std::sqrt(dx * dx + dy * dy); }

bool ColliderMath2D::CheckLineSegment2DIntersection(float x1, float y1, float x2, float y2, float x3, float y3, float x4,
                                                    float y4) {
  float x, y;
  return CalcLineSegment2DIntersection(x1, y1, x2, y2, x3, y3, x4, y4, x, y);
}

bool ColliderMath2D::CalcLineSegment2DIntersection(float x1, float y1, float x2, float y2, float x3, float y3, float x4,
                                                   float y4, float& x, float& y) {
  x = y = 0;
  // A cheap refusal when the bounding boxes are apart; touching boxes go on.
  if (!RangesOverlap(x1, x2, x3, x4) || !RangesOverlap(y1, y2, y3, y4)) return false;
  const float dx = x2 - x1, dy = y2 - y1;
  const float whole = Vec2Cross(x3 - x4, y3 - y4, dx, dy);
  const float first = Vec2Cross(x1 - x3, y1 - y3, x3 - x4, y3 - y4);
  const float second = Vec2Cross(dx, dy, x1 - x3, y1 - y3);
  // Compares before dividing, so the range turns round with the sign of whole. For (0, 0)-(2, 2)
  // and (0, 2)-(2, 0), whole is -8 and first is -4: half way, at (1, 1).
  const auto isPart = [whole](float part) { return whole > 0 ? part >= 0 && part <= whole : part <= 0 && part >= whole; };
  if (whole == 0 || !isPart(first) || !isPart(second)) return false;
  x = x1 + dx * (first / whole);
  y = y1 + dy * (first / whole);
  return true;
}

float ColliderMath2D::Point2LineDistance(float x1, float y1, float x2, float y2, float x, float y) {
  const float dx = x2 - x1, dy = y2 - y1, length = Distance(dx, dy);
  // A line too short to have a direction gives 0, wherever the point is.
  return length > 0.00001f ? dy / length * (x - x1) - dx / length * (y - y1) : 0;
}

void ColliderMath2D::Point2LineSegmentDistance(float x1, float y1, float x2, float y2, float x, float y, float& nearestX,
                                               float& nearestY, float& distance, bool& inside) {
  const float dx = x2 - x1, dy = y2 - y1, square = Vec2Dot(dx, dy, dx, dy);
  // A segment of no length counts as its first point, with inside true.
  const float along = square > 0 ? Vec2Dot(dx, dy, x - x1, y - y1) / square : 0;
  const float part = std::clamp(along, 0.0f, 1.0f);
  // Clamping leaves a value in range unchanged, so the exact comparison holds, ends included.
  inside = part == along;
  nearestX = x1 + dx * part;
  nearestY = y1 + dy * part;
  distance = Distance(x - nearestX, y - nearestY);
}

}  // namespace zarn
