/*
 * Measures how far a platform has moved between two updates by the battle's time and leaves the
 * result in LastFrameMoveDelta. OnEnable registers it with the battle's update manager, and
 * ManualUpdate then compares the present place with the one kept from before.
 */
#include "app/battle/map/scene_carry_platform.h"

#include "app/battle/core/battle_base.h"
#include "engine/core/log.h"
#include "math/curves/collider_animator_fp.h"
#include "math/physics/transform_fixed.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

Fp2 PlaceOf(const Component& part) {
  const Vector3 position = part.transform().position();
  return {Fp(position.x), Fp(position.y)};
}

}  // namespace

void SceneCarryPlatform::Awake() {
  LastFrameMoveDelta = {};
  ResetMoveDeltaCalc();
  colliderAnimator = GetComponent<ColliderAnimatorFpComponent>();
}

void SceneCarryPlatform::OnEnable() {
  if (!BattleBase::Cur) return;
  register_ = true;
  BattleBase::Cur->ManualUpdateMgr->Register(this);
}

void SceneCarryPlatform::OnDisable() {
  if (!PvpDefine::IsOnlineMode() && BattleBase::Cur) BattleBase::Cur->ManualUpdateMgr->UnRegister(this);
}

// Makes the present place the new starting point: after a jump from 0 to 50, a step to 50.1 counts
// as 0.1, not 50.1.
void SceneCarryPlatform::ResetMoveDeltaCalc() {
  FSP_TRACK(367);
  const auto fixed = GetComponent<TransformFixed>();
  if (!fixed && PvpDefine::IsOnlineMode()) Log(LogLevel::Warning, "GamePlay", "缺少TransformFixed组件 " + name());
  m_lastPosOnUpdate = fixed ? Fp2(fixed->globalPos.x, fixed->globalPos.y) : PlaceOf(*this);
}

// Only fixed-point data moves actors online. False while there is none.
bool SceneCarryPlatform::FindOnlinePosition(Fp2& position) const {
  // The animator goes before TransformFixed. It writes the position even when the result is false,
  // so callers must look at the result first.
  if (colliderAnimator) {
    const ColliderTransformChanges& changes = colliderAnimator->CurTransformChanges();
    position = changes.translation;
    return changes.isActive;
  }
  const auto fixed = GetComponent<TransformFixed>();
  if (fixed) position = {fixed->globalPos.x, fixed->globalPos.y};
  return static_cast<bool>(fixed);
}

void SceneCarryPlatform::ManualUpdate(DeltaTimeAndScale time) {
  FSP_TRACK(368, time.m_DeltaTime);
  Fp2 position;
  if (PvpDefine::IsOnlineMode()) {
    // Cleared first, so an update without a position reports no movement instead of repeating the
    // last one. The old place is kept, and the next position that is found covers the whole gap.
    LastFrameMoveDelta = {};
    if (!FindOnlinePosition(position)) return;
  } else {
    position = PlaceOf(*this);
  }
  LastFrameMoveDelta = position - m_lastPosOnUpdate;
  m_lastPosOnUpdate = position;
}

}  // namespace zarn
