#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/ordered_map.h"
#include "engine/scene/transform.h"
#include "fixed/rect_fp.h"
#include "math/support/lockstep_state.h"

class STPvpFightInfo;
namespace orvane::orvservice::fight {
class FieldInfo;
}
namespace orvane::zarn::client {
class PveTeamFightPlayerData;
class BossRushFightPlayerData;
}  // namespace orvane::zarn::client

namespace zarn {

class Camera;
class PvpRoomInfo;
class PvpWaitRoomInfo;
class PvpPreparedDataCS;

// Whether an online battle runs, and in which mode; the switches of online play; and the border between
// fixed-point numbers and floats.
struct PvpDefine {
  // The records of the current room. Never null
  static Ref<PvpRoomInfo> ls_info;
  static Ref<PvpWaitRoomInfo> waitRoominfo;
  static Ref<PvpPreparedDataCS> preparedData;
  static std::shared_ptr<::STPvpFightInfo> pvpFightInfo;  // of the current run; never null
  static inline OrderedMap<std::string, std::shared_ptr<::orvane::zarn::client::PveTeamFightPlayerData>>
      pveTeamFightPlayerDataMap;
  static inline OrderedMap<std::string, std::shared_ptr<::orvane::zarn::client::BossRushFightPlayerData>>
      bossRushFightPlayerDataMap;

  static inline std::string NetProtocol = "Rdp";
  static inline int32_t EndCommandID = 999;  // the command that ends a fight
  static inline bool VisualSmooth = true;    // what is seen glides after the logic's steps
  static inline bool QuickLoad = false;
  static inline bool CameraShake = true;     // the player's own wish
  static inline bool FightScene = false;     // the current scene is a battle
  static inline Vector2 PickExtendTransport{1.5f, 1};
  static inline Vector2 PickExtendDropBox{1.3f, 1};
  static inline Vector2 PickExtendPlayerBox{1.8f, 1};
  static inline Fp ReviveTime = 5;           // seconds
  static inline bool IsReplay = false;
  static inline std::string ReplayFilePath;
  static inline int32_t ReplaySpeed = 1, ReplayIndex = 0;
  static inline int32_t ExitID = 1000310;    // the actor that leads out of the arena
  static inline std::string PVE_TEST_STAGE = "Stage02/2112271";
  static inline bool IsFightTest = false;
  static inline Bytes ZeroBytes;

  // Of the device, by its quality tier: 1 low, 2 middle, others high. The render pipeline writes it.
  HIDDEN static inline int32_t DeviceLevel = 0;

  // The logic of each mode, while it exists. It says so itself.
  HIDDEN static inline Ptr<Object> PvpGameLogic, PvpBossLogic, PvpBreedLogic, PvpWaitLogic;

  static bool IsOnlineMode();
  static bool IsPVPGameMode() { return IsOnlineMode() && PvpGameLogic; }
  static bool IsOnlineBossMode() { return IsOnlineMode() && PvpBossLogic; }
  static bool IsOnlineBreedMode() { return IsOnlineMode() && PvpBreedLogic; }
  static bool IsPVPWaitMode() { return static_cast<bool>(PvpWaitLogic); }
  static bool IsPVPReconnect() { return IsOnlineMode() && LockstepState::Current->m_reconnect; }
  static bool IsPVPReplay() { return IsOnlineMode() && LockstepState::Current->m_isReplay; }
  static bool PVPModeForbidden(const std::string&) { return IsOnlineMode(); }
  static bool WaitModeForbidden(const std::string&) { return IsPVPWaitMode(); }
  static bool IsIgnoreWarning(int32_t) { return false; }

  // What shakes and rumbles does so for the local player only, and not while the client catches up.
  static bool EnableVibration(Ptr<Object> player);
  static bool CameraShakeEnable() { return !IsPVPReconnect() && CameraShake; }
  static bool EnableCameraShake(Ptr<Object> player);
  static bool IsMobileOptimize() { return FightScene; }

  static void CreateOnlineInstance(Ptr<GameObject> root);  // below the application's root
  static void DestroyOnlineInstance(Ptr<GameObject> root);
  static void EnterOnlineMode();
  static void ExitOnlineMode();  // nothing while a stage change is under way
  static void InitFightScene(bool isFight) { FightScene = isFight; }
  static void CreatePvpFightInfo();  // for a new run
  static void InitStaticParam() {}

  // At the start of a fight: checks of state hashes need a second fighter, and so do traces.
  static void InitLogTrack(bool openHashcheck, int32_t fighterCount);
  static void OpenLogTrack();
  static void CloseLogTrack();
  static void InitLogTrack(const ::orvane::orvservice::fight::FieldInfo& roomData);

  // None of these is sent while the client catches up.
  static void ShowOneLineTip(const std::string& msgTips);
  static void ShowPlayerTip(const std::string& msg);
  static void ShowPVPEvent(int32_t type, const std::string& msg);
  static void ShowKillTip(const std::string& killerName, const std::string& killedName);
  static void AddKillHistory(const std::string& killerName, const std::string& killedName, int32_t isPlayerTeam);

  // "Safe" ones are silent. The others warn in an online battle, whose state must not hang on floats.
  static float GetFloatSafe(Fp x) { return static_cast<float>(x); }
  static float GetFloatUnknown(Fp x) { return OnlineWaring(), GetFloatSafe(x); }
  static float GetFloatEditor(Fp x) { return GetFloatSafe(x); }
  static Fp GetFpSafe(float x) { return Fp(x); }
  static Fp GetFpUnknown(float x) { return OnlineWaring(), GetFpSafe(x); }
  static Fp GetFpJs(float x) { return GetFpUnknown(x); }
  static Fp GetFpEditor(float x) { return GetFpUnknown(x); }
  static Vector2 GetVec2Safe(Fp2 v) { return {GetFloatSafe(v.x), GetFloatSafe(v.y)}; }
  static Vector2 GetVec2Unknown(Fp2 v) { return OnlineWaring(), GetVec2Safe(v); }
  static Fp2 GetFp2Safe(Vector2 v) { return {GetFpSafe(v.x), GetFpSafe(v.y)}; }
  static Fp2 GetFp2Unknown(Vector2 v) { return OnlineWaring(), GetFp2Safe(v); }
  static RectFp ToRectFp(Rect r);
  static Rect ToRectFloat(const RectFp& r);
  static Vector3 GetVector3(Fp3 v) { return {GetFloatSafe(v.x), GetFloatSafe(v.y), GetFloatSafe(v.z)}; }
  static Quaternion GetQuaternion(QuaternionFp q);
  static Fp GetDeltaTime(float seconds);  // cut to 1/10000 s
  static void OnlineWaring(const std::string& msg = {});

  // Cut to thousandths, so that clients that see the same float get the same number.
  static Fp3 GetFp3GlobalPositionFromTransform(const Transform& transform);
  static QuaternionFp GetQuaternionFpFromTransform(const Transform& transform);
  static Fp3 GetFp3GlobalScaleFromTransform(const Transform& transform);

  static bool IsPointInCameraView(const Camera& camera, Vector3 point);

  static std::string GetSkinName(int32_t heroId, int32_t skinId);  // the hero's first one for an unknown skin
  PROPERTY static uint64_t playerID();  // 0 when nobody is signed in
  static std::vector<int32_t> GetPotentialIds(int32_t) { return {}; }
  static int32_t GenRandomPotential(Ptr<Object>, int32_t) { return 0; }
  static std::string GetPotentialName(int32_t boxId);
};

}  // namespace zarn
