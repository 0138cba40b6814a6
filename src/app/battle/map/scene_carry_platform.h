#pragma once

#include "app/battle/core/battle_manual_update_time_mgr.h"
#include "engine/scene/component.h"
#include "fixed/fp_vector.h"

namespace zarn {

class ColliderAnimatorFpComponent;

// A part of a stage that carries along who stands on it.
class SceneCarryPlatform : public Component, public IUpdateByBattleTime {
 public:
  UNSAVED Fp2 LastFrameMoveDelta, m_lastPosOnUpdate;
  UNSAVED Ptr<ColliderAnimatorFpComponent> colliderAnimator;
  UNSAVED bool register_ = false;

  PROPERTY ManualUpdateCategory Category() const override { return ManualUpdateCategory::Platform; }
  void ManualUpdate(DeltaTimeAndScale time) override;
  void RenderUpdate(float) override {}
  void ResetMoveDeltaCalc();  // after a jump that nobody is carried along with

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  bool FindOnlinePosition(Fp2& position) const;
};

}  // namespace zarn
