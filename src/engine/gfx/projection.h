#pragma once

#include <array>

#include "engine/scene/vectors.h"

namespace zarn {

// From a camera's own space, whose Z points away from it, to clip space. Wrong values (no height, a far plane
// before the near one) are mended, so that a picture comes of it.
Matrix4x4 Perspective(float verticalDegrees, float aspect, float nearPlane, float farPlane);
Matrix4x4 Orthographic(const Rect& seen, float nearPlane, float farPlane);

// Also of matrices with perspective; of one that has no inverse everything is 0.
Matrix4x4 GeneralInverse(const Matrix4x4& matrix);

// What lies between the six planes of a view.
class Frustum {
 public:
  explicit Frustum(const Matrix4x4& viewProjection);
  // May also say so of a box that is just outside at a corner.
  bool Touches(const Bounds& box) const;

 private:
  std::array<Vector4, 6> planes;
};

}  // namespace zarn
