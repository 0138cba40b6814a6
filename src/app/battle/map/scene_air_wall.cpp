/*
 * Places two box colliders at the left and right edge of a rectangle and keeps effects in step
 * with them. SetAirWall moves the colliders, passes the same rectangle to the physics and then
 * renews the effects that stand at the walls, so these move only on such a call. The effect for
 * the local player's touch is checked in Update instead, against the colliders as they were last
 * placed.
 */
#include "app/battle/map/scene_air_wall.h"

#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/player_obj.h"
#include "app/vfx/vfx_effect_hub.h"
#include "app/vfx/vfx_manager.h"
#include "engine/scene/game_object.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// Shifts the wall outward by half its width, so that its inner face lies on the edge: edge 10,
// side 1 and width 2 give a centre at 11, side -1 gives 9.
void Place(const Ptr<BoxCollider2D>& wall, Fp edge, Fp side, Fp y) {
  if (!wall) return;
  const Fp x = edge + side * Fp(wall->size().x) * Fp::Point5;
  wall->transform().SetPosition({static_cast<float>(x), static_cast<float>(y), 0});
}

// Works on the owner's own handle: once that is empty, the next call that needs the effect starts
// a new one.
void Stop(PlayingEffect& effect) {
  if (effect) effect->Stop();
  effect = nullptr;
}

}  // namespace

void SceneAirWall::SetAirWall(RectFp globalRect) {
  FSP_TRACK(347);
  const Fp y = globalRect.yMin() + globalRect.height() * Fp::Point5;
  Place(Left, globalRect.xMin(), -1, y);
  Place(Right, globalRect.xMax(), 1, y);
  PhysicsUtility::RefreshPhysicsAirWall(globalRect);
  updateWallFX(globalRect.xMin(), globalRect.xMax());
}

void SceneAirWall::updateWallFX(Fp left, Fp right) {
  // The ray for the ground starts 0.1 inside the edge, and the effect is then shifted by the
  // signed distance. With the left edge at 0 and a distance of 0.5, the ray falls at x = 0.1 and
  // the effect stands at -0.4.
  updateOneSideWallFX(left + Fp::Point1, -WallVFX2WallDistance, WallVFXLeftEnable, false, m_WallLVFX);
  updateOneSideWallFX(right - Fp::Point1, WallVFX2WallDistance, WallVFXRightEnable, true, m_WallRVFX);
}

// The effect stands on the ground at the wall.
void SceneAirWall::updateOneSideWallFX(Fp start, Fp offset, bool enable, bool mirror, PlayingEffect& effect) {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  if (!battle || !battle->PlayerSelf || !battle->BattleScene || !Moxa::VFX::VFXManager::Instance()) return;
  RaycastHit2DWarp ground;
  if (enable) {
    ground = BattleUtils::RayCastGround({start, battle->PlayerSelf->PositionFp().y}, {0, -1}, 100,
                                        static_cast<int32_t>(LayerHelper::LayerMaskEx::Solid), false);
  }
  // A side that isn't enabled casts no ray, so switching it off ends its effect here too, just as
  // a missing ground does.
  if (!ground) return Stop(effect);
  const Fp2 place(ground.point.x + offset, ground.point.y);
  if (!effect) effect = battle->BattleScene->StartSceneEffect(WallVFXRes, place, {mirror ? -1 : 1, 1});
  if (effect) effect->transform().SetPosition({static_cast<float>(place.x), static_cast<float>(place.y)});
}

void SceneAirWall::detectWillCollide() {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  const Ptr<PlayerObj> player = battle ? battle->PlayerSelf : nullptr;
  if (SelfPlayerCollisionVFXRes.empty() || !player || !battle->BattleScene || !Moxa::VFX::VFXManager::Instance()) return;
  const Vector2 place = player->Position();
  // Reaches 0.1 beyond the body's side, so that a wall is noticed when the player stands right at
  // it: a width of 1 gives 0.6.
  const float reach = static_cast<float>(player->SceneCollideSize.x) / 2 + 0.1f;
  const Vector2 atLeft(place.x - reach, place.y), atRight(place.x + reach, place.y);
  const bool isLeft = SelfPlayerCollisionVFXEnable && Left && Left->OverlapPoint(atLeft);
  const bool isRight = SelfPlayerCollisionVFXEnable && !isLeft && Right && Right->OverlapPoint(atRight);
  // An effect that is held but no longer active counts as not shown, so it is started anew while
  // the touch lasts.
  const bool isShown = m_SelfPlayerCollisionVFX && m_SelfPlayerCollisionVFX->isActiveAndEnabled();
  if (!isLeft && !isRight) {
    if (isShown) Stop(m_SelfPlayerCollisionVFX);
    return;
  }
  const Vector2 at = isLeft ? atLeft : atRight;
  if (isShown) {
    m_SelfPlayerCollisionVFX->transform().SetPosition(at);
  } else {
    m_SelfPlayerCollisionVFX =
        battle->BattleScene->StartSceneEffect(SelfPlayerCollisionVFXRes, at.x, at.y, isLeft ? -1 : 1, 1, 0, 0);
  }
}

}  // namespace zarn
