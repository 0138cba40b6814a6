#pragma once

#include "app/battle/player/target_scan.h"
#include "app/scripts/runtime/actor_js_kind.h"
#include "app/scripts/runtime/held.h"

namespace zarn {

// One of two posts. It charges while a player stands between them.
class ActorJs_trap_electric : public ActorJs_kind {
 public:
  static constexpr int32_t ChargeHitTargetTimes = 15;

  HIDDEN Held<PlayerObj> m_otherTrap;
  int32_t m_chargeHitTimes = 0, m_audioPlayedTime = 0;
  Fp m_lastHitElapsedTime = 999;
  BattleTargetScanRange m_scanRange;

  void Renew() override;
  void ChangeChargeTimeScale(Fp timeScale);
  void IntervalChargeCheck();
};

}  // namespace zarn
