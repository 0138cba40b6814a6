/*
 * Raises the hero's hits to critical ones and puts statuses on the foe. HitCritically edits the
 * hit in place and swaps its effect and sound for critical versions. The status functions mostly
 * differ in the buff they give and in the talents that decide how it is marked. Countdowns kept on
 * hero and foe space out rewards and ice, and one status function is reused when the electric buff
 * turns into paralysis, so registration order matters.
 */
#include "app/battle/action/items/effect_items.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/scripts/actors/guests/morve_tools.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/hits.h"

namespace zarn {
namespace {

// ---- Critical hits: half as much again, or twice as much with all talents

void ShowCritical(const ActorCall& c, const char* effectEnd, const char* soundEnd) {
  const Ref<EffectObjectData> shown = c.hit->HitEff.HitEffConf;
  // Without an effect configured there is no critical sound either, and the hit keeps its own
  // audio.
  if (!shown) return;
  if (const std::string effect = shown->NameEx.Evaluate(); !effect.empty()) {
    const Fp scale = c.target->Scale();
    // The size is divided by the target's scale: a width of 2 on a target of scale 2 is passed as
    // 1.
    PlayEffect(c.target, effect + effectEnd,
               {.at = HitCenter(c.target), .scale = {shown->Scale.x / scale, shown->Scale.y / scale}});
  }
  if (c.hit->HitAudios.empty()) return;
  const std::string cue = c.hit->HitAudios[0]->Cue;
  c.actor->PlayAudio(cue + soundEnd);
  // Emptied once the first cue has been read, so the critical sound takes the place of the hit's
  // own.
  c.hit->HitAudios.clear();
}

void HitCritically(ActorCall& c) {
  if (!c.root || !c.hit || FindBuff(c.root, "morve_dead_buff")) return;
  // The BLCD pause holds back only the reward further down, never the extra damage.
  const Fp extra = c.hit->DamageModifyResult.DamageAddR, pause = c.root->ActionCountDown->GetCountDown("BLCD");
  if (!HasTag(c.target, "Boss", "Monster") || extra <= Fp::Zero) return;
  // Needs all four talents and a damage bonus of at least 1. A hit of 100 then becomes 200; with a
  // bonus of 0.4 it becomes 150, talents or not.
  const bool isStrong = HasAll(c.root, {6800, 6801, 6802, 6803}) && extra >= Fp::One;
  const Fp more = isStrong ? Fp::One : Fp::Point5;
  c.hit->HitEffEnable = false;
  c.hit->DamageType = ActorCriticalDamageType::Critical;
  c.hit->DamageDetail->ScriptAddSpecialDamR = more;
  ScaleDamage(c.hit, Fp::One + more);
  ShowCritical(c, isStrong ? "b" : "a", isStrong ? "3" : "2");
  const TriggerRef reward = Trigger(c.root, 6819);
  if (pause > Fp::Zero || !reward || !HasAll(c.root, {6820, 6821})) return;
  const Fp mp = reward.v(1), hp = reward.v(2);
  c.root->Attr->ChangeMPBy(mp, 2);
  c.root->Attr->ChangeHealableHpBy(hp, true);
  c.root->ActionCountDown->SetCountDown("BLCD", Fp::Point1);
}

// ---- Statuses. Others react to them only with a talent that needs them.

void AddSlow(ActorCall& c) {
  const Fp dur = c.p.GetFp("dur", 1), iceDur = c.p.GetFp("iceDur", 1), str = c.p.GetFp("str", Fp::Point05 + Fp::Point03);
  const int arrows = c.p.GetI("iceArrowCount", 5), stack = c.p.GetI("stack", 1);
  if (!c.foe) return;
  // More than the threshold is needed: with the default of 5, five arrows still slow and the sixth
  // brings buff 2101, the one AddIce gives. The count is kept by the arrows themselves as they
  // stick and fall off.
  if (ParamsOf(c.foe).GetI("morve_arrow_count") > arrows) {
    AddBuff(c.foe, {"2101", iceDur, 1, c.root});
    return;
  }
  const bool isKept = HasAny(c.root, {2203, 2226, 2213, 2258, 2225, 2268, 2269, 2274});
  ActorFuncUtils::AddBuffSlow(c.root, c.foe, dur, str, stack, !isKept);
}

void AddIce(ActorCall& c) {
  const Fp dur = c.p.GetFp("dur", 1);
  const std::string pause = c.p.GetS("targ_cd_name");
  // CheckBuff can start this countdown on the foe under the same parameter name, and no new ice is
  // given while it runs.
  if (!c.foe || (!pause.empty() && c.foe->ActionCountDown->GetCountDown(pause) > Fp::Zero)) return;
  const Ptr<Buff> ice = AddBuff(c.foe, {"2101", dur, 1, c.root});
  // Here a tag is added when the talent is missing, whereas AddSimple takes one away. The other
  // bits of the mask stay.
  if (ice && !Trigger(c.root, 2235)) ice->ForceChangeTagMask(ice->TagMask | Buff::TagMaskByTagName("ice_morve"));
}

void AddSimple(ActorFuncs& f) {
  struct Status {
    const char *function, *buff, *tag;
    std::vector<int> keptBy;
    bool isFromBullet = false, hasStrength = false;
  };
  // One row makes one function. Only the blood row reads a strength, the others use 1; only the
  // confine row names the bullet as the giver instead of the root.
  for (const Status& s : {Status{"AddBuffParalysis_morve", "21521", "paralysis", {2152, 2153}},
                          Status{"AddBuffLight_morve", "35021", "light", {3555}},
                          Status{"AddBuffConfine_morve", "35071_morve", "change_pos", {3507}, true},
                          Status{"AddBuffBlood_morve", "32201", "blood", {3226, 3227}, false, true}}) {
    // The row is captured by value, because the function is called long after this loop and its
    // list are gone.
    f[s.function] = [s](ActorCall& c) {
      const Fp dur = c.p.GetFp("dur", 1), str = s.hasStrength ? c.p.GetFp("str", 1) : Fp::One;
      const Ptr<Buff> buff = AddBuff(c.foe, {s.buff, dur, str, s.isFromBullet ? c.actor : Ptr<ActorBase>(c.root)});
      if (buff && !HasAny(c.root, s.keptBy)) StripTag(buff, s.tag);
    };
  }
}

void AddStatuses(ActorFuncs& f) {
  AddSimple(f);
  f("AddBuffElec_morve", "buff 10001") = [](ActorCall& c) {
    const Fp dur = c.p.GetFp("dur", 1), str = c.p.GetFp("str", 1);
    if (c.foe) ActorFuncUtils::AddBuffElec(c.root, c.foe, dur, str, 1, !HasAny(c.root, {2111, 2168}));
  };
  f("AddBuffFire_morve", "buff 1116") = [](ActorCall& c) {
    const Fp dur = c.p.GetFp("dur", 1), str = c.p.GetFp("str", 1);
    if (c.foe) ActorFuncUtils::AddBuffFire(c.root, c.foe, dur, str, 1, !HasAny(c.root, {2401, 2403, 2438}));
  };
  f("AddBuffPoison_morve", "buff 1126") = [](ActorCall& c) {
    const Fp str = c.p.GetFp("str", 1);
    // The second amount follows from the first: a strength of 2 passes 2 and 12.
    if (c.foe) ActorFuncUtils::AddBuffKillPoison(c.root, c.foe, str, str * 6, 0, false, !HasAny(c.root, {3355, 3356}));
  };
  f["AddBuffLightMark_morve"] = [](ActorCall& c) {
    const Fp dur = c.p.GetFp("dur", 1), str = c.p.GetFp("str", 1);
    if (c.foe) ActorFuncUtils::AddBuffLightMark(c.root, c.foe, dur, str, !Trigger(c.root, 3550));
  };
  f("AddBuffSlow_morve", "buff 2101, buff 2102, buff 22341") = AddSlow;
  f("AddBuffIce_morve", "buff 2101") = AddIce;
}

}  // namespace

void AddGuestsMorveHits(ScriptKinds& k) {
  ActorFuncs& f = k["morve"].functions;
  f["morve_criProc"] = HitCritically;
  f["CheckBuff"] = [](ActorCall& c) {
    const std::string buff = c.p.GetS("buff"), pause = c.p.GetS("targ_cd_name");
    const Fp time = c.p.GetFp("targ_cd", Fp::Point1);
    if (c.foe && !buff.empty() && FindBuff(c.foe, buff)) c.foe->ActionCountDown->SetCountDown(pause, time);
  };
  AddStatuses(f);
  // Taken after AddStatuses has registered it, since at() throws for a missing name.
  const ActorFuncJs paralyse = f.map.at("AddBuffParalysis_morve");
  f("CreateMaiChong_morve", "bullet 800002") = [paralyse](ActorCall& c) {
    const Fp damage = c.p.GetFp("dam", 1);
    // Buff 10001 is spent for the effect: without it nothing happens and the script gets true.
    if (!c.foe || !FindBuff(c.foe, "10001")) return true;
    ActorFuncUtils::CreateMaiChong(c.root, HitCenter(c.foe), damage, c.foe, 0, 0);
    RemoveBuff(c.foe, "10001");
    // Passes on the same parameters, so a dur given for this call also sets how long the paralysis
    // lasts.
    return paralyse(c.script, c.p.json, c.obj);
  };
  // AddSimple registers these names without a list of buffs, so each gets its own here. The names
  // must match its table.
  f.Spawn("AddBuffBlood_morve", "buff 32201");
  f.Spawn("AddBuffConfine_morve", "buff 35071_morve");
  f.Spawn("AddBuffLight_morve", "buff 35021");
  f.Spawn("AddBuffParalysis_morve", "buff 21521");
}

}  // namespace zarn
