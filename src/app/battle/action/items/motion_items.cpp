#include "app/battle/action/items/motion_items.h"

#include "app/battle/not_built.h"

namespace zarn {

bool AddMotionData::RequiresTarget() const {
  NOT_BUILT("AddMotionData.RequiresTarget");
  return {};
}

Ref<AddMotionDataWithTime> AddMotionDataWithTime::Clone() const {
  NOT_BUILT("AddMotionDataWithTime.Clone");
  return {};
}

Ref<StopMotionByTag> StopMotionByTag::Clone() const {
  NOT_BUILT("StopMotionByTag.Clone");
  return {};
}

Ref<FreeMoveData> FreeMoveData::Clone() const {
  NOT_BUILT("FreeMoveData.Clone");
  return {};
}

Ref<ActionTurn> ActionTurn::Clone() const {
  NOT_BUILT("ActionTurn.Clone");
  return {};
}

}  // namespace zarn
