#pragma once

#include "engine/core/marks.h"
#include "fixed/world/aabb.h"
#include "math/trace/fsp_debuger.h"

namespace zarn::Pvp {

// Boxes of the fixed-point world. Edges belong to them.
struct PvpAABBExtensions {
  EXTENSION static bool Contains(const Corvex::AABB& box, Fp2 point) {
    FSP_TRACK(553, point);
    return ContainsNoLog(box, point);
  }
  EXTENSION static bool ContainsNoLog(const Corvex::AABB& box, Fp2 point) {
    FSP_TRACK(554, point);
    return box.Touches({point, point});
  }
  EXTENSION static bool Overlaps(const Corvex::AABB& box, const Corvex::AABB& other) {
    FSP_TRACK(555);
    return box.Touches(other);
  }
};

}  // namespace zarn::Pvp
