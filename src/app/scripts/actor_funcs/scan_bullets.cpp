/*
 * Registers script functions that scan around the actor and fire a bullet where somebody is found.
 * FindVictim picks one actor and ShootInto fires at it, then takes a buff from it; the list
 * version does this for each player in the box. With nobody found, only the "MustCreate" version
 * still fires.
 */
#include "app/battle/core/battle_utils.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"

namespace zarn {
namespace {

void ShootInto(const ActorCall& c, const Ptr<ActorBase>& enemy, bool isOnGround = false) {
  const std::string removed = c.p.GetS("removebuff");
  Fp2 at = At(enemy, c.p.GetEnum("bindpos", ActorBindPos::Origin));
  // Lowers the point by its height over the ground: y 5 with a height of 2 becomes 3.
  if (isOnGround) at.y -= BattleUtils::GroundHeight(at);
  Shoot(c.actor, {c.p.GetI("bullet_id"), c.p.GetS("bullet_action"), at, {1, 0}, 1, LastSkill(c.root)});
  // Comes after Shoot, so the victim still has the buff while the bullet is being created.
  RemoveBuff(enemy, removed);
}

Ptr<ActorBase> FindVictim(const ActorCall& c) {
  BattleTargetScanRange range;
  // The script gives half sizes: "x" 3 makes a box 6 wide.
  range.SetCenterSize2(c.p.GetFp("center_x"), c.p.GetFp("center_y"), c.p.GetFp("x") * 2, c.p.GetFp("y") * 2);
  return ScanOne(c.actor, {.range = range, .sort = c.p.GetEnum("Mode", ActorTargetSort::Default), .filter = Need(c.p)});
}

}  // namespace

void AddScanBullets(ActorFuncs& f) {
  f("ScanTargetAndCreateBullet", "bullet $bullet_id") = [](ActorCall& c) {
    // The mere presence of "onGround" counts here, even with the value 0, whereas the version
    // below wants a value above zero.
    if (const Ptr<ActorBase> enemy = FindVictim(c)) ShootInto(c, enemy, c.p.Has("onGround"));
  };
  f("ScanTargetAndCreateBullet_MustCreate", "bullet $bullet_id") = [](ActorCall& c) {
    const Fp2 offset{c.p.GetFp("noPlayerPos_x"), c.p.GetFp("noPlayerPos_y")};
    const bool isOnGround = c.p.GetFp("onGround") > Fp::Zero;
    if (const Ptr<ActorBase> enemy = FindVictim(c)) return ShootInto(c, enemy, isOnGround);
    // The fallback point is relative to the actor, and "bindpos", "onGround" and "removebuff" play
    // no part in it.
    const Fp2 at = Ahead(c.actor, offset);
    Shoot(c.actor, {c.p.GetI("bullet_id"), c.p.GetS("bullet_action"), at, {}, 1, LastSkill(c.root)});
  };
  f("ScanTargetListAndCreateBullet", "bullet $bullet_id") = [](ActorCall& c) {
    Scan scan{.range = HalfBox(c.p), .filter = Need(c.p)};
    scan.filter.TargetAreaCheck = c.p.GetEnum("TargetAreaCheck", ActorTargetAreaCheck::Origin);
    for (const auto& enemy : ScanAll(c.actor, scan)) {
      // "onGround" isn't passed on, so these bullets start at the bind point itself.
      if (AsPlayer(enemy)) ShootInto(c, enemy);
    }
  };
}

}  // namespace zarn
