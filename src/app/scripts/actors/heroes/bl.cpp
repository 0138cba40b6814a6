/*
 * Supplies the script functions of the kind "bl": dashes towards a foe, answers to hits given and
 * taken, and monsters made out of thrown balls. The target in the actor's TargetMgr ties many of
 * them together: DashToPicked sets it, and TurnDash, FollowUpHit and the small functions at the
 * end read it through BlTarget, so they work on whatever was picked before. Where a function
 * returns a bool, false means that it has just switched the action or skill itself, and true that
 * it has not.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/attr_util.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/heroes/hero_tools.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

Ptr<ActorBase> BlTarget(const ActorCall& c) { return c.actor->TargetMgr->GetDefaultTarget(); }

// ---- Monsters in its service

void TurnBallsIntoMonsters(ActorCall& c) {
  BattleUtilsJs::SummonMonsterParams monster;
  monster.ParseJsonObj(c.p.json);
  Scan scan{CentredBox(c.p)};
  scan.filter.ReqPlTag = "Throw";
  for (const Ptr<BulletObj>& ball : ScanBullets(c.actor, scan)) {
    // A ball needs two tags, "Throw" from the scan and this one. It is ended below even if no
    // monster came of it; the monster takes over its position before that.
    if (!HasTag(ball, "CanGrabByBL")) continue;
    if (const Ptr<PlayerObj> npc = BattleUtilsJs::SummonMonster(c.actor, monster)) {
      npc->ChangeFaction(static_cast<int32_t>(ActorFaction::Monster));
      npc->SetPositionFp(ball->PositionFp());
    }
    ball->DeactivateOnDeadEnd();
  }
}

// ---- Dashes

// The best that there is: one with the buff, a boss, a monster, anything with the buff, anybody.
Ptr<ActorBase> FindWhomToReach(const ActorCall& c, const std::string& buff) {
  struct Wish {
    std::string buff, tag, noTag;
  };
  Scan scan{Box(20, 10), ActorTargetSort::Nearest, ActorTargetFactionFilter::enemy, Vulnerable()};
  scan.filter.CollisionCheck = CollisionFilter::Solid | CollisionFilter::AirWall;
  // Each wish is a scan of the whole box, and nearness counts just among those who fit it, so a
  // far boss wins over a near monster. A wish sets the three filter fields anew, because the scan
  // is shared and a leftover tag would narrow the next one.
  for (const Wish& wish : {Wish{buff, "", "Stuff"}, {"", "Boss", "Stuff"}, {"", "Monster", "Stuff"}, {buff, "", ""}, {}}) {
    scan.filter.ReqBuff = wish.buff;
    scan.filter.ReqPlTag = wish.tag;
    scan.filter.NoPlTag = wish.noTag;
    if (const Ptr<ActorBase> found = ScanOne(c.actor, scan)) return found;
  }
  return {};
}

void DashToFoe(ActorCall& c) {
  const Fp dur = c.p.GetFp("dur"), lead = c.p.GetFp("str", Fp::Point1);
  const Fp2 offset{c.p.GetFp("offset_x"), c.p.GetFp("offset_y")};
  const bool onGround = c.p.GetFp("OnGround") == Fp::One;
  const Fp2 from = c.actor->PositionFp();
  Fp2 way{offset.x * c.actor->DirFp(), offset.y};
  Fp2 above = from + Fp2{way.x, 0};
  if (const Ptr<ActorBase> foe = FindWhomToReach(c, c.p.GetS("buff"))) {
    above = At(foe, ActorBindPos::Origin);
    // With a foe, offset_x is dropped and the foe's own speed takes its place, so that the dash
    // ends where the foe is going. A foe 4 units to the right that moves at 5 gives, with str 0.1,
    // a way of 4 + 0.5 = 4.5; offset_y still counts.
    way = above - from + Fp2{foe->ActorPosition->CurPhysicsVelocity().x * lead, offset.y};
  }
  // The ground is looked up below the foe's origin, or without a foe below the point offset_x
  // ahead, and not below the start. The lead for the foe's speed is not part of that point.
  if (onGround) way.y -= BattleUtils::GroundHeight(above);
  StartMotion(c.actor, {AddMotionType::Linear, way, dur, true});
}

// One dash for each direction of the half circle
std::string DashTowards(const ActorCall& c, const Ptr<ActorBase>& foe) {
  struct Sector {
    int below;  // degrees
    const char* dash;
  };
  const Fp2 away = HitCenter(foe) - HitCenter(c.actor);
  // Taking x without its sign folds left and right together, so the five dashes cover both sides
  // and the facing has to be set separately.
  const Fp angle = ActorUtil::DeltaPos2Angle(MathFp::abs(away.x), away.y);
  const bool isInAir = Height(c.actor) > Fp::Point3;
  // The sectors must stay in rising order, since the first limit above the angle wins. An angle of
  // -30 fails -68 and passes -22, which gives dashSP3; exactly 22 already belongs to dashSP9. The
  // last limit catches whatever is steeper than 68.
  for (const auto& [below, dash] :
       {Sector{-68, "dashSP2"}, {-22, "dashSP3"}, {22, "dashSP6"}, {68, "dashSP9"}, {360, "dashSP8"}}) {
    if (angle < below) return std::string(dash) + (isInAir ? "Air" : "");
  }
  return {};
}

Ptr<PlayerObj> PickByStick(const ActorCall& c, const Scan& scan) {
  const auto& found = ScanAll(c.actor, scan);
  if (found.empty()) return {};
  const Fp2 way = Steering(c.actor);
  // With the stick at rest the scan's own order decides, otherwise the one among those found that
  // lies best along the stick. The result is null if nobody was found or the pick is no player
  // object.
  return AsPlayer(way == Fp2{} ? ScanOne(c.actor, scan) : PickAlong(c.actor, found, way, ActorBindPos::BehitBoxCenter));
}

bool DashToPicked(ActorCall& c) {
  // An action that calls this repeatedly searches wider each time: an x of 5 with delta 2 becomes
  // 7 at firing index 1 and 9 at index 2.
  const Fp wider = c.p.GetFp("delta") * FiringIndex(c);  // with each call in the action
  Scan scan{Ellipse(c.p.GetFp("x") + wider, c.p.GetFp("y") + wider), ActorTargetSort::Nearest,
            c.p.GetEnum("faction", ActorTargetFactionFilter::enemy), Need(c.p)};
  scan.filter.NoPlTag = c.p.GetS("nopltag");
  scan.filter.CollisionCheck = CollisionFilter::Solid | CollisionFilter::AirWall;
  if (c.p.GetS("scantype") == "behitbox") scan.filter.TargetAreaCheck = ActorTargetAreaCheck::HitboxFull;
  const bool isSkill = c.p.GetB("isskill"), turns = c.p.GetB("turn"), turnsRound = c.p.GetB("turn360");
  const Ptr<PlayerObj> foe = PickByStick(c, scan);
  if (!foe) return true;
  c.actor->TargetMgr->SetTarget(foe);
  PlayEffect(foe, Skinned(c.actor, "Role/Bl/bl_DashSP_0_02a"), {HitCenter(foe)});
  foe->PlayAudio("sfx_vfx_bl_DashSP_0_02a");
  if (turns) ActorUtilJs::TurnToTarget(c.actor, foe, turnsRound);
  const std::string dash = DashTowards(c, foe);
  // With this passive the four attacks are free again by the time the dash begins.
  if (Trigger(c.player, 6710)) {
    for (const char* attack : {"attackAir", "attackAir2", "attackUp", "attackUpEX"}) {
      c.actor->ActionCountDown->SetCountDown(attack, 0);
    }
  }
  if (!isSkill) {
    c.actor->ActionMgr->ChangeAction(dash);
    return false;
  }
  // Changing a skill needs a player. Without one nothing is switched and the result is true, as
  // when no foe was found.
  return !c.player || (ActorFuncUtils::ChangeSkill(c.player, dash), false);
}

bool TurnDash(ActorCall& c) {
  const Ptr<ActorBase> foe = BlTarget(c);
  if (!foe) return true;
  const Fp2 away = HitCenter(foe) - HitCenter(c.actor);
  // The distance is the sum of both parts and not the straight line: 0.4 across and 0.5 up make
  // 0.9, which is too near to turn. So close to the foe, the angle would swing with small
  // movements.
  if (MathFp::abs(away.x) + MathFp::abs(away.y) < Fp::One) return true;
  const size_t length = std::string_view("dashSP2").size();
  const std::string dash = DashTowards(c, foe), now = c.actor->ActionMgr->CurrentActionName();
  // Just the first seven characters are compared, so dashSP3 and dashSP3Air count as the same
  // direction and leaving the ground does not restart the dash. A name shorter than that cannot be
  // one of the dashes and is left alone.
  if (now.size() < length || now.compare(0, length, dash, 0, length) == 0) return true;
  ActorUtilJs::TurnToTarget(c.actor, foe, false);
  ActorFuncUtils::ChangeSkill(c.player, dash);
  return false;
}

// ---- Hits

bool FollowUpHit(ActorCall& c) {
  if (!c.hit->Target) return true;
  if (c.target == BlTarget(c)) {
    if (c.hit->HitData->Id != "dashSP" || !HasTag(c.target, "Monster", "Boss")) return true;
    ActorFuncUtils::ChangeSkill(c.player, "dashSP_hit");
    return false;
  }
  // Someone other than the picked target was hit: the hit's own effect is turned off and this one
  // shown instead, and the dash goes on.
  c.hit->HitEffEnable = false;
  PlayEffect(c.actor, "Role/Bl/bl_hit_04", {HitCenter(c.target)});
  return true;
}

void ParryThrown(ActorCall& c) {
  if (!c.player || !HasTag(c.hit->Attacker, "Throw")) return;
  ActorHitResult& hit = *c.hit;
  // The hit still takes place but is emptied: no damage, no action or speed forced on the one hit,
  // no effect of its own. What remains is the freeze, which holds the attacker twice as long as
  // the victim.
  hit.MultiplyTotalDamageScaleBy(0);
  hit.DestActionName.clear();
  hit.TargetSpeed = {};
  hit.HitEffEnable = false;
  const Fp victim = .15_fp, attacker = .3_fp;
  hit.HitFreeze->FreezeVictimGround = hit.HitFreeze->FreezeVictimGroundMotion = victim;
  hit.HitFreeze->FreezeVictimFlying = hit.HitFreeze->FreezeVictimFlyingMotion = victim;
  hit.HitFreeze->FreezeAttacker = hit.HitFreeze->FreezeAttackerMotion = attacker;
  // The spark stands half a unit from the player, against the attack's direction, at the height of
  // the thrown object. For a player at x 10 and AttackFace 1 that is 9.5, with 90 * (1 + 1) = 180
  // as the angle; for AttackFace -1 it is 10.5 with angle 0.
  const Fp2 at{c.player->PositionFp().x - hit.AttackFace * Fp::Point5, c.attacker->PositionFp().y};
  SceneEffect("Hit/mhcr2_parry1_02", at, {1, 1}, 90 * (hit.AttackFace + Fp::One), 1);
  if (Trigger(c.player, 6724)) MpBall(c.player, at, .25_fp);
  AddBuff(c.player, {"2206", .1_fp, 9, c.player});
  AddBuff(c.player, {"2001", 1, 1, c.player});
  AddBuff(c.player, {"2301", 1, 9, c.player});
}

// Back to the thrower, and up.
void ThrowBack(ActorCall& c) {
  const Fp slope = c.actor->AsBullet()->GetDir2().y;
  // Just bullets that fly nearly level throw back; a steeper one leaves the foe's motion alone.
  // Heavily armored foes and those that resist being sent flying are passed over as well.
  if (slope > .2_fp || slope < -.2_fp || !c.root || !c.foe) return;
  if (c.foe->GetArmorType() > 7 || c.foe->Attr->GetResistance(ActorAttrResistance::NoHitFly)) return;
  const Fp away = c.foe->PositionFp().x - c.root->PositionFp().x;
  // The old velocity is cleared first because AddVelocity adds to it. The throw grows with the
  // distance: a foe 4 units to the right of the hero gets (-6, 4), one 2 to the left gets (3, 2).
  c.foe->ActorPosition->ForceSetCurrentPhysicsVelocity({});
  c.foe->ActorPosition->AddVelocity({-1.5_fp * away, MathFp::abs(away)});
}

}  // namespace

void AddHeroesBl(ScriptKinds& k) {
  k["bl"] = {.trace = {.born = 4086, .gone = 4088}, .born = {HeroBirth}, .gone = {ClearToKept}};
  ActorFuncs& f = k["bl"].functions;
  f["ChangeActionByTime"] = [](ActorCall& c) {
    const std::string action = c.p.GetS("action");
    const Fp time = c.actor->ActionMgr->Time;
    if (action.empty()) return;
    // The new action is entered at the time the current one has reached, so the switch does not
    // start it from the beginning.
    if (time > Fp::Zero) EnterAt(c.actor, action, time);
    else c.actor->ActionMgr->ChangeAction(action);
  };
  f("SummonNpc_bl", "buff 2209") = SummonWithLimit;
  f("IfDirDownAndCreateBullet", "bullet 10220101") = [](ActorCall& c) {
    const Fp2 way = c.actor->AsBullet()->GetDir2();
    // Passes just for bullets that go down more steeply than sideways: (0.5, -0.8) makes a stone,
    // (0.8, -0.6) does not, and an equal split does not either.
    if (-way.y <= MathFp::abs(way.x)) return;
    Shoot(c.root, {10220101, "stone", c.actor->PositionFp() - Fp2{0, .5_fp}, Fp2{0, -1}, 1, LastSkill(c.root)});
  };
  f["ShakeHit"] = [](ActorCall& c) {
    for (const auto& foe :
         ScanAll(c.player, {.range = Box(20, 10), .sort = ActorTargetSort::Nearest, .filter = Vulnerable()})) {
      // Foes in the box that are 0.3 or more above the ground are spared.
      if (Height(foe) < .3_fp) BattleUtils::ForceHit(c.root, foe, "bl_shakehit", 10220101, "shakehit", 1, "");
    }
  };
  f["AddSpeed"] = ThrowBack;
  f["ScanTargetAndAddMotion"] = DashToFoe;
  f["ChangeActIfTargetDead"] = [](ActorCall& c) {
    const std::string action = c.p.GetS("act");
    const Ptr<ActorBase> target = BlTarget(c);
    // A missing target counts as dead, so the action also changes when nothing was picked.
    return (target && target->Attr->HP() > Fp::Zero) || (c.actor->ActionMgr->ChangeAction(action), false);
  };
  f["ScanTargetAndChangeSkill"] = DashToPicked;
  f["DashSpTurnToTarget"] = TurnDash;
  f("HitMonsterOrBossChangeSkill", "effect Role/Bl/bl_hit_04") = FollowUpHit;
  f["HitBossChangeAction"] = [](ActorCall& c) {
    const std::string action = c.p.GetS("action");
    return action.empty() || !HasTag(c.hit->Target, "Boss") || (c.actor->ActionMgr->ChangeAction(action), false);
  };
  f("Bl_dashUp_behit", "effect Hit/mhcr2_parry1_02") = ParryThrown;
  f["ClearTargetSpeed"] = [](ActorCall& c) {
    const Ptr<ActorBase> target = BlTarget(c);
    if (!target) return;
    target->ActorPosition->ForceSetCurrentPhysicsVelocity({});
    target->MotionMgr->StopByTag("blthrow");
    RemoveBuff(target, "3003");
  };
  f["ClearTargetBuff"] = [](ActorCall& c) { RemoveBuff(BlTarget(c), "1108_bl"); };
  f["AddBuffIfTargetIsFlyMonster"] = [](ActorCall& c) {
    if (HasTag(BlTarget(c), "Fly")) AddBuff(BlTarget(c), {"3003", .5_fp});
  };
  f["GrabDeadBall"] = TurnBallsIntoMonsters;
}

}  // namespace zarn
