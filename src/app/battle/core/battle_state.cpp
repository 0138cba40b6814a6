/*
 * Writes the state of a battle as text, so that two plays can be compared line by line. The battle
 * overload puts the random state first, then one line from the actor overload for each actor and
 * each bullet, in the order of their lists. HideActors stands apart from this: it takes the
 * picture away and leaves the actors.
 */
#include "app/battle/core/battle_state.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_mgr.h"
#include "engine/core/format.h"
#include "engine/gfx/renderer.h"

namespace zarn {

std::string StateOf(ActorBase& actor) {
  const ActionMgr& action = *actor.ActionMgr;
  // Fixed-point numbers go in as raw values, so no rounding in print can hide a small difference.
  std::string text =
      Format("{0} {1} {2}, at {3} {4}, way {5}, {6} HP", actor.BaseID(), action.CurrentActionName(), action.Time.value,
             actor.PositionFp().x.value, actor.PositionFp().y.value, actor.DirFp().value, actor.Attr->HP().value);
  // Buffs follow in list order, so the same buffs in another order show up as a difference.
  for (const Ref<Buff>& buff : actor.BuffMgr->m_BuffList)
    text += Format(", {0} for {1}", buff->Idx(), buff->TimeRemain().value);
  const auto player = dynamic_cast<PlayerObj*>(&actor);
  // For an actor that is no PlayerObj the cast gives null and the loop does not run.
  for (int group = 0; player != nullptr && player->SkillMgr && group < player->SkillMgr->Count(); ++group) {
    const Ptr<PlayerSkillChain> chain = (*player->SkillMgr)[group];
    if (chain && chain->Cur.Skill) text += Format(", skill {0} {1}", chain->Cur.Action(), chain->Cur.TimeEllaps.value);
  }
  return text + "\n";
}

std::string StateOf(BattleBase& battle) {
  std::string text = std::to_string(BattleUtils::s_random.state) + "\n";
  for (const Ref<ActorBase>& actor : battle.PlayerObjMgr->ActorList) text += StateOf(*actor);
  for (const Ref<BulletObj>& bullet : battle.BulletMgr->BulletList) text += StateOf(*bullet);
  return text;
}

void HideActors(BattleBase& battle) {
  for (const Ref<ActorBase>& actor : battle.PlayerObjMgr->ActorList) {
    if (!actor->gameObject()) continue;
    // True takes in inactive children too, whose renderers would otherwise appear once they are
    // switched on.
    for (const Ptr<Renderer>& renderer : actor->gameObject()->GetComponentsInChildren<Renderer>(true)) {
      NamedObject::DestroyImmediate(renderer);
    }
  }
}

}  // namespace zarn
