/*
 * Signs the player in through Bilibili's program and then reports the player's role to it.
 * GetAuthTicketAsync opens a request and calls the login; the answer comes later as JSON to
 * OnGSCSdkCallback, which passes it on by type, and OnLoginCallback ends the request with a ticket
 * or an error. ReportPlayer uses the name and uid kept from that login, so PostAuth belongs after
 * a successful one.
 */
#include "app/account/publishers/bilibili_manager.h"

#include "app/root/game_global.h"
#include "engine/core/format.h"
#include "engine/core/json.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "net/rest/http_handles.h"
#include "net/services/rest_calls.h"
#include "orvane/zarn/public/world/world.pb.h"

namespace zarn {

namespace world = ::orvane::zarn::world;
using Engine::Network::Rest::RestRequestExtension;
using Engine::Network::Rest::RestResponseExtension;
using Moxa::Debug::LogTool;
using Moxa::Native::NativeInterface;
using Moxa::Network::DelegatedBehaviourHttpEx;

namespace {

constexpr const char* bilibiliTag = "Bilibili";
constexpr const char* newUserKey = "Bili_IsNewUser";

}  // namespace

void GSCSdkInterface::Call(const std::string& method, const std::vector<std::string>& arguments) {
  if (NativeInterface::Publisher() != NativeInterface::Publisher_Bilibili) return;
  CallPlatform("com.orvane.zarn.bilibili.GSCSdkCenter", method, arguments);
}

Task<std::string> BilibiliManager::GetAuthTicketAsync(CancellationToken) {
  // True sends the login again while a request is still open; both callers then wait for the same
  // ticket.
  return request.Ask([] { GSCSdkInterface::login(); }, true);
}

// What comes with a message may open an account, so the log has only its type and code.
void BilibiliManager::OnGSCSdkCallback(const std::string& jsonstr) {
  const Json message = Json::Parse(jsonstr);
  const auto text = [&](const char* name) {
    // Text is taken as it is and other values as JSON, so the codes 10010 and "10010" read the
    // same, and data may be an object or a text that holds one.
    const Json* value = message.Find(name);
    return value == nullptr ? "" : value->IsText() ? value->ToText() : value->Write();
  };
  const std::string type = text("callbackType"), data = text("data");
  // A missing or unreadable code becomes 0, which is not StatusCode_Success, so such a login
  // fails.
  const int32_t code = ParseInt(text("code")).value_or(0);
  LogTool::LogDebug(bilibiliTag, Format("OnGSCSdkCallback type: {0}, code: {1}", type, code));
  if (type == "login") OnLoginCallback(code, data);
  else if (type == "quit") OnQuitCallback(data);
  else if (type == "exit") OnExitCallback(data);
  else if (type == "init") OnInitCallback(code, data);
}

void BilibiliManager::OnLoginCallback(int32_t code, const std::string& data) {
  if (code != StatusCode_Success) return request.Fail(Format("[Bilibili] GetAuthTicketForWebApi failed:{0}", code));
  const Json user = Json::Parse(data);
  userName = user["username"].ToText();
  const std::string id = user["uid"].ToText();
  // Only the role needs the number, which is 0 when the id can't be parsed; the ticket carries the
  // id as it was sent.
  uid = ParseLong(id).value_or(0);
  Json ticket = Json::Object();
  ticket.Set("uid", id);
  ticket.Set("access_key", user["access_token"].ToText());
  const std::string text = ticket.Write();
  request.Complete(ToBase64({reinterpret_cast<const uint8_t*>(text.data()), text.size()}));
}

void BilibiliManager::OnQuitCallback(const std::string&) { GameGlobal::Quit(); }

// ---- After signing in

void BilibiliManager::PostAuth() { ReportPlayer().Forget(); }

Task<> BilibiliManager::ReportPlayer() {
  const Ref<BilibiliManager> self(this);
  const std::string role = std::to_string(self->uid);
  // Waited for, so that a new role is created before the zone is told of it.
  co_await self->CreateRoleOnce(role);
  GSCSdkInterface::startHeartbeat();
  GSCSdkInterface::notifyZone(SERVER_ID, "bilibili区", role, self->userName);
}

Task<> BilibiliManager::CreateRoleOnce(std::string role) {
  const Ref<BilibiliManager> self(this);
  const auto ask = DelegatedBehaviourHttpEx::Request(*self, "world", "/GetKeyValue", true);
  if (!ask) co_return;
  world::ApiGetKeyValue_post_req question;
  question.set_key(newUserKey);
  const auto response = (co_await RestRequestExtension::PostAsync(ask, question)).Response;
  const auto known = response ? RestResponseExtension::GetMessage<world::ApiGetKeyValue_post_res>(response) : nullptr;
  // Without an answer nothing is known, so no role is created and the next sign-in asks again. An
  // empty value, or one that starts with a zero byte, means that no role was marked yet.
  if (!known || (!known->value().empty() && known->value()[0] != '\0')) co_return;
  GSCSdkInterface::createRole(self->userName, role);
  world::ApiSetKeyValue_post_req mark;
  mark.set_key(newUserKey);
  // The check above looks for a first byte other than zero. The post isn't waited for; if it gets
  // lost, the next sign-in creates the role again.
  mark.set_value("\x01");
  if (const auto tell = DelegatedBehaviourHttpEx::Request(*self, "world", "/SetKeyValue", true))
    RestRequestExtension::Post(tell, mark);
}

}  // namespace zarn
