/*
 * Building blocks for a chain thrown by a hero: where to aim it, the motion data that pulls one
 * actor towards another, the effect that links two actors, and a flash along a stretch. They keep
 * no state of their own, so a caller brings the actors and starts the motion itself. Where an
 * effect can't be had, it is simply left out.
 */
#include "app/battle/action/items/effect_items.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/scripts/actors/heroes/hero_tools.h"
#include "app/scripts/actors/heroes/hz.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/places.h"
#include "app/vfx/vfx_effect_hub.h"
#include "engine/anim/particles/particle_system.h"
#include "host/utility/trans_query.h"
#include "math/support/pvp_define.h"

namespace zarn {

// A hero that stands with something solid within 1.5 along the aim throws upwards instead of down:
// {.6, -.8} becomes {.6, .8}. No steering stays zero on both branches, so the caller has to pick a
// way then.
Fp2 HzChain::Aim(const Ptr<ActorBase>& hero) {
  const auto meetsGround = [&](Fp2 way, Fp length) {
    return static_cast<bool>(Probe(hero->PositionFp(), way, length, CollisionFilter::Solid));
  };
  const Fp2 aim = Steering(hero);
  const bool isBlocked = !hero->ActorPosition->IsOffGround && meetsGround({0, -1}, .1_fp) && meetsGround(aim, 1.5_fp);
  return isBlocked ? Fp2{aim.x, MathFp::abs(aim.y)} : aim;
}

// This is only the data: the moving actor needs a target set before the motion starts, as the
// motion tracks that target.
AddMotionData HzChain::Drag(Fp distance, Fp speed, Fp mostSpeed) {
  AddMotionData drag;
  drag.MotionType = AddMotionType::TrackTarget;
  drag.CanInterrupt = false;
  drag.DurationEx = drag.TrackDurEx = 2;
  drag.IsGlobalDelta = true;
  drag.TrackArriveDistanceEx = distance;
  drag.TrackInitSpeedEx = speed;
  drag.MaxSpeedEx = mostSpeed;
  drag.TrackAccelerateEx = 100;
  return drag;
}

void HzChain::Link(const Ptr<ActorBase>& bullet, const std::string& name, const Ptr<ActorBase>& to, ActorBindPos point) {
  const Ptr<ActorEffectMgr> effects = bullet->EffectMgr();
  if (!effects) return;
  const Ref<EffectObjectData> data = MakeRef<EffectObjectData>();
  data->NameEx.Set(name);
  data->BindPos = ActorBindPos::Origin;
  data->BindDirType = ActorEffectDirType::LockDirRight;
  data->CheckExistingByName = true;
  data->Layer = LayerHelper::ESortingLayer::MidEffectFront;
  const Ptr<VFXEffectHub> chain = effects->StartActionEffect(data);
  if (!chain) return;
  chain->SetSortingLayer(static_cast<int32_t>(data->Layer), 9999);
  ActorFuncUtils::BindVFXLink_ChainStyle(chain, bullet, ActorBindPos::Center, {}, to, point, {});
}

void HzChain::Flash(const Ptr<ActorBase>& hero, const std::string& name, Fp2 at, Fp2 way, const List<Burst>& bursts) {
  // The stretch scales the effect and the particle counts alike, so a longer flash is not thinner:
  // a way of 10 gives 2, and a burst of 10 becomes 20.
  const Fp stretch = MathFp::length(way) / 5;
  const Ptr<VFXEffectHub> effect =
      SceneEffect(Skinned(hero, name), at, {stretch, 1}, ActorUtil::DeltaPos2Angle(way.x, way.y));
  if (!effect) return;
  for (const Burst& burst : bursts) {
    const auto particles = TransQuery::Query<ParticleSystem>(&effect->transform(), burst.particles);
    if (!particles) continue;
    particles->shape.length = 5;
    // Index 0 is written next, so an empty list needs an entry first; later bursts stay as they
    // were.
    if (particles->emission.bursts.empty()) particles->emission.bursts.emplace_back();
    particles->emission.bursts[0] = {.count = burst.count * PvpDefine::GetFloatSafe(stretch)};
  }
}

}  // namespace zarn
