/*
 * Notes which cast something comes from, taking the player's action name and skill session number
 * at the moment of the call.
 */
#include "app/battle/values/core_values.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_mgr.h"
#include "config/xlsx_fixed_point/skill_activate.h"

namespace zarn {

SkillStartSrcState SkillStartSrcState::CreateFromPlayer(Ptr<PlayerObj> player,
                                                        const Ref<SkillActivateFixedPointWrap>& skillActivate) {
  SkillStartSrcState state{.Caster = player, .SkillActivate = skillActivate};
  // Without a player just the skill is recorded. A missing manager likewise leaves its field at
  // the default.
  if (!player) return state;
  if (player->ActionMgr) state.CasterAction = player->ActionMgr->CurrentActionName();
  if (player->SkillMgr) state.SkillSessionId = player->SkillMgr->SkillCastSessionIdIncremented;
  return state;
}

}  // namespace zarn
