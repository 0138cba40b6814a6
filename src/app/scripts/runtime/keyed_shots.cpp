/*
 * Turns the keyed parameters of an actor call into bullets: what to spawn, where from, which way,
 * at whom and how often. Functions combine these pieces, for instance a scan from VisibleFrom, a
 * muzzle, an aim and then FireAt. Shots carry the last skill of the root player, so the call needs
 * one, and the counts of ShotLimit are kept in that player's parameters.
 */
#include "app/scripts/runtime/keyed_shots.h"

#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/places.h"

namespace zarn {

BulletSpawn SpawnOf(const ActorCall& c) {
  return {c.p.GetI("bullet_id"),
          c.p.GetS("bullet_action"),
          c.actor->TransformPointToGlobal({c.p.GetFp("pos_x"), c.p.GetFp("pos_y")}),
          {c.p.GetFp("dir_x", 1) * c.actor->DirFp(), c.p.GetFp("dir_y")},
          c.p.GetFp("damage", 1),
          LastSkill(c.root)};
}

// The count stays with the player between calls, and calls with the same limitKey share it.
ShotLimit::ShotLimit(const ActorCall& c)
    : params(ParamsOf(c.root)),
      key(c.p.GetS("limitKey", "Limit_Times")),
      most(c.p.GetFp("limit", none)),
      count(params.GetI(key)) {}

// Adds to the count read at construction, so a second call on the same object stores the same
// number again.
void ShotLimit::CountOne() { params.Set(key, count + 1); }

void Strengthen(const TriggerRef& passive, BulletSpawn& bullet, Fp& scale) {
  bullet.damage = passive.v(0);
  // A second value of 0 or less leaves the scale alone, whereas the first one always replaces the
  // damage.
  if (passive.v(1) > Fp::Zero) scale *= passive.v(1);
}

// Probes the ground `radius` ahead from 2 above the place. Level ground gives a height of 2; where
// it lies 1.5 lower it is 3.5, and a deltaH of 1 refuses it. On refusal the place stays unchanged,
// otherwise it drops to the ground below it.
bool PutOnGround(const ActorCall& c, Fp2& place, Fp radius, Fp deltaH) {
  const Fp2 above{place.x + c.actor->DirFp() * radius, place.y + 2};
  if (MathFp::abs(BattleUtils::GroundHeight(above) - 2) > deltaH) return false;
  place.y -= BattleUtils::GroundHeight(place);
  return true;
}

Dressing::Dressing(const ActorCall& c) : tag(c.p.GetS("tag")) {
  // Any value but 1 leaves the target empty, and Give then doesn't touch the bullet's own.
  if (c.p.GetI("bullet_target") == 1) target = c.foe;
}

void Dressing::Give(const Ptr<BulletObj>& bullet, Fp scale) const {
  bullet->SetScale(scale);
  if (target) bullet->TargetMgr->SetTarget(target);
  if (!tag.empty()) AddTag(bullet, tag);
}

Scan VisibleFrom(const ActorCall& c, const BattleTargetScanRange& range) {
  const std::string sort = c.p.GetS("scan_type", "Nearest");
  // A missing scan_type means "Nearest", while one that names no sort falls back to Default.
  Scan scan{.range = range, .sort = Named(sort, ActorTargetSort::Default), .filter = Need(c.p)};
  scan.filter.CollisionCheck = CollisionFilter::Solid | CollisionFilter::AirWall;
  return scan;
}

Fp2 MuzzleOf(const ActorCall& c) { return Ahead(c.actor, {c.p.GetFp("off_x"), c.p.GetFp("off_y")}); }
Fp2 FixedWay(const ActorCall& c) { return {c.p.GetFp("dir_x", 1) * c.actor->DirFp(), c.p.GetFp("dir_y")}; }
Fp2 AimAt(const ActorCall& c, const Ptr<ActorBase>& target) {
  return At(target, c.p.GetEnum("pos_type", ActorBindPos::Center));
}

Ptr<BulletObj> Fire(const ActorCall& c, Fp2 from, Fp2 way, const Ref<ParamSet>& params) {
  return Shoot(c.actor, {c.p.GetI("bullet_id"), c.p.GetS("bullet_action"), from, way, c.p.GetFp("damage", 1),
                         LastSkill(c.root), params});
}
Ptr<BulletObj> FireAt(const ActorCall& c, Fp2 from, Fp2 way, const Ptr<ActorBase>& enemy) {
  // The enemy travels in the parameters as "target"; the direction is still the one given, so aim
  // first.
  return Fire(c, from, way, MakeParams({{"target", Ptr<Object>(enemy)}}));
}

}  // namespace zarn
