/*
 * Tells which motions need a target, turns their drawn curves into fixed-point ones, and copies
 * motion items with their parts.
 */
#include "app/battle/action/items/motion_items.h"

#include "app/battle/action/items/copies.h"

namespace zarn {

// The first four kinds need one in any case, the curve kinds and SetPos only when CurveOrigin is
// something other than StartPosition.
bool AddMotionData::RequiresTarget() const {
  switch (MotionType) {
    case AddMotionType::ParabTarget:
    case AddMotionType::FollowTarget:
    case AddMotionType::TrackTarget:
    case AddMotionType::TrackWithMomentum: return true;
    case AddMotionType::Curve:
    case AddMotionType::CircleCurve:
    case AddMotionType::CircleCurveWithChangingRiadius:
    case AddMotionType::SetPos: return CurveOrigin != MotionCurveOrigin::StartPosition;
    default: return false;
  }
}

// Each axis is decided alone, so X may be drawn while Y is given only in fixed-point numbers.
void AddMotionData::ConvertCurves() {
  ConvertCurve(CurveX, CurveXFp);
  ConvertCurve(CurveY, CurveYFp);
}

Ref<AddMotionData> AddMotionData::Clone() const { return CopyWithParts(*this); }
Ref<AddMotionDataWithTime> AddMotionDataWithTime::Clone() const { return CopyWithParts(*this); }
Ref<StopMotionByTag> StopMotionByTag::Clone() const { return CopyWithParts(*this); }
Ref<FreeMoveData> FreeMoveData::Clone() const { return CopyWithParts(*this); }
Ref<ActionTurn> ActionTurn::Clone() const { return CopyWithParts(*this); }

}  // namespace zarn
