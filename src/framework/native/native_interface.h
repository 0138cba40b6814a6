#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/core/any.h"
#include "engine/core/event.h"
#include "engine/core/ordered_map.h"
#include "engine/gfx/texture.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn::Moxa::Native {

// The bridge to the system that the game runs on: folders, the device, its store, and notices that come from
// it later. This one stands on a desktop; what only a phone has answers that there is none of it.
class NativeInterface : public Core::SingletonBehaviour<NativeInterface> {
 public:
  static constexpr int32_t Publisher_Unknow = -1;
  static constexpr int32_t Publisher_Orvane = 1001;
  static constexpr int32_t Publisher_Huawei = 1002;
  static constexpr int32_t Publisher_Bilibili = 1003;
  static constexpr int32_t Publisher_Taptap = 1004;
  static constexpr int32_t Publisher_Haoyou = 1005;
  static constexpr int32_t Publisher_4399 = 1006;
  static constexpr int32_t Publisher_Google = 1200;
  static constexpr int32_t Publisher_iOS = 2001;
  static constexpr int32_t Publisher_iOSGlobal = 2002;
  static constexpr int32_t Publisher_OpenHarmony = 3001;

  static constexpr const char* KOnLoadedOneAvatar = "steam/onLoadedOneAvatar";
  static constexpr const char* KOnLoadingAvatarTaskComplete = "steam/onLoadingAvatarTaskComplete";
  static constexpr const char* KOnLoadingAvatarTaskCancelled = "steam/onLoadingAvatarTaskCancelled";

  float Power = 0;  // as the system told last
  std::string ConnectType = "None";
  float ConnectStrength = 0;
  OrderedMap<int64_t, Ref<Texture2D>> SteamAvatarCache;  // stores with friends fill these two
  std::set<int64_t> OnGoingAvatarLoadRequestIds;

  // The name of what has happened, and its data as JSON.
  Event<std::string, std::string> OnNativeBroadEvent;
  void BroadcastNativeEvent(const std::string& name, const std::string& json);

  PROPERTY static int32_t Publisher();  // through which the game was sold

  // The system calls these by name.
  void OnSinglePayload(const std::string& jsonString);  // {"__broadcastName": name, "jsonString": data}
  void OnPowerChange(const std::string& floatValue);
  void OnConnectionChange(const std::string& info);     // "WIFI_0.8"

  // Files.
  static std::string External_SecureDataPath();
  static std::string External_ExternalAssetPath();
  static std::string External_ShareFilesDir();
  static std::string External_GetSourcePath();  // of the installed package
  static bool External_DoesAssetExist(const std::string& assetPath);
  static bool External_DoesFolderExist(const std::string& path);
  // All of it without a length and an offset; nothing when there is no such file.
  static std::optional<Bytes> External_ReadBytes(const std::string& assetPath, int32_t length = 0, int32_t offset = 0);
  static std::string External_FilePathCombine(const std::string& path, const std::string& path2);
  static std::vector<std::string> External_ListFile(const std::string& root);  // with all below it
  static int32_t External_GetAssetHash(const std::string& path);
  static std::string External_CalculateMd5(const std::string& path);  // empty when it can't be read
  static int64_t External_getAvailableStorage();                      // in bytes
  static std::string ConvertLongPath(const std::string& maybeLongPath) { return maybeLongPath; }

  // The program and the device.
  static int32_t External_GetPublisher();
  static std::string External_GetAppVersion();
  static std::string External_GetModel();
  static std::string External_GetDeviceType() { return "editor"; }
  static std::string External_GetLocaleCountryCode();
  static double External_GetPerformanceScore();  // 1 for each processor
  static int64_t External_GetDeviceMemory();     // in bytes
  static float External_CheckPower();            // from 0 to 1; 1 without a battery
  static std::string External_CheckSignal();
  static std::string External_GetIDFA() { return "00000000-0000-0000-0000-000000000000"; }
  static std::string External_GetLocalIpAddr() { return {}; }
  static std::string External_GetLibraryCachePath() { return {}; }
  static std::string External_GetCachesCachePath() { return {}; }
  static bool External_IsInSimulator() { return false; }
  static int32_t External_GetNotch() { return 0; }
  static float External_GetKeyboardHeight() { return 0; }

  // Copies a picture to where the player keeps his own, then raises one of the events.
  void External_SaveToAlbum(const std::string& imageUrl, const std::string& successEvent, const std::string& failureEvent);

  // A desktop installs no packages by itself. A difference between two ends with an error.
  static int32_t External_GetVersionCodeFromFile(const std::string&) { return 0; }
  int32_t External_PatchDiffFile(const std::string& oldApkPath, const std::string& patchPath, const std::string& newApkPath);
  static void External_InstallFromPath(const std::string&) {}
  static void External_OpenMarketDetail() {}

  // Vibration, of the device itself.
  static bool External_SupportsHapticVibration() { return false; }
  static bool External_SupportsXiaoMiHaptic() { return false; }
  static void External_UpdateAndroidForceTouchStyle(int32_t, float) {}
  static void External_ForceTouchVibrate(int32_t, float) {}
  static void External_StopAndroidForceTouch() {}
  static void External_XiaoMiHapticVibrate(int32_t) {}
  static void External_UpdateHapticPlayerCounts(int32_t) {}
  static void External_UpdateHapticParameters(float, float) {}
  static void OHOS_ForceTouchVibrate(int32_t, float, int32_t) {}
  static void OHOS_StopVibrate() {}

  // Notices outside of the game.
  static bool External_IsNotificationsEnable() { return false; }
  static void External_AddLocalNotification(const std::string&) {}
  static void External_ClearCurrentShownNotification() {}
  static void External_ClearNotification(int32_t) {}
  static void External_ClearLocalNotifications() {}
  static void External_OpenPushSettings() {}

  // Reports to systems that want to know.
  static void External_CheckVolume() {}
  static void External_ReportGameEvent(const std::string&) {}
  static void External_NotifyNative(const std::string&) {}
  static void External_ReportFps(float) {}
  static void External_CleanAllData() {}
  static void External_OnClientUpdateDataChange(int32_t, int32_t, const std::string&) {}
  static void External_OnScenePause(const std::string&, bool) {}
  static void External_MaxFrameRate(int32_t) {}
  static void External_RefreshLocalIpAddr() {}
  static void External_SetContinuationActive(bool) {}
  static void External_SetActiveArchivePath(const std::string&) {}
  static void HandleNotImpl(const std::string&) {}

  // Accounts of other stores.
  static void External_Login() {}
  static void External_AppleAuthLogin() {}
  static void External_CreateRole(const std::string&, const std::string&) {}
  static void External_NotifyZone(const std::string&, const std::string&, const std::string&, const std::string&) {}
  static void BiliPC_Antinddiction(const std::string&, const std::string&, const std::string&) {}
  static void External_StartHeartBeat() {}
  static void External_StopHeartBeat() {}
  static void Bili_Logout() {}
  static void External_RequestSteamAvatars(const std::vector<int64_t>&) {}
  static Ref<Texture2D> External_GetLoadedSteamAvatar(int64_t) { return nullptr; }
  static std::optional<Bytes> OHOS_ReadBytes(const std::string&, int32_t, int32_t) { return std::nullopt; }
  static std::string OHOS_External_GetAppVersion() { return "1.0.0.0"; }

  // What only one other system has.
  struct IOSAPI {
    static std::string External_GetAppVersion() { return {}; }
    static std::string External_GetLibraryCachePath() { return {}; }
    static std::string External_GetCachesCachePath() { return {}; }
    static std::string External_GetLocaleCountryCode() { return {}; }
    static std::string External_GetIDFA() { return {}; }
    static double External_GetPerformanceScore() { return 0; }
    static float External_CheckPower() { return 0; }
    static bool External_SupportsHapticVibration() { return false; }
    static void External_ReportFps(float) {}
    static void External_SaveToAlbum(const std::string&, const std::string&, const std::string&) {}
    static void External_ForceTouchVibrate(int32_t) {}
    static void External_RequestReviewController() {}
    static void RegisterForNotifications() {}
    static void External_NavigateToSetting() {}
    static void External_OnClientUpdateDataChange(int32_t, int32_t, const std::string&) {}
    static void External_OnScenePause(const std::string&, bool) {}
    static void External_UpdateHapticPlayerCounts(int32_t) {}
    static void External_UpdateHapticParameters(float, float) {}
    static void External_AppleAuthLogin() {}
  };

 protected:
  void InitSingleton() override;
  HIDDEN void Update() override;  // looks after power and network now and then

 private:
  void BroadcastLater(std::string name, std::string json);

  double nextLook = 1;
  static inline int32_t m_publisher = Publisher_Unknow;  // until it is known
};

}  // namespace zarn::Moxa::Native
