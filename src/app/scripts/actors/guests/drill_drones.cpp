/*
 * Lets drones circle around the boss and sends them at a target in waves of three. Circling drones
 * carry the tag "CircleFollow": generating counts them by it, and sending takes it from those that
 * leave. The caster's parameters hold the shared state: the current limit, the number in the
 * circle, and a mark that the circle is full, which saves the search until drones are sent or the
 * limit changes.
 */
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/modules/follow_modules.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/guests.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/bullets.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/modules.h"
#include "app/scripts/runtime/places.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

void ActorJs_drillboss_morve3::GenerateCircleFollowBullet(Ptr<ActorBase> caster, Fp2 pos, Fp2 dir, const std::string& action,
                                                          int32_t maxCount) {
  FSP_TRACK(3075, caster, pos, dir, maxCount);
  const Fp few = 6, many = 12, weak = Fp::Point3;  // so many when the boss is whole, and when it is weak
  // A straight line through both ends: a share of 1 gives 6, 0.65 gives 9 and 0.3 gives 12. It is
  // not clamped, so below 0.3 it goes on rising, up to 14.57, rounded to 15, at zero.
  const auto most =
      static_cast<int32_t>(MathFp::round(many + (caster->Attr->HPR() - weak) / (Fp::One - weak) * (few - many)));
  ParamSet& params = ParamsOf(caster);
  const bool isNew = params.GetI("CFBMaxCount") != most;
  if (isNew) params.Set("CFBMaxCount", most);
  if (params.GetI("NoNeedReScanBullets") == 1 && !isNew) return;
  const List<Ptr<BulletObj>> drones = OwnBullets(caster, {}, "CircleFollow");
  const int count = drones.Count() + 1;
  // Stands before the limit, so the tag is also set when the circle is full and no drone is added.
  if (count > 3) AddTag(caster, "CBEmit");
  if (count > most) return params.Set("NoNeedReScanBullets", 1);
  params.Set("circleFollowCount", count);
  if (const Ptr<BulletObj> drone = Shoot(caster, {3554, action, pos, dir})) ParamsOf(drone).Set("follow_arrived", 0);
  // The list was made before the shot and holds just the older drones. They move to places 0 to
  // count - 2, which leaves the last one to the new drone.
  for (int i = 0; i < drones.Count(); ++i) {
    if (const auto circle = FindModule<ActorBattleModule_CircleFollow>(drones[i])) circle->ChangeSettings(i, count);
  }
}

void ActorJs_drillboss_morve3::SendCircleFollowBulletToTarget(Ptr<ActorBase> caster, Ptr<ActorBase> target,
                                                              const std::string& action, Fp timeOffset) {
  FSP_TRACK(3076, caster, target, timeOffset);
  constexpr int wave = 3;
  const List<Ptr<BulletObj>> drones = OwnBullets(caster, {}, "CircleFollow");
  if (!drones.empty()) ParamsOf(caster).Set("NoNeedReScanBullets", 0);
  for (int i = 0; i < drones.Count(); ++i) {
    const Ptr<BulletObj> drone = drones[i];
    const Fp2 aim = Center(target), way = MathFp::normalizesafe(aim - Center(drone));
    // With an offset of 0.5, the fifth drone (i = 4) waits 0.5 * 1 + 0.05 * 1 = 0.55.
    const Fp delay = timeOffset * (i / wave) + Fp::Point05 * (i % wave);
    const Ref<ParamSet> aimed =
        MakeParams({{"targetPos", aim}, {"target", Ptr<Object>(target)}, {"dir", way}, {"action", action}});
    // A drone that does not take the buff keeps its tag and stays in the circle, so a later call
    // can try it again.
    if (!AddBuff(drone, {"morve_delay_activate_follow", delay, 1, caster, 1, aimed})) continue;
    ParamsOf(drone).Set("dirToTarget", way);
    ParamsOf(drone).Set("targetPos", aim);
    drone->TagMgr->RemoveTag("CircleFollow");
  }
  caster->TagMgr->RemoveTag("CBEmit");
}

void AddGuestsDrillDrones(ScriptKinds& k) {
  ActorFuncs& f = k["drillboss_morve3"].functions;
  f["FireCircleFollowBullet_Morve3"] = [](ActorCall& c) {
    const Fp wait = c.p.GetFp("timeOffset", Fp::Point5);
    const Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget();
    if (target) ActorJs_drillboss_morve3::SendCircleFollowBulletToTarget(RootOf(c.actor), target, "morve3_fly_atk", wait);
  };
  f["ChangeCircleBulletCircleMoveDuration"] = [](ActorCall& c) {
    const Fp turn = c.p.GetFp("circleMoveDur", Fp::Point5);
    if (!c.player) return false;
    if (const auto circle = FindModule<ActorBattleModule_CircleFollow>(c.actor)) circle->ChangeCircleMoveDuration(turn);
    return true;
  };
}

}  // namespace zarn
