#pragma once

// Plane geometry in floats, for input and pictures. Battle logic never uses it.
namespace zarn {

struct ColliderMath2D {
  static float Vec2Cross(float dx1, float dy1, float dx2, float dy2) { return dx1 * dy2 - dy1 * dx2; }
  static float Vec2Dot(float dx1, float dy1, float dx2, float dy2) { return dx1 * dx2 + dy1 * dy2; }
  static float Distance(float dx, float dy);

  // Whether the segment from 1 to 2 meets that from 3 to 4. Ends count; parallel segments never meet.
  static bool CheckLineSegment2DIntersection(float x1, float y1, float x2, float y2, float x3, float y3, float x4, float y4);
  // Also where; (0, 0) if they don't meet.
  static bool CalcLineSegment2DIntersection(float x1, float y1, float x2, float y2, float x3, float y3, float x4, float y4,
                                            float& x, float& y);

  // From the line through 1 and 2: negative on its left.
  static float Point2LineDistance(float x1, float y1, float x2, float y2, float x, float y);
  // The point of the segment that is nearest, and whether it lies between the ends.
  static void Point2LineSegmentDistance(float x1, float y1, float x2, float y2, float x, float y, float& nearestX,
                                        float& nearestY, float& distance, bool& inside);
};

}  // namespace zarn
