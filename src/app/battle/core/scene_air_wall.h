#pragma once

#include "math/physics/physics_utility.h"

namespace zarn {

// The invisible walls that enclose a fight.
class SceneAirWall : public AirWall {
 public:
  void SetAirWall(RectFp globalRect);

  HIDDEN void OnEnable() override { PhysicsUtility::SetPhysicsAirWallActive(true); }
  HIDDEN void OnDisable() override { PhysicsUtility::SetPhysicsAirWallActive(false); }
};

}  // namespace zarn
