/*
 * Gives a wind effect the velocity of the actor behind it and the bounds of its trigger box.
 */
#include "app/battle/actor/view/actor_wind.h"

#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/view/actor_model.h"

namespace zarn {

Vector2 ActorWind::Velocity() const {
  // Searched for on each call, and only when no actor is set, so a change of parent model counts
  // at once.
  const auto model = ActorBase ? nullptr : GetComponentInParent<ActorModel>(true);
  const Ptr<zarn::ActorBase> actor = model ? model->Owner() : ActorBase;
  if (!actor || !actor->ActorPosition) return {};
  const Fp2 velocity = actor->ActorPosition->RealVelocityByDeltaPos();
  return {static_cast<float>(velocity.x), static_cast<float>(velocity.y)};
}

Bounds ActorWind::Bounds() const { return WindTrigger ? WindTrigger->bounds() : zarn::Bounds(); }

}  // namespace zarn
