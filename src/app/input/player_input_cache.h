#pragma once

#include "engine/core/list.h"
#include "engine/core/marks.h"
#include "engine/core/ordered_map.h"
#include "engine/scene/vectors.h"
#include "host/commands/input_cmd.h"

namespace zarn {

// What one player has been doing.
class PlayerInputCache {
 public:
  // What was last sent for a command.
  struct CmdState {
    float PressTime = 0;  // unscaled
    bool IsDown = false;
    Vector2 Dir;

    PROPERTY float HoldTime() const;
    void Reset();
  };

  int32_t PlayerId;
  Vector2 LastDirVec;      // of the first push of what may become a double one
  float LastDirTime = 0;   // when that was, or when a command last changed; scaled
  OrderedMap<int32_t, bool> ButtonStateMap;  // by action
  OrderedMap<int32_t, float> AxisValueMap;
  Vector2 ActorDir;        // each part is -1, 0 or 1
  List<InputCmd> DynamicCmdReplace;          // what the Dynamic action stands for
  OrderedMap<InputCmd, CmdState> CmdStateMap;

  PlayerInputCache(int32_t playerId, const List<int32_t>& buttonActionIds, const List<int32_t>& axisActionIds);
};

}  // namespace zarn
