/*
 * Runs a recovery that a boss shares with its allies, and a small companion that goes back to its
 * master. Hits on the recovering boss add up in BreakRecovery, and once they exceed the buff's
 * layers, the players on its side are weakened. ReturnToMaster brings the companion to its master
 * and ends its buff; Resume then puts it back into an action and clears the parameters that both
 * of them read.
 */
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/scripts/runtime/motions.h"

namespace zarn {
namespace {

// ---- A boss recovers, and all on its side with it

List<Ptr<ActorBase>> Side(const BuffCall& c) {
  return ScanAll(c.actor, {Box(40, 20), ActorTargetSort::Default, ActorTargetFactionFilter::allyAndSelf, FilterOf(c)});
}

void Recover(BuffCall& c) {
  if (!c.player) return;
  for (const auto& actor : Side(c)) {
    if (!AsPlayer(actor)) continue;
    AddBuff(actor, {"1100", 1, c.Str()});
    PlayEffect(actor, "Common/buff_007", {.at = At(c.actor, ActorBindPos::Origin)});
  }
}

void BreakRecovery(BuffCall& c) {
  if (!c.player) return;
  const Fp damage = c.p.GetFp("accumulateDamage") + c.hit->DamageTotal();
  // The sum has to exceed the layers: with 500 layers, hits of 300 and 200 are not enough, and the
  // next one that does damage breaks the recovery.
  if (damage <= c.Stack()) return c.p.Set("accumulateDamage", damage);
  PlayEffect(c.actor, "Benediction/Ice/buff_ice_010", {.at = Center(c.actor)});
  for (const auto& actor : Side(c)) {
    if (!AsPlayer(actor)) continue;
    c.hit->HitFreeze->Clear();
    MakeWeak(actor, {"weak_boss", 10, 1, RootOf(c.attacker)}, c.attacker);
    actor->ActionCountDown->SetCountDown("weak_boss", 10);
  }
  RemoveBuff(c.actor, "ukbossrecover");
}

// ---- A small companion stays near its master

std::string Born(const Ptr<PlayerObj>& master) {
  std::string effect = "Role/Rc/rc_born_001";
  // TryEffectReplace works on the name itself, so the name is returned only after it.
  if (const Ptr<ActorEffectMgr> effects = master->EffectMgr()) effects->TryEffectReplace(effect);
  return effect;
}

void ReturnToMaster(BuffCall& c) {
  ParamSet& params = ParamsOf(c.actor);
  const Fp limit = params.GetFp("timeLimit", Fp::Point5), x = params.GetFp("offsetX", Fp::Point5),
           y = params.GetFp("offsetY", 2);
  SceneEffect(Born(c.owner), c.actor->PositionFp());
  const Fp2 goal = Ahead(c.owner, {x, y}), way = goal - c.actor->PositionFp();
  // A companion one unit or more away, or past its limit, jumps to the goal. A nearer one can
  // glide there in slightly less than the limit.
  if (MathFp::length(way) >= Fp::One || c.Dur() >= limit) c.actor->SetPositionFp(goal);
  else if (!c.actor->MotionMgr->MotionList.empty()) {
    StartMotion(c.actor, {AddMotionType::Linear, way, limit - Fp::Point01, true, false, "giMotion"});
  }
  EndSoon(c.buff, Fp::Point0001);
}

void Resume(BuffCall& c) {
  SceneEffect(Born(c.owner), c.actor->PositionFp());
  c.actor->MotionMgr->StopByTag("giMotion");
  // Read before Clear, which also drops the time limit and the offsets, so the next return uses
  // the defaults unless they are set anew.
  const std::string action = ParamsOf(c.actor).GetS("nextAction", "stand");
  c.actor->ActionMgr->ChangeAction(action);
  ParamsOf(c.actor).Clear();
  AddBuff(c.actor, {"stopai_gi", c.actor->ActionMgr->GetActionDuration(action), 1, c.owner});
}

}  // namespace

void AddBossesRecovery(BuffFuncs& f) {
  f("End_ukbossrecover", "effect Common/buff_007") = Recover;
  f("Behit_ukbossrecover", "effect Benediction/Ice/buff_ice_010") = BreakRecovery;
  f["Behit_60291"] = [](BuffCall& c) {
    // A strength of 0.3 leaves 0.7 of the damage. Armor types below 7 get no reduction here.
    if (c.player && c.player->GetArmorType() >= 7) ScaleDamage(c.hit, Fp::One - c.Str());
  };
  f["Repeat_invisible_gi"] = [](BuffCall& c) {
    const bool isPosing = c.owner->ActionMgr->CurrentActionType() == ActionType::Standby && !IsIn(c.owner, "stand");
    if (c.Dur() <= 100 || isPosing) return;
    c.actor->SetPositionFp(c.owner->PositionFp() + Fp2{-Fp::Point5, 1});
    EndSoon(c.buff);
  };
  f["Repeat_addhp_gi"] = [](BuffCall& c) {
    if (IsIn(c.owner, "addHP", "addHPAir")) return;
    c.actor->ActionMgr->ChangeAction("stand");
    EndSoon(c.buff);
  };
  f["Repeat_search_gi"] = ReturnToMaster;
  f("End_search_gi", "buff stopai_gi") = Resume;
}

}  // namespace zarn
