/*
 * Asks the world service for the fight zones, measures by UDP how far each is, and reports the
 * delays together with a rough location. RequestFightServers fills OnlineZones and awaits Measure,
 * which collects the results of PingByUdp; ReportDelays starts only after that, since it reads the
 * delays. Zones are shared by reference, so what Measure writes is seen through OnlineZones and
 * the getters as well. When the system doesn't know a host, TryGetRealIpFromDns asks the servers
 * in Dns_Parse_Channel over HTTPS.
 */
#include "app/account/services/ping_helper.h"

#include <algorithm>

#include "app/ui/binding/ui_utility.h"
#include "engine/core/format.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/number.h"
#include "framework/locale/localization_manager.h"
#include "net/rest/http_handles.h"
#include "net/rest/url.h"
#include "net/services/rest_calls.h"
#include "net/transport/echo_time.h"
#include "orvane/zarn/public/world/world.pb.h"

namespace zarn::Engine::Network {

namespace world = ::orvane::zarn::world;
using Moxa::Network::DelegatedBehaviourHttpEx;
using Moxa::Network::EscapeQueryPart;
using Moxa::Network::Rest::RestManager;
using Moxa::Network::Rest::RestResponse;
using Rest::RestRequestExtension;
using Rest::RestResponseExtension;

// A server added here must take the host as "name" and the record type as "type" in its query, and
// answer in JSON with an "Answer" list, because TryGetRealIpFromDns understands nothing else.
OrderedMap<std::string, std::string> PingHelper::Dns_Parse_Channel = {
    {"tencent", "https://doh.pub/dns-query"},
    {"ali", "https://dns.alidns.com/resolve"},
    {"google", "https://dns.google/resolve"},
};

namespace {

constexpr const char* logTag = "Ping";

// The JSON of an address that isn't one of our services. None when nothing sensible comes.
Task<Json> AskOutside(std::string url) {
  const auto request = MakeRef<Moxa::Network::Rest::RestRequest>(url, nullptr, nullptr);
  // One short attempt is enough: the callers log a failure and go on to the next server, or do
  // without a location, and a retry would only hold them up.
  request->TimeOut(2)->MaxRetry(0)->SetBackground(true)->SetSecureOnly();
  const auto response = (co_await RestRequestExtension::GetAsync(request, true)).Response;
  if (!response) throw IoError("There is no answer.");
  co_return Json::Parse(Moxa::Network::Rest::UnpackBody(*response->Easy).value_or(""));
}

// A reply that isn't an object, a missing name and a value that isn't text all give "", so callers
// have a single case to test.
std::string TextOf(const Json& object, std::string_view name) {
  const Json* value = object.IsObject() ? object.Find(name) : nullptr;
  return value != nullptr && value->IsText() ? value->ToText() : "";
}

}  // namespace

// ---- Which there are

PingHelper::ZoneWorkload PingHelper::WorkloadOf(uint32_t load, uint32_t mostLoad) {
  // The product is made in 64 bits because nine times a large limit doesn't fit in 32. With a
  // limit of 100, a load of 91 is Full, 90 and 51 are High, and 50 is Idle. With a limit of 0, any
  // load above 0 is Full.
  if (load > uint64_t{mostLoad} * 9 / 10) return ZoneWorkload::Full;
  return load > mostLoad / 2 ? ZoneWorkload::High : ZoneWorkload::Idle;
}

// Prefers the name that the service sends in the current language, then the game's own text under
// "Zone_" and the localization key, and falls back on the id when neither is there.
std::string PingHelper::NameOf(const world::FightService& service) {
  const auto name = service.name().find(Moxa::UI::UIUtility::CurLanguage());
  if (name != service.name().end()) return name->second;
  const std::string key = "Zone_" + service.localization();
  const auto texts = Localization::LocalizationManager::Instance();
  return texts && texts->IsTagExist(key) ? texts->GetString(key) : service.id();
}

// Of two discoveries at once the later one counts.
Task<> PingHelper::RequestFightServers() {
  const Ref<PingHelper> self(this);
  // Each call keeps the number it was given. If a second call raises the counter from 1 to 2 while
  // the first is waiting, the first finds 2 instead of its 1 and drops its reply before it touches
  // OnlineZones.
  const int32_t number = ++discovery;
  const auto request = DelegatedBehaviourHttpEx::Request(*this, "world", "/GetFightServices", true);
  if (!request) co_return;
  request->SetBackground(true);
  const auto result = co_await RestRequestExtension::PostAsync(request, world::ApiGetFightServices_post_req());
  if (!result.Response) throw *result.Error;
  const auto reply = RestResponseExtension::GetMessage<world::ApiGetFightServices_post_res>(result.Response);
  if (!reply || number != self->discovery) co_return;
  Log(LogLevel::Info, logTag, Format("ProfileUrl zones: {0}", reply->fight_services_size()));
  std::vector<Zone> zones;
  for (const world::FightService& service : reply->fight_services()) {
    const Zone& zone = zones.emplace_back(MakeRef<FightServerClientInfo>());
    zone->FightServiceId = service.id();
    zone->SpeedTestUrl = service.speed_test_urls().empty() ? "" : service.speed_test_urls(0);
    zone->ZoneId = service.zone_id();
    zone->ZoneName = NameOf(service);
    zone->Workload = WorkloadOf(service.load(), service.max_load());
  }
  // The list is in place before the measuring, so readers meet zones with a Delay of -1 until
  // Measure has written to those same objects.
  self->OnlineZones = zones;
  co_await self->Measure(zones);
  // The exchange sets the flag and gives its old value in one step, so later discoveries find it
  // set and don't report again. The object may be gone after the wait, hence the test of self
  // first.
  if (self && !std::exchange(self->ReportDelayData, true)) self->ReportDelays().Forget();
}

// ---- How far they are

Task<> PingHelper::Measure(std::vector<Zone> zones) {
  // All tasks are created before the first is awaited, each kept beside its zone so that the
  // result reaches the right one.
  std::vector<std::pair<Zone, Task<int32_t>>> running;
  for (const Zone& zone : zones) {
    // A zone may be null here, as TestPingForLocalZone passes Lan without looking whether there is
    // one.
    if (zone && zone->IsPingable()) running.emplace_back(zone, PingByUdp(zone->ZoneId, zone->SpeedTestUrl));
    else if (zone) zone->Delay = unreachable;
  }
  for (const auto& [zone, measured] : running) {
    const int32_t delay = co_await measured;
    // A measured zone must not keep a negative Delay, since FinishedSpeedTest takes that as still
    // waiting. So -1 becomes 9999, 0 becomes 1, and 35 stays 35.
    zone->Delay = delay < 0 ? unreachable : std::max(1, delay);
    Log(LogLevel::Info, logTag, Format("[pingret] zone: {0}, ping={1}", zone->ZoneId, zone->Delay));
  }
}

Task<int32_t> PingHelper::PingByUdp(std::string zone, std::string url) {
  const size_t colon = url.find(':');
  const auto port = colon == url.npos ? std::nullopt : ParseInt(std::string_view(url).substr(colon + 1));
  if (!port) {
    const char* wrong = colon == url.npos ? "ip" : "port";
    Log(LogLevel::Warning, logTag, Format("[UDP] ping zone:{0}, url={1}, error url {2}", zone, url, wrong));
  }
  // A missing port counts as 0 and ends here, before the port is dereferenced. What passes lies
  // between 1 and 65535, so the cast to 16 bits below loses nothing.
  if (port.value_or(0) <= 0 || *port > UINT16_MAX) co_return -1;
  std::string host = url.substr(0, colon), failure;
  // Only an unknown host earns a second try, and only if the lookup gave a numeric address for it.
  // An empty text or another name ends the loop, and the zone counts as failed.
  for (const bool isSecondTry : {false, true}) {
    try {
      co_return co_await NetModule::MeasureEcho(host, static_cast<uint16_t>(*port));
    } catch (const NetModule::UnknownHostError& error) {
      // C++ allows no co_await inside a catch handler, so just the message is kept here and the
      // lookup waits until after it.
      failure = error.what();
    }
    if (isSecondTry) break;
    Log(LogLevel::Warning, logTag, Format("url:{0}, dns.GetHostEntry failed! err:{1}", url, failure));
    host = co_await TryGetRealIpFromDns(host);
    if (!NetModule::IsAddress(host)) break;
  }
  Log(LogLevel::Error, logTag, Format("url:{0}, dns.GetHostEntry all failed! err:{1}", url, failure));
  co_return -1;
}

Task<std::string> PingHelper::TryGetRealIpFromDns(std::string host) {
  // The loop runs over a copy because it waits in between, and a change to the public map
  // meanwhile would spoil the iteration.
  for (const auto& [channel, address] : OrderedMap(Dns_Parse_Channel)) {
    const std::string url = address + "?name=" + EscapeQueryPart(host) + "&type=A";
    try {
      const Json reply = co_await AskOutside(url);
      const Json* answers = reply.IsObject() ? reply.Find("Answer") : nullptr;
      const std::string ip =
          answers != nullptr && answers->IsList() && !answers->Items().empty() ? TextOf(answers->Items()[0], "data") : "";
      // Without a usable first answer the next server is asked, just as after an error, which is
      // caught inside the loop for that reason. The caller gets "" once all have failed.
      if (ip.empty()) continue;
      Log(LogLevel::Info, logTag, Format("ch:{0}, get dns parse, url:{1}, realIp:{2}", channel, host, ip));
      co_return ip;
    } catch (const Error& error) {
      Log(LogLevel::Warning, logTag, Format("reqUrl: {0}, parse dns err:{1}", url, error.what()));
    }
  }
  co_return "";
}

// Unreachable zones count as finished, zones without a test address are passed over, and without
// any pingable zone the answer is false. Delays of 35 and 9999 give true, 35 and -1 give false.
bool PingHelper::FinishedSpeedTest() const {
  bool isAnyPingable = false;
  for (const Zone& zone : GetOnlineZonesAndLocalZones()) {
    if (!zone->IsPingable()) continue;
    if (zone->Delay < 0) return false;
    isAnyPingable = true;
  }
  return isAnyPingable;
}

// ---- Telling the services

Task<> PingHelper::FindLocation() {
  const Ref<PingHelper> self(this);
  if (IPINFO_API_URL.empty()) co_return;
  try {
    const Json location = co_await AskOutside(IPINFO_API_URL);
    self->LocationCity = TextOf(location, "city");
    self->LocationRegion = TextOf(location, "region");
    self->LocationCountry = TextOf(location, "country");
  } catch (const Error& error) {
    Log(LogLevel::Warning, logTag, Format("GetLocation Error: {0}", error.what()));
  }
}

Task<> PingHelper::ReportDelays() {
  const Ref<PingHelper> self(this);
  co_await FindLocation();
  if (!self) co_return;
  for (const Zone& zone : self->OnlineZones) {
    const auto request = DelegatedBehaviourHttpEx::Request(*self, "world", "/ReportClientAnalyticEvent/", true);
    if (!request) co_return;
    world::ApiReportClientAnalyticEvent_post_req event;
    event.set_name("UserFightDelay");
    auto& texts = *event.mutable_str_fields();
    texts["Location_Country"] = self->LocationCountry;
    texts["Location_Region"] = self->LocationRegion;
    texts["Location_City"] = self->LocationCity;
    texts["Zone"] = zone->SpeedTestUrl;
    (*event.mutable_int_fields())["Delay"] = zone->Delay;
    RestRequestExtension::Post(
        request, event, [](Ref<RestResponse>) { Log(LogLevel::Info, logTag, "report location delay data success!"); });
  }
}

// ---- The chosen one, and those nearby

const PingHelper::FightServerClientInfo* PingHelper::ChosenZone() const {
  // The index starts at -1 and may outlast a longer list, so both ends are checked, the sign
  // before the cast. With two zones an index of 2 gives null, which the getters turn into
  // "UnKnown" and -1.
  const bool isThere = ChoseZoneIdx >= 0 && static_cast<size_t>(ChoseZoneIdx) < OnlineZones.size();
  return isThere ? OnlineZones[static_cast<size_t>(ChoseZoneIdx)].Get() : nullptr;
}
std::string PingHelper::GetChoseZone() const {
  const auto* zone = ChosenZone();
  return zone != nullptr ? zone->FightServiceId : "UnKnown";
}
int32_t PingHelper::GetChoseZoneDelay() const {
  const auto* zone = ChosenZone();
  return zone != nullptr ? zone->Delay : -1;
}

std::vector<PingHelper::Zone> PingHelper::GetOnlineZonesAndLocalZones() const {
  std::vector<Zone> zones = OnlineZones;
  // The local zone goes first and shifts the rest, so ChoseZoneIdx, which counts in OnlineZones,
  // doesn't fit this list: index 0 there is 1 here.
  if (Lan) zones.insert(zones.begin(), Lan);
  return zones;
}

bool PingHelper::IsLocalZone(const std::string& zoneId) const {
  return Lan && Lan->ZoneType != ZoneType::Pub && Lan->ZoneId == zoneId;
}

// The two texts are joined as they are, so LocalFightAddress must be set before this and end with
// its own slash.
void PingHelper::AddLocalFightService() const {
  RestManager::Instance()->GetService("localfight")->Url = LocalFightAddress + "fight";
}

}  // namespace zarn::Engine::Network
