/*
 * Weakens a boss that is low on hit points, passes a carrier's changes in hit points on to its
 * caster, copies a hero as shadows and turns pushes into reaction buffs. These four don't call one
 * another. WeakenGuide ends its own buff once it has worked, PassOnDamage keeps the last hit
 * points in the buff's parameter set, and React takes its cooldown from the age of the buff it
 * gave.
 */
#include "app/battle/actor/actor_timing.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/scripts/runtime/copies.h"

namespace zarn {
namespace {

void WeakenGuide(BuffCall& c) {
  if (c.actor->GetInvincipalLevel() > 0 || c.actor->Attr->HPR() >= c.Str() || !c.attacker) return;
  c.actor->ActorTimingCtrl->Reset();
  MakeWeak(c.actor, {"weak_boss", 15, 1, c.attacker}, c.attacker);
  EndSoon(c.buff);
}

// What happens to the carrier's hit points happens to its caster's.
void PassOnDamage(BuffCall& c) {
  const Ptr<PlayerObj> caster = AsPlayer(c.actor->Caster());
  if (!caster) return;
  const Fp now = c.actor->Attr->HP();
  if (!c.buff->ParamSet) c.buff->ParamSet = MakeRef<ParamSet>();
  const Ref<ParamSet> params = c.buff->ParamSet;
  const Fp before = params->GetFp("oldhp");
  if (before > Fp::Zero && caster->GetInvincipalLevel() < 1) {
    // A loss gives a negative change: from 1000 to 900 with a strength of 0.5, the caster gets
    // -50.
    const Fp change = (now - before) * c.Str();
    // Tiny changes leave the old value in place, so they add up until they are worth passing on.
    if (MathFp::abs(change) <= Fp::Point01) return;
    params->Set("oldhp", now);
    caster->DealDamageSimple(c.actor->TargetMgr->GetLastAttacker(), change, EAttrElementType::None);
    if (caster->Attr->IsHPZero()) caster->OnHPZero(true, true, nullptr);
    return;
  }
  // Reached on the first call and while the caster's GetInvincipalLevel is one or more. The note
  // moves on, so what is lost in that time isn't passed on later.
  params->Set("oldhp", now);
}

// ---- Shadows that repeat what their hero does, a little later

void CallShadow(const BuffCall& c, const char* tag, Fp delay) {
  const auto old = c.player ? c.player->ActionGroupID() : "";
  const List<Ptr<ActorBase>> summoned = BattleBase::Cur->PlayerObjMgr->FindPlayersByCaster(c.player);
  for (const auto& shadow : summoned) {
    const bool isOld =
        shadow && shadow->ActiveState == ActorActivity::Active && old == "tk" && shadow->ActionGroupID() == old;
    // Only an old shadow with the same tag makes room, so tkshadow1 and tkshadow2 can stand side
    // by side.
    if (isOld && HasTag(shadow, tag)) shadow->DeactivateOnDeadEnd();
  }
  const Fp dur = c.Dur();
  const BuffGrant life{"shadow_player_tk", dur, 1, c.player, 1, MakeParams({{"DelaySec", delay}})};
  const auto standsAtOnce = [](ActorSettings& settings) { settings.BornAction = "stand"; };
  const Ptr<PlayerObj> shadow = CopyHero(c.player, {.tags = {tag}, .buffs = {life}, .change = standsAtOnce});
  if (!shadow) return;
  shadow->ActionMgr->SkipActionLogics = ActionMgrSkipLogicModule::ActionSwitch | ActionMgrSkipLogicModule::Effect;
  if (const Ptr<Buff> damage = FindBuff(c.player, "1311"))
    AddBuff(shadow, {"tk_fenshendam", 9999, damage->Strength(), c.player});
  AddBuff(c.player, {"tk_fenshenshuliang", dur, 1, c.player});
}

// ---- Pushes become reactions of their own, with pauses

void React(BuffCall& c) {
  const Fp backCd = c.p.GetFp("PushBackCD"), downCd = c.p.GetFp("PushDownCD");
  if (!c.player || !c.hit || !c.hit->HitData || FindBuff(c.actor, "weak_boss") || c.player->GetArmorType() >= 7) return;
  const VictimData& victim = *c.hit->HitData->Victim;
  // The victim's fixed action wins. Without one, the first random action stands for all of them.
  const std::string action = !victim.Action.empty()         ? victim.Action
                             : victim.RandomActions.empty() ? ""
                                                            : victim.RandomActions[0];
  const bool isBack = action.find("behit_") != action.npos;
  if (!isBack && action.find("push_") == action.npos) return;
  const char* reaction = isBack ? "su_pushback" : "su_pushdown";
  const Ptr<Buff> running = FindBuff(c.actor, reaction);
  // With a cooldown of 3, a running reaction of age 2 blocks a new one. The buff is given for 10,
  // so once it is gone the next push works whatever the cooldown is.
  if (!running || running->TimeEllapsed >= (isBack ? backCd : downCd)) AddBuff(c.actor, {reaction, 10, 1, c.actor});
}

}  // namespace

void AddBossesStaggers(BuffFuncs& f) {
  f["Hit_weak_boss_guide"] = WeakenGuide;
  f["Repeat_TransferDamage"] = PassOnDamage;
  f("CreateShadowPlayer_tk", "buff $buff") = [](BuffCall& c) {
    CallShadow(c, "tkshadow1", Fp::Point2);
    if (Trigger(c.player, 6346)) CallShadow(c, "tkshadow2", Fp::Point4);
  };
  f["su_behitrec"] = React;
}

}  // namespace zarn
