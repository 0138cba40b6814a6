/*
 * Shatters the ice on scanned targets: each one gets a bullet whose damage can grow with talents
 * and with the age of its ice, and then loses its ice buffs. The order within the loop matters, as
 * the age is read from a buff that the same pass removes.
 */
#include "app/battle/buff/buff_mgr.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

// How many times over the ice pays: for each second that it has held.
Fp AgeOfIce(const Ptr<ActorBase>& target) {
  Ptr<Buff> ice = FindBuff(target, "2107_3");
  if (!ice) ice = target->BuffMgr->FindByTagMask(Buff::TagMaskByTagName("ice_jn"));
  // Ice younger than a second still pays once.
  return MathFp::max(ice->TimeEllapsed, 1);
}

void ShatterIce(ActorCall& c) {
  const BulletSpawn shard{c.p.GetI("bullet_id"), c.p.GetS("bullet_action")};
  const bool endsTimes = c.p.GetI("clear_times") == 1;
  const auto point = c.p.GetEnum("bindpos", ActorBindPos::Origin);
  const TriggerRef talent = Trigger(c.player, 5421);
  Fp factor = 1, bonus;
  if (talent) factor += talent.v(1);
  // Trigger 5430 counts only along with 5421, and 5429 only with both. Values of .5, .2 and .1 on
  // ice 3 seconds old give 3 * 1.5 * 1.3 = 5.85.
  if (talent && Trigger(c.player, 5430)) bonus = talent.v(2) + (Trigger(c.player, 5429) ? talent.v(3) : Fp::Zero);
  for (const auto& target : ScanAll(c.player, {.range = HalfBox(c.p), .filter = Need(c.p)})) {
    BulletSpawn bullet = shard;
    bullet.pos = At(target, point);
    bullet.dir = Fp2{1, 0};
    bullet.damage = (talent ? AgeOfIce(target) : Fp::One) * factor * (Fp::One + bonus);
    bullet.skill = LastSkill(c.player);
    Shoot(c.player, bullet);
    RemoveBuff(target, "2107", "2107_2", "2107_3");
    if (endsTimes) RemoveBuff(target, "3008_ice_jn_times", "3008_ice_jn");
    // This comes after the removal above, which would take the new buff away again.
    AddBuff(target, {"3008_ice_jn", .6_fp, 1, c.player});
  }
}

bool LimitOnce(ActorJs_base& script) {
  ParamsOf(script.Actor).Set("Limit_Times", 1);
  return true;
}

}  // namespace

void AddHeroesJn(ScriptKinds& k) {
  k["jn"] = {.trace = {.born = 4059, .ready = 4060, .gone = 4061},
             .born = {HeroBirth, LimitOnce},
             .ready = {SpecialKeys},
             .gone = {ClearToKept}};
  k["jn"].functions("ScanIceTargetAndCreateBullet_jn", "bullet $bullet_id") = ShatterIce;
}

}  // namespace zarn
