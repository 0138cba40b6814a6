#pragma once

#include "app/battle/actor/modules/follow_modules.h"
#include "app/scripts/runtime/actor_js_kind.h"

namespace zarn {

// A bullet that circles around its caster with others, and leaves them to fly at somebody.
class ActorJs_drill_bossbullet1 : public ActorJs_kind {
 public:
  Ref<ActorBattleModule_CircleFollow> m_followModule;

  void Renew() override { m_followModule = {}; }
};

}  // namespace zarn
