#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/core/marks.h"

namespace zarn::Moxa::Native {

// The library of a store that sells the game for desktops. Whoever links it fills these in; without it,
// every call answers 0 and nobody calls back. It answers with a JSON text and its length, on any thread.
struct HIDDEN PublisherSdk {
  using Callback = std::function<void(std::string buf, int32_t buflen)>;
  template <class... A> using Entry = std::function<int32_t(A...)>;

  // Of the process; 0: there is none, and the library isn't started.
  std::function<intptr_t()> GetProcessWnd = [] { return intptr_t{0}; };
  std::function<bool()> isExclusiveFullScreen = [] { return false; };

  Entry<std::string, intptr_t, bool, Callback> SDKInit = Inert();
  Entry<std::string, intptr_t, bool, Callback> SDKInitForLauncher = Inert();
  Entry<std::string, bool, Callback> SDKShowLoginPanel = Inert();
  Entry<std::string, bool, Callback> SDKShowLoginPanelInLauncher = Inert();
  Entry<std::string, Callback> SDKOpenAntinddiction = Inert();
  Entry<int32_t, Callback> SDKOpenAgreementWindow = Inert();
  Entry<std::string, Callback> SDKOpenLauncher = Inert();
  Entry<Callback> SDKSetCrashHandler = Inert();
  Entry<bool> SDKSetWindowsMode = Inert();
  Entry<> SDKLogout = Inert();
  Entry<> SDKUnInit = Inert();

 private:
  struct Inert {
    template <class... A> int32_t operator()(A&&...) const { return 0; }
  };
};

// Starts that library and passes on what it tells, always on the main thread.
struct HIDDEN BiliAPI {
  static inline PublisherSdk sdk;

  static void Init();
  static int32_t Login();
  // Whether the player may play at this time of the day.
  static void OpenAntinddiction(const std::string& serverId, const std::string& channelId, const std::string& gameVersion);

  static void OnInit(std::string buf, int32_t buflen);
  static void OnLogin(std::string buf, int32_t buflen);
  static void OnAntiAddictionCallback(std::string buf, int32_t buflen);
};

}  // namespace zarn::Moxa::Native
