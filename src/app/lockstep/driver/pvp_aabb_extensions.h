/*
 * Answers whether a fixed-point box holds a point or meets another box, with Touches deciding
 * both, and leaves a trace mark on each call.
 */
#pragma once

#include "engine/core/marks.h"
#include "fixed/world/aabb.h"
#include "math/trace/fsp_debuger.h"

namespace zarn::Pvp {

// Boxes of the fixed-point world. Edges belong to them.
struct PvpAABBExtensions {
  EXTENSION static bool Contains(const Corvex::AABB& box, Fp2 point) {
    FSP_TRACK(582, point);
    return ContainsNoLog(box, point);
  }
  EXTENSION static bool ContainsNoLog(const Corvex::AABB& box, Fp2 point) {
    FSP_TRACK(583, point);
    // The point becomes a box with two equal corners.
    return box.Touches({point, point});
  }
  EXTENSION static bool Overlaps(const Corvex::AABB& box, const Corvex::AABB& other) {
    FSP_TRACK(584);
    return box.Touches(other);
  }
};

}  // namespace zarn::Pvp
