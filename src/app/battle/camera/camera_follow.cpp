/*
 * Works out the point to look at for a plain target and for a single actor. Targets register with
 * the parameter manager while they are enabled. CalculateLookPos stores the point, which
 * GetLookPos then hands out, and UpdateBlendWeight tells how much a target counts while it comes
 * or goes.
 */
#include "app/battle/camera/camera_follow.h"

#include <algorithm>

#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/camera/camera_param_mgr.h"

namespace zarn {

RaycastHit2D CastToCameraGround(Vector2 from, Vector2 size, float distance) {
  return PhysicsUtility::BoxCastForCamera(from, size, 0, {0, -1}, distance,
                                          static_cast<int32_t>(LayerHelper::LayerMaskEx::VirtualGroundPlane));
}

void CameraFollowTarget::OnEnable() {
  if (const auto parameters = CameraParamMgr::Instance()) parameters->RegFollowTarget(this);
}
void CameraFollowTarget::OnDisable() {
  if (const auto parameters = CameraParamMgr::Instance()) parameters->UnregFollowTarget(this);
}

void CameraFollowTarget::CalculateLookPos(float) {
  const Ptr<CameraParamMgr> parameters = CameraParamMgr::Instance();
  if (parameters) m_lookPos = TargetPos() + Vector3(0, parameters->Params->YOffsetSolid.Value, 0);
}

float CameraFollowTarget::UpdateBlendWeight(float dt) {
  if (EaseInTime == 0) return 1;
  m_startTime += dt;
  // With EaseInTime 2, half a second after EffectStart the curve is read at 0.25. From 1 on the
  // curve no longer matters: the weight is exactly 1 for a target that comes and 0 for one that
  // goes.
  const float part = m_startTime / (m_effect ? EaseInTime : EaseOutTime);
  if (part >= 1) return m_effect ? 1 : 0;
  return (m_effect ? EaseInCurve : EaseOutCurve).Evaluate(part);
}

Ptr<ActorBase> CameraFollowSinglePlayer::Followed() const { return PlayerFollowing ? PlayerFollowing->Owner() : nullptr; }

void CameraFollowSinglePlayer::SetFollowTarget(Ptr<Transform> target) {
  PlayerFollowing = target ? target->GetComponent<ActorModel>() : nullptr;
}

Vector3 CameraFollowSinglePlayer::TargetPos() const {
  const Ptr<ActorBase> actor = Followed();
  if (!actor) return {};
  const Vector2 place = actor->Position();
  return {place.x, place.y, 0};
}

void CameraFollowSinglePlayer::CalculateLookPos(float) {
  m_lookPos = {};
  const Ptr<ActorBase> actor = Followed();
  if (!actor) {
    PlayerFollowing = nullptr;
    return;
  }
  const Vector2 place = AdjustByGroundRule(*actor);
  m_lookPos = {place.x, place.y, 0};
}

Vector2 CameraFollowSinglePlayer::AdjustByGroundRule(const ActorBase& actor) const {
  const Ptr<CameraParamMgr> parameters = CameraParamMgr::Instance();
  const Vector2 place = actor.Position();
  if (!parameters) return place;
  // Raised by half the box, so that its lower edge starts at the actor's feet.
  const RaycastHit2D hit = CastToCameraGround({place.x, place.y + m_footBoxSize.y / 2}, m_footBoxSize, ShadowCastMaxDist);
  const bool isFalling =
      hit && actor.ActorPosition && actor.ActorPosition->CurPhysicsVelocity().y < ActorDefine::ActorFastDropSpeedY;
  const CameraExParam& values = *parameters->Params;
  const float part = (isFalling ? values.ShadowLerpWhenFall : values.ShadowLerpWhenSolid).Value;
  // Without a hit the ground is taken to be at the full cast distance, and the values for solid
  // ground apply. An actor at height 4 over ground at 0, with a part of 0.5 and an offset of 1,
  // gives 4 - 2 + 1 = 3.
  const Vector2 ground = hit ? hit.point : place - Vector2(0, ShadowCastMaxDist);
  const float height = (isFalling ? values.YOffsetFalling : values.YOffsetSolid).Value;
  return place + (ground - place) * std::clamp(part, 0.0f, 1.0f) + Vector2(0, height);
}

}  // namespace zarn
