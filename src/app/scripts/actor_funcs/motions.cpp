/*
 * Turns parameters into a displacement and a duration and hands them to StartMotion, for the actor
 * itself or for its target. Displacements follow the actor's facing unless they are marked as
 * global, so functions that aim at a place in the world must convert or mark them. ThrowFlying and
 * PushFlyingTarget are tied together by lastFlight, which the first fills and MoveFlying reads for
 * both.
 */
#include "app/scripts/runtime/motions.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/triggers.h"
#include "math/physics/layer_helper.h"

namespace zarn {
namespace {

// To a point of the world, whichever way the actor faces.
void MoveTo(const Ptr<ActorBase>& actor, Fp2 place, AddMotionType type, Fp dur) {
  const Fp2 way = place - actor->PositionFp();
  // Motion runs along the facing, so x is mirrored. An actor at 10 facing left that should reach 4
  // has a way of -6 and gets 6, which is forward for it.
  StartMotion(actor, {type, {way.x * actor->DirFp(), way.y}, dur});
}

void Dash(ActorCall& c) {
  const int trigger = c.p.GetI("Trigger");
  const Fp dur = c.p.GetFp("Duration"), distance = c.p.GetFp("Distance");
  if (!c.player) return;
  // Trigger 0 means the parameters count. Any other value needs the passive, found without the
  // last digit, and takes duration and distance from it; without the passive nothing moves.
  if (trigger == 0) return StartKeyedMotion(c, dur, distance);
  if (const TriggerRef passive = Trigger(c.player, trigger / 10)) StartKeyedMotion(c, passive.v(2), passive.v(3));
}

void MoveToMiddle(ActorCall& c) {
  const Fp dur = c.p.GetFp("Duration");
  const Fp2 offset{c.p.GetFp("offset_x"), c.p.GetFp("offset_y")};
  const bool toGround = c.p.GetFp("OnGround") == Fp::One;
  const AddMotionType type = MotionTypeOf(c);
  Fp2 place = Middle(BattleBase::Cur->CurBounds) + offset;
  // The height above the ground is taken off: a place at y 5 with 3 below it becomes y 2.
  if (toGround) place.y -= BattleUtils::GroundHeight(place);
  // The buff outlasts the motion by 0.1, so it doesn't end before the player has arrived.
  AddBuff(c.player, {"3003_NoPlaform", dur + Fp::Point1, 1, c.player});
  MoveTo(c.player, place, type, dur);
}

void MoveIntoView(ActorCall& c) {
  const Fp2 offset{c.p.GetFp("offsetX"), c.p.GetFp("offsetY")};
  StartMotion(c.actor, {AddMotionType::Immediate, Middle(View(c.actor)) + offset - c.actor->PositionFp(), 1, true});
}

void MoveIfFar(ActorCall& c) {
  const Fp2 place{c.p.GetFp("globalX", 1), c.p.GetFp("globalY", 1)}, way = place - c.actor->PositionFp();
  AddMotionData motion;
  motion.MotionType = AddMotionType::Ease;
  motion.EaseMode = c.p.GetB("easeIn") ? MotionEaseMode::EaseIn : MotionEaseMode::EaseOut;
  const Fp dur = c.p.GetFp("duration", 1);
  // Both axes must be within 0.05 for the actor to stay. A way of 0.04 by 0.2 still starts the
  // motion.
  if (MathFp::abs(way.x) <= Fp::Point05 && MathFp::abs(way.y) <= Fp::Point05) return;
  AddBuff(c.actor, {"3010_delete", dur});
  // The way was computed in world axes, so it must not be mirrored by the facing.
  motion.IsGlobalDelta = true;
  motion.DeltaX = way.x;
  motion.DeltaY = way.y;
  motion.DurationEx = dur;
  StartMotion(c.actor, motion);
}

// ---- Others are moved

bool IsFlyingMonster(const Ptr<PlayerObj>& actor) { return HasTag(actor, "Monster") && HasTag(actor, "Fly"); }

// Flying monsters that are pushed fall like the last one that was thrown.
struct Flight {
  Fp2 speed;
  Fp gravity, damp;
};
// There is one record for the battle, not one for each monster, so a throw also changes how other
// monsters fall when they are pushed later.
PerBattle<Flight> lastFlight;

void MoveFlying(const ActorCall& c, const Ptr<ActorBase>& monster, bool canInterrupt, const std::string& tag) {
  AddMotionData motion;
  motion.MotionType = MotionTypeOf(c);
  motion.CanInterrupt = canInterrupt;
  motion.DurationEx = c.p.GetFp("Duration");
  motion.DeltaX = c.p.GetFp("Distance");
  motion.DeltaY = c.p.GetFp("Distance_y");
  // Way and duration come from this call, but speed, gravity and damping come from the shared
  // record. A throw must therefore store its values before it calls this.
  motion.StartSpeedX = lastFlight->speed.x;
  motion.StartSpeedY = lastFlight->speed.y;
  motion.Gravity = lastFlight->gravity;
  motion.Damp = lastFlight->damp;
  motion.Tag = tag;
  StartMotion(monster, motion);
}

bool PushFlyingTarget(ActorCall& c) {
  const Ptr<PlayerObj> target = AsPlayer(c.actor->TargetMgr->GetDefaultTarget());
  if (!IsFlyingMonster(target)) return false;
  // A push may be interrupted, whereas ThrowFlying passes false and a tag of its own.
  MoveFlying(c, target, true, {});
  return true;
}

bool ThrowFlying(ActorCall& c) {
  // Tested before the record is written, so a hit on anyone else leaves the last flight as it was.
  if (!IsFlyingMonster(AsPlayer(c.hit->Target))) return false;
  *lastFlight = {{c.p.GetFp("Speed_x"), c.p.GetFp("Speed_y")}, c.p.GetFp("Gravity"), c.p.GetFp("Damp")};
  MoveFlying(c, c.target, false, c.p.GetS("Tag"));
  return true;
}

void PushWhoCantBeGrabbed(ActorCall& c) {
  const Ptr<PlayerObj> foe = AsPlayer(c.hit->Target);
  if (!foe || HasTag(foe, "BigSize")) return;
  // The way follows the blow rather than the actor's facing: a distance of 2 with an AttackFace of
  // -1 pushes by -2.
  const Fp2 way{c.p.GetFp("Distance") * c.hit->AttackFace, c.p.GetFp("Distance_y")};
  const Fp dur = c.p.GetFp("Duration");
  const AddMotionType type = MotionTypeOf(c);
  // Armour of 8 or more is enough alone. At 7 or less, the foe must resist both grabbing and being
  // sent flying.
  const bool isFirm = foe->GetArmorType() > 7 || (foe->Attr->GetResistance(ActorAttrResistance::NoBeGrab) &&
                                                  foe->Attr->GetResistance(ActorAttrResistance::NoHitFly));
  // A foe that has "grab_target" is left out, so this push doesn't disturb a grab that took hold
  // after all.
  if (isFirm && !FindBuff(foe, "grab_target")) StartMotion(foe, {type, way, dur, true, false});
}

void KeepOffWalls(ActorCall& c) {
  const Fp behind = c.p.GetFp("distx1"), ahead = c.p.GetFp("distx2");
  const RectFp body = c.actor->GlobalSceneColliderRect();
  const Fp2 from{body.xMin(), body.yMin() + body.height() * Fp::Point5};
  const Fp face = c.actor->DirFp() < Fp::Zero ? -1 : 1;
  const auto reach = [&](Fp side, Fp length) {
    return BattleUtils::RayCastGround(from, {side, 0}, length,
                                      LayerHelper::LayerMaskEx::Solid | LayerHelper::LayerMaskEx::AirWall, false);
  };
  Fp push;
  if (const RaycastHit2DWarp wall = reach(-face, behind)) push = behind - wall.distance;
  // A wall 0.3 behind with distx1 at 1 gives a push of 0.7 forward, and one 0.4 ahead with distx2
  // at 1 gives -0.6. If both are found, the wall ahead decides, because it overwrites the other
  // value.
  if (const RaycastHit2DWarp wall = reach(face, ahead)) push = wall.distance - ahead;
  if (push != Fp::Zero) StartMotion(c.actor, {AddMotionType::Ease, {push, 0}, Fp::Point1});
}

}  // namespace

void AddMotions(ActorFuncs& f) {
  f("AddMotion", "buff nogravity") = Dash;
  f["MoveToPos"] = [](ActorCall& c) {
    const Fp2 place{c.p.GetFp("X"), c.p.GetFp("Y")};
    MoveTo(c.actor, place, MotionTypeOf(c), c.p.GetFp("Duration"));
  };
  f["MoveToBoundCenter"] = MoveToMiddle;
  f["MoveToCamBoundsCenterPos"] = MoveIntoView;
  f("MoveToTargetPosIfTooFar", "buff 3010_delete") = MoveIfFar;
  f["AddMotionIfTargetIsFlyMonster"] = PushFlyingTarget;
  f("AddMotionIfFlyMonster", "buff 3003") = ThrowFlying;
  f["AddMotionIfNoGrab"] = PushWhoCantBeGrabbed;
  f["KeepWallDist"] = KeepOffWalls;
}

}  // namespace zarn
