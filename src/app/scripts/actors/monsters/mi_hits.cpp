/*
 * Adds to the "mi" kind its answers to a hit, as victim and as attacker, and gives "mibullet1" its
 * own shot. The functions read the hit in progress from c.hit and change it or the actors in it.
 * Hit freeze ties them together: a guard begins its action and is then held, its jewels are held
 * for the same time, and follow-ups wait through Later until the attacker's freeze is over.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_timing.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/timing.h"

namespace zarn {
namespace {

// Grabs get through any guard.
bool IsGrab(const ActorCall& c) {
  // An attacker without a current action does not grab.
  const Ptr<GameActionLogic> action = c.attacker->ActionMgr->CurrentAction;
  return action && !action->GrabStart.empty();
}

// With the mi_floating buff it counts as airborne even while on the ground.
bool IsAirborne(const ActorCall& c) { return c.actor->ActorPosition->IsOffGround || FindBuff(c.actor, "mi_floating"); }

void FreezeJewels(const ActorCall& c, Fp time) {
  for (const auto& jewel : OwnBullets(c.actor, {}, "yasakani")) jewel->ActorTimingCtrl->SetHurtFreeze(time, time);
}

// The action must begin before the freeze holds it.
void ReactAndFreeze(const ActorCall& c, const std::string& action, Fp time) {
  // Lifts a freeze that is still running from an earlier hit. With a time of 0 nothing holds the
  // new action afterwards.
  c.actor->ActorTimingCtrl->SetHurtFreeze(0, 0);
  c.actor->ActionMgr->ChangeAction(action);
  if (time > 0) c.actor->ActorTimingCtrl->SetHurtFreeze(time, time);
}

void GuardHit(ActorCall& c) {
  const std::string action = c.p.GetS("actionName");
  const std::string effect = c.p.GetS("hiteffect", "Monster/MI/mi_denfense_D_disactive");
  const bool aims = c.p.GetB("setTarget", true), freezes = c.p.GetB("freeze", true);
  const bool isPushed = c.p.GetB("addVelocity", true);
  if (!c.player || !c.hit) return;
  const Fp2 push = c.hit->HitData->Victim->Speed;
  // The attacker's freeze time is used for the victim and its jewels as well, so all are held
  // equally long.
  const Fp face = c.hit->AttackFace, time = c.hit->HitFreeze->FreezeAttacker;
  // A grab leaves before the target, the facing or the action changes.
  if (IsGrab(c)) return;
  // The root caster, so that a hit by a bullet makes its owner the target and not the bullet.
  if (aims) c.actor->TargetMgr->SetTarget(c.attacker->RootCaster());
  c.actor->SetDirFp(-face);

  if (FindBuff(c.attacker, "3006")) {  // breaks the guard
    // Read once before the action changes, as it decides both the action and the upward push. A
    // broken guard ignores actionName, freeze and addVelocity.
    const bool isAirborne = IsAirborne(c);
    ReactAndFreeze(c, isAirborne ? "block_break_in_air" : "block_break_in", time);
    c.actor->ActorPosition->AddVelocity({push.x * face, isAirborne ? push.y : Fp::Zero});
    FreezeJewels(c, time);
    return;
  }
  // Without an action it has still turned and, if asked to, taken its target, but it shows no
  // guard.
  if (action.empty()) return;
  // The facing has already been turned against the attack, so the shield appears on the attacker's
  // side: a hit that goes right puts it 0.2 to the left.
  const Fp2 shield = At(c.actor, ActorBindPos::Origin) + Fp2(Fp::Point2 * c.actor->DirFp(), Fp::Point2);
  PlayEffect(c.actor, effect, {.at = shield});
  ReactAndFreeze(c, IsAirborne(c) ? "block_air1" : action, freezes ? time : Fp::Zero);
  if (freezes) FreezeJewels(c, time);
  // Along the attack and not upwards, even in the air, unlike a broken guard.
  if (isPushed) c.actor->ActorPosition->AddVelocity({push.x * face, 0});
}

void FollowUp(ActorCall& c) {
  std::string action = c.p.GetS("action");
  const std::string inAir = c.p.GetS("action_air"), victimAction = c.p.GetS("Victimaction_Air");
  const std::string bulletAction = c.p.GetS("bullet_action", "Bounce"), tag = c.p.GetS("BulletTag");
  const std::string needed = c.p.GetS("buff");
  const int bulletId = c.p.GetI("bullet_id", 50340102);
  if (!c.player || !c.target) return;
  const Fp delay = c.hit->HitFreeze->FreezeAttacker;
  // For a target on the ground only the delayed action below is left. In the air the victim's
  // action is replaced, action_air goes before action when it is given, and a BulletTag puts a
  // bullet on the target.
  if (c.target->ActorPosition->IsOffGround) {
    c.hit->DestActionName = victimAction;
    if (!inAir.empty()) action = inAir;
    if (!tag.empty()) {
      const Ptr<BulletObj> bullet =
          Shoot(c.actor, {bulletId, bulletAction, c.target->PositionFp(), {}, 1, LastSkill(c.player)});
      bullet->TargetMgr->SetTarget(c.target);
      AddTag(bullet, tag);
      const ActorHitFreezeResult& freeze = *c.hit->HitFreeze;
      bullet->ActorTimingCtrl->SetHurtFreeze(freeze.FreezeVictimGround, freeze.FreezeVictimGroundMotion);
    }
  }
  // The needed buff holds back only the actor's own action; what was done to the target above
  // stays done.
  if (action.empty() || (!needed.empty() && !FindBuff(c.actor, needed))) return;
  Later(c.actor, delay, "ChangeAction", {{"action", action}});
}

// Level, or tilted towards a target that stands higher or lower.
void ShootFromJewel(ActorCall& c) {
  const Fp damage = c.p.GetFp("damage", 1), rest = c.p.GetFp("cd", 999);
  const Fp2 offset{c.p.GetFp("off_x"), c.p.GetFp("off_y")};
  const Fp2 anchor = At(c.actor, c.p.GetEnum("pos_type", ActorBindPos::Origin));
  const Fp face = c.actor->DirFp(), degree = Fp::Pi / 180;
  const Fp2 from = anchor + Fp2(face * offset.x, offset.y);
  const Ptr<ActorBase> target = c.root->TargetMgr->GetDefaultTarget();
  // Without a target the aim equals the anchor, so the test for "ahead" fails and the shot stays
  // level, as it does for a target behind.
  const Fp2 aim = target ? Center(target) : anchor;
  Fp tilt = 0;
  if ((aim.x - anchor.x) * face > 0) {
    // The slope is compared as a sine with a limit of 15 degrees. Seen from the starting point, a
    // target 4 ahead and 2 above gives 0.45 against 0.26 and tilts the shot; 0.5 above gives 0.12
    // and leaves it level.
    const Fp sine = (aim.y - from.y) / MathFp::length(aim - from), limit = MathFp::sin(degree * 15);
    tilt = sine > limit ? 1 : sine < -limit ? -1 : 0;
  }
  // There are just three ways, level or 30 degrees up or down, so a tilted shot need not point
  // straight at the target.
  const Fp2 way = tilt == 0 ? Fp2(face, 0) : Fp2(face * MathFp::cos(degree * 30), tilt * MathFp::sin(degree * 30));
  Shoot(c.actor, {50340102, tilt == 0 ? "4D_0" : "4D_45", from, way, damage, LastSkill(c.root)});
  // Put on the root actor and not on the jewel, so that its jewels share one buff.
  AddBuff(c.root, {"mi_D_cd", rest});
}

}  // namespace

void AddMonstersMiHits(ScriptKinds& k) {
  ScriptKind& boss = k["mi"];
  // The result tells whether there was a player, and so whether the target was set.
  boss.functions["SetCounterAttackTarget"] = [](ActorCall& c) {
    if (c.player) c.actor->TargetMgr->SetTarget(c.attacker->RootCaster());
    return static_cast<bool>(c.player);
  };
  // A grab is made a normal hit; any other hit loses its effect, if it has one configured.
  boss.functions["mi_BlockorBegrab"] = [](ActorCall& c) {
    if (IsGrab(c)) c.hit->BeHitType = BattleActorBehitType::NormalHit;
    else if (c.hit->HitEff.HitEffConf) c.hit->HitEffEnable = false;
  };
  boss.functions["BlockBehitAndChangeAction"] = GuardHit;
  boss.functions("ChangeActionandVictimActionByGroundorAir", "bullet $bullet_id") = FollowUp;
  boss.functions["Mi_Hit_DelayChangeBulletAction"] = [](ActorCall& c) {
    if (!c.player || !c.target) return;
    // The parameters are read now and carried along, because the call itself runs only after the
    // freeze.
    Later(c.actor, c.hit->HitFreeze->FreezeAttacker, "ScanBulletsAndChangeAction",
          {{"BulletLogic", c.p.GetS("BulletLogic")},
           {"BulletTag", c.p.GetS("BulletTag")},
           {"BulletAction", c.p.GetS("BulletAction")},
           {"Action", c.p.GetS("Action")}});
  };

  k["mibullet1"] = {.trace = {.map = 3204, .born = 3202, .gone = 3203}, .gone = {ClearToKept}};
  k["mibullet1"].functions("MiCreate4D", "buff mi_D_cd, bullet $bullet_id") = ShootFromJewel;
}

}  // namespace zarn
