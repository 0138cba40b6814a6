/*
 * The arithmetic behind transforms: rotations as quaternions, their way to and from angles in
 * degrees, matrices built from position, rotation and scale, and boxes along the axes. Angles
 * become radians only inside the helpers here. Rotating a vector and inverting a quaternion count
 * on length 1, so what may have drifted goes through Normalized. Matrices keep the scaled, turned
 * axes in their first three columns and the position in the fourth, and the inverse is built on
 * that layout.
 */
#include "engine/scene/vectors.h"

#include <numbers>

namespace zarn {
namespace {

constexpr float toRadians = std::numbers::pi_v<float> / 180;

// Brings the -180 to 180 of atan2 to 0 up to below 360, so -90 becomes 270. A tiny negative angle
// is rounded to exactly 360 by the addition and therefore has to become 0; the test for 0 also
// turns -0 into 0.
float ToDegrees(float radians) {
  float degrees = radians / toRadians;
  if (degrees < 0) degrees += 360;
  return degrees >= 360 || degrees == 0 ? 0 : degrees;
}

// `axis` must have length 1. A quaternion holds half the angle: 90 degrees about Z give z and w of
// about 0.707 each.
Quaternion AroundAxis(Vector3 axis, float degrees) {
  const float half = degrees * toRadians / 2;
  axis *= std::sin(half);
  return {axis.x, axis.y, axis.z, std::cos(half)};
}

}  // namespace

Quaternion Quaternion::Euler(Vector3 degrees) {
  return AroundAxis({0, 1, 0}, degrees.y) * AroundAxis({1, 0, 0}, degrees.x) * AroundZ(degrees.z);
}

Quaternion Quaternion::AroundZ(float degrees) { return AroundAxis({0, 0, 1}, degrees); }

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
  const Vector3 z = forward.Normalized();
  Vector3 x = up.Cross(z).Normalized();
  // No direction, no turn.
  if (z == Vector3()) return {};
  // `up` gives no right-hand side when it runs along `forward`. With the usual `up` that means
  // looking straight up or down, and X then stays where it is.
  if (x == Vector3()) x = std::abs(z.y) > 0.5f ? Vector3(1, 0, 0) : Vector3(0, 1, 0).Cross(z).Normalized();
  const Vector3 y = z.Cross(x);
  // From the matrix with the columns x, y, z; the largest component first keeps the division exact.
  const float trace = x.x + y.y + z.z;
  // Here w is above one half, so the divisor is above 2. Looking along X has a trace of 1 and
  // gives y = w = 0.707, a quarter turn about Y.
  if (trace > 0) {
    const float s = std::sqrt(trace + 1) * 2;
    return Quaternion((y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4).Normalized();
  }
  // Near a half turn w can be 0 and no longer serves as divisor, so the largest of the other
  // components does. Looking along -Z has a trace of -1, takes the branch for Y with s = 4 and
  // gives (0, 1, 0, 0).
  if (x.x > y.y && x.x > z.z) {
    const float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
    return Quaternion(s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s).Normalized();
  }
  if (y.y > z.z) {
    const float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
    return Quaternion((y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s).Normalized();
  }
  const float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
  return Quaternion((z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s).Normalized();
}

// Reads the angles from where the three axes end up. X comes out between -90 and 90 before it is
// wrapped, so other angles may come back than went into Euler: (100, 0, 0) returns as (80, 180,
// 180), which is the same rotation.
Vector3 Quaternion::EulerAngles() const {
  const Vector3 right = *this * Vector3(1, 0, 0), up = *this * Vector3(0, 1, 0), forward = *this * Vector3(0, 0, 1);
  const float level = std::hypot(forward.x, forward.z);
  const float x = ToDegrees(std::atan2(-forward.y, level));
  // Straight up or down, turns about Y and Z are the same.
  if (level < 1e-6f) return {x, ToDegrees(std::atan2(-right.z, right.x)), 0};
  return {x, ToDegrees(std::atan2(forward.x, forward.z)), ToDegrees(std::atan2(right.y, up.y))};
}

// A quaternion of length 0 becomes the one that turns nothing, instead of a division by 0.
Quaternion Quaternion::Normalized() const {
  const float length = std::sqrt(Dot(*this));
  return length > 0 ? Quaternion(x / length, y / length, z / length, w / length) : Quaternion();
}

Quaternion Quaternion::operator*(Quaternion o) const {
  return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
          w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
}

// The product of rotation, vector and inverse rotation, multiplied out to two cross products. It
// holds only for length 1.
Vector3 Quaternion::operator*(Vector3 v) const {
  const Vector3 axis(x, y, z);
  const Vector3 twice = axis.Cross(v) * 2;
  return v + twice * w + axis.Cross(twice);
}

// Each column is an axis, scaled first and then turned, so a point is scaled, turned and moved in
// this order.
Matrix4x4 Matrix4x4::Trs(Vector3 position, Quaternion rotation, Vector3 scale) {
  const Vector3 x = rotation * Vector3(scale.x, 0, 0);
  const Vector3 y = rotation * Vector3(0, scale.y, 0);
  const Vector3 z = rotation * Vector3(0, 0, scale.z);
  return {{{x.x, y.x, z.x, position.x}, {x.y, y.y, z.y, position.y}, {x.z, y.z, z.z, position.z}, {0, 0, 0, 1}}};
}

Matrix4x4 Matrix4x4::operator*(const Matrix4x4& o) const {
  Matrix4x4 result;
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) {
      float sum = 0;
      for (int i = 0; i < 4; ++i) sum += m[row][i] * o.m[i][column];
      result.m[row][column] = sum;
    }
  }
  return result;
}

Vector4 Matrix4x4::operator*(Vector4 v) const {
  auto row = [&](int r) { return m[r][0] * v.x + m[r][1] * v.y + m[r][2] * v.z + m[r][3] * v.w; };
  return {row(0), row(1), row(2), row(3)};
}

Vector3 Matrix4x4::MultiplyPoint(Vector3 p) const { return MultiplyVector(p) + Column(3); }

Vector3 Matrix4x4::MultiplyVector(Vector3 v) const { return Column(0) * v.x + Column(1) * v.y + Column(2) * v.z; }

Matrix4x4 Matrix4x4::Inverse() const {
  const Vector3 x = Column(0), y = Column(1), z = Column(2);
  // Each row is perpendicular to the two other columns, so after the division it yields 1 for its
  // own column and 0 for the others.
  Vector3 rows[3] = {y.Cross(z), z.Cross(x), x.Cross(y)};
  const float determinant = x.Dot(rows[0]);
  if (determinant != 0) {
    for (Vector3& row : rows) row = row / determinant;
  } else {
    // A flattened matrix has no true inverse, so each axis is undone by itself. A scale of (2, 0,
    // 4) gives 0.5, 0 and 0.25; this is exact only while the axes are at right angles.
    const Vector3 axes[3] = {x, y, z};
    for (int i = 0; i < 3; ++i) {
      const float square = axes[i].SqrMagnitude();
      rows[i] = square > 0 ? axes[i] / square : Vector3();
    }
  }
  const Vector3 moved = Column(3);
  Matrix4x4 result;
  for (int row = 0; row < 3; ++row) {
    // The last value takes the position away after the rows have acted: with scale 2 and x = 10
    // the row is 0.5 and -5, which takes 14 to 2.
    const float values[4] = {rows[row].x, rows[row].y, rows[row].z, -rows[row].Dot(moved)};
    std::copy(values, values + 4, result.m[row]);
  }
  return result;
}

// Points on the surface count as inside.
bool Bounds::Contains(Vector3 p) const {
  const Vector3 away = p - center;
  return std::abs(away.x) <= extents.x && std::abs(away.y) <= extents.y && std::abs(away.z) <= extents.z;
}

// Boxes meet when their centers are no further apart on each axis than both half sizes together.
// Touching counts: half sizes 1 and 2 at a distance of 3 still meet.
bool Bounds::Intersects(const Bounds& o) const {
  const Vector3 away = o.center - center, reach = extents + o.extents;
  return std::abs(away.x) <= reach.x && std::abs(away.y) <= reach.y && std::abs(away.z) <= reach.z;
}

// Both corners are computed before `center` changes, since min() and max() derive from it. A box
// from -1 to 1 that takes in 5 gets center 2 and extent 3. A default Bounds is a point at the
// origin, so growing one keeps the origin inside.
void Bounds::Encapsulate(Vector3 p) {
  const Vector3 low(std::min(min().x, p.x), std::min(min().y, p.y), std::min(min().z, p.z));
  const Vector3 high(std::max(max().x, p.x), std::max(max().y, p.y), std::max(max().z, p.z));
  center = (low + high) * 0.5f;
  extents = (high - low) * 0.5f;
}

}  // namespace zarn
