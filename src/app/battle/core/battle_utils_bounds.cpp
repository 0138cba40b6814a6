/*
 * Sets how far the player and the camera may go, and finds places in the stage by name. The bounds
 * functions look up a region, widen or shorten its rectangle in fixed-point numbers, and hand it
 * to the battle for the player and, converted to floats, to the scene for the camera. The rest
 * reads the camera's view or moves a player to a named element. A region or element can be found
 * only while there is a current battle, so code after a successful look-up uses BattleBase::Cur
 * without asking again.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/camera/camera_param_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/map/map_mgr.h"
#include "app/battle/map/regions.h"
#include "app/battle/map/stage_places.h"
#include "app/battle/player/player_obj.h"
#include "fixed/float_geometry.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// Of the stage, or of the room that the player is in.
Ptr<MapElement> FindElement(const std::string& name) {
  // Between battles or without a stage this gives null, which callers treat like an unknown name.
  const Ptr<StageMapModel> stage = BattleBase::Cur ? BattleBase::Cur->CurStageModel() : nullptr;
  return stage ? stage->FindMapElementByName(name) : nullptr;
}

Ptr<LogicRegion> FindRegion(const std::string& name) { return Cast<LogicRegion>(FindElement(name)); }

Ptr<LogicRegion> FindExitRegion() {
  // A stage without an exit region of its own uses its base region for the exit as well.
  const Ptr<LogicRegion> own = FindRegion("BoundsExit");
  return own ? own : FindRegion("BoundsBase");
}

void SetCamera(const RectFp& bounds, bool force, float alignX) {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  // Without a scene only the player's bounds take effect.
  if (battle->BattleScene) battle->BattleScene->setCameraBounds_Imp(PvpDefine::ToRectFloat(bounds), force, alignX, 0);
}

}  // namespace

void BattleUtils::SetBornSceneBounds() {
  FSP_TRACK(294);
  const Ptr<LogicRegion> region = FindRegion("BoundsBase");
  if (!region) return;
  const Fp runIn = BattleDefine::PlayerRunInDistanceFromBorn - BattleDefine::BoundsBaseLeftSpaceFromBorn;
  RectFp bounds = region->GetGlobalRectFp();
  bounds = RectFp(bounds.xMin() - runIn - Fp(5), bounds.yMin(), bounds.width() + runIn, bounds.height());
  // Forced here, while the exit bounds below are set without force.
  SetCamera(bounds, true, 0.5f);
  BattleBase::Cur->SetPlayerBounds(bounds);
}

void BattleUtils::SetExitSceneBounds(bool includeCameraRegion) { SetExitSceneBoundsImpl(0, includeCameraRegion); }

void BattleUtils::SetExitSceneBoundsImpl(Fp width, bool includeCameraRegion) {
  FSP_TRACK(295, width, includeCameraRegion);
  const Ptr<LogicRegion> region = FindExitRegion();
  if (!region) return;
  RectFp bounds = region->GetGlobalRectFp();
  // With the default space set aside, a region from 0 to 20 and a width of 3 give bounds from 0 to
  // 23.
  bounds.SetWidth(bounds.width() + (width == Fp::Zero ? BattleDefine::BoundsBaseRightSpaceToExit : width));
  if (includeCameraRegion) SetCamera(bounds, false, 0.5f);
  BattleBase::Cur->SetPlayerBounds(bounds);
}

Ptr<ExitPosition> BattleUtils::GetExitPosition() {
  const Ptr<GameObject> object = GameObject::Find(BattleDefine::ExitPositionName);
  return object ? object->GetComponent<ExitPosition>() : nullptr;
}

void BattleUtils::SetExitSceneBoundsByExitPostion(bool includeCameraRegion) {
  FSP_TRACK(296, includeCameraRegion);
  const Ptr<LogicRegion> region = FindExitRegion();
  const Ptr<ExitPosition> exit = GetExitPosition();
  // Both are needed before anything is set, so the player's bounds and the camera's do not come
  // apart.
  if (!region || !exit) return;
  RectFp bounds = region->GetGlobalRectFp();
  // The left edge stays and the right one moves to the exit: from 10 with the exit at 32.5 the
  // width is 22.5.
  bounds.SetWidth(exit->GetGlobalPosFp().x - bounds.xMin());
  BattleBase::Cur->SetPlayerBounds(bounds);
  if (includeCameraRegion) SetCamera(bounds, false, 1);
}

Vector2 BattleUtils::GetBornPositionFloat() {
  const Ptr<GameObject> object = GameObject::Find(BattleDefine::BornPositionName);
  if (!object) return {};
  const Vector3 position = object->transform().position();
  return {position.x, position.y};
}

Rect BattleUtils::GetCameraBounds() {
  return BattleBase::Cur && BattleBase::Cur->CameraDirector() ? CameraUtil::GetCameraBounds() : Rect();
}

// Cut where it leaves what the camera shows: first at the sides, then at the bottom or the top.
std::pair<bool, Vector2> BattleUtils::InScreenRayIntersectCameraRegion(Vector2 start, Vector2 end, float margin) {
  const Ptr<CameraDirector> camera = BattleBase::Cur ? BattleBase::Cur->CameraDirector() : nullptr;
  if (!camera) return {false, end};
  const Rect view = camera->GetCurrentViewportRange();
  const float left = view.x + margin, right = view.x + view.width - margin;
  const float bottom = view.y + margin, top = view.y + view.height - margin;
  // Moves end to the meeting point, so a later cut works on the line as already shortened.
  const auto cut = [&](Vector2 from, Vector2 to) {
    Vector2 meeting;
    const bool meets = ColliderMath2D::CalcLineSegment2DIntersection(start.x, start.y, end.x, end.y, from.x, from.y, to.x,
                                                                     to.y, meeting.x, meeting.y);
    if (meets) end = meeting;
    return meets;
  };
  bool isCut = false;
  if (start.x != end.x) {
    // Only the edge that the line runs towards can be the one where it leaves.
    const float side = start.x > end.x ? left : right;
    isCut = cut({side, bottom}, {side, top});
  }
  if (start.y != end.y) {
    const float side = start.y > end.y ? bottom : top;
    // Joined with the first result, so a miss here does not undo a cut at the side. In a view of
    // 20 by 10 from the origin without margin, a line from 10, 5 to 30, 25 passes x 20 at y 15,
    // above the side's end, and is cut here at 15, 10.
    isCut |= cut({left, side}, {right, side});
  }
  return {isCut, end};
}

bool BattleUtils::TeleportToTarget(Ptr<PlayerObj> player, const std::string& target) {
  FSP_TRACK(297);
  const Ptr<MapElement> element = FindElement(target);
  if (!element) return false;
  const Vector3 seen = element->transform().position();  // what moves does so with each picture
  // Online the place comes from the element's fixed-point position and not from the drawn one,
  // which depends on the pictures of each machine.
  const Fp2 place = PvpDefine::IsOnlineMode() ? element->GetGlobalPosFp() : PvpDefine::GetFp2Unknown({seen.x, seen.y});
  player->SetPositionFp(SnapToGroundSimple(place));
  return true;
}

bool BattleUtils::TeleportToTargetMorve(Ptr<PlayerObj> player, const std::string& target) {
  FSP_TRACK(298);
  // Asked before anything is done, so that an unknown target does not interrupt the player's
  // action.
  if (!FindElement(target)) return false;
  if (player->ActionMgr) player->ActionMgr->ChangeAction("stand");
  TeleportToTarget(player, target);
  if (player->BuffMgr) player->BuffMgr->AddBuff("2103", Fp::Point2, 1, 1, player);
  return true;
}

}  // namespace zarn
