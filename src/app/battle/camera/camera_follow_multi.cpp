/*
 * Finds a place and a distance from which several players fit into the picture. The players'
 * places go into a Frame; its center gives the look point, and curves over its size give the lift
 * and the z offset, which is added to the director's own distance, negative being farther back.
 * Limits for the first player, the bounds and the distance come after that. Two of the classes
 * leave the result in m_lookPos for the camera, the third moves its own transform there.
 */
#include "app/battle/camera/camera_follow_multi.h"

#include <algorithm>
#include <limits>

#include "app/battle/actor/actor_position.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/camera/camera_param_mgr.h"
#include "app/battle/player/player_obj.h"
#include "engine/anim/curve/smooth_damp.h"
#include "engine/core/format.h"
#include "framework/time/clocks.h"

namespace zarn {
namespace {

// The low limit counts where the two have crossed.
float Clamp(float value, float low, float high) { return value < low ? low : std::max(low, std::min(value, high)); }

// Grows with what it has to hold.
struct Frame {
  // Starts inside out, so that the first Add sets all four edges. The others are derived from
  // minX, which therefore has to be declared first.
  float minX = std::numeric_limits<float>::infinity(), minY = minX, maxX = -minX, maxY = -minX;

  void Add(Vector2 place, Vector2 margin = {}) {
    minX = std::min(minX, place.x - margin.x);
    maxX = std::max(maxX, place.x + margin.x);
    minY = std::min(minY, place.y - margin.y);
    maxY = std::max(maxY, place.y + margin.y);
  }
  // As much of the way there as keeps the frame within a size.
  void AddWithin(Vector2 place, Vector2 margin, Vector2 size) {
    // The margin is added once more by Add, so it is taken off here. A frame from -6 to 6 with
    // size 26 and margin 4 leaves room for -16 to 16: a place at 20 counts as 16, and the frame
    // ends at 20, just 26 wide.
    const Vector2 room = size - margin;
    Add({Clamp(place.x, maxX - room.x, minX + room.x), Clamp(place.y, maxY - room.y, minY + room.y)}, margin);
  }
  Vector2 Center() const { return {(minX + maxX) / 2, (minY + maxY) / 2}; }
  float Width() const { return maxX - minX; }
  float Height() const { return maxY - minY; }
};

Rect ViewFrom(const CameraDirector& director, float lookZ) {
  // Both z values point backwards, hence the minus: -10 and -2 with a ZScale of 1.5 give a
  // distance of 18.
  return director.GetViewportRange(director.CurZLevel.ZScale * -(director.DistanceZ() + lookZ));
}

Vector2 HalfwayToGround(Vector2 place) {
  constexpr float reach = 4;
  const RaycastHit2D hit = CastToCameraGround(place, {0.6f, 0.1f}, reach);
  return (place + (hit ? hit.point : place - Vector2(0, reach))) * 0.5f;
}

}  // namespace

Vector2 CameraFollowMultiPlayer::PlaceOf(int index) const { return PlayerFollowing[index]->Position(); }

Vector3 CameraFollowMultiPlayer::TargetPos() const {
  if (PlayerFollowing.empty()) return {};
  const Vector2 first = PlaceOf(0);
  return {first.x, first.y, 0};
}

void CameraFollowMultiPlayer::CalculateLookPos(float) {
  m_lookPos = {};
  if (PlayerFollowing.empty()) return;
  const Vector2 first = PlaceOf(0);
  Frame frame;
  for (int i = 0; i < PlayerFollowing.Count(); ++i) {
    frame.Add(UseGroundRule && PlayerFollowing.Count() > 1 ? HalfwayToGround(PlaceOf(i)) : PlaceOf(i));
  }
  const Vector2 center = frame.Center();
  m_lookPos = {center.x, center.y, CurveRangeXToZ.Evaluate(frame.Width())};
  // Done before the offset is added, so the offset can still lift the view above the first player.
  if (ForceYNoMoreThanFirstPlayerInScreen) m_lookPos.y = std::min(m_lookPos.y, first.y);
  m_lookPos.y += CurveRangeXToYOffset.Evaluate(frame.Width());
  if (ForceFirstPlayerInScreen && CameraDirector::Cur) {
    // Needs the z found above, since the size of the view depends on it. With a view 20 wide and a
    // margin of 2, the center stays within 8 of the first player.
    const Rect view = ViewFrom(*CameraDirector::Cur, m_lookPos.z);
    const Vector2 margin = ClampRule.ForceMarginScreen ? ClampRule.MarginScreen : Vector2();
    const float reachX = view.width / 2 - margin.x, reachY = view.height / 2 - margin.y;
    m_lookPos.x = Clamp(m_lookPos.x, first.x - reachX, first.x + reachX);
    m_lookPos.y = Clamp(m_lookPos.y, first.y - reachY, first.y + reachY);
  }
  m_lookPos.y += MobileOffsetY;
}

std::string CameraFollowMultiPlayer_DualMode::DebugInfo() const {
  return Format("PlayerCount:{0}", PlayerFollowing.Count());
}

// Who is near the ground counts as standing that much above it; who is higher up lifts the camera.
float CameraFollowMultiPlayer_DualMode::HeightOf(Vector2 place, float liftRatio) const {
  constexpr float liftReach = 5;
  const float foot = m_groundCastFootBoxSize.y / 2, nearGround = PlayerGroundCastDeadZoneDist;
  const RaycastHit2D ground = CastToCameraGround(place + Vector2(0, foot), m_groundCastFootBoxSize, foot + nearGround);
  // Keeps small jumps out of the picture: over ground at 0 with a dead zone of 2, feet at 0 and at
  // 1.5 both give 2.
  const float height = ground ? ground.point.y + nearGround : place.y + foot;
  const RaycastHit2D below = CastToCameraGround({place.x, height + foot}, m_groundCastFootBoxSize, liftReach);
  return below ? height + CurveGroundHeightToLiftY.Evaluate(below.distance) * liftRatio : height;
}

// Where somebody who goes on will be once the camera has come there, so that it doesn't lag behind.
Vector2 CameraFollowMultiPlayer_DualMode::Ahead(int index) const {
  constexpr float fastest = 12;  // who is faster has been put elsewhere
  const Ptr<ActorPosition> way = PlayerFollowing[index]->ActorPosition;
  const float speed = way ? static_cast<float>(way->RealVelocityByDeltaPos().x) : 0;
  // SmoothDamp trails a steadily moving goal by about speed times SmoothTime, and this makes up
  // for it: at speed 6 and 0.5 seconds the place is 3 ahead. Without smoothing nothing is added.
  return PlaceOf(index) + Vector2(Clamp(speed, -fastest, fastest) * SmoothTime, 0);
}

float CameraFollowMultiPlayer_DualMode::DistanceFor(float width) const {
  const float aspect = CameraDirector::Cur ? CameraDirector::Cur->AspectRatio() : 0;
  // With CurveAspect 1.6 and a picture of 2, a width of 10 is read as 8. A CurveAspect of 0 turns
  // this off.
  return CurveRangeXToZ.Evaluate(CurveAspect > 0 && aspect > CurveAspect ? width * CurveAspect / aspect : width);
}

void CameraFollowMultiPlayer_DualMode::FrameAll() {
  // Compares the first two players; one alone is compared with himself, which gives 0.
  const float liftRatio =
      CurveRangeYToLiftYRatio.Evaluate(std::abs(PlaceOf(0).y - PlaceOf(std::min(1, PlayerFollowing.Count() - 1)).y));
  Frame frame;
  for (int i = 0; i < PlayerFollowing.Count(); ++i) {
    frame.Add({Ahead(i).x, HeightOf(PlaceOf(i), liftRatio)}, MarginForEachPlayer);
  }
  // Comes after the players, because AddWithin measures the room left by what is already in the
  // frame. Among these the earlier ones take room first.
  for (const Ptr<PlayerObj>& other : Others) {
    if (!other) continue;
    const Vector2 place = other->Position();
    frame.AddWithin({place.x, HeightOf(place, liftRatio)}, MarginForEachPlayer, LargestFrame);
  }
  const Rect bounds = CameraUtil::GetCameraBounds();
  const Vector2& dead = BoundsDeadZoneSize;
  // Bounds from -20 to 20 with a dead zone of 5 hold the edges within -15 and 15.
  for (float* x : {&frame.minX, &frame.maxX}) *x = Clamp(*x, bounds.x + dead.x, bounds.x + bounds.width - dead.x);
  for (float* y : {&frame.minY, &frame.maxY}) *y = Clamp(*y, bounds.y + dead.y, bounds.y + bounds.height - dead.y);
  const float lift = std::max(CurveRangeXToYOffset.Evaluate(frame.Width()), CurveRangeYToYOffset.Evaluate(frame.Height()));
  // The smaller z is the one farther back, so both width and height fit: of -3 and -5 it takes -5.
  m_lookPos = {frame.Center().x, frame.Center().y + lift,
               std::min(DistanceFor(frame.Width()), CurveRangeYToZ.Evaluate(frame.Height()))};
}

void CameraFollowMultiPlayer_DualMode::KeepFirstInView() {
  const Vector2 first = PlaceOf(0);
  const Rect view = ViewFrom(*CameraDirector::Cur, m_lookPos.z);
  const float reach = view.width / 2 - MarginForEachPlayer.x, center = view.y + view.height / 2;
  m_lookPos.x = Clamp(m_lookPos.x, first.x - reach, first.x + reach);
  // Moves the look point by as much as the view itself has to move. With a view 10 high around 3
  // and the first player at 9, the center must be at least 4, so y grows by 1.
  m_lookPos.y += Clamp(center, first.y - view.height / 2, first.y + view.height / 2) - center;
}

// Slowly, since whom it follows changes when somebody falls or a boss comes.
void CameraFollowMultiPlayer_DualMode::CalculateLookPos(float dt) {
  FindLookPos();
  if (SmoothTime <= 0) return;
  // FindLookPos starts afresh on each call, so the last result is kept apart in smoothed. A dt of
  // 0 jumps straight to the goal and drops the speed, so that the next step starts from rest
  // there.
  if (dt > 0) m_lookPos = SmoothDamp(smoothed, m_lookPos, speed, SmoothTime, std::numeric_limits<float>::infinity(), dt);
  else speed = {};
  smoothed = m_lookPos;
}

void CameraFollowMultiPlayer_DualMode::FindLookPos() {
  m_lookPos = {};
  if (PlayerFollowing.empty()) return;
  if (PlayerFollowing.Count() == 1 && Others.empty()) {
    const float height = HeightOf(PlaceOf(0), CurveRangeYToLiftYRatio.Evaluate(0));
    m_lookPos = {PlaceOf(0).x, height + CurveRangeXToYOffset.Evaluate(0), 0};
  } else {
    FrameAll();
  }
  const Ptr<CameraDirector> director = CameraDirector::Cur;
  if (!director) return;
  if (ForceFirstPlayerInScreen) KeepFirstInView();
  const Ptr<CameraParamMgr> parameters = CameraParamMgr::Instance();
  const float distance = director->DistanceZ();
  if (parameters && parameters->Bounds) {  // never so far that more than the bounds would be seen
    // The larger z is the nearer one. With distance -10, an offset of -8 and a limit of 15, -18
    // becomes -15, and the offset -5.
    m_lookPos.z = std::max(distance + m_lookPos.z, -director->GetMinZByBoundsX(parameters->Bounds->Rect.width)) - distance;
  }
  // Keeps the scaled distance plus the offset from going below MinZ: with -25, -10 and a ZScale of
  // 1.5 the offset is at least -10.
  m_lookPos.z = std::max(m_lookPos.z, MinZ - distance * director->CurZLevel.ZScale);
}

void CameraFollowPlayerFtg::Update() {
  UpdateLookPos(Moxa::GameTime::deltaTime());
  transform().SetPosition(m_lookPos);
}

void CameraFollowPlayerFtg::UpdateLookPos(float dt) {
  // With nobody to follow m_lookPos stays, and so does the transform.
  if (PlayerFollowing.empty()) return;
  Frame frame;
  for (const Ptr<PlayerObj>& player : PlayerFollowing) frame.Add(player->Position());
  const Ptr<CameraParamMgr> parameters = CameraParamMgr::Instance();
  const float height = parameters ? parameters->Params->YOffsetSolid.Value : 0;
  m_lookTargetPos = {frame.Center().x, frame.Center().y + height, CurveRangeXToZ.Evaluate(frame.Width())};
  if (ForceFirstPlayerInScreen && CameraDirector::Cur) {
    const Rect view = CameraDirector::Cur->GetCurrentViewportRange();
    const Vector2 first = PlayerFollowing[0]->Position();
    const float reachX = view.width / 2 - ForceFirstPlayerInScreenMargin;
    const float reachY = view.height / 2 - ForceFirstPlayerInScreenMargin;
    m_lookTargetPos.x = Clamp(m_lookTargetPos.x, first.x - reachX, first.x + reachX);
    m_lookTargetPos.y = Clamp(m_lookTargetPos.y, first.y - reachY, first.y + reachY);
  }
  // The limits above apply to the goal, not to this result, so the first player may leave the view
  // for a moment. m_lookPos is start and result at once and must keep its value between calls.
  m_lookPos =
      SmoothDamp(m_lookPos, m_lookTargetPos, m_smoothDampVelocity, SmoothTime, std::numeric_limits<float>::infinity(), dt);
}

}  // namespace zarn
