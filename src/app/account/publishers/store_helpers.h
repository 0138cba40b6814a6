/*
 * Declares one helper for each store, with the same way in: GetAuthTicketAsync returns a task that
 * an event from the system ends later. Google, Huawei and TapTap build on StoreBridge, which reads
 * their constants, subscribes OnNativeEvent in Awake and holds the request. Apple's helper is no
 * component, so it has a request of its own and Init has to be called before Instance gives
 * anything.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "app/account/publishers/store_bridge.h"
#include "engine/core/cancellation.h"

// The accounts of stores on phones. Each gives a ticket that proves to our account service who the player is there.
namespace zarn {

class GoogleSdkHelper : public StoreBridge<GoogleSdkHelper> {
 public:
  HIDDEN static constexpr int32_t publisher = Native::Publisher_Google;
  HIDDEN static constexpr const char *className = "com.orvane.moxa.GoogleHelper", *instanceTag = "GoogleSdkHelper",
                                     *logTag = "GoogleSdkHelper", *missingText = "GoogleSdkHelper not initialized!",
                                     *noBridgeText = "NativeInterface.Instance is null, init failed!";

  Task<std::string> GetAuthTicketAsync(CancellationToken token);
  void PostAuth() {}
  void OnNativeEvent(std::string name, std::string json);
};

// Filled by position from the store's JSON, so the order of the fields matters.
struct HuaweiUserInfo {
  std::string authCode, displayName, unionId, openId;
};

class HuaweiSdkHelper : public StoreBridge<HuaweiSdkHelper> {
 public:
  // Starts as wait. Tickets are given only in success, which comes from RefreshInited or
  // OnInitCallback.
  enum class Status : int32_t { wait = 0, success = 1, fail = 2 };

  HIDDEN static constexpr int32_t publisher = Native::Publisher_Huawei;
  HIDDEN static constexpr const char *className = "com.orvane.moxa.HuaweiSdkHelper", *instanceTag = "Huawei",
                                     *logTag = "HuaweiSdk", *missingText = "HuaweiSdkHelper not initialized!",
                                     *noBridgeText = "NativeInterface.Instance is null, init failed!";

  PROPERTY bool Inited() const { return status == Status::success; }
  PROPERTY std::string AccountName() const;
  Task<std::string> GetAuthTicketAsync(CancellationToken token);
  void PostAuth() {}
  void RefreshInited();
  void CallLogIn() { Call("tryLogin"); }
  // Asks the store at once and replaces the user kept here, without a new login.
  HuaweiUserInfo RefreshUserInfo();
  void OnInitCallback(bool success, int32_t errorCode);
  void OnLoginCallback(bool success, const std::string& info, int32_t errorCode, const std::string& errorMessage);
  void OnQuit();
  void OnNativeEvent(std::string name, std::string json);

  HIDDEN void Awake() override;

 private:
  Status status = Status::wait;
  // Empty until a login succeeds or RefreshUserInfo is called; AccountName says "Guest" until
  // then, and also for an empty name.
  std::optional<HuaweiUserInfo> user;
};

class TapTapHelper : public StoreBridge<TapTapHelper> {
 public:
  // Only LoginCancelled is treated apart: it cancels the request, while other failures give it an
  // error.
  enum class ErrorCode : int32_t { None = 0, LoginFailed = 1, LoginCancelled = 2, Unknown = 100 };

  // 0 makes the bridge work in the builds of all publishers, not just in TapTap's own.
  HIDDEN static constexpr int32_t publisher = 0;
  HIDDEN static constexpr const char *className = "com.orvane.moxa.TapTapHelper", *instanceTag = "TapTap",
                                     *logTag = "TapTap", *missingText = "TapTapHelper not initialized!",
                                     *noBridgeText = "NativeInterface.Instance is null, TapTapHelper initialize failed!";

  Task<std::string> GetAuthTicketAsync(CancellationToken token);
  // Throws where the system has no such code, so callers that can do without it must catch that.
  void Logout() { Call("Logout"); }
  void ForceUpdate() { Call("AskUpdate"); }
  HIDDEN void OnLogin(bool succeed, const Json& data, ErrorCode errorCode);
  void OnNativeEvent(std::string name, std::string json);

 private:
  CancellationToken token;  // of the last who asked
};

// Signs in with an Apple account, where the system can.
class AppleSigninHelper : public Object {
 public:
  PROPERTY static Ref<AppleSigninHelper> Instance() { return instance; }
  static void Init();

  Task<std::string> GetAuthTicketAsync(CancellationToken token);
  void OnNativeEvent(std::string type, std::string json);

 private:
  // Owns the helper and so keeps it alive for the event handler, which is added with a plain
  // pointer.
  static inline Ref<AppleSigninHelper> instance;

  TicketRequest request;
  CancellationToken token;
};

}  // namespace zarn
