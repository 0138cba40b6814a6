/*
 * Acts on the bullets that a scan around the actor finds. One function turns them round and makes
 * them change sides, two end them and shoot bullets of the actor in their place, and one ends them
 * to sharpen the ice blade. Those that end bullets share the tag filter of ThrownIn, and pass over
 * each bullet for which ReturnBoomerang says that it has dealt with it.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

// What enemies have sent out is taken over. Boomerangs go home instead.

Scan ThrownIn(const ActorCall& c, const BattleTargetScanRange& range) {
  Scan scan{range};
  scan.filter.ReqPlTag = c.p.GetS("ScanTag");
  return scan;
}

// Place and direction are read before the old bullet is deactivated, as the new one starts from
// them. It flies level the other way: a direction of 1 is answered by {-1, 0}.
void SendBack(const ActorCall& c, const List<Ptr<BulletObj>>& bullets, const Ref<SkillActivateFixedPointWrap>& skill) {
  const int id = c.p.GetI("BulletId");
  const std::string action = c.p.GetS("BulletAction");
  for (const auto& bullet : bullets) {
    if (ReturnBoomerang(bullet)) continue;
    const Fp2 place = bullet->PositionFp();
    const Fp dir = bullet->DirFp();
    bullet->DeactivateOnDeadEnd();
    Shoot(c.actor, {id, action, place, {-dir, 0}, 1, skill});
  }
}

void SendBackAndCount(ActorCall& c) {
  const TriggerRef wide = Trigger(c.root, 2452);
  // Widens all four edges alike: with v(0) = 0.5 the factor is 1.5, and a box from -2 to 4 reaches
  // from -3 to 6.
  const Fp factor = wide ? Fp::One + wide.v(0) : Fp::One;
  BattleTargetScanRange range;
  range.SetMinMax(c.p.GetFp("x1") * factor, c.p.GetFp("y1") * factor, c.p.GetFp("x2") * factor, c.p.GetFp("y2") * factor);
  if (!c.root || !c.p.Has("BulletId")) return;
  const List<Ptr<BulletObj>> bullets = ScanBullets(c.actor, ThrownIn(c, range));
  SendBack(c, bullets, {});
  // The last value counts whatever the scan found, boomerangs included, so it can be higher than
  // the number of bullets shot.
  AddBuff(c.root, {"24811", Fp::Point1, 1, c.root, bullets.Count()});
}

// The ice blade grows with each of them.
void AbsorbIntoBlade(ActorCall& c) {
  // The centers are gathered while the bullets still stand there. The bullets end even when the
  // hero has no blade that could gain from them.
  List<Fp2> places;
  for (const auto& bullet : ScanBullets(c.actor, ThrownIn(c, CornerBox(c.p)))) {
    if (ReturnBoomerang(bullet)) continue;
    places.push_back(Center(bullet));
    bullet->DeactivateOnDeadEnd();
  }
  const Ptr<ActorBase> blade = c.root ? Kept(c.root, "IceBlade") : nullptr;
  if (!blade) return;
  for (const Fp2 place : places) {
    const TriggerRef twice = Trigger(c.root, 2277);
    // Drawn anew for each bullet: with the passive, three bullets give the blade between 3 and 6.
    const int gain = twice && Chance(twice.v(0)) ? 2 : 1;
    SharpenIceBlade(blade, gain, place, BattleUtils::RandomRange(.5_fp, .75_fp));
  }
}

}  // namespace

void AddTurnedBullets(ActorFuncs& f) {
  f["BulletRebounce"] = [](ActorCall& c) {
    for (const auto& bullet : ScanBullets(c.actor, {CornerBox(c.p)})) {
      const Fp2 dir = bullet->GetDir2();
      // Here the bullet itself lives on. Only the horizontal part of its way flips, {0.6, 0.8}
      // becoming {-0.6, 0.8}, and its current action is then asked for again by name.
      bullet->ChangeFaction(c.actor->Faction);
      bullet->ChangeDir2({-dir.x, dir.y});
      bullet->ActionMgr->ChangeAction(bullet->ActionMgr->CurrentActionName());
    }
  };
  f("ScanBulletConvert", "bullet $bullet_id") = [](ActorCall& c) {
    if (c.root && c.p.Has("BulletId")) SendBack(c, ScanBullets(c.actor, ThrownIn(c, CornerBox(c.p))), LastSkill(c.root));
  };
  f("ScanBulletConvert2481", "bullet $bullet_id") = SendBackAndCount;
  f["ScanBulletAndDeactivate2280"] = AbsorbIntoBlade;
}

}  // namespace zarn
