/*
 * Handles what follows in a fight: two bursts over an area, the hit on a light mark, and a brief
 * slow motion. The bursts scan around a place, skip what isn't a player with a BuffMgr, and hand
 * their numbers on through a buff. The state of a mark lives in the target's ParamSet and in its
 * buff 35501, whose counter decides when the mark goes. A hit can also charge the blade that the
 * player keeps as "IceBlade".
 */
#include <algorithm>

#include "app/battle/actor/bullet_obj.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_time_control.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/runtime/triggers.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

Scan Around(Fp2 place, Fp radius) {
  Scan scan;
  scan.range.SetCenterRadius(place.x, place.y, radius, radius);
  // place is a position in the battle already, not an offset from the scanner.
  scan.local = false;
  return scan;
}

// Scans leave lists in the order of the battle.
List<Ptr<ActorBase>> FarthestFirst(List<Ptr<ActorBase>> actors, Fp2 from) {
  // A stable sort keeps equal distances in scan order, so the result doesn't hang on the sort's
  // own choices. Squares are enough to compare: 9 and 16 order as 3 and 4 do.
  std::ranges::stable_sort(actors, [&](const auto& a, const auto& b) {
    return MathFp::distancesq(from, a->PositionFp()) > MathFp::distancesq(from, b->PositionFp());
  });
  return actors;
}

// The ice blade takes strength from the mark.
void ChargeIceBlade(const Ptr<PlayerObj>& player, int charge) {
  const Ptr<ActorBase> blade = Kept(player, "IceBlade");
  if (!blade) return;
  const TriggerRef twice = Trigger(player, 2277);
  // No draw is made without 2277. Doubled, a charge of 5 becomes 10 and the effect's size goes
  // from 0.5 to 1.
  if (twice && Chance(twice.v(0))) charge *= 2;
  SharpenIceBlade(blade, charge, Center(blade), Fp::Point1 * charge);
}

}  // namespace

bool ActorFuncUtils::DarkAgain(Ptr<PlayerObj> caster, Fp2 pos, Fp buffDur, Fp buffStr1124, Fp radius) {
  FSP_TRACK(3518, pos, buffDur, buffStr1124, radius);
  SceneEffect("Benediction/virus/benediction_virus_007", pos, {radius / 2, radius / 2});
  for (const auto& found : ScanAll(caster, Around(pos, radius))) {
    const Ptr<PlayerObj> victim = AsPlayer(found);
    if (!victim || !victim->BuffMgr) continue;
    PlayEffectTowards(victim, "Benediction/virus/benediction_virus_008", {pos});
    AddBuff(victim, {"25081", 1, buffStr1124, caster});
  }
  return true;
}

bool ActorFuncUtils::KillPoisonAgain(Ptr<PlayerObj> caster, Fp2 pos, Fp buffStr, Fp buffStrForBoss, Fp radius, Fp num,
                                     Fp time, Fp durDecrease, bool dontRequire3360) {
  FSP_TRACK(3519, pos, buffStr, buffStrForBoss, radius, num, time, durDecrease, dontRequire3360);
  SceneEffect("Benediction/Poison/venom_poison_boom_001", pos);
  const auto found = FarthestFirst(ScanAll(caster, Around(pos, radius)), caster->PositionFp());
  // num limits the places looked at, not the victims: if one of the three farthest is skipped, no
  // fourth makes up for it. Farthest counts from the caster, not from pos.
  for (int i = 0; i < found.Count() && Fp(i) < num; ++i) {
    const Ptr<PlayerObj> victim = AsPlayer(found[i]);
    if (!victim || !victim->BuffMgr) continue;
    PlayEffectTowards(victim, "Benediction/Poison/venom_poison_boom_002", {pos});
    const Ptr<Buff> burst = AddBuff(victim, {"33601", time, buffStr, caster});
    if (!burst) continue;
    if (!burst->ParamSet) burst->ParamSet = MakeRef<ParamSet>();
    burst->ParamSet->Set("BuffStrForBoss", buffStrForBoss);
    burst->ParamSet->Set("DurDecrease", durDecrease);
    // Left unset when false, so a reader finds no value rather than 0.
    if (dontRequire3360) burst->ParamSet->Set("DontRequire3360", 1);
  }
  return true;
}

bool ActorFuncUtils::LightMarkHit(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffStr) {
  FSP_TRACK(3520, buffStr);
  if (!target) return false;
  const Fp2 ahead{player->DirFp(), 0};
  const TriggerRef explosion = Trigger(player, 3552);
  // 3551 lowers the strength where the others raise it: 100 with 0.3 from 3557 and 0.1 from 3551
  // makes 120.
  const Fp bonus = Bonus(player, 3557) - Bonus(player, 3551) + Bonus(player, 3554) + Bonus(player, 3552);
  buffStr = buffStr * (1 + bonus);
  if (explosion) Shoot(player, {800004, "biaojibaozha", Center(target), ahead, buffStr});
  else AddBuff(target, {"35501_dam", Fp::Point1, buffStr, player});

  ParamSet& marks = ParamsOf(target);
  if (const TriggerRef ice = Trigger(player, 3558); ice && marks.GetFp("iceHit") == Fp::One) {
    Shoot(player, {800004, "bingcibiaoji", Center(target), ahead, ice.v(0)});
    // Cleared at once, so one ice hit brings one such bullet.
    marks.Set("iceHit", Fp::Zero);
  }
  if (const Ptr<Buff> mark = FindBuff(target, "35501")) {
    const Fp hits = mark->ParamSet->GetFp("hitTimes") + 1;
    mark->ParamSet->Set("hitTimes", hits);
    // With a maxHit of 3 the mark stands through hits 1 and 2 and goes on the third; without a
    // maxHit it goes on the first.
    if (hits >= mark->ParamSet->GetFp("maxHit", 1)) RemoveBuff(target, "35501");
  }
  // The blade is checked here as well as in ChargeIceBlade, because without one iceBladeHit stays
  // as it is.
  if (const TriggerRef blade = Trigger(player, 2288); blade && Kept(player, "IceBlade")) {
    ChargeIceBlade(player, blade.n(0));
    marks.Set("iceBladeHit", 0);
  }
  return false;
}

void ActorFuncUtils::ShowSlow(Ptr<PlayerObj> player) {
  FSP_TRACK(3521);
  static constexpr int families[] = {2801, 2117, 2127, 2214, 2246, 2411, 2441, 3240, 3259, 3244, 3330, 3331,
                                     3432, 3451, 3525, 5041, 5045, 5105, 7009, 8310, 6628, 6591, 3272, 6821};
  for (const int family : families) {
    const TriggerRef ready = Trigger(player, family);
    // The first passive that is there and off its cooldown ends the search, so a call starts one
    // slow motion at most, and it is the same for each family.
    if (!ready || ready->CDRemain > Fp::Zero) continue;
    // The effect isn't doubled while it still runs; the slow motion and the buff are set again
    // regardless.
    if (!EffectRuns(player, "Common/energy_005a")) PlayEffect(player, "Common/energy_005a", {Center(player)});
    BattleBase::Cur->BattleTimeControl->SetSlowMotion(Fp::Point3, Fp::Point1, Fp::Point1, false);
    AddBuff(player, {"2207", Fp::Point5, 1, player});
    return;
  }
}

}  // namespace zarn
