/*
 * Lets a boss block hits, run a shield bar and get its beads back. TurnToAttacker sends a hit to
 * Block or, if the attacker has buff 3006, to BreakBlock, and both use TakeHit for the action, the
 * pause and the push. The bar is the layer count of a buff: MoveBar shifts it over time, HitBar
 * shifts it by damage, and WeakenWithoutBar weakens the boss when it finds no layers left. Buff
 * 3006 also lets a share of the damage through the shield in HitBar.
 */
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_timing.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

// ---- How the boss takes hits

bool IsGrabbedBy(const Ptr<ActorBase>& attacker) {
  const Ptr<GameActionLogic> action = attacker->ActionMgr->CurrentAction;
  return action && !action->GrabStart.empty();
}

bool Floats(const Ptr<ActorBase>& boss) { return boss->ActorPosition->IsOffGround || FindBuff(boss, "mi_floating"); }

List<Ptr<BulletObj>> Beads(const Ptr<ActorBase>& boss) { return OwnBullets(boss, "", "yasakani"); }

// The new action begins at once, and then stands still for as long as the hit stops its attacker.
void TakeHit(const BuffCall& c, const std::string& action, Fp2 speed) {
  const Fp freeze = c.hit->HitFreeze->FreezeAttacker;
  c.actor->ActorTimingCtrl->SetHurtFreeze(0, 0);
  c.actor->ActionMgr->ChangeAction(action);
  c.actor->ActorTimingCtrl->SetHurtFreeze(freeze, freeze);
  // Speed.x counts along the attack, so AttackFace gives it its sign: 3 with a face of -1 pushes
  // by -3. The push is added to the present velocity and doesn't replace it.
  c.actor->ActorPosition->AddVelocity({speed.x * c.hit->AttackFace, speed.y});
}

void BreakBlock(const BuffCall& c, Fp2 speed) {
  const Fp freeze = c.hit->HitFreeze->FreezeAttacker;
  // On the ground the vertical part of the push is dropped.
  if (Floats(c.actor)) TakeHit(c, "block_break_in_air", speed);
  else TakeHit(c, "block_break_in", {speed.x, 0});
  const List<Ptr<BulletObj>> beads = Beads(c.actor);
  // Only the first bead pauses here, while Block pauses them all.
  if (!beads.empty()) beads[0]->ActorTimingCtrl->SetHurtFreeze(freeze, freeze);
}

void Block(const BuffCall& c, const std::string& effect, Fp speed) {
  const Fp freeze = c.hit->HitFreeze->FreezeAttacker;
  const Fp2 place = At(c.actor, ActorBindPos::Origin) + Fp2{.2_fp * c.actor->DirFp(), .2_fp};
  PlayEffect(c.actor, effect, {.at = place});
  const char* onGround = Chance(Fp::Point5) ? "block_stand1_1" : "block_stand2_1";
  TakeHit(c, Floats(c.actor) ? "block_air1" : onGround, {speed, 0});
  const List<Ptr<BulletObj>> beads = Beads(c.actor);
  for (const auto& bead : beads) bead->ActorTimingCtrl->SetHurtFreeze(freeze, freeze);
}

void TurnToAttacker(BuffCall& c) {
  const std::string effect = c.p.GetS("hiteffect");
  if (!Hurts(c.hit)) return;
  // The target changes before the checks below, so a grab or a running mi_D_cd prevents the block
  // but not the change of target.
  c.actor->TargetMgr->SetTarget(RootOf(c.attacker));
  if (IsGrabbedBy(c.attacker) || FindBuff(c.actor, "mi_D_cd")) return;
  const Fp2 speed = c.hit->HitData->Victim->Speed;
  // AttackFace is the way the blow goes, so the boss has to face the opposite way to look at where
  // it came from.
  c.actor->SetDirFp(-c.hit->AttackFace);
  if (FindBuff(c.attacker, "3006")) BreakBlock(c, speed);
  else Block(c, effect, speed.x);
}

// ---- The shield bar: layers of a buff. It runs down while the shield is up, and fills again without it.

void LowerBar(const BuffCall& c, Fp by) { SetStack(c.buff, c.Stack() - std::min(static_cast<int>(by), c.Stack())); }

void RaiseBar(const BuffCall& c, Fp by) {
  const int room = c.buff->MaxStack() - c.Stack();
  if (room > 0) SetStack(c.buff, c.Stack() + std::min(static_cast<int>(by), room));
}

void MoveBar(BuffCall& c) {
  const Fp rise = c.p.GetFp("increase_ratio_time"), fall = c.p.GetFp("decrease_ratio_time"), left = c.p.GetFp("time_left");
  const std::string shieldId = c.p.GetS("buff_id");
  if (!c.player || FindBuff(c.actor, "weak_boss")) return;
  const Ptr<Buff> shield = FindBuff(c.actor, shieldId);
  // The bar fills only without the shield. When it is empty and the shield is still up, the shield
  // is ended with time_left.
  if (!shield) RaiseBar(c, rise);
  else if (c.Stack() > 0) LowerBar(c, fall);
  else EndSoon(shield, left);
}

void HitBar(BuffCall& c) {
  const Fp rise = c.p.GetFp("increase_ratio_hp"), fall = c.p.GetFp("decrease_ratio_hp");
  const Fp damage = c.p.GetFp("penetration_ratio"), freeze = c.p.GetFp("freeze_ratio");
  const std::string shield = c.p.GetS("buff_id");
  if (!c.player || !Hurts(c.hit)) return;
  c.actor->TargetMgr->SetTarget(RootOf(c.attacker));
  // Taken before ScaleDamage, so a fully blocked hit still costs the bar its whole share. A hit
  // for 1% of the maximum counts as 100, and a ratio of 0.5 makes that 50 layers.
  const Fp share = c.hit->DamageTotal() / c.actor->Attr->MaxHp();
  if (!FindBuff(c.actor, shield)) {
    if (!FindBuff(c.actor, "weak_boss")) RaiseBar(c, rise * share * 10000);
    return;
  }
  LowerBar(c, fall * share * 10000);
  const bool pierces = static_cast<bool>(FindBuff(c.attacker, "3006"));
  if (!pierces) c.hit->BeHitType = BattleActorBehitType::Block;
  ScaleDamage(c.hit, pierces ? damage : Fp::Zero);
  c.hit->HitFreeze->FreezeVictimGround *= pierces ? freeze : Fp::Zero;
  c.hit->HitFreeze->FreezeVictimFlying *= pierces ? freeze : Fp::Zero;
}

// Works only at zero layers and on a boss that isn't weak yet. The wind buff is added only when
// its value differs from one, and it shares the duration and layers of the weakness.
void WeakenWithoutBar(BuffCall& c) {
  const Fp dur = c.p.GetFp("dur", 5), strength = c.p.GetFp("str", 1), wind = c.p.GetFp("wind_resist", 1);
  const int stack = c.p.GetI("stack", 1);
  if (c.Stack() != 0 || FindBuff(c.actor, "weak_boss")) return;
  c.hit->HitFreeze->Clear();
  MakeWeak(c.actor, {"weak_boss", dur, strength, RootOf(c.attacker), stack}, c.attacker);
  if (wind != Fp::One) AddBuff(c.actor, {"wind_resist_weak", dur, wind, {}, stack});
}

// The beads around the boss can be used again.
void ReadyBeads(const BuffCall& c, const std::string& pose) {
  // The pose fills in both ends of the change: "stand" gives stand_D_cd and stand_D_ready. The
  // caller asks once for each pose.
  Later(c.actor, 0, "ScanBulletsAndChangeAction",
        {{"BulletLogic", "mibullet1"},
         {"BulletTag", "yasakani"},
         {"BulletAction", pose + "_D_cd"},
         {"Action", pose + "_D_ready"}});
}

}  // namespace

void AddBossesMi(BuffFuncs& f) {
  f["Behit_mi_ChangeBehitType"] = [](BuffCall& c) {
    if (IsGrabbedBy(c.attacker)) c.hit->BeHitType = BattleActorBehitType::NormalHit;
  };
  f["Behit_mi_stage"] = [](BuffCall& c) { EndSoon(FindBuff(c.actor, c.p.GetS("grab_buff")), .2_fp); };
  f["Behit_mi_BehitEffect_disable"] = [](BuffCall& c) {
    if (Hurts(c.hit)) c.hit->HitEffEnable = false;
  };
  f["Behit_mi_BehitRule_D_disactive"] = TurnToAttacker;
  f["End_mi_623B"] = [](BuffCall& c) {
    Later(c.actor, 0, "KillBulletsAndCreateBullets", {{"BulletLogic", "mibullet2"}, {"BulletAction", "623B_shield"}});
  };
  f["Repeat_mi_623B_shieldbar"] = MoveBar;
  f["Behit_mi_623B_shieldbar"] = HitBar;
  f("Behit_mi_623B_shieldbar_weakboss", "buff wind_resist_weak") = WeakenWithoutBar;
  f["End_mi_D_active"] = [](BuffCall& c) { c.actor->ActionCountDown->SetCountDown(c.p.GetS("action"), c.p.GetFp("cd")); };
  f["End_mi_D_cd"] = [](BuffCall& c) {
    ReadyBeads(c, "stand");
    ReadyBeads(c, "squat");
  };
}

}  // namespace zarn
