/*
 * Wraps the calls to Bilibili's program and turns its answers into a sign-in ticket. Calls go out
 * through GSCSdkInterface as a method name with texts in a fixed order; answers come back
 * separately through OnGSCSdkCallback, which picks one of the On...Callback methods. The manager
 * holds one open ticket request and the player's name and uid from the last successful login.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/account/publishers/store_bridge.h"
#include "engine/core/cancellation.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn {

// Bilibili's program on the phone. Does nothing in the builds of others.
struct GSCSdkInterface {
  static void login() { Call("login"); }
  static void startHeartbeat() { Call("start"); }
  static void stopHeartbeat() { Call("stop"); }
  // The program gets the id before the name, the other way round from the parameters here. Both
  // are texts, so a mix-up would still compile.
  static void createRole(const std::string& role_name, const std::string& role_id) {
    Call("createRole", {role_id, role_name});
  }
  static void notifyZone(const std::string& server_id, const std::string& server_name, const std::string& role_id,
                         const std::string& role_name) {
    Call("notifyZone", {server_id, server_name, role_id, role_name});
  }
  static void init(const std::string& merchant_id, const std::string& app_id, const std::string& server_id,
                   const std::string& app_key) {
    Call("init", {merchant_id, app_id, server_id, app_key});
  }
  static void androidFingerprint() { Call("getFingerprint"); }
  static void androidCheckLogin() { Call("checkLogin"); }
  static void androidExit() { Call("exit"); }
  static void CloseAccount() { Call("close"); }
  static void getSdkType() { Call("getSdkType"); }
  static void getChannelId() { Call("getChannelId"); }
  static void isRealNameAuth() { Call("isRealNameAuth"); }
  static void logout() { Call("logout"); }
  static void getUserInfo() { Call("getUserInfo"); }
  static void accountProtect() { Call("accountProtect"); }
  static void showAgreementWithLicence() { Call("showAgreementWithLicence"); }
  static void showAgreementWithPrivacy() { Call("showAgreementWithPrivacy"); }
  static void showGeetestView() { Call("showGeetestView"); }
  static void showToast(const std::string& content) { Call("showToast", {content}); }

 private:
  // The text that CallPlatform returns is dropped; a login's result arrives through
  // BilibiliManager::OnGSCSdkCallback instead.
  static void Call(const std::string& method, const std::vector<std::string>& arguments = {});
};

class BilibiliManager : public Moxa::Core::SingletonBehaviour<BilibiliManager> {
 public:
  static constexpr const char* SERVER_ID = "7254";
  static constexpr int32_t StatusCode_Success = 10010;

  Task<std::string> GetAuthTicketAsync(CancellationToken token);
  void PostAuth();
  // Does nothing, and in particular doesn't call the program's own CloseAccount.
  void CloseAccount() {}
  void OnGSCSdkCallback(const std::string& jsonstr);  // the program's way to us

  void OnLoginCallback(int32_t code, const std::string& data);
  void OnQuitCallback(const std::string& data);
  virtual void OnInitCallback(int32_t, const std::string&) {}
  // Leaving through the program's exit ends the game just as its quit does, unless a subclass
  // decides otherwise.
  virtual void OnExitCallback(const std::string& data) { OnQuitCallback(data); }

 protected:
  // Ends the heartbeat that ReportPlayer starts after signing in.
  void UninitSingleton() override { GSCSdkInterface::stopHeartbeat(); }

 private:
  Task<> ReportPlayer();
  Task<> CreateRoleOnce(std::string role);

  TicketRequest request;
  std::string userName;
  // 0 until a login succeeds, and also after one whose id was no number.
  int64_t uid = 0;
};

}  // namespace zarn
