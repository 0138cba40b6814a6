#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "app/vfx/playing_effect.h"
#include "math/physics/physics_utility.h"

namespace zarn {

// The invisible walls that enclose a fight, and the effects that show where they are.
class SceneAirWall : public AirWall {
 public:
  std::string SelfPlayerCollisionVFXRes;  // while the local player runs into a wall
  std::string WallVFXRes;
  HIDDEN PlayingEffect m_SelfPlayerCollisionVFX, m_WallLVFX, m_WallRVFX;

  void SetAirWall(RectFp globalRect);

  HIDDEN void OnEnable() override { PhysicsUtility::SetPhysicsAirWallActive(true); }
  HIDDEN void OnDisable() override { PhysicsUtility::SetPhysicsAirWallActive(false); }

 protected:
  void Update() override { detectWillCollide(); }

 private:
  void updateWallFX(Fp left, Fp right);
  void updateOneSideWallFX(Fp start, Fp offset, bool enable, bool mirror, PlayingEffect& effect);
  void detectWillCollide();
};

}  // namespace zarn
