/*
 * Writes a battle or one actor as text, so that two runs can be compared line by line. The
 * battle's text begins with the state of the random numbers, followed by its players and its
 * bullets in the order of their lists.
 */
#pragma once

#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/bench.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_mgr.h"

namespace zarn {

// All that a battle goes on from, as text: where two differ, they have fallen apart.
inline std::string StateOf(ActorBase& actor) {
  // Numbers are written as the raw values of their fixed point type, so no rounding can hide a
  // small difference. The actor needs its action, attribute and buff managers, which aren't
  // checked.
  const ActionMgr& action = *actor.ActionMgr;
  std::string text = Format("{0} {1} {2}, at {3} {4}, way {5}, {6} HP", actor.BaseID(), action.CurrentActionName(), action.Time.value,
                            actor.PositionFp().x.value, actor.PositionFp().y.value, actor.DirFp().value, actor.Attr->HP().value);
  for (const Ref<Buff>& buff : actor.BuffMgr->m_BuffList) text += Format(", {0} for {1}", buff->Idx(), buff->TimeRemain().value);
  // Bullets come here as well. For them the cast gives null and the loop over skills doesn't run.
  const auto player = dynamic_cast<PlayerObj*>(&actor);
  for (int group = 0; player != nullptr && player->SkillMgr && group < player->SkillMgr->Count(); ++group) {
    const Ptr<PlayerSkillChain> chain = (*player->SkillMgr)[group];
    if (chain && chain->Cur.Skill) text += Format(", skill {0} {1}", chain->Cur.Action(), chain->Cur.TimeEllaps.value);
  }
  return text + "\n";
}

inline std::string StateOf(BattleBase& battle) {
  // A draw too many or too few shows here even before it has changed an actor.
  std::string text = std::to_string(BattleUtils::s_random.state) + "\n";
  for (const Ref<ActorBase>& actor : battle.PlayerObjMgr->ActorList) text += StateOf(*actor);
  for (const Ref<BulletObj>& bullet : battle.BulletMgr->BulletList) text += StateOf(*bullet);
  return text;
}

}  // namespace zarn
