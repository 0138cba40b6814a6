#pragma once

#include "app/scripts/runtime/actor_js_kind.h"
#include "app/scripts/runtime/held.h"

namespace zarn {

class ActorJs_thunderbullet : public ActorJs_kind {
 public:
  static constexpr int32_t KBurstStack = 20;

  HIDDEN Held<ActorBase> lastHit;  // of a chain of lightning; dead ones count as well
  int32_t m_curStack = 0;          // charge of a totem; the next one goes on with it

  void Renew() override { lastHit = {}; }
};

}  // namespace zarn
