/*
 * Works out a delay in milliseconds from the healing buffs still on the actor, carries living
 * particles from one effect into another, and grants a buff that grows as health falls. The delay
 * is a virtual override, while the other two are reached by the names under which AddHeroesRg
 * registers them.
 */
#include "app/scripts/actors/heroes/rg.h"

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/map/vfx_utils.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/triggers.h"
#include "app/vfx/vfx_effect_hub.h"
#include "engine/anim/particles/particle_system.h"
#include "engine/core/format.h"
#include "host/utility/trans_query.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

int32_t ActorJs_rg::GetStageClearDelayTimeMs() {
  FSP_TRACK(3247);
  const Ptr<Buff> saved = FindBuff(Actor, "rg_UltraHitAddHPR_Save");
  const Ptr<Buff> healing = saved ? saved : FindBuff(Actor, "rg_UltraHitAddHPR_ot");
  if (!healing) return 0;
  // The save buff counts by what is left of it plus 0.05 s per stack of rg_hittimes, the other by
  // its whole duration. With 2 s left and 4 stacks that is 2.2 s, so about 2220 ms are returned.
  const Fp time = saved ? saved->TimeRemain() + Fp::Point05 * BuffStack(Actor, "rg_hittimes") : healing->Duration();
  if (Actor->Logger) Actor->Logger->Log("", Format("GetStageClearDelayTimeMs: {0}, {1}", healing->Idx(), time));
  return static_cast<int32_t>(time * 1000) + 20;
}

namespace {

void MoveParticles(ActorCall& c) {
  const std::string from = c.p.GetS("fx_from"), source = c.p.GetS("psys_from"), target = c.p.GetS("psys_dest");
  const Ptr<VFXEffectHub> effect = PlayEffect(c.actor, c.p.GetS("fx_dest"));
  const Ptr<ParticleSystem> particles = effect ? TransQuery::Query<ParticleSystem>(&effect->transform(), target) : nullptr;
  // Leaving here keeps the old effects playing, as they are stopped only once there is somewhere
  // to put their particles.
  if (!particles) return;
  VFXParticleBuffer buffer;
  for (const auto& old : c.actor->EffectMgr()->FindEffectsByName(from)) {
    if (const auto some = TransQuery::Query<ParticleSystem>(&old->transform(), source)) {
      buffer.AppendFromParticleSystem(some);
    }
  }
  // Has to follow the loop above, which copies the particles out while the old effects still have
  // them.
  StopEffect(c.actor, from, true);
  if (buffer.Count() > 0) VFXUtils::EmitParticles(particles, &buffer);
}

void StrengthenWhenHurt(ActorCall& c) {
  const TriggerRef first = Trigger(c.root, 5331), second = Trigger(c.root, 5332);
  // Both triggers are needed to replace the default limit of 0.7. The buff's strength is the gap
  // below the limit: health at 0.5 of the full value gives 0.2.
  const Fp limit = first && second ? first.v(2) + second.v(1) : Fp::Point2 + Fp::Point5, health = c.root->Attr->HPR();
  if (health < limit) AddBuff(c.actor, {"1304_stack", .5_fp, limit - health, c.root});
}

}  // namespace

void AddHeroesRg(ScriptKinds& k) {
  k["rg"] = {.trace = {.map = 3248, .born = 3244, .ready = 3246, .gone = 3245},
             .born = {HeroBirth},
             .ready = {SpecialKeys},
             .gone = {ClearToKept}};
  k["rg"].functions["ParticlesIntoNewFX"] = MoveParticles;
  k["rgbullet"] = {.trace = {.map = 3249}};
  k["rgbullet"].functions["AddBuffIfHPLow"] = StrengthenWhenHurt;
  k["teacher_rgbullet"] = {.trace = {.map = 3286}};
  // Takes the shared function as it is, so AllFuncs must already hold it when the kinds are
  // registered.
  k["teacher_rgbullet"].functions.map.Add("AddBuff_rg", ActorFuncsJs::AllFuncs().at("AddBuff_rg"));
  k["teacher_rgbullet"].functions.Spawn("AddBuff_rg", "buff 1103_ot_teacher, buff rg_SkillHitAddHPR, buff rg_teacher_dam");
}

}  // namespace zarn
