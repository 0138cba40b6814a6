#pragma once

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/scripts/actors/guests.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {

constexpr int morveBullet = 10380101;  // the action it starts with tells what it is

// Just before the body, so high above the feet.
inline Fp2 Front(const Ptr<ActorBase>& actor, Fp up) {
  return Ahead(actor, {actor->SceneCollideSize.x / 2 + Fp::Point01, up});
}

// A burst of light before the hero: "pos_x", "pos_y", "scale", "dam", "blinding_time".
void FlashOfMorve(ActorCall& c);

}  // namespace zarn
