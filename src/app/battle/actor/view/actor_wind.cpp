#include "app/battle/actor/view/actor_wind.h"

#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_position.h"

namespace zarn {

Vector2 ActorWind::Velocity() const {
  if (!ActorBase || !ActorBase->ActorPosition) return {};
  const Fp2 velocity = ActorBase->ActorPosition->RealVelocityByDeltaPos();
  return {static_cast<float>(velocity.x), static_cast<float>(velocity.y)};
}

Bounds ActorWind::Bounds() const { return WindTrigger ? WindTrigger->bounds() : zarn::Bounds(); }

}  // namespace zarn
