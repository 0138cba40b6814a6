#pragma once

#include "app/battle/fwd.h"
#include "engine/scene/game_object.h"
#include "engine/scene/vectors.h"

namespace zarn {

class Camera;

// What the camera may show. Where it sees more than that, the rule tells how the bounds lie in its view: 0 at the
// low edge, 1 at the high one.
class CameraBoundsBase : public Object {
 public:
  zarn::Rect Rect;
  Vector2 AlignRule{0.5f, 0};

  CameraBoundsBase() = default;
  CameraBoundsBase(zarn::Rect rect, Vector2 alignRule) : Rect(rect), AlignRule(alignRule) {}
  static Ref<CameraBoundsBase> Zero() { return MakeRef<CameraBoundsBase>(zarn::Rect(), Vector2()); }
  static Ref<CameraBoundsBase> Max();
  void ResetZero() { Rect = {}, AlignRule = {}; }
  void Copy(const CameraBoundsBase& other) { Rect = other.Rect, AlignRule = other.AlignRule; }
  HIDDEN static bool AreEqual(const Ref<CameraBoundsBase>& a, const Ref<CameraBoundsBase>& b);
};

// Set by the battle, for as long as an object exists.
class CameraBoundsFromLogic : public CameraBoundsBase {
 public:
  bool Active = false;
  Ptr<Transform> BindTrans;
  bool IgnorePlayerPos = false;

  PROPERTY bool Enabled() const { return Active && BindTrans; }
  HIDDEN bool AppliesTo(Vector3 target) const;
};

class CameraBoundsFromScript : public CameraBoundsBase {
 public:
  bool Active = false;

  PROPERTY bool Enabled() const { return Active; }
};

// Bounds that scripts give a camera of their own.
class CameraBounds : public Component {
 public:
  static constexpr float DefaultDampTime = 0.4f;

  Ptr<zarn::Camera> Camera;
  bool IgnoreEffectPos = false;
  UNSAVED Rect m_bbRectTarget{-200, -200, 400, 400}, m_bbRectSmoothed{-200, -200, 400, 400};
  UNSAVED Vector4 m_rangeRectSmoothVel;

  void ChangeBounds(Rect bounds) { m_bbRectTarget = bounds; }
  PROPERTY Rect CurBounds() const { return m_bbRectTarget; }
  void UpdateCamBoundsSmooth(float dt);
  void ClearSmoothAndFitBoundsImmediate() { m_bbRectSmoothed = m_bbRectTarget, m_rangeRectSmoothVel = {}; }
  Vector3 ClampPosByCamRange(Vector3 look) const;
  Rect GetCurrentViewportRange() const;
};

// How far the camera is from a stage.
class MapCameraValueOverride : public Component {
 public:
  float CameraZ = -25, TrackPlayerYOffset = 2.9f;
};

// Moves the edges of one rectangle towards those of another, each with a velocity of its own.
Rect SmoothRect(Rect current, Rect target, Vector4& velocity, float smoothTime, float dt);
// What a camera with perspective sees at that depth in front of it.
Rect ViewAt(const Camera& camera, float depth);

}  // namespace zarn
