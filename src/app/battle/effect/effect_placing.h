#pragma once

#include "app/vfx/vfx_effect_base.h"
#include "app/vfx/vfx_effect_hub.h"

// Elements that place an effect once everybody has moved, or that depend on where it is.

namespace zarn {

class ParticleSystem;
class TrailRenderer;

// However fast it flies, its trail is no longer than that of something so fast.
class VFXLimitTrailLengthBySpeed : public Moxa::VFX::VFXEffectBase {
 public:
  float SpeedRef = 10;  // units a second

  void Restart(Ptr<Moxa::VFX::IEffectContext> context) override;

  HIDDEN void Awake() override;
  HIDDEN void LateUpdate() override;

 private:
  Vector2 m_lastPos;
  Ptr<TrailRenderer> m_trail;
  Ptr<ParticleSystem> m_ps;
  float m_oriTimeTr = 1, m_oriTimePs = 1;
};

class VFXLookAtTransform : public Moxa::VFX::VFXEffectBase {
 public:
  Ptr<Transform> Target;

  HIDDEN void LateUpdate() override;
};

// Glides after a point beside its parent.
class VFXSmoothPosRelativeParent : public Moxa::VFX::VFXEffectBase {
 public:
  Vector2 Offset{1, 1};
  float SmoothDamp = 0.2f;  // seconds

  HIDDEN void Awake() override { m_lastGPos = transform().position().XY(); }
  HIDDEN void LateUpdate() override;

 private:
  Vector2 m_lastGPos, m_SmoothV;
};

class VFXFixToGround : public Moxa::VFX::VFXEffectBase {
 public:
  float GroundHeight = 0;  // above it

  HIDDEN void LateUpdate() override;
};

class VFXLerpPosition : public Moxa::VFX::VFXEffectBase {
 public:
  Ptr<Transform> FromTransform, ToTransform;
  float LerpValue = 0;  // 0 to 1

  HIDDEN void LateUpdate() override;
};

// Stops an effect as soon as it leaves the ground.
class VFXShowOnlyOnGround : public Moxa::VFX::VFXEffectBase {
 public:
  Ptr<Moxa::VFX::VFXEffectHub> Target;
  float MaxHeight = 0.1f;

  void Restart(Ptr<Moxa::VFX::IEffectContext> context) override;

  HIDDEN void LateUpdate() override;

 private:
  bool m_stopped = false;
};

// Keeps an effect inside what the camera shows, and swaps what marks it there for what shows it in place.
class VFXClampInsideCameraBounds : public Moxa::VFX::VFXEffectBase {
 public:
  enum class PositionControlTarget : int32_t { SelfTransform = 0, Child = 1 };
  enum class ClampType : int32_t { RayToScreenCenter = 0, MatchY = 1, MatchX = 2 };

  PositionControlTarget PositionTargetType = PositionControlTarget::SelfTransform;
  Ptr<Transform> PositionTargetTransform;  // the child
  float CameraBoundeMargin = 1;
  ClampType Tp = ClampType::RayToScreenCenter;
  Ptr<Transform> RotateToScreenCenter;  // an arrow
  bool KeepOnEdge = false;              // also when its point is on the screen
  List<Ptr<Moxa::VFX::VFXEffectHub>> OutScreenVisible, InScreenVisible;

  void Restart(Ptr<Moxa::VFX::IEffectContext> context) override;
  void Stop() override;

  HIDDEN void LateUpdate() override;

 private:
  bool Clamp(Rect view);  // whether the point is on the screen
  void ClampTowardsCenter(Rect view, bool isInside);
  void Place(Vector2 place);

  Vector2 m_StartPosition;
  bool m_enableFollow = true;
  float m_delay = 0.1f;  // of a new one, not of one that is used again
};

}  // namespace zarn
