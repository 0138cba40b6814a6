/*
 * Switches the player from one skill or action to another when the conditions given in the
 * script's parameters hold. The general way is StartSkillIfOpen: it collects the conditions in a
 * SkillGate, lets MayStart check them, changes the action and then starts a pause under the
 * action's name, which MayStart reads the next time. Others choose by the stick, by the group of
 * the last skill or by the ground below the player. The functions that return a bool give false
 * when they have taken over and true when nothing was changed.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_timing.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_replace_mgr.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/player_skill_utility.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/runtime/triggers.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// As bits, 13 is 15 without the one worth 2. StartSkillIfOpen uses 13 and checks a countdown of
// its own in MayStart.
constexpr int32_t checkAll = 15, checkAllButCd = 13;  // of ActionSwitchSkillCheck

// ---- The general one, under many conditions

struct SkillGate {
  std::string action, tag, buff;
  int trigger, trigger2, mpSlot;
  Fp leastMp, layers, chance, cd;  // a passive brings a pause of its own
  bool needsStick, keepsOrder;
};

// An action that belongs to no known skill has no order to keep, so it passes.
bool MayFollow(const PlayerObj& player, const std::string& action) {
  Ptr<PlayerSkillChain> chain;
  Ref<PlayerSkill> skill;
  return !player.SkillMgr->FindSkillAndChainByActionName(action, chain, skill) ||
         PlayerSkillUtility::CheckNextSkillPreOrderOK(const_cast<PlayerObj*>(&player), chain, skill);
}

// Trigger ids lose their last digit to give the family, and 0 means that no passive is needed.
// With trigger 22501 and trigger2 22681 the player needs 2250 and 2268, and gate.cd ends up as
// v(0) of 2268, because the later passive overwrites the earlier one. The gate is changed for the
// caller, who uses that pause after the start.
bool MayStart(const ActorCall& c, SkillGate& gate) {
  bool isOpen = true;
  for (const int id : {gate.trigger, gate.trigger2}) {
    if (id == 0) continue;
    const TriggerRef passive = Trigger(c.player, id / 10);
    if (passive) gate.cd = passive.v(0);
    else isOpen = false;
  }
  isOpen = isOpen && (gate.tag.empty() || HasBuffTag(c.player, gate.tag));
  // A player without the buff passes. With buff_stack at its default of 1, a single layer is
  // enough to block the skill.
  if (const Ptr<Buff> buff = FindBuff(c.player, gate.buff)) isOpen = isOpen && buff->Stack() < gate.layers;
  if (gate.needsStick) isOpen = isOpen && c.player->Input->GetMoveDirSimple().x != Fp::Zero;
  if (gate.keepsOrder) isOpen = isOpen && MayFollow(*c.player, gate.action);
  // The order matters: the chance is asked after the conditions above and the MP have passed, so a
  // skill that is closed anyway doesn't draw for it.
  return isOpen && c.player->Attr->GetMP(gate.mpSlot) >= gate.leastMp && ChanceOrEqual(gate.chance) &&
         c.player->ActionCountDown->GetCountDown(gate.action) <= Fp::Zero;
}

// Logic and model have to be moved to the same time, or the picture would lag behind the action.
void GoOnFrom(const PlayerObj& player, Fp time) {
  player.ActorTimingCtrl->SetFastForwardTimeNextFrame(time);
  player.ActionMgr->Attr.SetForceModelFrame(PvpDefine::GetFloatSafe(time), 0.03f);
}

bool StartSkillIfOpen(ActorCall& c) {
  SkillGate gate{c.p.GetS("action"),   c.p.GetS("tag"),        c.p.GetS("buff"),           c.p.GetI("trigger"),
                 c.p.GetI("trigger2"), c.p.GetI("mpchain", 2), c.p.GetFp("mpcheck", -999), c.p.GetFp("buff_stack", 1),
                 c.p.GetFp("prob", 1), c.p.GetFp("cd"),        c.p.GetB("ifUIDown"),       c.p.GetI("CheckOrder") >= 1};
  // -1 carries on at the time the old action had reached, a positive value starts there, and 0
  // starts at the beginning. If the old action was at 0.4, then -1 lets the new one go on from
  // 0.4.
  const Fp start = c.p.GetFp("actiontime");
  const std::string effect = c.p.GetS("effect");
  const Fp2 effectPlace{c.p.GetFp("effpos_x"), c.p.GetFp("effpos_y")};
  const bool turns = c.p.GetB("isInputDir", true);
  const int group = c.p.GetI("skill_group");
  if (!c.player || !MayStart(c, gate)) return true;
  if (turns) c.player->ActionMgr->SetActorDirByInputDir(c.player->Input);
  // Has to be read before the switch, while Time still belongs to the old action.
  const Fp timeBefore = c.player->ActionMgr->Time;
  if (!c.player->ActionMgr->ChangeToSkillByActionName(gate.action, group, checkAllButCd)) return true;
  PlayEffect(c.player, effect, {c.player->PositionFp() + effectPlace});
  if (start == -Fp::One) GoOnFrom(*c.player, timeBefore);
  else if (start > Fp::Zero) GoOnFrom(*c.player, start);
  // Reached after a successful switch, so a refused attempt costs no pause. The key must stay
  // gate.action, which MayStart looks up.
  c.player->ActionCountDown->SetCountDownWithLastSkill(gate.action, gate.cd, c.player, c.player->LastSkill());
  return false;
}

// ---- By the stick, and by the group of skills

bool StartByStick(ActorCall& c) {
  const std::string forward = c.p.GetS("forwardSkill"), middle = c.p.GetS("midSkill"), backward = c.p.GetS("backwardSkill");
  const Fp y = c.player->Input->GetMoveDirSimple().y;
  const std::string& skill = y > Fp::Zero ? backward : y < Fp::Zero ? forward : middle;
  return skill == c.player->ActionMgr->CurrentActionName() || !c.player->SkillMgr->ChangeSkillByActionName(skill, 0, 0);
}

bool FollowUp(ActorCall& c) {
  const Json groups = c.p.Get("fromSkillGroup");
  const std::string second = c.p.GetS("skillAction2");
  // A player who stands idle has nothing to follow up, even if the last skill would match.
  if (!c.player || ActorDefine::IsIdleState(c.player->ActionMgr->CurrentActionType()) || !groups.IsList()) return true;
  const Ref<PlayerSkill> last = c.player->SkillMgr->LastSkill;
  const auto isLast = [&](const Json& group) { return last && group.ToInt() == last->SkillType(); };
  if (std::ranges::none_of(groups.Items(), isLast)) return true;
  const int group = c.p.Get("skillGroup").ToInt();
  ActionMgr& actions = *c.player->ActionMgr;
  // The second action is tried after the first was refused. The result is false as soon as one of
  // them starts.
  return !actions.ChangeToSkillByActionName(c.p.GetS("skillAction"), group, checkAll) &&
         (second.empty() || !actions.ChangeToSkillByActionName(second, group, checkAll));
}

// ---- Dropping through platforms

bool StandsOnSolidGround(const Ptr<ActorBase>& actor, int32_t solid) {
  // Tests a move of 0.7 downwards against the given layers alone, so a platform outside the solid
  // layer counts as not solid.
  return ActorUtil::CheckActorDeltaMoveCollision(actor, {0, -(Fp::Point5 + Fp::Point2)}, solid);
}

void PassPlatforms(const Ptr<ActorBase>& actor, Fp time) { AddBuff(actor, {"noplatformcollision", time}); }

// 0.3 + 0.05 + 0.01 = 0.36.
Fp PassTime() { return Fp::Point3 + Fp::Point05 + Fp::Point01; }

// On a platform the player falls through it, with a shorter time in PvP. On solid ground a gap
// nearby is looked for, and without one the player jumps instead.
void DropDown(ActorCall& c) {
  if (!c.player) return;
  const int32_t solid = ActorDefine::CollisionFilterToLayerMask(CollisionFilter::Solid);
  if (!StandsOnSolidGround(c.player, solid))
    return PassPlatforms(c.player, PvpDefine::IsPVPGameMode() ? Fp::Point2 : PassTime());
  const Fp2 size = c.player->SceneCollideSize, place = c.player->PositionFp();
  for (const int side : {1, -1}) {  // a gap close by
    // Tries 0.1, 0.2 and so on up to 0.5, first towards positive x, then towards negative. The box
    // starts 0.5 of its height above the feet and is cast 0.7 down; if it hits nothing solid,
    // there is room to fall, and the player is moved there at once.
    for (Fp away = Fp::Point1; away <= Fp::Point5; away += Fp::Point1) {
      const Fp x = place.x + away * side;
      if (BattleUtils::BoxCastGround({x, place.y + size.y * Fp::Point5}, size, 0, {0, -1}, Fp::Point5 + Fp::Point2, solid))
        continue;
      c.player->SetPositionFp({x, place.y});
      return PassPlatforms(c.player, PassTime());
    }
  }
  c.player->ActionMgr->ChangeAction("jump");
}

void DropFromPlatform(ActorCall& c) {
  // The stick must be pulled down beyond -0.7; exactly -0.7 isn't enough.
  if (!c.player || c.player->Input->GetMoveDirSimple().y >= -(Fp::Point2 + Fp::Point5)) return;
  if (StandsOnSolidGround(c.player, ActorDefine::CollisionFilterToLayerMask(CollisionFilter::Solid))) return;
  PassPlatforms(c.player, PassTime());
  c.player->ActionMgr->ChangeAction("jump_down");
}

}  // namespace

void AddSkills(ActorFuncs& f) {
  f("ChangeSkill", "effect $effect") = StartSkillIfOpen;
  f["ChangeSkillIfUiChanged"] = StartByStick;
  f["SkillGroupCheck"] = FollowUp;
  f["CheckSkillGroup"] = [](ActorCall& c) {
    const int wanted = c.p.GetI("checkSkillGroup"), group = c.p.GetI("skillGroup");
    const std::string action = c.p.GetS("defaultAction");
    if (!c.player) return true;
    const Ref<PlayerSkill> skill = c.player->SkillMgr->FindSkillByActionName(c.player->ActionMgr->CurrentActionName());
    // An action that is no skill, or a skill of the wanted group already, stays as it is.
    if (!skill || skill->SkillType() == wanted) return true;
    c.player->ActionMgr->ChangeToSkillByActionName(action, group, checkAllButCd);
    return false;
  };
  f["SkillSetCD"] = [](ActorCall& c) {
    const int chain = c.p.GetI("chain"), trigger = c.p.GetI("trigger");
    // Without cdmax the full length of the cooldown is cd itself.
    const Fp cd = c.p.GetFp("cd"), most = c.p.GetFp("cdmax", cd);
    const bool resets = c.p.GetI("reset") == 1;
    // Trigger 0 asks for no passive; otherwise the family, the id without its last digit, must be
    // present.
    if (!c.player || (trigger != 0 && !Trigger(c.player, trigger / 10))) return;
    if (resets) c.player->SkillMgr->ResetChain(chain, cd);
    else c.player->SkillMgr->SetChainCD(chain, cd, most);
  };
  f["SkillChainReset"] = [](ActorCall& c) {
    const int chain = c.p.GetI("chain");
    const Fp cd = c.p.GetFp("cd");
    if (c.player) c.player->SkillMgr->ResetChain(chain, cd);
  };
  f["SummonSkill"] = [](ActorCall& c) {
    if (PvpDefine::IsOnlineMode() || !BattleBase::Cur || !BattleBase::Cur->InteractableObj) return true;
    const Ptr<PlayerSkillChain> chain = (*c.player->SkillMgr)[static_cast<int32_t>(PlayerSkillGroup::Summon)];
    if (chain) chain->SetMute(1, Fp::Point2);
    return false;
  };
  struct Row {
    const char *name, *ground, *air;
  };
  for (const Row& row :
       {Row{"TeacherSkill", "teacherskill", "teacherskillAir"}, {"BurstSkill", "pvp_burst", "pvp_burstAir"}}) {
    f[row.name] = [row](ActorCall& c) {
      if (!c.player) return;
      NameReplaceCategory& names = c.player->ReplaceMgr->ActionReplace;
      // The replacement stays in force until a later call finds the player on the ground, so this
      // has to run before the skill is chosen.
      if (c.player->ActorPosition->IsOffGround) names.AddItem(row.ground, row.air);
      else names.RemoveItem(row.ground, row.air);
    };
  }
  f("SkillJumpDownStart", "buff noplatformcollision") = DropDown;
  f("SkillJumpStart", "buff noplatformcollision") = DropFromPlatform;
}

}  // namespace zarn
