/*
 * Ready-made steps for the lists of a ScriptKind, which runs them in order. The answer of a step
 * decides whether those behind it still run: all of them here say true but ClearToKept, which says
 * false when it meets a bullet to keep. RaiseMp and LiftHold take numbers and return the step that
 * uses them.
 */
#include "app/scripts/runtime/kind_steps.h"

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/bullets.h"
#include "app/scripts/runtime/scans.h"

namespace zarn {

bool ClearBullets(ActorJs_base& script) {
  for (const auto& bullet : OwnBullets(script.Actor)) {
    if (bullet) bullet->OnActionChangeToDestroy();
  }
  return true;
}

bool ClearToKept(ActorJs_base& script) {
  for (const auto& bullet : OwnBullets(script.Actor)) {
    if (!bullet) continue;
    // Bullets ahead of this one in the list are already ended; those behind it stay even without
    // the tag.
    if (HasTag(bullet, "noDestroy")) return false;
    bullet->OnActionChangeToDestroy();
  }
  return true;
}

Step RaiseMp(int slot, Fp amount) {
  return [=](ActorJs_base& script) {
    script.Actor->Attr->ChangeMPBy(amount, slot);
    return true;
  };
}

bool HeroBirth(ActorJs_base& script) {
  ActorAttrMgr& attr = *script.Actor->Attr;
  attr.ChangeMPBy(999, static_cast<int32_t>(PlayerSkillGroup::Skill1));
  attr.ChangeMPBy(999, static_cast<int32_t>(PlayerSkillGroup::Ultra));
  attr.ChangeMPBy(100, static_cast<int32_t>(PlayerSkillGroup::Summon));
  return true;
}

bool SpecialKeys(ActorJs_base& script) {
  ActorFuncUtils::EnableInputSpecialActionForPlayer(AsPlayer(script.Actor));
  return true;
}

bool KillSummons(ActorJs_base& script) {
  for (const auto& summoned : BattleBase::Cur->PlayerObjMgr->FindPlayersByCaster(script.Actor)) {
    if (!summoned) continue;
    // Buffs go first, so they are off the monster before its HP is set to zero.
    summoned->BuffMgr->RemoveAll();
    summoned->Attr->SetHP(0);
  }
  return true;
}

Step LiftHold(Fp radius) {
  return [=](ActorJs_base& script) {
    // Box takes half sizes: a radius of 3 searches a square of 6 by 6, not a circle.
    Scan held{Box(radius, radius), ActorTargetSort::Default, ActorTargetFactionFilter::ally};
    held.filter.ReqBuff = "2701";
    for (const auto& ally : ScanAll(script.Actor, held)) RemoveBuff(AsPlayer(ally), "2701", "2702");
    return true;
  };
}

}  // namespace zarn
