/*
 * Registers script functions that look for an enemy in a box, fire a bullet at him and give the
 * bullet that enemy as its target. They differ in the choice and in what happens without one: the
 * first or a preferred enemy, a shot along the fixed way when nobody is there, or a look behind
 * before the look ahead. WayToHit bends the aim for the latter two.
 */
#include <algorithm>

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/attr_util.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/keyed_shots.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"

namespace zarn {
namespace {

constexpr Fp anyHeight = 99;

// To where the parameters want it; an enemy too high above is shot at below the muzzle.
Fp2 WayToHit(const ActorCall& c, const Ptr<ActorBase>& enemy, Fp2 from, Fp highest) {
  if (c.p.GetFp("keep_dir") != Fp::Zero) return FixedWay(c);
  Fp2 aim = AimAt(c, enemy);
  // With the muzzle at height 2 and `highest` 3, an aim at 6 lies 4 above, so it becomes 1 and the
  // shot goes down by 1.
  if (c.p.GetB("y_ignore") && aim.y - from.y >= highest) aim.y = Fp::Point5 * from.y;
  return aim - from;
}

void ShootFound(const ActorCall& c, const Ptr<ActorBase>& enemy) {
  if (!enemy) return;
  const bool turns = c.p.GetB("changeDir");
  const std::string removed = c.p.GetS("removebuff");
  const Fp2 from = MuzzleOf(c);
  Fire(c, from, At(enemy, c.p.GetEnum("pos_type", ActorBindPos::Origin)) - from)->TargetMgr->SetTarget(enemy);
  if (turns) ActorUtilJs::TurnToTarget(c.actor, enemy, false);
  RemoveBuff(enemy, removed);
}

// One who attacks, or stands about; else the first.
Ptr<ActorBase> PickFighter(const List<Ptr<ActorBase>>& enemies) {
  const auto isFree = [](const Ptr<ActorBase>& enemy) {
    // A missing enemy or one without an action manager counts as having no action, so the search
    // does not trip over it.
    const ActionType type = enemy && enemy->ActionMgr ? enemy->ActionMgr->CurrentActionType() : ActionType::None;
    return ActorDefine::IsAttackState(type) || ActorDefine::IsIdleState(type);
  };
  const auto found = std::ranges::find_if(enemies, isFree);
  // An empty list gives null, on which ShootFound does nothing.
  return found != enemies.end() ? *found : enemies.empty() ? nullptr : enemies.front();
}

void ShootAnyway(ActorCall& c) {
  const Fp2 from = MuzzleOf(c);
  const std::string removed = c.p.GetS("removebuff");
  Scan scan = VisibleFrom(c, CornerBox(c.p, emptyBox));
  scan.filter.InvincipalMax = c.p.GetI("invincipallevel");
  if (c.p.GetB("y_ignore")) {
    // Only the height is opened up; the sides stay as given. WayToHit below still receives the
    // original `y2`, so an enemy found above it gets the lowered aim.
    scan.range.SetMinMax(c.p.GetFp("x1", emptyBox.x1), -anyHeight, c.p.GetFp("x2", emptyBox.x2), anyHeight);
  }
  const Ptr<ActorBase> enemy = ScanOne(c.actor, scan);
  if (!enemy) {
    // With no enemy the bullet still flies, but has no target and no buff is removed.
    Fire(c, from, FixedWay(c));
    return;
  }
  const Fp2 way = WayToHit(c, enemy, from, c.p.GetFp("y2", emptyBox.y2));
  FireAt(c, from, way, enemy)->TargetMgr->SetTarget(enemy);
  RemoveBuff(enemy, removed);
}

// The one behind comes first, but both sides are looked at: each look may draw.
Ptr<ActorBase> FindBehindOrAhead(const ActorCall& c, Fp y1, Fp y2) {
  const Fp x1 = c.p.GetFp("x1", Fp::Point01), x2 = c.p.GetFp("x2", 99);
  // The box is given by its middle and size: x from 1 to 5 and y from -0.5 to 1 give an offset of
  // 3 and 0.25, and a size of 4 by 1.5.
  const Fp2 center = Ahead(c.actor, {(x1 + x2) / 2, (y1 + y2) / 2});
  const auto look = [&](Fp x) {
    BattleTargetScanRange range;
    range.SetCenterSize2(x, center.y, x2 - x1, y2 - y1);
    Scan scan = VisibleFrom(c, range);
    // The centre is already a place in the world, so the scan must not shift it by the actor
    // again.
    scan.local = false;
    scan.filter.TargetAreaCheck = ActorTargetAreaCheck::HitboxFull;
    scan.filter.InvincipalMax = c.p.GetI("invincipallevel");
    return ScanOne(c.actor, scan);
  };
  // Mirrors the centre about the actor: standing at 10 with the centre ahead at 13, the look
  // behind is at 7. It is made first, so its draw comes first.
  const Ptr<ActorBase> behind = look(c.actor->PositionFp().x * 2 - center.x), ahead = look(center.x);
  return behind ? behind : ahead;
}

void ShootBackFirst(ActorCall& c) {
  // Asked before this call fires, so that its own bullet cannot count.
  const bool isFirst = FiringIndex(c) == 0;
  const std::string effect = c.p.GetS("shoot_eff");
  const Fp y1 = c.p.GetFp("y1", -Fp::Point5), y2 = c.p.GetFp("y2", 1);
  const bool isAnyHeight = c.p.GetB("y_ignore");
  const Ptr<ActorBase> enemy = FindBehindOrAhead(c, isAnyHeight ? -anyHeight : y1, isAnyHeight ? anyHeight : y2);
  if (!enemy) return;
  // He turns before the muzzle is taken, so that the shot starts from the side he now faces.
  ActorUtilJs::TurnToTarget(c.actor, enemy, true);
  const Fp2 from = MuzzleOf(c);
  // Gets the plain `y2`, not the widened height, so the limit for lowering the aim still holds.
  if (const Ptr<BulletObj> bullet = FireAt(c, from, WayToHit(c, enemy, from, y2), enemy)) {
    bullet->TargetMgr->SetTarget(enemy);
    const Fp2 way = bullet->GetDir2();
    SceneEffect(effect, from, {1, 1}, ActorUtil::DeltaPos2Angle(way.x, way.y));
    if (isFirst) AddTag(bullet, "thefirst");
  }
  // The shooter takes the target even when no bullet was made.
  c.actor->TargetMgr->SetTarget(enemy);
}

}  // namespace

void AddAimedShots(ActorFuncs& f) {
  f("ScanTargetAndCreateBulletShoot", "bullet $bullet_id") = [](ActorCall& c) {
    ShootFound(c, ScanOne(c.actor, VisibleFrom(c, CornerBox(c.p, emptyBox))));
  };
  f("ScanTargetAndCreateBulletShoot_AttackerFirst", "bullet $bullet_id") = [](ActorCall& c) {
    ShootFound(c, PickFighter(ScanAll(c.actor, VisibleFrom(c, CornerBox(c.p, emptyBox)))));
  };
  f("ScanTargetAndCreateBulletShoot_MustCreate", "bullet $bullet_id") = ShootAnyway;
  f("ScanTargetAndCreateBulletShoot_BackFirst", "bullet $bullet_id") = ShootBackFirst;
}

}  // namespace zarn
