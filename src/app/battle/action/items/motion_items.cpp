#include "app/battle/action/items/motion_items.h"

#include "app/battle/action/items/copies.h"

namespace zarn {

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

void AddMotionData::ConvertCurves() {
  ConvertCurve(CurveX, CurveXFp);
  ConvertCurve(CurveY, CurveYFp);
}

Ref<AddMotionDataWithTime> AddMotionDataWithTime::Clone() const {
  auto copy = CopyItem(*this);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  copy->Motion = CopyOf(Motion);
  return copy;
}

Ref<StopMotionByTag> StopMotionByTag::Clone() const {
  auto copy = CopyItem(*this);
  copy->TimeConfig = CopyOf(TimeConfig);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  return copy;
}

Ref<FreeMoveData> FreeMoveData::Clone() const {
  auto copy = CopyItem(*this);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  return copy;
}

Ref<ActionTurn> ActionTurn::Clone() const {
  auto copy = CopyItem(*this);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  return copy;
}

}  // namespace zarn
