/*
 * Asks the list service for the player's world and puts that world's service addresses, update
 * address and switches in place. It needs an address for the list service, without which LoadAsync
 * logs an error and gives up. LoadAsync sends the query and notes the opening time, Apply takes
 * over the first world of the reply, and only then are waiting callers and scripts told.
 */
#include "app/account/services/service_loader.h"

#include "app/account/services/locale_loader.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "framework/native/native_interface.h"
#include "framework/time/clocks.h"
#include "framework/time/moment.h"
#include "host/script/js_manager.h"
#include "net/rest/http_handles.h"
#include "net/services/rest_calls.h"
#include "net/services/service_addresses.h"
#include "orvane/orvservice/list/list.pb.h"

namespace zarn {

namespace list = ::orvane::orvservice::list;
using Engine::Network::Rest::RestRequestExtension;
using Engine::Network::Rest::RestResponseExtension;
using Moxa::Network::DelegatedBehaviourHttpEx;

Task<> ServiceLoader::LoadAsync(CancellationToken token) {
  const Ref<ServiceLoader> self(this);
  if (World) co_return;
  const auto request = DelegatedBehaviourHttpEx::Request(*this, "list", "world");
  if (!request) {
    Moxa::Debug::LogTool::LogError("Communication", "Failed to load services, no list service found.");
    co_return;
  }
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  request->SetIdentity(nullptr)
      ->SetSecureOnly()  // the reply tells where the player's token goes
      ->Query("client_version", assets ? assets->FullVersion() : "")
      ->Query("terminal", "mobile")
      ->Query("os", "android")
      ->Query("channel", std::to_string(Moxa::Native::NativeInterface::External_GetPublisher()));
  const auto response = (co_await RestRequestExtension::GetAsync(request)).Response;
  token.ThrowIfCancelled();
  // Two loads can both pass the check at the top and then wait for their replies. This second
  // check stops the later one, so it neither applies a world nor broadcasts again.
  if (self->World) co_return;  // somebody else was quicker
  const auto reply = response ? RestResponseExtension::GetMessage<list::ApiWorldResponse>(response) : nullptr;
  if (!reply || reply->worlds().empty()) throw IoError("Failed to get world from list server.");
  // The end of the closed period is the opening time. If it can't be read, ServerOpenTime keeps
  // its value, which at first is INT64_MIN and counts as open.
  if (const auto opening = Moxa::ParseMoment(reply->closed().to())) self->ServerOpenTime = *opening;
  self->Apply(reply->worlds(0));
  // Both this and the broadcast come after Apply, so whoever they wake finds World and the
  // switches filled.
  self->Complete();
  JsManager::Broadcast("Switches/Update");
}

void ServiceLoader::Apply(const list::World& world) {
  World = std::make_shared<list::World>(world);
  // Clears what an earlier world left behind. If this one has no address for "updata", UpdataUrl
  // stays empty and LocaleLoader doesn't override its own entry.
  LocaleLoader::ResetUpdataUrl();
  Engine::Network::SetServiceAddresses(world.services());
  const auto updates = world.services().find("updata");
  if (updates != world.services().end() && !updates->second.urls().empty())
    LocaleLoader::UpdataUrl = updates->second.urls(0);
  switches.clear();
  for (const auto& [name, isOn] : world.switches()) switches[name] = isOn;
}

// An unknown name counts as off, and so does every name before a world is applied.
bool ServiceLoader::GetSwitch(const std::string& name) const {
  const bool* isOn = switches.Find(name);
  return isOn != nullptr && *isOn;
}

// The opening second itself is open: with a ServerOpenTime of 1000, 999 is closed and 1000 isn't.
bool ServiceLoader::IsServerClosed() const { return Moxa::GameTime::utc() < ServerOpenTime; }

}  // namespace zarn
