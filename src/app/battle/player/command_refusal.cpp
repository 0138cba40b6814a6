/*
 * Works out why a pressed command starts no skill and writes the reason to the player's log. The
 * search goes from the player to the chains bound to the command, and from each chain to its
 * skills. An empty string means that nothing stands in the way, and then nothing is logged.
 */
#include "app/battle/player/command_refusal.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/player_skill_utility.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "engine/core/format.h"

namespace zarn {
namespace {

// All of these are empty when nothing stands in the way.
std::string WhyNoSkill(const Ptr<PlayerObj>& player, const Ref<PlayerSkill>& skill) {
  bool isActive = false, isOnGround = false, hasMp = false;
  // Fills the three flags by reference; the first one that fails gives the reason, so their order
  // decides what is told.
  PlayerSkillUtility::GetSkillCastRequires(skill, player, isActive, isOnGround, hasMp);
  if (!isActive) return "not during " + player->ActionMgr->CurrentActionName();
  if (!isOnGround) return "not here: it needs the ground, or the air";
  if (!hasMp) return "too little MP";
  if (!player->ActionMgr->CheckCanChangeToAction(skill->SkillActivate->Action())) return "its action cools down";
  return {};
}

std::string WhyNoSkill(const Ptr<PlayerObj>& player, const PlayerSkillChain& chain) {
  if (chain.MuteRemain > Fp::Zero)
    return Format("another skill mutes it for {0:F1} s", static_cast<float>(chain.MuteRemain));
  if (chain.Status == PlayerSkillChain::ChainStatus::cd)
    return Format("it cools down for {0:F1} s", static_cast<float>(chain.CoolDownRemain));
  if (!chain.Cur.IsFixDurComplete()) return "the last one isn't over";
  std::string why;
  // One skill that can be cast clears the reason for the whole chain. If all are refused, the last
  // one's reason remains.
  for (const Ref<PlayerSkill>& skill : chain.SkillList) {
    why = WhyNoSkill(player, skill);
    if (why.empty()) break;
  }
  return why;
}

std::string WhyNothing(const Ptr<PlayerObj>& player, InputCmd command) {
  // Without these managers there is nothing to judge by, so no reason is given.
  if (!player->SkillMgr || !player->BuffMgr) return {};
  if (player->Attr->IsHPZero()) return "no hit points are left";
  const PlayerBuffAttr& buffs = player->BuffMgr->BuffAttr;
  if (buffs.Stun || buffs.LockInputAttack || buffs.LockInputCmd.Contains(command)) return "a buff locks it";
  // Several chains may share a command. If the first cools down and the second is ready, the
  // result is empty; if both refuse, the second one's reason is told. A command without a chain
  // gives none either.
  std::string why;
  for (int32_t group = 0; group < player->SkillMgr->Count(); ++group) {
    const Ptr<PlayerSkillChain> chain = (*player->SkillMgr)[group];
    if (!chain || chain->Count() == 0 || chain->Input() != command) continue;
    why = WhyNoSkill(player, *chain);
    if (why.empty()) break;
  }
  return why;
}

}  // namespace

void TellRefusedCommand(const Ptr<PlayerObj>& player, InputCmd command, bool isBlocked) {
  ActorLog* log = ActorLog::Of(player);
  // Leaves before the search, which would be wasted without a log.
  if (log == nullptr) return;
  const std::string why = isBlocked ? "it is blocked" : WhyNothing(player, command);
  if (!why.empty()) log->Log("Command", Format("{0} starts nothing: {1}", command, why));
}

}  // namespace zarn
