/*
 * Registers the script functions that fire bullets. They fill a BulletSpawn from the arguments,
 * adjust its place, direction or strength, and hand it to Shoot. Shoot can give back nothing, so
 * tags, scale and targets are applied only after its result has been tested. In the two functions
 * tied to a passive, the order of the checks decides which attempts use up a shot limit or a
 * cooldown.
 */
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/keyed_shots.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

// Bullets that begin where somebody was hit do so only while there is an enemy alive.
bool MoveTo(const Ptr<ActorBase>& victim, const ActorCall& c, BulletSpawn& bullet) {
  // False cancels the shot. Any "targpos" other than 1 leaves the start as it was. With 1, a dead
  // victim or one tagged "Stuff" cancels, and a living one that is neither monster nor boss lets
  // the bullet go from its usual place.
  if (c.p.GetFp("targpos") != Fp::One) return true;
  if (!victim || victim->Attr->HP() <= Fp::Zero || HasTag(victim, "Stuff")) return false;
  if (!HasTag(victim, "Monster", "Boss")) return true;
  bullet.pos = victim->TransformPointToGlobal({c.p.GetFp("pos_x"), c.p.GetFp("pos_y")});
  return true;
}

void CreateBullet(ActorCall& c) {
  if (!c.root) return;
  const int trigger = c.p.GetI("trigger");
  const Fp cd = c.p.GetFp("triggercd"), deltaH = c.p.GetFp("deltaH"), radius = c.p.GetFp("radius");
  Fp scale = c.p.GetFp("scale", 1);
  BulletSpawn bullet = SpawnOf(c);
  const Dressing dressing(c);
  const std::string tag = c.p.GetS("tag2");
  ShotLimit limit(c);
  // Tested before the passive is touched, so a reached limit doesn't start its cooldown.
  if (limit.IsReached() || !MoveTo(c.target, c, bullet)) return;
  if (trigger != 0) {
    const TriggerRef passive = Trigger(c.root, trigger / 10);
    // Here the passive is a condition: if it is missing or still cooling down, there is no bullet.
    if (!passive || passive->CDRemain > Fp::Zero) return;
    Strengthen(passive, bullet, scale);
    // The cooldown starts before the ground check and Shoot, so it runs even if one of them fails.
    // The limit counts only bullets that were really sent.
    if (cd > Fp::Zero) passive->SetCD(0, cd);
  }
  if (deltaH > Fp::Zero && !PutOnGround(c, *bullet.pos, radius, deltaH)) return;
  const Ptr<BulletObj> sent = Shoot(c.actor, bullet);
  if (!sent) return;
  limit.CountOne();
  dressing.Give(sent, scale);
  if (!tag.empty()) AddTag(sent, tag);
}

void CreateBulletByTrigger(ActorCall& c) {
  if (!c.root) return;
  const int trigger = c.p.GetI("trigger");
  Fp scale = c.p.GetFp("scale", 1);
  BulletSpawn bullet = SpawnOf(c);
  const Dressing dressing(c);
  ShotLimit limit(c);
  if (limit.IsReached()) return;
  // Counted before MoveTo and Shoot, so an attempt counts here even if no bullet follows, in
  // contrast to CreateBullet.
  if (limit.IsSet()) limit.CountOne();
  if (!MoveTo(c.foe, c, bullet)) return;
  // The passive is optional here: without it the bullet still goes, only with its plain action and
  // strength. Its cooldown is neither read nor set.
  if (const TriggerRef passive = trigger != 0 ? Trigger(c.root, trigger / 10) : TriggerRef()) {
    bullet.action = c.p.GetS("bullet_action_new", bullet.action);
    Strengthen(passive, bullet, scale);
  }
  if (const Ptr<BulletObj> sent = Shoot(c.actor, bullet)) dressing.Give(sent, scale);
}

void ShootFan(ActorCall& c) {
  BulletSpawn bullet{c.p.GetI("bullet_id"), c.p.GetS("bullet_action")};
  bullet.pos = c.actor->TransformPointToGlobal({c.p.GetFp("pos_x"), c.p.GetFp("pos_y")});
  bullet.damage = c.p.GetFp("damage", 1);
  const Fp start = c.p.GetFp("angle_start"), step = c.p.GetFp("angle_interval"), count = c.p.GetFp("count");
  // A start of -15, an interval of 15 and a count of 3 give -15, 0 and 15 degrees. The count may
  // be a fraction, and 2.5 also gives three bullets; zero or less gives none.
  for (int i = 0; i < count; ++i) {
    bullet.dir = c.actor->TransformDirToGlobal(ActorUtil::Angle2DeltaPos(start + step * i));
    Shoot(c.actor, bullet);
  }
}

void EndWithBullet(ActorCall& c) {
  if (!c.root) return;
  const Fp dir = c.root->DirFp();
  const auto point = c.p.GetB("pos_BehitBoxTop") ? ActorBindPos::BehitBoxTop : ActorBindPos::Origin;
  // Place and direction come from the root, not from the actor that is about to end, and both x
  // values are mirrored by the root's facing.
  const Fp2 at = At(c.root, point) + Fp2{c.p.GetFp("pos_x") * dir, c.p.GetFp("pos_y")};
  const Fp2 way{dir * c.p.GetFp("dir_x", 1), c.p.GetFp("dir_y")};
  Shoot(c.root, {c.p.GetI("bullet_id"), c.p.GetS("bullet_action"), at, way, 1, LastSkill(c.root)});
  c.actor->OnActionChangeToDestroy();
}

void ShootTargetOfOwner(ActorCall& c) {
  if (!c.root) return;
  const Fp cd = c.p.GetFp("cd", 999), dir = c.actor->DirFp();
  const Fp2 from = Ahead(c.actor, {c.p.GetFp("off_x"), c.p.GetFp("off_y")});
  BulletSpawn bullet{c.p.GetI("bullet_id"),  c.p.GetS("bullet_action"), from, {dir, 0},
                     c.p.GetFp("damage", 1), LastSkill(c.root)};
  const Ptr<ActorBase> target = c.root->TargetMgr->GetDefaultTarget();
  if (target) {
    const Fp2 aim = At(target, c.p.GetEnum("pos_type", ActorBindPos::Center));
    // Aims only at a target in front: looking left, a target 3 to the left gives -3 * -1 = 3,
    // which passes. One behind is still recorded as the bullet's target, but the bullet starts
    // straight ahead.
    if ((aim.x - c.actor->PositionFp().x) * dir > Fp::Zero) bullet.dir = aim - from;
    bullet.params = MakeParams({{"target", Ptr<Object>(target)}});
  }
  const Ptr<BulletObj> sent = Shoot(c.actor, bullet);
  if (sent && target) sent->TargetMgr->SetTarget(target);
  // The root gets this buff whether or not a bullet was created.
  AddBuff(c.root, {"mi_D_cd", cd});
}

// From an edge of where players may go, inwards.
void ShootFromEdge(ActorCall& c) {
  const bool looksLeft = c.actor->DirFp() < Fp::Zero;
  // "front" wins over "back", and both are turned into left or right by the actor's facing.
  // Looking left with "front" means the left edge, from which the bullet flies right.
  const bool isFront = c.p.GetB("front"), isBack = !isFront && c.p.GetB("back");
  const bool isLeft = c.p.GetB("left") || (isFront && looksLeft) || (isBack && !looksLeft);
  const bool isRight = c.p.GetB("right") || (isFront && !looksLeft) || (isBack && looksLeft);
  const RectFp bounds = MoveBounds();
  // Left wins if both sides are set. With neither, the bullet starts at x 0 and flies right.
  const Fp x = isLeft ? bounds.xMin() : isRight ? bounds.xMax() : Fp::Zero;
  Shoot(c.actor,
        {c.p.GetI("bullet_id"), c.p.GetS("bullet_action"), {x, c.actor->PositionFp().y}, {isRight && !isLeft ? -1 : 1, 0}});
}

void ShootAfterFall(ActorCall& c) {
  const Fp least = c.p.GetFp("minspeed"), limit = c.p.GetFp("speedlimit"), dur = c.p.GetFp("buffdur", 1);
  const Fp strength = c.p.GetFp("buffstr", 1), scale = c.p.GetFp("bullet_scale", 1);
  const Fp2 way{c.p.GetI("bullet_dir") * c.actor->DirFp(), 0};
  const std::string tag = c.p.GetS("bullet_tag");
  Fp speed = c.actor->ActorPosition->m_LastFlyingVelocity.y;
  if (speed > Fp::Zero) return;
  // Falling speeds are negative, so the maximum caps the fall: -30 with a limit of -20 becomes
  // -20. It must still be below "minspeed" to fire.
  speed = MathFp::max(speed, limit);
  if (speed >= least || !c.root) return;
  const Ptr<BulletObj> bullet =
      Shoot(c.actor, {c.p.GetI("bullet_id"), c.p.GetS("bullet_action"), c.actor->PositionFp(), way, 1, LastSkill(c.root)});
  if (!bullet) return;
  // With a capped speed of -20 and a "minspeed" of -10 the excess is 10. A "buffstr" of 1 then
  // gives a strength of 10, and a "bullet_scale" of 0.1 gives a scale of 2.
  const Fp excess = least - speed;
  AddBuff(bullet, {"64381", dur, excess * strength, c.root});
  bullet->SetScale(Fp::One + excess * scale);
  // Stores the speed after the cap, so readers of this parameter see at most the limit.
  ParamsOf(bullet).Set("speed", speed);
  if (!tag.empty()) AddTag(bullet, tag);
}

}  // namespace

void AddShots(ActorFuncs& f) {
  // The second string names the buffs and bullets that a function uses, with $bullet_id for the
  // argument of that name. Fixed ids repeat the literals in the functions above and have to change
  // with them.
  f("CreateBullet", "bullet $bullet_id") = CreateBullet;
  f("CreateBulletIfTriggerChange", "bullet $bullet_id") = CreateBulletByTrigger;
  f("BulletFan", "bullet $bullet_id") = ShootFan;
  f("KillSelfAndCreateBullet", "bullet $bullet_id") = EndWithBullet;
  f("CreateBulletShootRootCasterTarget", "buff mi_D_cd, bullet $bullet_id") = ShootTargetOfOwner;
  f("CreateBulletAtMoveBound", "bullet $bullet_id") = ShootFromEdge;
  f("CreateBulletAndAddBuffWhenHighSpeedDrop", "buff 64381, bullet $bullet_id") = ShootAfterFall;
}

}  // namespace zarn
