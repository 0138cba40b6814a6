#include "app/battle/map/regions.h"

#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_hooks.h"
#include "app/battle/core/battle_scene.h"
#include "math/support/pvp_define.h"

namespace zarn {

void BoundsRegion::ForceUpdateCameraBounds() {
  const Rect bounds = GetGlobalRect();
  Ask(battleHooks.setCameraBounds, bounds, true, 0.5f, 0.0f, Ptr<Transform>(&transform()));
  if (BattleBase::Cur) BattleBase::Cur->CurBounds = PvpDefine::ToRectFp(bounds);
}

}  // namespace zarn
