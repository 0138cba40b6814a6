#pragma once

#include "app/battle/fwd.h"
#include "engine/scene/game_object.h"
#include "fixed/delta_time_and_scale.h"

namespace zarn {

// The rooms of a battle that has a world instead of stages.
class WorldMgr : public Object {
 public:
  PROPERTY virtual Ptr<GameObject> RootObj() const = 0;
  HIDDEN virtual Ptr<StageMapModel> CurRoomModel() const = 0;  // null without a current room
  HIDDEN virtual Ptr<StageMapModel> RoomModelAt(int32_t /*roomIndex*/) const { return {}; }  // null when it isn't there
  virtual void DoUpdate(DeltaTimeAndScale time) = 0;
  virtual void UpdateBattleLevelLogic(DeltaTimeAndScale time) = 0;
  virtual void Release() = 0;
};

}  // namespace zarn
