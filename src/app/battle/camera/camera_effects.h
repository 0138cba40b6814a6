#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/anim/curve/animation_curve.h"
#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"
#include "engine/scene/game_object.h"

namespace zarn {

// One axis of the camera, over a part of the time.
class CurvePart : public Object {
 public:
  enum class EPart : int32_t { X = 0, Y = 1, Z = 2 };

  EPart Part = EPart::X;
  Vector2 StartPoint, EndPoint;  // time and value
  AnimationCurve Curve;

  bool GetVal(float time, float& value) const;  // false outside of its time
  Ref<CurvePart> Clone() const { return MakeRef<CurvePart>(*this); }
};

// Takes the camera over, and moves it along curves.
class CameraManualControl : public Component {
 public:
  List<Ref<CurvePart>> Controls;  // of two for one axis the later one counts
  bool FinishKeepControl = false;
  UNSAVED float m_passTime = -1;
  UNSAVED Vector3 m_lastPos;
  UNSAVED float m_maxTime = 0;

  void ResetControls(const List<Ref<CurvePart>>& controls);
  void Play();
  void SetControlVal(int32_t index, bool start, float value);
  void ReleaseControl();
  void Stop() { m_passTime = -1; }  // the camera stays as it is
  PROPERTY float Duration() const { return m_maxTime; }

 private:
  void Update() override;
};

enum class EPlatformType : int32_t { None = 0, Pc = 1, Mobile = 2 };

// How the camera behaves while somebody speaks.
class CameraDialogParam : public Object {
 public:
  std::string Tag;
  EPlatformType Platform = EPlatformType::None;
  float XIgnoreOffset = 0;
  std::string MapElementX;
  float YRelative = 0, YRelativeMid = 0, ZAbsolute = 0;
  bool CameraAudio = false;
  List<Ref<CurvePart>> In, In1, In2, Out;
};

class CameraDialogConf : public DataAsset {
 public:
  std::string DefaultTag = "Default";
  List<Ref<CameraDialogParam>> Sets;

  Ref<CameraDialogParam> GetParam(const std::string& tag) const;
};

// Objects whose local positions are added to the camera, or to what it looks at.
class CameraRelativeMotor : public Component {
 public:
  List<Ptr<Transform>> PointMotors, CameraMotors, EffectCameraMotors;

  Vector3 GetPointAdd() const { return Sum(PointMotors); }
  Vector3 GetCameraAdd() const { return Sum(CameraMotors); }
  Vector3 GetEffectCameraAdd() const { return Sum(EffectCameraMotors); }
  void Reset();

 private:
  static Vector3 Sum(const List<Ptr<Transform>>& motors);
};

struct CurveData {
  bool Enable = true;
  AnimationCurve Curve;
  bool AutoStartVal = false;
  float StartVal = 0, EndVal = 0;

  void SetAutoStartValue(float value) {
    if (Enable && AutoStartVal) StartVal = value;
  }
  float GetCurValue(float ratio) const;
};

// Moves one of those objects along curves.
class CameraRelativeEffect : public Component {
 public:
  enum class TargetType : int32_t { FocusPoint = 0, CameraPos = 1 };

  int32_t Channel = 0;
  bool PlayOnEnable = false, ClearOnDisable = false;
  float Duration = 0;
  CurveData X, Y, Z;
  TargetType Type = TargetType::CameraPos;
  Ptr<Transform> m_target;
  UNSAVED bool m_start = false;
  UNSAVED float m_startTime = -1;

  PROPERTY Ptr<Transform> Target();
  PROPERTY bool IsFinish() const { return !m_start; }
  void Play();
  void Stop(bool toEnd);

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  void Update() override;
  void UpdatePosition();
};

// Shakes the camera, weaker and weaker.
class PerlinNoiseShaker : public Object {
 public:
  bool CamShakeAcive = true;
  float Decay = 1;
  float seedX, seedY;
  float power = 16, powerDamping = 1;
  float timeCounter = 0;
  Vector2 range;

  PerlinNoiseShaker();
  void Shake(float power, float duration, Vector2 range = {});
  void Update(Vector3& offset, float delta);
  void Update(Vector3& offset, const Any&, float delta) { Update(offset, delta); }  // it turns nothing
  float GetFloat(float seed) const;  // from -1 to 1
  Vector3 GetVec3() const { return {GetFloat(seedX), GetFloat(seedY), 0}; }
};

// The camera goes where this object is.
class CameraAnimControl : public Component {
 public:
  Ptr<Transform> m_cameraTrans;

  PROPERTY Ptr<Transform> Target();

 private:
  void Update() override;
};

// A vector that grows along a curve; for scripts.
class SmoothTimeExtra : public Object {
 public:
  Vector3 Target, Cur;
  float ChangeTime = 0, RemainTime = 0;
  AnimationCurve Curve;

  void Start();
  void Update(float delta);
  void Reset() { RemainTime = 0, Cur = {}; }

 private:
  void Refresh();
};

}  // namespace zarn
