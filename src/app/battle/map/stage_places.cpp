#include "app/battle/map/stage_places.h"

#include "engine/core/log.h"
#include "math/physics/transform_fixed.h"
#include "math/support/pvp_define.h"

namespace zarn {

Fp2 ExitPosition::GetGlobalPosFp() const {
  if (PvpDefine::IsOnlineMode()) {
    if (const auto fixed = GetComponent<TransformFixed>()) return {fixed->globalPos.x, fixed->globalPos.y};
    Log(LogLevel::Warning, "GamePlay", "No transformFixed " + name());
  }
  const Vector3 position = transform().position();
  return {Fp(position.x), Fp(position.y)};
}

}  // namespace zarn
