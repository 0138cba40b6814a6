/*
 * Finds the stage model an actor belongs to: by its position in an online world, otherwise the
 * current one of the battle.
 */
#include "app/scripts/runtime/rooms.h"

#include "app/battle/actor/actor_base.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/map/stage_map_model.h"
#include "app/battle/world/world_mgr.h"
#include "app/battle/world/world_room_model_logic.h"
#include "math/support/pvp_define.h"

namespace zarn {

Ptr<StageMapModel> StageOf(const Ptr<ActorBase>& actor) {
  const BattleBase& battle = *BattleBase::Cur;
  // The actor isn't touched here, so it may be null when offline or without a world.
  if (!battle.WorldMgr || !PvpDefine::IsOnlineMode()) return battle.CurStageModel();
  const Ptr<WorldRoomModelLogic> room = battle.WorldMgr->FindRoomByPos(actor->PositionFp());
  return room ? Ptr<StageMapModel>(room->Model) : nullptr;
}

}  // namespace zarn
