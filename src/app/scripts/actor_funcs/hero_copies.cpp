/*
 * Registers two script functions that create a copy of the hero and have it act. CopyInAction
 * gives its copy the hero's triggers and lets it either join the hero's current action or perform
 * a paid one; the other plays a single action with a copy that has no skills.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/copies.h"

namespace zarn {
namespace {

struct PaidAction {
  std::string name;
  Fp mp;
  int slot;
};

void CopyInAction(ActorCall& c) {
  const PaidAction first{c.p.GetS("action"), c.p.GetFp("mp"), c.p.GetI("mpchain", 2)};
  const PaidAction second{c.p.GetS("action2"), c.p.GetFp("mp2"), c.p.GetI("mpchain2", 2)};
  const Ptr<PlayerObj> copy = CopyHero(
      c.player, {.tags = {"3415", "fenshen"}, .buffs = {{"shadow_player_12411", 7, 1, c.player}}, .lastSkill = true});
  if (!copy) return;
  CopyTriggers(c.player, copy);
  if (const Ptr<Buff> buff = FindBuff(c.player, "1314")) AddBuff(copy, {"1314", 999, buff->Strength(), c.player});
  const ActionMgr& own = *c.player->ActionMgr;
  const Fp duration = own.CurrentActionDuration();
  ActionChangeParams action{own.CurrentActionName(), {}, own.Time};
  // Takes the first action if its mp slot covers the cost, else the second: 10 mp against a cost
  // of 20 falls to the second.
  const PaidAction& paid = c.player->Attr->GetMP(first.slot) >= first.mp ? first : second;
  // Without a cost or a name nothing is paid, and the copy joins the hero's current action at the
  // same point in time.
  if (first.mp > Fp::Zero && !paid.name.empty()) {
    action = {paid.name, {}, 0};
    c.player->Attr->ChangeMPBy(-paid.mp, paid.slot);
  }
  copy->ActionMgr->ChangeToSkillByActionName(action.Name, static_cast<int32_t>(PlayerSkillGroup::Skill1), 0);
  copy->ActionMgr->ChangeActionByParams(action);
  // Covers what is left of the hero's action: a duration of 2 joined at 0.5 gives 1.5. A paid
  // action starts at 0 and so gives the full 2.
  AddBuff(c.player, {"1112_mpSpeed", duration - action.StartingTime, 0, c.player});
}

}  // namespace

void AddHeroCopies(ActorFuncs& f) {
  f("CreateIceRoleAndAction", "buff shadow_player_12411") = CopyInAction;
  f("CreateRoleAndAction", "buff shadow_player_12511") = [](ActorCall& c) {
    if (!c.player) return;
    const std::string action = c.p.GetS("action", c.player->ActionMgr->CurrentActionName());
    AddBuff(CopyHero(c.player, {.action = action, .noSkills = true}), {"shadow_player_12511", 10, 1, c.player});
  };
}

}  // namespace zarn
