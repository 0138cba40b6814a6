/*
 * Takes a region's world rectangle, hands it to the camera's parameters and then, in fixed-point
 * form, to the running battle. Without a camera director neither of them is touched.
 */
#include "app/battle/map/regions.h"

#include "app/battle/camera/camera_director.h"
#include "app/battle/camera/camera_param_mgr.h"
#include "app/battle/core/battle_base.h"
#include "math/support/pvp_define.h"

namespace zarn {

void BoundsRegion::ForceUpdateCameraBounds() {
  const Rect bounds = GetGlobalRect();
  const Ptr<CameraParamMgr> parameters = CameraDirector::Cur ? CameraParamMgr::Instance() : nullptr;
  if (!parameters) return;
  parameters->SetLogicBounds(bounds, &transform(), true, 0.5f, 0);
  if (BattleBase::Cur) BattleBase::Cur->CurBounds = PvpDefine::ToRectFp(bounds);
}

}  // namespace zarn
