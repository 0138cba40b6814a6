#pragma once

#include "app/battle/fwd.h"
#include "engine/anim/curve/animation_curve.h"
#include "engine/scene/game_object.h"
#include "math/physics/physics_utility.h"

namespace zarn {

// Something the camera may look at. Of all that are enabled, the one with the highest priority is followed; from
// one to the next the camera eases.
class CameraFollowTarget : public Component {
 public:
  int32_t Priority = 0;
  float EaseInTime = 0, EaseOutTime = 0;
  AnimationCurve EaseInCurve, EaseOutCurve;
  UNSAVED float m_startTime = 0;
  UNSAVED bool m_effect = false;  // it comes, rather than goes
  UNSAVED Vector3 m_lookPos;

  PROPERTY virtual Vector3 TargetPos() const { return transform().position(); }
  virtual void CalculateLookPos(float dt);
  Vector3 GetLookPos() const { return m_lookPos; }
  float UpdateBlendWeight(float dt);
  void EffectImmediate() { m_startTime = EaseInTime; }
  void EffectStart() { m_effect = true, m_startTime = 0; }
  void EffectStop() { m_effect = false, m_startTime = 0; }

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;
};

// Follows one actor, and the ground below it.
class CameraFollowSinglePlayer : public CameraFollowTarget {
 public:
  Vector2 m_footBoxSize{1, 0.1f};
  bool NoXOffset = true;
  UNSAVED Ptr<ActorModel> PlayerFollowing;
  float ShadowCastMaxDist = 10;

  PROPERTY Vector3 TargetPos() const override;
  void CalculateLookPos(float dt) override;
  void SetFollowTarget(Ptr<Transform> target);
  HIDDEN Ptr<ActorBase> Followed() const;

 private:
  Vector2 AdjustByGroundRule(const ActorBase& actor) const;
};

// The ground that cameras know, straight below a box.
RaycastHit2D CastToCameraGround(Vector2 from, Vector2 size, float distance);

}  // namespace zarn
