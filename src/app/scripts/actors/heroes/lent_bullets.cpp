/*
 * Registers script functions for three lent bullet kinds: one uses a limited summoner, one places
 * ice swords or shoots at a scanned foe, and one puts buffs on the root hero. The call's
 * parameters supply the scan box, the bullet and the bind point, while LentValue gives a scale or
 * a duration. Sword placing depends on a tag: a sword is tagged once it is shot, and later
 * searches avoid places near that tag.
 */
#include "app/battle/core/battle_utils.h"
#include "app/scripts/actors/heroes/hero_tools.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"

namespace zarn {
namespace {

// The parameters "x" and "y" are half extents, hence the doubling: x = 3 gives a box 6 wide.
BattleTargetScanRange BoxAround(const ActorCall& c) {
  BattleTargetScanRange range;
  range.SetCenterSize2(c.p.GetFp("center_x"), c.p.GetFp("center_y"), c.p.GetFp("x") * 2, c.p.GetFp("y") * 2);
  return range;
}

// ---- Swords of ice, never two at one place

Fp2 SwordPlace(Fp2 above) { return BattleUtils::SnapToGroundSimple(above, .05_fp); }

// A sword within 2.5 of the place blocks it, whichever faction it belongs to.
bool IsFreeOfSwords(const ActorCall& c, Fp2 place) {
  BattleTargetScanRange around;
  around.SetCenterRadius(place.x, place.y, 2, 2.5_fp);
  TargetScanParamRarelyUsed filter;
  filter.ReqPlTag = "ice_sword";
  return !BattleTargetScanUtil::ScanOneBullet(c.actor, around, false, ActorTargetFactionFilter::all,
                                              ActorTargetSort::Default, &filter);
}

// Under the last enemy that has room, or anywhere. All places are tried, so that all clients draw alike.
Fp2 FindSwordPlace(const ActorCall& c) {
  // Fallback that stays in force if no candidate has room: 2 along the actor's own x axis.
  Fp2 place = c.actor->TransformPointToGlobal({2, 0});
  bool isFound = false;
  const auto consider = [&](Fp2 above) {
    const Fp2 ground = SwordPlace(above);
    if (IsFreeOfSwords(c, ground)) {
      place = ground;
      isFound = true;
    }
  };
  for (const auto& foe :
       ScanAll(c.actor, {BoxAround(c), ActorTargetSort::Random, ActorTargetFactionFilter::enemy, Need(c.p)})) {
    // A later free place overwrites an earlier one. As the scan sorts at random, the winner among
    // several foes is random too.
    consider(foe->PositionFp());
  }
  if (isFound) return place;
  const Fp2 middle = Ahead(c.actor, {c.p.GetFp("center_x"), 0});
  const Fp reach = c.p.GetFp("x");
  // Reached only if no foe had room. The last free try wins here as well.
  for (int i = 0; i < 20; ++i) consider(middle + Fp2{BattleUtils::RandomRange(-1, 1) * reach, 0});
  return place;
}

// ---- On somebody, or before the bullet

void ShootOnFoe(ActorCall& c) {
  const Scan scan{BoxAround(c), c.p.GetEnum("Mode", ActorTargetSort::Default), ActorTargetFactionFilter::enemy, Need(c.p)};
  const auto point = c.p.GetEnum("bindpos", ActorBindPos::Origin);
  const bool onGround = c.p.GetFp("onGround") > Fp::Zero;
  // This place, relative to the actor, is used when the scan finds nobody.
  BulletSpawn bullet{c.p.GetI("bullet_id"), c.p.GetS("bullet_action"),
                     Ahead(c.actor, {c.p.GetFp("noPlayerPos_x"), c.p.GetFp("noPlayerPos_y")})};
  if (const Ptr<ActorBase> foe = ScanOne(c.actor, scan)) {
    bullet.pos = At(foe, point);
    // Takes away the height above ground, so a foe in mid-air still gets the bullet at floor
    // level.
    if (onGround) bullet.pos->y -= BattleUtils::GroundHeight(*bullet.pos);
  }
  bullet.skill = LastSkill(c.root);
  if (const Ptr<BulletObj> sent = Shoot(c.actor, bullet)) sent->SetScale(LentValue(c, 0));
}

}  // namespace

void AddHeroesLentBullets(ScriptKinds& k) {
  k["teacher_blbullet"] = {.trace = {.map = 3278}};
  k["teacher_blbullet"].functions("SummonNpc_bl_teacher", "buff 2209") = SummonWithLimit;

  k["teacher_jnbullet"] = {.trace = {.map = 3281}};
  ActorFuncs& f = k["teacher_jnbullet"].functions;
  f("ScanTargetAndCreateBullet_Jn", "bullet $bullet_id") = [](ActorCall& c) {
    const int id = c.p.GetI("bullet_id");
    AddTag(Shoot(c.actor, {id, c.p.GetS("bullet_action"), FindSwordPlace(c), Fp2{1, 0}}), "ice_sword");
  };
  f("ScanTargetAndCreateBullet_MustCreate_Jn", "bullet $bullet_id") = ShootOnFoe;

  k["teacher_kkbullet"] = {.trace = {.map = 3282}};
  k["teacher_kkbullet"].functions("transmit_kk_teacher", "buff 2103, buff kk_transmit") = [](ActorCall& c) {
    const Fp dur = LentValue(c, 0);
    AddBuff(c.root, {"kk_transmit", dur, 1, c.root});
    for (const char* buff : {"dodge", "3006_ResIgnoreDash", "addlooptime", "3003_NoPlaform"}) {
      // These outlast kk_transmit by .2, so their effect still covers the moment it ends.
      AddBuff(c.root, {buff, dur + .2_fp, 1, c.root});
    }
  };
}

}  // namespace zarn
