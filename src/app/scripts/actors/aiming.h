#pragma once

#include "app/battle/actor/modules/aim_modules.h"
#include "app/battle/actor/modules/laser_module.h"
#include "app/scripts/runtime/actor_js_kind.h"

namespace zarn {

// Somebody with beams, or who shows where a shot will go before it comes.
class ActorJs_aiming : public ActorJs_kind {
 public:
  List<Ref<ActorBattleModule_Laser>> lasers;
  List<Ref<ActorBattleModule_ReflectAim>> parabAims;  // straight lines
  Ref<ActorBattleModule_ParabAim> parabAim;           // the arc of a throw
  Fp2 fireStart;                                      // of bullets, seen from the actor

  void Renew() override;

 protected:
  ActorJs_aiming() = default;
};

}  // namespace zarn
