/*
 * Settles what a hit does once it has landed on somebody: it can be blocked, dodged, raised to a
 * critical, made deadly, or answered with an action or a bullet. AddHits binds the functions to
 * names, and each reads its parameters from c.p, tests the hit and the two sides, then rewrites
 * c.hit or acts on the actors. The hit is shared state, so a type or damage set here is what later
 * code finds in it. Pauses between answers are kept by name in the actor's ActionCountDown.
 */
#include "app/scripts/runtime/hits.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/action/items/grab_items.h"
#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/attr_util.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

// The attacker stands behind a point in front of the actor, and strikes the way the actor faces.
bool IsFromBehind(const ActorCall& c, Fp ahead) {
  // Multiplying by the facing mirrors the test, so one comparison serves both sides. With the
  // actor at 0 facing right, ahead 0.5 and the attacker at -1, the result is 1.5 and passes;
  // facing left with the attacker at 1 gives the same 1.5. The blow must also travel the way the
  // actor faces.
  const Fp face = c.actor->DirFp();
  return (c.actor->PositionFp().x + ahead * face - c.attacker->PositionFp().x) * face > Fp::Zero &&
         c.hit->AttackFace * face > Fp::Zero;
}

bool IsGrab(const ActorCall& c) {
  // Only the first GrabStart entry decides. No current action, an empty list or a null first entry
  // all count as no grab.
  const Ptr<GameActionLogic> action = c.attacker->ActionMgr->CurrentAction;
  return action && !action->GrabStart.empty() && action->GrabStart[0] && action->GrabStart[0]->EnableGrabTriggerEvent;
}

// ---- Blocking and dodging

struct Counter {
  std::string action;
  Fp chance, cd;
  bool isSkill, needsSkill;
};

// What the actor answers with. False once it has begun.
bool StrikeBack(const ActorCall& c, const Counter& counter) {
  // The chance is tested last, so no roll is made when the skill condition fails or there is no
  // action to answer with.
  if ((counter.needsSkill && !c.hit->Ssss.SkillActivate) || counter.action.empty() || !ChanceOrEqual(counter.chance))
    return true;
  // The pause is stored under the action's name, so different answers wait independently of each
  // other.
  if (c.actor->ActionCountDown->GetCountDown(counter.action) > Fp::Zero) return true;
  if (counter.isSkill) ActorFuncUtils::ChangeSkill(c.player, counter.action);
  else c.actor->ActionMgr->ChangeAction(counter.action);
  c.actor->ActionCountDown->SetCountDown(counter.action, counter.cd);
  // The actor has just begun its answer, so the hit's own passive action is switched off for it.
  c.hit->DestPassiveActionEnable = false;
  return false;
}

// Returns false only when StrikeBack has begun an answer. True covers both a hit that was let
// through and one that was blocked without an answer.
bool BlockFromFront(ActorCall& c) {
  Counter counter{c.p.GetS("action"), c.p.GetFp("prob", 1), c.p.GetFp("cd"), c.p.GetB("isSkill"), c.p.GetB("checkActDam")};
  const Fp less = c.p.GetFp("damageReduction", 1), ahead = c.p.GetFp("offset_x");
  const std::string effect = c.p.GetS("effect"), other = c.p.GetS("newAction");
  const int trigger = c.p.GetI("triggerid");
  const bool onlyDamage = c.p.GetB("checkDam");
  // An attacker with buff 3006 gets through the block, unless the actor holds 3006_Res.
  if (!c.player || (FindBuff(c.attacker, "3006") && !FindBuff(c.actor, "3006_Res"))) return true;
  if ((onlyDamage && !Hurts(c.hit)) || IsFromBehind(c, ahead) || IsGrab(c)) return true;
  BlockHit(c.hit, less);
  // The division drops the last digit, so triggerid 35401 looks for passive 3540. If the hero has
  // it, only the action is exchanged; chance, pause and skill condition stay as they were read.
  if (trigger != 0 && !other.empty() && Trigger(c.player, trigger / 10)) counter.action = other;
  PlayEffect(c.actor, effect);
  return StrikeBack(c, counter);
}

void Dodge(ActorCall& c) {
  const Fp level = c.p.GetFp("Invincipallevel", 1), less = c.p.GetFp("damageReduction", 1);
  // The dodge holds only against a weaker InvincipalBreak. At the default level 1, a hit with 1
  // goes through unchanged.
  if (!c.player || c.hit->HitData->InvincipalBreak >= level) return;
  const bool isBroken =
      (FindBuff(c.attacker, "3006_IgnoreDash") && !FindBuff(c.actor, "3006_ResIgnoreDash")) || Trigger(c.player, 9114);
  // A broken dodge lets just the first hit box through, as a normal hit. Other boxes go on to
  // CancelHit, so the hero isn't struck once for each box.
  if (isBroken && c.hit->BehitBoxIndex() == 0) {
    c.hit->BeHitType = BattleActorBehitType::NormalHit;
    return;
  }
  CancelHit(c.hit, less);
  // Boxes cancelled during a broken dodge bring neither the slow motion nor the SuccessDodge
  // event.
  if (isBroken) return;
  ActorFuncUtils::ShowSlow(c.player);
  // The event names the root of the attacker, so for a bullet it reports who stands behind it.
  c.player->TriggerMgr->NotifyEvent(PlayerBattleTriggerType::SuccessDodge, "", c.obj, AsPlayer(RootOf(c.attacker)));
}

// ---- Heavy hits

bool Stagger(ActorCall& c) {
  const std::string buff = c.p.GetS("buff", "weak_boss");
  const Fp dur = c.p.GetFp("dur", 5), str = c.p.GetFp("str", 1), cd = c.p.GetFp("cd", 5), wind = c.p.GetFp("wind_resist", 1);
  const int stack = c.p.GetI("stack", 1), armor = c.p.GetI("armorLevel", 1);
  const bool byBack = c.p.GetB("isBack"), byGrab = c.p.GetB("isGrab");
  const bool anyDamage = c.p.GetB("disableDmgCheck"), anySkill = c.p.GetB("disableSkillActivateCheck");
  if (!c.player || (!anyDamage && !Hurts(c.hit)) || (!anySkill && !c.hit->Ssss.SkillActivate)) return false;
  // A heavy hit needs enough ArmorBreak and a pause that has run out. The key is "weak_boss" even
  // when the "buff" parameter names another buff.
  const bool isHeavy = static_cast<int>(c.hit->HitData->ArmorBreak) >= armor &&
                       c.actor->ActionCountDown->GetCountDown("weak_boss") <= Fp::Zero;
  // isGrab takes precedence over isBack, and either one replaces the heavy test, including its
  // pause. The pause is still set below, so a stagger by grab also delays the next heavy one.
  if (!(byGrab ? IsGrab(c) : byBack ? IsFromBehind(c, Fp::Point5) : isHeavy)) return false;
  c.hit->HitFreeze->Clear();
  MakeWeak(c.actor, {buff, dur, str, RootOf(c.attacker), stack}, c.attacker);
  // A wind_resist of 1 adds no buff. Otherwise it lasts as long as the weakness and has the same
  // stacks.
  if (wind != Fp::One) AddBuff(c.actor, {"wind_resist_weak", dur, wind, {}, stack});
  c.actor->ActionCountDown->SetCountDown("weak_boss", cd);
  return true;
}

void KillAtOnce(ActorCall& c) {
  if (!c.foe) return;
  // Only the first hit box kills. The others are turned into misses, so the victim isn't dealt the
  // damage several times.
  if (c.hit->BehitBoxIndex() != 0) {
    c.hit->BeHitType = BattleActorBehitType::NotHit;
    return;
  }
  RemoveBuff(c.foe, "11361", "11362", "2208", "2209");  // those that would save it
  // The damage is never below the victim's HP: 500 HP gives 9999999, while 20000000 HP gives
  // 20000000. Element damage is cleared, so the physical part alone carries the kill.
  c.hit->DamageDetail->PhsycalDamageTotal = MathFp::max(9999999, c.foe->Attr->HP());
  c.hit->DamageDetail->ElementDamage = 0;
}

// ---- Blows that were well struck

// Nobody misses that it was one.
void MakeCritical(const ActorCall& c, Fp times) {
  // The type set here is also what StrikeWell tests, which keeps a blow that is already critical
  // from being scaled there again.
  c.hit->DamageType = ActorCriticalDamageType::Critical;
  ScaleDamage(c.hit, times);
  c.target->PlayAudio("sfx_hit_critical");
  PlayEffect(c.target, "hit/critical", {.at = HitCenter(c.target)});
}

// The rules of damage have found out whether the hero did what he is good at.
void StrikeWell(ActorCall& c) {
  if (!c.target || c.hit->DamageType == ActorCriticalDamageType::Critical) return;
  // A DamageAddR of 0.3 scales the damage by 1.3. Zero or a negative value leaves the blow
  // ordinary.
  if (c.hit->DamageModifyResult.DamageAddR > Fp::Zero) MakeCritical(c, Fp::One + c.hit->DamageModifyResult.DamageAddR);
}

// Who is struck just before his own blow falls drops it, and reels. Who strikes without a pause surprises nobody.
void DropBlow(ActorCall& c) {
  const std::string action = c.p.GetS("action", "falter");
  const Fp pause = c.p.GetFp("pause", Fp::Point5 + Fp::Point1);
  // With the default pause of 0.6, a blow that comes 0.3 after the last one has no effect here.
  if (!c.player || !Hurts(c.hit) || c.player->TargetMgr->GetLastBeHitEllaps() < pause) return;
  MakeCritical(c, 2);
  ActorHitFreezeResult& freeze = *c.hit->HitFreeze;
  // All three freeze times get the same value, so attacker and victim are held equally long, on
  // the ground or in the air.
  for (Fp* time : {&freeze.FreezeVictimGround, &freeze.FreezeVictimFlying, &freeze.FreezeAttacker}) *time = .16_fp;
  c.hit->BeHitType = BattleActorBehitType::NormalHit;
  c.hit->DestActionType = ActionType::Passive;
  c.hit->DestActionName = action;
}

// ---- Bullets that hit are replaced by one's own

void ReplaceBullet(ActorCall& c, bool isBlocked) {
  const std::string tag = c.p.GetS("ScanTag"), action = c.p.GetS("BulletAction");
  const int id = c.p.GetI("BulletId");
  const Ptr<BulletObj> bullet = c.attacker ? c.attacker->AsBullet() : nullptr;
  // Without a "BulletId" the hit is left as it is, since there would be nothing to put in the
  // bullet's place.
  if (!bullet || !c.p.Has("BulletId") || !HasTag(bullet, tag)) return;
  // A blocked bullet does no damage. In the other case the hit keeps its type and damage, and only
  // the bullet is replaced.
  if (isBlocked) {
    c.hit->BeHitType = BattleActorBehitType::Block;
    ScaleDamage(c.hit, 0);
  }
  // Place and direction are taken before the old bullet is deactivated, because the new one starts
  // there and flies back the opposite way.
  const Fp2 place = bullet->PositionFp();
  const Fp dir = -bullet->DirFp();
  bullet->DeactivateOnDeadEnd();
  Shoot(c.actor, {id, action, place, {dir, 0}, 1, LastSkill(c.root)});
}

// ---- The other side

bool TurnTarget(ActorCall& c) {
  // False is returned only when there is no player. A call without a hit, or with a target marked
  // NoBack, returns true and turns nobody.
  const int turn = c.p.GetI("turn"), trigger = c.p.GetI("trigger");
  if (!c.player) return false;
  if (!c.hit || (c.target->ExtParams && c.target->ExtParams->GetI("NoBack") == 1)) return true;
  if (c.hit->BeHitType != BattleActorBehitType::NormalHit || (trigger != 0 && !Trigger(c.player, trigger / 10))) return true;
  if (turn == 0) ActorUtilJs::TurnToTarget(c.target, c.actor, false);
  else if (turn == -2) c.target->SetDirFp(c.actor->DirFp());
  else if (turn == 1 || turn == -1) c.target->SetDirFp(turn);
  return true;
}

void HurtInBox(ActorCall& c) {
  const Fp x1 = c.p.GetFp("x1"), x2 = c.p.GetFp("x2"), y1 = c.p.GetFp("y1"), y2 = c.p.GetFp("y2"),
           share = c.p.GetFp("damage");
  const std::string effect = c.p.GetS("effect");
  if (!c.target) return;
  // The box is measured from the actor's position and isn't mirrored by its facing. Its edges
  // belong to it.
  const Fp2 away = c.target->PositionFp() - c.actor->PositionFp();
  if (away.x < x1 || away.x > x2 || away.y < y1 || away.y > y2) return;
  // The loss is passed as a negative number: a hit of 200 with a share of 0.5 gives -100, without
  // an element.
  c.target->DealDamageSimple(c.actor, -c.hit->DamageTotal() * share, EAttrElementType::None);
  PlayEffect(c.actor, effect);
}

void MatchHeight(ActorCall& c) {
  const Fp offset = c.p.GetFp("offsetY");
  if (!c.target || c.actor->ActionCountDown->GetCountDown("MatchYOnHit") > Fp::Zero) return;
  // One blow may hit several targets, so this short pause keeps the actor from being moved again
  // for each of them.
  c.actor->ActionCountDown->SetCountDown("MatchYOnHit", Fp::Point1);
  // With the target at height 3, the actor at 1 and an offset of 0.5, the actor rises by 1.5.
  const Fp height = c.target->PositionFp().y - c.actor->PositionFp().y - offset;
  StartMotion(c.actor, {AddMotionType::Linear, {0, height}, Fp::Point2, false, false});
}

void ChargeByTotem(ActorCall& c) {
  if (!c.root || !c.foe) return;
  const TriggerRef more = Trigger(c.root, 2173), pulse = Trigger(c.root, 2176);
  const int enough = 10 + (more ? more.n(1) : 0);
  // The stack is read before this hit adds its own. With no passive 2173, a foe that already has
  // 10 stacks reaches the limit.
  const int count = FindBuff(c.foe, "ThunderTotemHit") ? BuffStack(c.foe, "ThunderTotemHit") : 1;
  AddBuff(c.foe, {"ThunderTotemHit", 1, 1, c.actor});
  if (count >= enough) {
    // Removal follows the adding, so this hit's stack goes too and the count begins anew.
    RemoveBuff(c.foe, "ThunderTotemHit");
    AddBuff(c.foe, {"ThunderTotemHitMax", Fp::Point3, 1, c.actor});
  }
  // The pulse uses the count read earlier, so one hit can both reach the limit and set off a
  // pulse.
  if (pulse && count >= pulse.n(1)) ActorFuncUtils::CreateMaiChong(c.root, Center(c.foe), pulse.v(0), c.root, 0, 1);
}

}  // namespace

void AddHits(ActorFuncs& f) {
  f["FrontBehit"] = BlockFromFront;
  f("DodgeBehit", "effect Common/energy_005a") = Dodge;
  f("BehitAddBuff_weak_boss", "buff wind_resist_weak") = Stagger;
  f["OneShotKill"] = KillAtOnce;
  f("Excel", "effect hit/critical") = StrikeWell;
  f("Falter", "effect hit/critical") = DropBlow;
  f["BeHitWhenAddHp"] = [](ActorCall& c) {
    // The buff is meant for a blow that takes all that is left: with 100 HP, damage of 100 or more
    // brings it and 99 doesn't.
    if (c.hit->DamageTotal() < c.actor->Attr->HP()) return;
    AddBuff(c.actor, {"2103_ChangeActStop", Fp::One + Fp::Point5 + Fp::Point1, 1, c.actor});
  };
  f("BehitByBulletConvert", "bullet $bullet_id") = [](ActorCall& c) { ReplaceBullet(c, true); };
  f("tkBehitBulletConvert", "bullet $bullet_id") = [](ActorCall& c) { ReplaceBullet(c, false); };
  f["HitTargetChangeDirIfTrigger"] = TurnTarget;
  f("ExtraHitTargetByBox", "effect $effect") = HurtInBox;
  f["MatchYOnHit"] = MatchHeight;
  f("OnThunderTotemHit", "bullet 800002") = ChargeByTotem;
}

}  // namespace zarn
