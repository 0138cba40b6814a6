/*
 * Gives an exit's place in fixed-point numbers: online from its TransformFixed, otherwise, or if
 * it has none, from the transform.
 */
#include "app/battle/map/stage_places.h"

#include "math/physics/transform_fixed.h"
#include "math/support/pvp_define.h"

namespace zarn {

Fp2 ExitPosition::GetGlobalPosFp() const {
  const auto fixed = PvpDefine::IsOnlineMode() ? GetComponent<TransformFixed>() : nullptr;
  if (fixed) return {fixed->globalPos.x, fixed->globalPos.y};
  const Vector3 position = transform().position();
  return {Fp(position.x), Fp(position.y)};
}

}  // namespace zarn
