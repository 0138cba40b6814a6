/*
 * Gets a ticket from each store's sign-in and reports it through a TicketRequest.
 * GetAuthTicketAsync opens the request and tells the store to begin; the outcome arrives later in
 * OnNativeEvent, which reads the JSON and completes, fails or cancels the request. Google and
 * Apple tickets are passed on as they come, while those of Huawei and TapTap are built as JSON and
 * encoded in Base64. Huawei must also have finished its own start before it can be asked.
 */
#include "app/account/publishers/store_helpers.h"

#include "app/root/game_global.h"
#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/json.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "engine/core/wait.h"
#include "host/script/js_manager.h"

namespace zarn {

using Moxa::Debug::LogTool;
using Moxa::Native::NativeInterface;

namespace {

std::string Encode(const std::string& ticket) {
  return ToBase64({reinterpret_cast<const uint8_t*>(ticket.data()), ticket.size()});
}

// Events come from other programs: none of them may be what was expected.
std::optional<Json> ReadEvent(const std::string& json) {
  try {
    Json read = Json::Parse(json);
    if (read.IsObject()) return read;
  } catch (const JsonError&) {
    // Then it says nothing.
  }
  return std::nullopt;
}

// An object or a list gives the same result as a missing member, so callers need no check of their
// own for either.
std::string Member(const Json& event, const char* name) {
  const Json* value = event.Find(name);
  return value == nullptr || value->IsObject() || value->IsList() ? "" : value->ToText("");
}

HuaweiUserInfo ReadUser(const std::string& json) {
  const Json read = Json::Parse(json);
  // Filled by position: the order must be that of the fields in HuaweiUserInfo. All four are
  // texts, so a swap would still compile.
  return {Member(read, "authCode"), Member(read, "displayName"), Member(read, "unionId"), Member(read, "openId")};
}

}  // namespace

// ---- Google

Task<std::string> GoogleSdkHelper::GetAuthTicketAsync(CancellationToken) {
  // False: whoever asks while a login is open joins it, and the store isn't told a second time.
  return request.Ask([] { Call("Login"); }, false);
}

void GoogleSdkHelper::OnNativeEvent(std::string name, std::string json) {
  const auto event = ReadEvent(json);
  // Only the presence of a number is tested, not its value, so an error of 0 passes. Success or
  // failure is told by the event's name.
  if (!event || !ParseInt(Member(*event, "error"))) return;
  const std::string result = Member(*event, "result");
  if (name == "Google/OnLoginSuccess") request.Complete(result);
  else if (name == "Google/OnLoginError") request.Fail("Native Error:" + result);
  else if (name == "Google/OnLoginCancel") request.Fail("User cancel");
  else if (name == "Native/onBackPressed") JsManager::Broadcast(name);
}

// ---- Huawei

void HuaweiSdkHelper::Awake() {
  // Listening starts first; the state is asked for afterwards, because the store may have finished
  // its start before anybody listened.
  StoreBridge::Awake();
  // In other builds the call could throw, as Huawei's code need not be there.
  if (publisher == NativeInterface::Publisher()) RefreshInited();
}

void HuaweiSdkHelper::RefreshInited() {
  // "1" gives success and anything else wait, even "2": only OnInitCallback sets fail.
  status = ParseInt(Call("getInited")) == static_cast<int32_t>(Status::success) ? Status::success : Status::wait;
}

HuaweiUserInfo HuaweiSdkHelper::RefreshUserInfo() { return user.emplace(ReadUser(Call("getPlayerInfo"))); }

std::string HuaweiSdkHelper::AccountName() const { return user && !user->displayName.empty() ? user->displayName : "Guest"; }

Task<std::string> HuaweiSdkHelper::GetAuthTicketAsync(CancellationToken) {
  // Not a coroutine, so this throws at the call itself and not through the task. No request is
  // opened.
  if (!Inited()) {
    LogTool::LogError(logTag, "Cannot login before init complete!!!");
    throw InvalidOperationError("Need init sdk first");
  }
  return request.Ask([this] { CallLogIn(); }, false);
}

void HuaweiSdkHelper::OnInitCallback(bool success, int32_t) { status = success ? Status::success : Status::fail; }

void HuaweiSdkHelper::OnLoginCallback(bool success, const std::string& info, int32_t errorCode, const std::string&) {
  // The user of an earlier login is kept when this one fails.
  if (!success) return request.Fail(Format("[Huawei] GetAuthTicketForWebApi failed, code: {0}", errorCode));
  user = ReadUser(info);
  Json ticket = Json::Object();
  ticket.Set("authorization_code", user->authCode);
  ticket.Set("next", false);
  request.Complete(Encode(ticket.Write()));
}

void HuaweiSdkHelper::OnQuit() { GameGlobal::Quit(); }

void HuaweiSdkHelper::OnNativeEvent(std::string name, std::string json) {
  const auto event = ReadEvent(json);
  const auto error = event ? ParseInt(Member(*event, "error")) : std::nullopt;
  if (!error) return;
  const bool isSuccess = Member(*event, "result") == "success";
  if (name == "init") OnInitCallback(isSuccess, *error);
  else if (name == "login") OnLoginCallback(isSuccess, Member(*event, "playerInfo"), *error, Member(*event, "errMessage"));
  else if (name == "quit") OnQuit();
}

// ---- TapTap

Task<std::string> TapTapHelper::GetAuthTicketAsync(CancellationToken asker) {
  // Kept for OnLogin, which runs later from an event and is given no token.
  token = asker;
  return request.Ask([] { Call("Login"); }, true);
}

void TapTapHelper::OnLogin(bool succeed, const Json& data, ErrorCode errorCode) {
  if (!succeed && errorCode == ErrorCode::LoginCancelled) return request.Cancel();
  if (!succeed) return request.Fail("Login failed");
  // The store may succeed after the asker has given up; the ticket is then dropped.
  if (token.IsCancelled()) return request.Cancel();
  Json ticket = Json::Object();
  for (const char* name : {"kid", "token_type", "mac_key", "mac_algorithm"}) {
    const Json* value = data.Find(name);
    // A missing member is still written, with an empty Json value, so the ticket has all four
    // names.
    ticket.Set(name, value != nullptr ? *value : Json());
  }
  request.Complete(Encode(ticket.Write(2)));
}

void TapTapHelper::OnNativeEvent(std::string name, std::string json) {
  if (name != "taptap_login") return;
  const auto event = ReadEvent(json);
  if (!event) return;
  const std::string error = Member(*event, "error");
  // The store may name the error or number it: "LoginCancelled" and "2" both count as cancelled.
  // Other errors become Unknown, which OnLogin reports as a plain failure.
  const bool isCancelled = error == "LoginCancelled" || ParseInt(error) == static_cast<int32_t>(ErrorCode::LoginCancelled);
  OnLogin(Member(*event, "result") == "succeed", *event, isCancelled ? ErrorCode::LoginCancelled : ErrorCode::Unknown);
}

// ---- Apple

void AppleSigninHelper::Init() {
  // A second call must not add the handler again, or events would be handled twice.
  if (instance) return;
  instance = MakeRef<AppleSigninHelper>();
  if (const auto native = NativeInterface::Instance()) {
    native->OnNativeBroadEvent.Add({instance.Get(), &AppleSigninHelper::OnNativeEvent});
  }
}

Task<std::string> AppleSigninHelper::GetAuthTicketAsync(CancellationToken asker) {
  constexpr double patience = 60;
  // Keeps the helper alive while the coroutine waits.
  const Ref<AppleSigninHelper> self(this);
  self->token = asker;
  const Task<std::string> ticket = request.Ask([] { NativeInterface::External_AppleAuthLogin(); }, true);
  // Asked at 100 seconds of real time, it stops waiting at 160.
  const double end = FrameTime::RealTime() + patience;
  co_await WaitUntil([&] { return ticket.IsCompleted() || asker.IsCancelled() || FrameTime::RealTime() >= end; });
  // Does nothing when the request has already ended. Otherwise it closes the request, so that the
  // wait for the ticket below is sure to end.
  self->request.Fail(Format("Get auth ticket timeout after {0} seconds, please try again later.", patience));
  co_return co_await ticket;
}

void AppleSigninHelper::OnNativeEvent(std::string type, std::string json) {
  if (!type.starts_with("Apple/Login")) return;
  const auto event = ReadEvent(json);
  if (!event) return;
  const std::string error = Member(*event, "error");
  // An event without an error is a success, unless the asker has given up meanwhile; then it
  // cancels like error -9101.
  if (error == "-9101" || (error.empty() && token.IsCancelled())) request.Cancel();
  else if (error.empty()) request.Complete(Member(*event, "idToken"));
  else request.Fail("Apple Login failed");
}

}  // namespace zarn
