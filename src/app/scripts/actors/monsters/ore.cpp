/*
 * Fills the script table for the ore monsters, a flying head and rinko, pairing trace numbers with
 * steps for birth or death and with functions that read their parameters from the call. The head
 * steers by a distance kept in its script object: UpdateTargetDistance moves that value a little
 * per call, and DoFollow compares it with the real distance and adds velocity towards or away from
 * the target. ResetTargetDistance restores the default and restarts the hasHit countdown.
 */
#include "app/scripts/actors/monsters/ore.h"

#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/kind_families.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/places.h"

namespace zarn {
namespace {

void StrikeOre(ActorCall& c) {
  const int bullet = c.p.GetI("bulletid");
  const std::string action = c.p.GetS("act");
  const Spot place = c.player ? RememberedPlace(c) : Spot();
  if (!place) return;
  // The probe starts half a unit above the remembered place and reaches 6 down, so the floor may
  // lie up to 5.5 below that place. Without a floor nothing is shot.
  const RaycastHit2DWarp floor = Probe(*place + Fp2(0, Fp::Point5), {0, -1}, 6, CollisionFilter::Solid);
  if (floor) Shoot(c.actor, {bullet, action, floor.point, {}, 1, LastSkill(c.player)});
}

void RestUntilHit(const Ptr<ActorBase>& head, Fp time) { head->ActionCountDown->SetCountDown("hasHit", time); }

void KeepDistance(ActorCall& c) {
  const Fp strength = c.p.GetFp("dt") * c.p.GetFp("followStrength", 1);
  const Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget();
  if (!target) return;
  const Fp2 from = Center(c.actor), way = Center(target) - from;
  // Positive when the head is too close. With m_distance 6 and a real distance of 4, missing is 2
  // and the move points away from the target; at 9 it is -3 and the move points towards it.
  const Fp missing = c.As<ActorJs_respawn_head>()->m_distance - MathFp::length(way);
  Fp2 move = MathFp::normalizesafe(way) * Fp2(-MathFp::sign(missing));
  // Flattens steep moves: (0.6, 0.8) becomes (0.6, 0.4) and, at length 1 again, about (0.83,
  // 0.55). A straight vertical move stays vertical.
  if (MathFp::abs(move.y) > .75_fp) move = MathFp::normalizesafe({move.x, move.y / 2});
  const RaycastHit2DWarp ground =
      Probe(from, {0, -1}, 16, CollisionFilter::Solid | CollisionFilter::Platform | CollisionFilter::AirWall);
  if (move.y > 0 && ground && ground.distance > 4) move.y = -move.y;  // high enough; out of a chasm it may rise
  c.actor->ActorPosition->AddVelocity(move * Fp2(strength));
}

void Drift(ActorCall& c) {
  const Fp strength = c.p.GetFp("strength", 1) * c.p.GetFp("dt");
  const Fp x = BattleUtils::RandomRange(-1, 1);
  const Fp y = BattleUtils::RandomRange(-1, 1);
  c.actor->ActorPosition->AddVelocity(MathFp::normalizesafe({x, y}) * Fp2(strength));
}

// Up to the first one that stays, which also ends the turn.
bool ClearLightBullets(ActorJs_base& script) {
  for (const auto& bullet : OwnBullets(script.Actor, "lightbullet")) {
    // The bullets before this one are already destroyed and those after it are untouched, so the
    // order of the list decides which survive.
    if (HasTag(bullet, "noDestroy")) return false;
    bullet->OnActionChangeToDestroy();
  }
  return true;
}

}  // namespace

void AddMonstersOre(ScriptKinds& k) {
  // Assigning replaces the whole entry, so it has to come before += and functions, or what they
  // add would be lost.
  k["ore"] = {.trace = {.map = 3221, .born = 3219, .dead = 3220}, .dead = {ClearBullets}};
  k["ore"] += RememberPlace(40);
  k["ore"].functions["SummonBullets"] = StrikeOre;
  k["orebullet"] = {.trace = {.map = 3222}};
  k["ore_master"] = {.trace = {.map = 3225, .born = 3223, .dead = 3224}, .born = {RaiseMp(2, 100)}, .dead = {ClearBullets}};

  ScriptKind& head = k["respawn_head"];
  head = {.trace = {.map = 3243, .born = 3241, .gone = 3242}, .gone = {ClearToKept}};
  head.born = {MakeLasers({.text = "HitboxWidth=0.2f;RotateUpdateInterval=0.1"}), [](ActorJs_base& script) {
                 RestUntilHit(script.Actor, BattleUtils::RandomRange(-2, 2) + 6);
                 return true;
               }};
  head.functions["DoFollow"] = KeepDistance;
  head.functions["RandomVelocity"] = Drift;
  head.functions["UpdateTargetDistance"] = [](ActorCall& c) {
    const Fp change = c.p.GetFp("changeAmount", 1) * c.p.GetFp("dt");
    const auto self = c.As<ActorJs_respawn_head>();
    if (!c.actor->TargetMgr->GetDefaultTarget()) return;
    // The tag makes the head close in; without it the distance grows back. With a change of 0.1, 6
    // becomes 5.9 while tagged, and otherwise the clamp holds it at 6.
    const Fp distance = self->m_distance + (HasTag(c.actor, "approach") ? -change : change);
    self->m_distance = MathFp::clamp(distance, Fp::Zero, self->m_kDefaultDistance);
  };
  head.functions["ResetTargetDistance"] = [](ActorCall& c) {
    const Fp rest = c.p.GetFp("resetTime", 1);
    c.actor->TagMgr->RemoveTag("approach");
    // With the default resetTime of 1 the countdown is set to between 1 and 3.
    RestUntilHit(c.actor, rest + BattleUtils::RandomRange(0, 2));
    const auto self = c.As<ActorJs_respawn_head>();
    self->m_distance = self->m_kDefaultDistance;
  };

  k["rinko"] = {.trace = {.map = 3251, .gone = 3250}, .gone = {LiftHold(40), ClearLightBullets, ClearToKept}};
  k["rinko"] += ThornVolley();
  k["rinko"].functions.Spawn("SummonBullets", "bullet 3509");
}

}  // namespace zarn
