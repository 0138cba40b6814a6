/*
 * Requests go out through the function slots of `sdk`, and the answers come back to static
 * callbacks that post their work to the main loop. There, login and account answers are broadcast
 * to scripts as named events, while a negative start code ends the program. Request texts are put
 * together by WriteMembers, and login answers pass through WithTextUid before scripts see them.
 */
#include "framework/native/publisher_sdk.h"

#include "engine/core/json.h"
#include "engine/core/main_loop.h"
#include "framework/native/host_info.h"
#include "framework/native/native_interface.h"

namespace zarn::Moxa::Native {

namespace {

// The one form in which the library reads it: blanks after the colons only.
std::string WriteMembers(std::initializer_list<std::pair<const char*, std::string>> members) {
  std::string text;
  for (const auto& [name, value] : members) {
    // The brace comes with the first member, so the list must not be empty. Two members give {"a":
    // "1","b": "2"}.
    text += (text.empty() ? "{" : ",") + Json(name).Write() + ": " + Json(value).Write();
  }
  return text + "}";
}

// Scripts would lose digits of a number that long.
std::string WithTextUid(const std::string& payload) {
  // {"data": {"uid": 12}} goes on with "12" in quotes. If an Error is thrown on the way, the
  // payload is passed on as it came, so listeners still hear of the login.
  try {
    Json reply = Json::Parse(payload);
    Json data = reply.At("data");
    data.Set("uid", std::to_string(data.At("uid").ToLong()));
    reply.Set("data", data);
    return reply.Write();
  } catch (const Error&) {
    return payload;
  }
}

// A listener's fault is none of the library's.
void Tell(const char* name, const std::string& payload) {
  try {
    if (const auto bridge = NativeInterface::Instance()) bridge->BroadcastNativeEvent(name, payload);
  } catch (const std::exception&) {
  }
}

}  // namespace

void BiliAPI::Init() {
  const intptr_t window = sdk.GetProcessWnd();
  if (window == 0) return;
  sdk.SDKInit(WriteMembers({{"version", HostInfo::appVersion}}), window, sdk.isExclusiveFullScreen(), &OnInit);
}

int32_t BiliAPI::Login() { return sdk.SDKShowLoginPanel("", false, &OnLogin); }

void BiliAPI::OpenAntinddiction(const std::string& serverId, const std::string& channelId, const std::string& gameVersion) {
  sdk.SDKOpenAntinddiction(WriteMembers({{"server_id", serverId}, {"channel_id", channelId}, {"ver", gameVersion}}),
                           &OnAntiAddictionCallback);
}

void BiliAPI::OnInit(std::string buf, int32_t) {
  // The task owns the text, because the callback may have returned on its own thread before the
  // main loop gets to it.
  MainLoop::Post([buf = std::move(buf)] {
    const int32_t code = Json::Parse(buf).At("code").ToInt();
    if (code < 0) MainLoop::Quit(code);
  });
}

void BiliAPI::OnLogin(std::string buf, int32_t) {
  MainLoop::Post([buf = std::move(buf)] { Tell("sdk/onLogin", WithTextUid(buf)); });
}

void BiliAPI::OnAntiAddictionCallback(std::string buf, int32_t) {
  MainLoop::Post([buf = std::move(buf)] {
    // Parsed only as a test: broken JSON, or a value such as [1], is dropped. Listeners get the
    // text itself, not a rewritten one.
    try {
      if (!Json::Parse(buf).IsObject()) return;
    } catch (const JsonError&) {
      return;
    }
    Tell("sdk/onAccountInvalid", buf);
  });
}

}  // namespace zarn::Moxa::Native
