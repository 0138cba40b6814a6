#pragma once

#include "app/battle/map/stage_map_model.h"

namespace zarn {

// A room of a world.
class WorldRoomModelLogic : public Component {
 public:
  UNSAVED Ref<StageMapModel> Model;
  int32_t RoomIndex = 0;
};

}  // namespace zarn
