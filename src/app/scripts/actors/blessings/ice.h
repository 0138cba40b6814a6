#pragma once

#include "app/scripts/runtime/actor_js_kind.h"
#include "app/scripts/runtime/held.h"

namespace zarn {

class ActorJs_icebullet : public ActorJs_kind {
 public:
  static constexpr int32_t MaxEffectStack = 54;  // of a blade that is fully charged

  HIDDEN Held<ActorBase> AimTarget;
  bool m_chargedUp = false;  // and shown to be so; the next blade goes on with it

  void Renew() override { AimTarget = {}; }
  void UpdateChargeRatio(Fp ratio);
};

}  // namespace zarn
