/*
 * Checks the two-dimensional line and segment functions of ColliderMath2D on small whole
 * coordinates whose expected results a float holds exactly, so that plain equality is enough.
 */
#include "fixed/float_geometry.h"

#include <gtest/gtest.h>

namespace zarn {
namespace {

struct Point {
  float x, y;
  bool operator==(const Point&) const = default;
};

TEST(FloatGeometry, SegmentsMeet) {
  const struct {
    Point p1, p2, p3, p4;
    bool meet;
    Point at;
  } cases[] = {{{0, 0}, {2, 2}, {0, 2}, {2, 0}, true, {1, 1}},
               {{0, 0}, {1, 0}, {1, 0}, {2, 1}, true, {1, 0}},    // end points count
               {{0, 2}, {2, 0}, {2, 2}, {0, 0}, true, {1, 1}},    // seen from the other side
               {{0, 0}, {1, 0}, {0, 1}, {1, 1}, false, {0, 0}},   // parallel
               {{0, 0}, {2, 0}, {1, 0}, {3, 0}, false, {0, 0}},   // on one line
               {{0, 0}, {3, 3}, {2, 0}, {3, 1}, false, {0, 0}}};  // only the boxes overlap
  for (const auto& c : cases) {
    // Starts at a point that no case expects, so a miss passes only if the function itself writes
    // {0, 0}.
    Point at{9, 9};
    const bool meet = ColliderMath2D::CalcLineSegment2DIntersection(c.p1.x, c.p1.y, c.p2.x, c.p2.y, c.p3.x, c.p3.y, c.p4.x,
                                                                    c.p4.y, at.x, at.y);
    EXPECT_EQ(meet, c.meet) << "case " << &c - cases;
    EXPECT_EQ(at, c.at) << "case " << &c - cases;
  }
}

TEST(FloatGeometry, DistancesFromLines) {
  // The line runs from (0, 0) to (1, 0), and the sign tells the side: negative for a point above
  // it.
  EXPECT_EQ(ColliderMath2D::Point2LineDistance(0, 0, 1, 0, 0, 1), -1);
  EXPECT_EQ(ColliderMath2D::Point2LineDistance(0, 0, 1, 0, 0, -1), 1);
  // Both ends are the same point, so the line has no direction, and 0 is expected.
  EXPECT_EQ(ColliderMath2D::Point2LineDistance(1, 1, 1, 1, 5, 5), 0);
  // The point (-3, 4) lies before the segment's start, so the start is nearest, at sqrt(9 + 16) =
  // 5, and inside is false.
  const struct {
    Point point, nearest;
    float distance;
    bool inside;
  } cases[] = {{{1, 2}, {1, 0}, 2, true}, {{-3, 4}, {0, 0}, 5, false}, {{5, 4}, {2, 0}, 5, false}};
  for (const auto& c : cases) {
    Point nearest;
    float distance;
    bool inside;
    ColliderMath2D::Point2LineSegmentDistance(0, 0, 2, 0, c.point.x, c.point.y, nearest.x, nearest.y, distance, inside);
    EXPECT_EQ(nearest, c.nearest);
    EXPECT_EQ(distance, c.distance);
    EXPECT_EQ(inside, c.inside);
  }
}

}  // namespace
}  // namespace zarn
