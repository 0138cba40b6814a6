#pragma once

#include "app/battle/camera/camera_blend.h"
#include "app/battle/camera/camera_region.h"

namespace zarn {

class CameraFollowMultiPlayer;

// All that a scene adds to the battle's camera: whom it follows, what draws it, where it may go. It lives as long as
// the application; battles and scenes come and go.
class CameraParamMgr : public Object {
 public:
  static constexpr float DefSmoothTime = 0.5f;
  static inline const Rect DefaultUnlimitedRect{-200, -200, 400, 400};

  BlendPointMgr BlendFocusPointMgr, BlendCamPointMgr;
  zarn::RegionParamMgr RegionParamMgr;
  Ref<CameraBoundsFromScript> ScriptBounds = MakeRef<CameraBoundsFromScript>();
  Ref<CameraBoundsFromLogic> LogicBoundsCur = MakeRef<CameraBoundsFromLogic>();
  Ref<CameraBoundsFromLogic> LogicBoundsCache = MakeRef<CameraBoundsFromLogic>();  // those before
  Vector3 m_lastFollowTargetPos;
  Ref<CameraExParam> Params = MakeRef<CameraExParam>();
  Ref<CameraExParam> m_mapParams;
  int32_t m_mapInstanceId = 0;
  Ref<CameraBoundsBase> Bounds;  // on their way to those that were chosen
  bool m_boundsDirty = false;
  Ref<CameraBoundsBase> m_tgtBounds, m_preBounds, m_defBounds = CameraBoundsBase::Max();
  Vector4 m_bSmoothV4;
  Vector2 m_bSmoothV2;
  Ptr<CameraFollowTarget> LastFollowTarget;  // while the next one takes over
  Vector3 LastPos;
  Ptr<CameraFollowTarget> CurFollowTarget;
  List<Ptr<CameraFollowTarget>> ListFollowTarget;
  List<std::string> Logs;  // what scripts write while they catch it

  PROPERTY bool CatchLog() const { return catchesLog; }
  void SetLog(bool on) {
    if (std::exchange(catchesLog, on) != on) Logs.clear();
  }

  static void Init();
  static void Uninit();
  static void Clean();
  PROPERTY static Ptr<CameraParamMgr> Instance();

  void Update(float dt);
  void ForceUpdate();
  void SetMapParam(int32_t instanceId, Ref<CameraExParam> param);
  void UnsetMapParam(int32_t instanceId, Ref<CameraExParam> param);
  void SetDirty(bool bounds, bool param, bool blendFocus, bool blendCam);

  void RegCamRegion(Ptr<CameraRegionParam> region) { RegionParamMgr.Register(region); }
  void UnregCamRegion(Ptr<CameraRegionParam> region) { RegionParamMgr.Unregister(region); }
  void RegBlendPoint(Ptr<CameraBlendPoint> point);
  void UnregBlendPoint(Ptr<CameraBlendPoint> point);
  void RegFollowTarget(Ptr<CameraFollowTarget> target);
  void UnregFollowTarget(Ptr<CameraFollowTarget> target);
  Vector3 GetFollowTargetPos(float dt);

  void SetLogicBounds(Rect rect, Ptr<Transform> bind, bool ignorePlayerPos, float alignX, float alignY);
  void ForceSetBounds(Rect rect);  // by scripts, over all others
  void UnforceSetBounds();
  void FinishSmoothBounds();

 private:
  bool catchesLog = false;

  void updateParam();
  void ChooseBounds();
  Ref<CameraBoundsBase> tryFindBounds();
  void smoothBounds(float dt);
  void calcCurFollowTarget();
};

struct CameraUtil {
  static Rect GetCameraBounds();  // empty without any
  static void SetCameraFollowMultiPlayers(Ptr<CameraFollowMultiPlayer> follower, bool reset, Ptr<PlayerObj> player1,
                                          Ptr<PlayerObj> player2, Ptr<PlayerObj> player3, Ptr<PlayerObj> player4);
  static void SetCameraFollowMultiPlayersByList(Ptr<CameraFollowMultiPlayer> follower, bool reset,
                                                const List<Ptr<PlayerObj>>& players);
};

}  // namespace zarn
