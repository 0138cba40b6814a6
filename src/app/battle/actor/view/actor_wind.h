#pragma once

#include "app/battle/fwd.h"
#include "app/battle/map/wind_effect.h"
#include "engine/physics2d/collider2d.h"

namespace zarn {

// Wind that an actor makes as he moves.
class ActorWind : public WindEffect {
 public:
  UNSAVED Ptr<zarn::ActorBase> ActorBase;  // none: the one whose model it stands in
  Ptr<BoxCollider2D> WindTrigger;

  PROPERTY Vector2 Velocity() const override;  // zero without an actor
  PROPERTY zarn::Bounds Bounds() const override;
};

}  // namespace zarn
