/*
 * Builds projection matrices, inverts general matrices and tests boxes against a view. Both
 * projections bring the near plane to -1 and the far plane to 1 in Z, and Frustum takes its planes
 * from the rows of a matrix with that clip range.
 */
#include "engine/gfx/projection.h"

#include <algorithm>
#include <utility>

namespace zarn {

namespace {

constexpr float radiansPerDegree = 3.14159265f / 180;

// Scale and shift of Z for clip values from -1 to 1.
float Range(float nearPlane, float farPlane) { return std::max(farPlane - nearPlane, 1e-4f); }

}  // namespace

Matrix4x4 Perspective(float verticalDegrees, float aspect, float nearPlane, float farPlane) {
  nearPlane = std::max(nearPlane, 1e-3f);
  const float focal = 1 / std::tan(std::clamp(verticalDegrees, 0.01f, 179.0f) * radiansPerDegree / 2);
  const float range = Range(nearPlane, farPlane);
  Matrix4x4 result;
  result.m[0][0] = focal / std::max(aspect, 1e-4f);
  result.m[1][1] = focal;
  // The far plane is written as near plus range, so a mended range counts in both terms. With
  // planes at 1 and 3 they become 2 and -3: Z 1 gives -1 / 1 = -1, Z 3 gives 3 / 3 = 1.
  result.m[2][2] = (nearPlane + range + nearPlane) / range;
  result.m[2][3] = -2 * nearPlane * (nearPlane + range) / range;
  // W becomes the Z of camera space, and the division by it makes distant things smaller.
  result.m[3][2] = 1;
  result.m[3][3] = 0;
  return result;
}

Matrix4x4 Orthographic(const Rect& seen, float nearPlane, float farPlane) {
  const float range = Range(nearPlane, farPlane);
  Matrix4x4 result;
  result.m[0][0] = 2 / std::max(seen.width, 1e-6f);
  result.m[1][1] = 2 / std::max(seen.height, 1e-6f);
  result.m[2][2] = 2 / range;
  result.m[0][3] = -seen.center().x * result.m[0][0];
  result.m[1][3] = -seen.center().y * result.m[1][1];
  result.m[2][3] = -1 - nearPlane * result.m[2][2];
  return result;
}

Matrix4x4 GeneralInverse(const Matrix4x4& matrix) {
  // Gauss-Jordan elimination: the left half is turned into the identity, and the same steps turn
  // the identity on the right into the inverse.
  double rows[4][8];
  for (int r = 0; r < 4; ++r) {
    for (int c = 0; c < 4; ++c) {
      rows[r][c] = matrix.m[r][c];
      rows[r][c + 4] = r == c;
    }
  }
  for (int column = 0; column < 4; ++column) {
    // The largest remaining value becomes the pivot, which limits rounding errors. If even that is
    // 0, the matrix has no inverse.
    int best = column;
    for (int r = column + 1; r < 4; ++r)
      if (std::abs(rows[r][column]) > std::abs(rows[best][column])) best = r;
    std::swap(rows[column], rows[best]);
    const double pivot = rows[column][column];
    if (pivot == 0) return Matrix4x4::Trs({}, {}, {});
    for (double& value : rows[column]) value /= pivot;
    for (int r = 0; r < 4; ++r) {
      if (r == column) continue;
      const double factor = rows[r][column];
      for (int c = 0; c < 8; ++c) rows[r][c] -= factor * rows[column][c];
    }
  }
  Matrix4x4 result;
  for (int r = 0; r < 4; ++r)
    for (int c = 0; c < 4; ++c) result.m[r][c] = static_cast<float>(rows[r][c + 4]);
  return result;
}

Frustum::Frustum(const Matrix4x4& viewProjection) {
  const auto& m = viewProjection.m;
  for (int axis = 0; axis < 3; ++axis) {
    for (int side = 0; side < 2; ++side) {
      // A point is inside when -w <= x <= w, and likewise for y and z. Row 3 plus the axis row
      // gives the lower side, minus gives the upper. The planes aren't normalized, as Touches
      // looks at nothing but the sign.
      const float sign = side == 0 ? 1.0f : -1.0f;
      planes[static_cast<size_t>(axis * 2 + side)] = {m[3][0] + sign * m[axis][0], m[3][1] + sign * m[axis][1],
                                                      m[3][2] + sign * m[axis][2], m[3][3] + sign * m[axis][3]};
    }
  }
}

bool Frustum::Touches(const Bounds& box) const {
  // The corner that lies farthest on the inner side decides.
  return std::all_of(planes.begin(), planes.end(), [&](const Vector4& plane) {
    return plane.x * box.center.x + plane.y * box.center.y + plane.z * box.center.z + plane.w +
               std::abs(plane.x) * box.extents.x + std::abs(plane.y) * box.extents.y + std::abs(plane.z) * box.extents.z >=
           0;
  });
}

}  // namespace zarn
