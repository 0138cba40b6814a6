#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/modules/follow_modules.h"
#include "app/scripts/actors/guests.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/places.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

void ActorJs_morve::GenerateCircleFollowBullet(Ptr<ActorBase> caster, Fp2 pos, Fp2 dir, const std::string& action,
                                               int32_t maxCount) {
  FSP_TRACK(3044, caster, pos, dir, maxCount);
  const List<Ptr<BulletObj>> circling = OwnBullets(caster, {}, "CircleFollow");
  const int count = circling.Count() + 1;
  if (count > maxCount + 1) return;
  ParamsOf(caster).Set("circleFollowCount", count);
  if (const Ptr<BulletObj> bullet = Shoot(caster, {10380101, action, pos, dir})) ParamsOf(bullet).Set("morve_arrived", 0);
  for (int i = 0; i < circling.Count(); ++i) {
    const Ref<ActorBattleModuleBase> module =
        circling[static_cast<size_t>(i)]->BattleModuleManager->FindModuleByName("ActorBattleModule_SineWaveCircleFollow");
    if (const auto circle = Cast<ActorBattleModule_SineWaveCircleFollow>(module)) circle->ChangeSettings(i, count);
  }
}

void ActorJs_morve::SendCircleFollowBulletToTarget(Ptr<ActorBase> caster, Ptr<ActorBase> target,
                                                   const std::string& action, Fp timeOffset) {
  FSP_TRACK(3045, caster, target, timeOffset);
  int sent = 0;
  for (const Ptr<BulletObj>& bullet : OwnBullets(caster, {}, "CircleFollow")) {
    if (!bullet || ParamsOf(bullet).GetI("morve_arrived") != 1) continue;
    const Fp2 aim = Center(target);
    AddBuff(bullet, {"morve_delay_activate_follow", timeOffset * sent, 1, caster, 1,
                     MakeParams({{"targetPos", aim}, {"target", Ptr<Object>(target)},
                                 {"dir", MathFp::normalizesafe(aim - Center(bullet))}, {"action", action}})});
    bullet->TagMgr->RemoveTag("CircleFollow");
    ++sent;
  }
}

void AddGuestsMorveAttacks(ScriptKinds&) {}

}  // namespace zarn
