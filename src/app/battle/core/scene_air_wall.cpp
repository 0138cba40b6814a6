/*
 * Sets the two side walls against the edges of a fight's rectangle, then hands the same rectangle
 * to the physics.
 */
#include "app/battle/core/scene_air_wall.h"

#include "engine/scene/game_object.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

void Place(const Ptr<BoxCollider2D>& wall, Fp edge, Fp side, Fp y) {
  if (!wall) return;
  // Moves outward by half the width: edge -10, side -1 and width 2 give -11.
  const Fp x = edge + side * Fp(wall->size().x) * Fp::Point5;
  wall->transform().SetPosition({static_cast<float>(x), static_cast<float>(y), 0});
}

}  // namespace

void SceneAirWall::SetAirWall(RectFp globalRect) {
  FSP_TRACK(347);
  const Fp y = globalRect.yMin() + globalRect.height() * Fp::Point5;
  Place(Left, globalRect.xMin(), -1, y);
  Place(Right, globalRect.xMax(), 1, y);
  PhysicsUtility::RefreshPhysicsAirWall(globalRect);
}

}  // namespace zarn
