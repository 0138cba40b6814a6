#pragma once

#include <cstdint>

namespace zarn::Moxa {

// One bit per family. The kinds of OpenHarmony devices add a low bit to that of their family.
enum class Platform : int32_t {
  Unknown = 0,
  Windows = 256,
  OSX = 512,
  Linux = 1024,
  Android = 2048,
  IOS = 4096,
  PlayStation = 8192,
  Switch = 16384,
  OpenHarmony = 32768,
  OpenHarmonyPc = 32769,
  OpenHarmonyPhone = 32770,
  OpenHarmonyTablet = 32772,
  OpenHarmonyCar = 32776,
  OpenHarmonyWearable = 32784,
  OpenHarmonyTv = 32800,
};

// What the client is meant for. Only the program's start changes these, and the player whether he uses touch controls.
struct Criteria {
  static inline Platform RuntimePlatform = Platform::Android;
  static inline bool UseMobileUI = true;
  static inline bool UseOrvaneCloudSave = true;
  static inline bool BackBufferAsFinal = true;
  static inline bool MiscDamageNum = true;
  static inline bool MiscCHSLanguage = false;
  static inline bool MobileOptimize = true;
  static inline bool UseMobileData = true;
  static constexpr bool ManualAuth = true;
  static constexpr bool SupportDualMode = false;
};

// The same as constants, for scripts.
struct Predefine {
  static constexpr Moxa::Platform Platform = Moxa::Platform::Android;
  static constexpr bool IsGL = true, IsAndroid = true, IsAndroidRuntime = true, IsMobile = true;
  static constexpr bool IsCN = false, IsEditor = false, IsSteam = false, IsWin = false, IsIOS = false, IsOhos = false;
  static constexpr bool IsSwitch = false, IsPS5 = false, IsOhosRuntime = false, IsIOSRuntime = false;
  static constexpr bool IsPS5Runtime = false, IsSwitchRuntime = false, IsStandalone = false, IsConsole = false;
};

}  // namespace zarn::Moxa
