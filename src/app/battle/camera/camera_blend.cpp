/*
 * Turns a set of weighted points into one pull per axis on a position. Points join CameraParamMgr
 * when enabled and leave it when disabled, and a region point sets its own weight from where the
 * followed player stands. BlendPointMgr::Update gathers the points in effect into Value, and
 * BlendInfoV3::Blend then moves a given position towards the result. Value is only as fresh as the
 * last Update.
 */
#include "app/battle/camera/camera_blend.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "app/battle/actor/actor_base.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/camera/camera_follow.h"
#include "app/battle/camera/camera_param_mgr.h"
#include "app/battle/camera/camera_params.h"
#include "engine/core/nearly_equal.h"
#include "engine/gfx/camera.h"

namespace zarn {
void CameraBlendPoint::OnEnable() {
  if (const auto parameters = CameraParamMgr::Instance()) parameters->RegBlendPoint(this);
}
void CameraBlendPoint::OnDisable() {
  if (const auto parameters = CameraParamMgr::Instance()) parameters->UnregBlendPoint(this);
}

// The rectangle and the place to look at are worked out once, from where the object and the camera
// stand at this moment.
void CameraRegionBlendPoint::Awake() {
  const Vector3 place = transform().position();
  if (BlendPosRelativeToTransPos) BlendPos = place + RelativePos;
  // Without the advanced settings there is no stretch of full weight, and the way out mirrors the
  // way in.
  if (!AdvanceConfig) {
    MaxDistanceWeight = MinDistanceWeight;
    SidePart2 = 0;
    SidePart3 = SidePart1;
  }
  // Puts the middle of the full-weight part on the object. Parts of 4, 2 and 6 give a low end of
  // -5 and a length of 12, so the way runs from -5 to 7.
  const float low = -SidePart1 - SidePart2 / 2, length = SidePart1 + SidePart2 + SidePart3;
  m_rect = DependOnXDistance ? Rect{place.x + low, place.y - SideOther / 2, length, SideOther}
                             : Rect{place.x - SideOther / 2, place.y + low, SideOther, length};
  m_realBlendPos = CenterOfView();
}

// That has the place where it should lie.
Vector3 CameraRegionBlendPoint::CenterOfView() const {
  const Ptr<CameraDirector> director = CameraDirector::Cur;
  const Ptr<Camera> camera = director ? director->m_mainCamera : nullptr;
  if (!camera || (AreNearlyEqual(Align.x, 0.5f) && AreNearlyEqual(Align.y, 0.5f))) return BlendPos;
  const float radians = camera->fieldOfView * std::numbers::pi_v<float> / 180;
  // This is half of the height seen at z = 0. With the camera at z = -10 and a field of view of 90
  // it is 10, so Align.y = 0 moves the centre up by 10 and the place lies at the low edge.
  const float height = std::abs(camera->transform().position().z * std::tan(radians / 2));
  const float width = height * camera->aspect();
  return {BlendPos.x - Align.x * 2 * width + width, BlendPos.y - Align.y * 2 * height + height, 0};
}

void CameraRegionBlendPoint::UpdateWeight() {
  // Starts from 0, so that each early return leaves the point without weight.
  BlendWeight = 0;
  const Ptr<CameraDirector> director = CameraDirector::Cur;
  const Ptr<ActorBase> actor = director && director->FollowPlayer ? director->FollowPlayer->Followed() : nullptr;
  if (!actor) return;
  const Vector2 player = actor->Position();
  m_playerInRange = m_rect.Contains(player);
  if (!m_playerInRange) return;
  const float way = DependOnXDistance ? player.x - m_rect.x : player.y - m_rect.y;
  // With parts of 4, 2 and 4, a way of 1 reads the first curve at 0.25, a way of 5 gives full
  // weight, and a way of 8 reads the second curve at 0.5.
  const float out = way - SidePart1 - SidePart2;
  if (out > 0) BlendWeight = Clamp01(MaxDistanceWeight.Evaluate(1 - out / SidePart3));
  else if (way > SidePart1 || SidePart1 <= 0) BlendWeight = 1;
  else BlendWeight = Clamp01(MinDistanceWeight.Evaluate(way / SidePart1));
}

void BlendInfo::Blend(int32_t priority, float pos, float weight) {
  if (priority < Priority) return;
  // A higher priority throws away what was gathered so far, so the order of the points does not
  // matter. As Priority starts at 0, points below 0 never count.
  if (priority > Priority) *this = {.Priority = priority};
  ++m_count;
  m_weight += weight;
  m_pos += pos * weight;
}

void BlendInfoV3::UpdateInfo(const CameraBlendPoint& point) {
  const Vector3 place = point.GetLookPos();
  if (point.EnableX) X.Blend(point.Priority, place.x, point.BlendWeight);
  if (point.EnableY) Y.Blend(point.Priority, place.y, point.BlendWeight);
  if (point.EnableZ) Z.Blend(point.Priority, place.z, point.BlendWeight);
}

Vector3 BlendInfoV3::Blend(Vector3 position) const {
  const auto blend = [](const BlendInfo& info, float value) {
    // Points at 10 and 20, each with weight 0.5, have their mean at 15 and a mean weight of 0.5,
    // so a value of 5 becomes 10.
    return info.Enable() ? value + Clamp01(info.Weight()) * (info.Pos() - value) : value;
  };
  return {blend(X, position.x), blend(Y, position.y), blend(Z, position.z)};
}

// Goes through the whole list after each change, since the point that left may have been the last
// dynamic one.
void BlendPointMgr::LookForDynamicOnes() {
  HasDynamicElement =
      std::any_of(List.begin(), List.end(), [](const auto& point) { return point && !point->StaticPoint(); });
}

void BlendPointMgr::Register(Ptr<CameraBlendPoint> point) {
  CameraPartMgr::Register(point);
  LookForDynamicOnes();
}

void BlendPointMgr::Unregister(Ptr<CameraBlendPoint> point) {
  CameraPartMgr::Unregister(point);
  LookForDynamicOnes();
}

void BlendPointMgr::Update() {
  m_dirty = false;
  // Without this the sums would grow from one update to the next, and an old high priority would
  // go on shutting out lower ones.
  Value.Reset();
  for (const Ptr<CameraBlendPoint>& point : List) {
    if (point && point->IsEffect()) Value.UpdateInfo(*point);
  }
}

void BlendPointMgr::Reset() {
  List.clear();
  Value.Reset();
}

}  // namespace zarn
