#pragma once

#include "engine/scene/component.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

// What a ray or a moving box has hit, whichever physics answered.
struct RaycastHit2DWarp {
  // The engine's collider, a B2Collider2D, or the stand-in for a cell of the grid. Null when nothing was hit.
  Ptr<Component> collider;
  Fp distance;  // along the way
  Fp2 normal, point;
  Fp fraction;  // of the whole way

  RaycastHit2DWarp() = default;
  RaycastHit2DWarp(Fp2 point, Fp2 normal, Fp fraction, Fp distance)
      : distance(distance), normal(normal), point(point), fraction(fraction) {
    FSP_TRACK(756, point, normal, fraction, distance);
  }
  explicit operator bool() const {
    FSP_TRACK(757, distance, normal, point, fraction);
    return static_cast<bool>(collider);
  }
  void Reset() {
    FSP_TRACK(758);
    *this = {};
  }
};

struct BoxOverlapResolve {
  Fp2 PushDestPos;
};

}  // namespace zarn
