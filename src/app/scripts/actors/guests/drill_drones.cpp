#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/modules/follow_modules.h"
#include "app/scripts/actors/guests.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/bullets.h"
#include "app/scripts/runtime/held.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

void ActorJs_drillboss_morve3::GenerateCircleFollowBullet(Ptr<ActorBase> caster, Fp2 pos, Fp2 dir,
                                                          const std::string& action, int32_t maxCount) {
  FSP_TRACK(3075, caster, pos, dir, maxCount);
  const Fp few = 6, many = 12, weak = Fp::Point3;  // so many when the boss is whole, and when it is weak
  const auto most = static_cast<int32_t>(
      MathFp::round(many + (caster->Attr->HPR() - weak) / (Fp::One - weak) * (few - many)));
  ParamSet& params = ParamsOf(caster);
  const bool isNew = params.GetI("CFBMaxCount") != most;
  if (isNew) params.Set("CFBMaxCount", most);
  if (params.GetI("NoNeedReScanBullets") == 1 && !isNew) return;
  const List<Ptr<BulletObj>> drones = OwnBullets(caster, {}, "CircleFollow");
  const int count = drones.Count() + 1;
  if (count > 3) AddTag(caster, "CBEmit");
  if (count > most) return params.Set("NoNeedReScanBullets", 1);
  params.Set("circleFollowCount", count);
  if (const Ptr<BulletObj> drone = Shoot(caster, {3554, action, pos, dir})) ParamsOf(drone).Set("follow_arrived", 0);
  for (int i = 0; i < drones.Count(); ++i) {
    const Ref<ActorBattleModuleBase> module =
        drones[static_cast<size_t>(i)]->BattleModuleManager->FindModuleByName("ActorBattleModule_CircleFollow");
    if (const auto circle = Cast<ActorBattleModule_CircleFollow>(module)) circle->ChangeSettings(i, count);
  }
}

void AddGuestsDrillDrones(ScriptKinds&) {}

}  // namespace zarn
