/*
 * Fetches the locale document from the first address that answers, picks one of its entries and
 * hands that entry's services to the network layer. LoadAsync drives this: Addresses gives the
 * candidates, Process reads the body and chooses, Apply puts the choice in place, and Complete
 * then wakes those who wait for the result. A set Entry marks the work as done, so later calls
 * return at once.
 */
#include "app/account/services/locale_loader.h"

#include <algorithm>

#include "config/messages.h"
#include "engine/core/json.h"
#include "engine/core/wait.h"
#include "framework/asset/asset_manager.h"
#include "framework/native/host_info.h"
#include "host/settings/settings_manager.h"
#include "net/rest/http_handles.h"
#include "net/services/rest_calls.h"
#include "net/services/service_addresses.h"
#include "orvane/orvservice/locale/locale.pb.h"

namespace zarn {

namespace locale = ::orvane::orvservice::locale;
using Engine::Network::Rest::RestRequestExtension;
using Moxa::Network::DelegatedBehaviourHttpEx;
using Moxa::Network::Rest::EContentType;
using Moxa::Network::Rest::RestManager;
using Moxa::Network::Rest::RestResponse;

// A "services=" argument replaces the whole configured list with one address. Only the first
// equals sign is a separator, so "services=a=b" gives "a=b".
std::vector<std::string> LocaleLoader::Addresses() {
  for (const std::string& argument : Moxa::Native::HostInfo::arguments) {
    if (argument.starts_with("services=")) return {argument.substr(argument.find('=') + 1)};
  }
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  return assets ? assets->ConstConfig.LocaledConfigUrl : std::vector<std::string>();
}

Task<> LocaleLoader::LoadAsync(CancellationToken token) {
  const Ref<LocaleLoader> self(this);
  if (Entry) co_return;
  co_await WaitRealSeconds(0.01, token);
  Ref<RestResponse> response;
  for (const std::string& address : Addresses()) {
    const auto request = DelegatedBehaviourHttpEx::RequestUrl(*self, address);
    // Who may write this document decides who gets the player's token.
    request->SetContentType(EContentType::Json)->SetAccept(EContentType::Text)->MaxRetry(2)->SetSecureOnly();
    // The token is looked at after each request, so a cancelled load throws before it changes any
    // state. A missing response leads on to the next address; the first response ends the loop,
    // whatever its body holds.
    response = (co_await RestRequestExtension::GetAsync(request)).Response;
    token.ThrowIfCancelled();
    if (response) break;
  }
  if (self->Entry) co_return;  // somebody else was quicker
  if (!response) throw IoError("Failed to get locale from server.");
  Json headers = Json::Object();
  for (const auto& [name, value] : response->Easy->GetAllResponseHeaders()) headers.Set(name, value);
  self->LocaleResponseHeadersJson = headers.Write();
  if (!self->Process(Moxa::Network::Rest::UnpackBody(*response->Easy).value_or(""))) co_return;
  // This has to follow Process, because Apply sets the addresses of the entry's services and
  // "updata" may be among them. An empty UpdataUrl leaves the address as it is.
  if (!UpdataUrl.empty()) RestManager::Instance()->GetService("updata")->Url = UpdataUrl;
  self->Complete();
}

// Gives false only for an empty body. A body that can't be read, has no entries or has none for
// this build throws instead, and in that last case Locale is set already while Entry isn't.
bool LocaleLoader::Process(const std::string& body) {
  if (body.empty()) return false;
  const auto read = ProtoExtension::FromJson<locale::Locale>(body);
  if (!read || read->entries().empty()) throw FormatError("No entry was provided by locale.");
  Locale = read;
  const auto manager = SettingsManager::Instance();
  const Ref<NetworkSettings> settings = manager ? manager->GameSettings->networkSettings : nullptr;
  const std::string last = settings ? settings->lastServerId : "";
  const auto& entries = read->entries();
  const auto isOurs = [](const locale::Entry& entry) { return entry.id() != CNServerId; };
  // The entry used last wins if it is still offered, otherwise the first that isn't CNServerId.
  // With the ids 301, 5 and 7, a last id of 7 gives 7, while 9, an empty one or 301 itself gives
  // 5.
  auto chosen = std::ranges::find_if(entries, [&](const auto& entry) { return isOurs(entry) && entry.id() == last; });
  if (chosen == entries.end()) chosen = std::ranges::find_if(entries, isOurs);
  if (chosen == entries.end()) throw FormatError("No entry of the locale is for this build.");
  if (settings) settings->lastServerId = chosen->id();
  Apply(*chosen);
  return true;
}

void LocaleLoader::Apply(const locale::Entry& entry) {
  Entry = std::make_shared<locale::Entry>(entry);
  Engine::Network::SetServiceAddresses(entry.services());
}

}  // namespace zarn
