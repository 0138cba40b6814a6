#pragma once

#include <string>

#include "app/battle/camera/camera_effects.h"
#include "app/battle/camera/camera_params.h"
#include "app/battle/fwd.h"

namespace zarn {

class Animator;
class Camera;
class CameraFollowSinglePlayer;
class PostProcessStack;

// How near the camera is, and how closely it follows.
class CameraZLevelParam : public Object {
 public:
  float ZScale = 1, YScale = 1, YExtra = 0;
  float XDiffStartMove = 1;  // so far the followed may go before the camera does
  float XDiffMax = 1.5f;     // so far the camera may lag behind
  float XChaseMoveVal = 2;
  float XLead = 0;      // so far it looks ahead of the followed, to where he faces
  float XLeadTurn = 2;  // so far he goes the other way before it turns round
  float XLeadTime = 0.4f;
  AnimationCurve XChaseCurve, XStopCurve, XStopCurveInverse;
  Vector3 SmoothDampTime;

  void Copy(const CameraZLevelParam& other) { *this = other; }
};

class CameraZLevelConf : public DataAsset {
 public:
  int32_t DefaultLevel = 0;  // outside of fights
  List<Ref<CameraZLevelParam>> Sets;
};

// The battle's camera. It only looks at the battle, and changes nothing in it.
class CameraDirector : public Component {
 public:
  static inline Ptr<CameraDirector> Cur;

  Ptr<Camera> m_mainCamera;
  Ptr<CameraFollowSinglePlayer> FollowPlayer;
  Ptr<CameraFollowTarget> DefaultFollowTarget;  // without a player
  Ptr<CameraRelativeMotor> RelativeMotor;
  Ptr<CameraRelativeEffect> CounteractMotor;
  Ptr<zarn::Animator> Animator;
  Ptr<zarn::PostProcessStack> PostProcessStack;  // works only where the quality of the picture allows it
  Ptr<Transform> AnimBlendPointContainer;
  UNSAVED Own<PerlinNoiseShaker> Shaker = MakeOwn<PerlinNoiseShaker>();
  UNSAVED Vector3 m_shakePos;
  Ptr<Transform> m_fullScreenEffectRoot;
  CameraControlMode Mode = CameraControlMode::BaseLogic;
  UNSAVED Ptr<CameraZLevelConf> m_zLevelConf;
  CameraZLevelParam CurZLevel;
  Ref<CameraExParam> Param = MakeRef<CameraExParam>();
  UNSAVED Vector3 m_smoothDampSpeed;
  UNSAVED float m_adaptScreenZScale = 1, m_adaptScreenYRelative = 0;
  UNSAVED int32_t m_adaptScreenComponentInstanceId = -1;
  UNSAVED bool InFightMode = false;

  // How it follows along x: it rests until the followed has gone some way, chases, and comes to rest again.
  UNSAVED Vector2 m_xStopCurveEndPoint;
  UNSAVED bool m_lastXInit = false;
  UNSAVED float m_lastX = 0, m_referX = 0;
  UNSAVED bool m_lastTimeIsMoving = false;
  UNSAVED float m_xStopRemainTime = 0, m_xTarget = 0, m_xStopDir = 0;
  UNSAVED float m_xLead = 0, m_xLeadSpeed = 0, m_xLeadSide = 0, m_xTurn = 0;

  // The steps from what it looks at to where it is
  UNSAVED Vector3 m_focusBasePos, m_focusSmoothXPos, m_focusBlendedPos, m_focusAddedPos;
  UNSAVED Vector3 m_cameraBasePos, m_cameraBlendedPos, m_cameraSmoothPos, m_cameraAddedPos, m_finalPos;

  void LateUpdateCamera(float delta);
  void TeleportToTarget();
  void SetZLevel(int32_t level);
  void ResetDefaultZLevel();
  void OnBattleCameraAspectChange(float aspect);  // in fights the player's choice depends on it
  void ResetToAutoMode(bool immediate);
  void Toggle(bool on) { Mode = on ? CameraControlMode::BaseLogic : CameraControlMode::ManualFull; }
  void SetParam(float lastX, float referX) { m_lastX = lastX, m_referX = referX; }
  void ResetMotorPos();
  void PlayAnim(const std::string& state);
  void StopAnim();
  void ReleaseAnimControl();
  void StartCounteract(Vector3 targetPos);  // jumps there, and comes back slowly
  void SetNoPlayerLookPoint(Vector3 pos);
  void SetAdaptScreenParam(int32_t instanceId, float zScale, float yRelative);
  void ResetAdaptScreenParam(int32_t instanceId);
  void ForceSetSinglePlayerFollowTarget(Ptr<Transform> target);
  void console_info() {}
  void ShakeBy(const CameraShakeData& shake);

  Rect GetCurrentViewportRange() const;
  Rect GetViewportRange(float depth) const;
  float GetMinZByBoundsX(float xrange) const;
  PROPERTY float AspectRatio() const;
  PROPERTY float DistanceZ() const;
  PROPERTY int32_t MaxZLevel() const;
  Vector3 GetCurrentPos() const { return m_finalPos; }
  PROPERTY Vector3 FinalPos() const { return m_finalPos; }
  PROPERTY Vector3 FocusBlendedPos() const { return m_focusBlendedPos; }
  PROPERTY Vector3 CameraBlendedPos() const { return m_cameraBlendedPos; }
  PROPERTY Vector3 ShakePos() const { return m_shakePos; }
  PROPERTY float LasxtX() const { return m_lastX; }
  PROPERTY float ReferX() const { return m_referX; }
  PROPERTY Ptr<Camera> MainCamera() const { return m_mainCamera; }
  PROPERTY Ptr<Transform> FullScreenEffectRoot() const { return m_fullScreenEffectRoot; }

  HIDDEN void Awake() override;
  HIDDEN void OnDestroy() override;

 private:
  void calculateCameraBasePos(float delta);
  void calculateCameraExtraPos(float delta);
  Vector3 changeFocusPos2CameraPos(Vector3 look) const;
  void UseZLevel(int32_t index);

  float focusXSmooth(float x, float dt);
  float LookAhead(float x, float dt);
  bool StartStopping(float x, float dt);
  float xMoveFollow(float x);
  float xStopFollow(float dt);
};

// Scales for the shapes of screens.
class CameraDisplayAspectParam : public Component {
 public:
  float MinWDivH = 2.222f, MaxWDivH = 2.333f;
  Vector2 ZScale{1, 1}, YRelative;

  void ChangeCameraZLevel();
};

}  // namespace zarn
