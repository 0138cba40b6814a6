#pragma once

#include <cstdint>

#include "app/battle/core/online_mode.h"

class FightExDataAttrSync;

namespace zarn {

// What the clock asks of the mode that runs. The arena, the boss rush and the team dungeon derive from it, and each says
// in PvpDefine that it is there.
class FightMode : public OnlineMode {
 public:
  bool m_preloadFinished = false;  // set by scripts; the fight waits for it

  HIDDEN virtual void RecvPlayerAttrSync(uint64_t /*playerUid*/, const ::FightExDataAttrSync&) {}
  virtual void RequestQuitFight(int32_t /*type*/) {}
  virtual void UpdateActorVisibility() {}  // after the client has caught up

  // Those that there are: the arena, the boss rush, the team dungeon.
  HIDDEN static List<Ptr<FightMode>> Running();
};

}  // namespace zarn
