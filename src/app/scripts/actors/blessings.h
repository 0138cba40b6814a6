#pragma once

#include "app/scripts/runtime/actor_js_kind.h"

namespace zarn {

// Bullets that passives create. What they do stands in their rows; one with members has a header of its own, beside
// the source of its row.
class ActorJs_firebullet : public ActorJs_kind {};
class ActorJs_darkbullet : public ActorJs_kind {};
class ActorJs_commonbullet : public ActorJs_kind {};
class ActorJs_addbuffbullet : public ActorJs_kind {};
class ActorJs_hashratebullet : public ActorJs_kind {};
class ActorJs_poisonbullet : public ActorJs_kind {};
class ActorJs_totem : public ActorJs_kind {};
class ActorJs_lightbullet : public ActorJs_kind {};

}  // namespace zarn
