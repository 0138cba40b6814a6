#pragma once

#include <string>
#include <vector>

#include "engine/core/ordered_map.h"
#include "engine/core/task.h"
#include "framework/core/delegated_behaviour.h"

namespace orvane::zarn::world {
class FightService;
}

namespace zarn::Engine::Network {

// Where fights can be carried, and how far that is from here.
class PingHelper : public Moxa::Core::DelegatedBehaviour {
 public:
  enum class ZoneType : int32_t { Pub = 0, LanHost = 1, LanRemote = 2 };  // those of the network nearby are set by scripts
  enum class ZoneWorkload : int32_t { Idle = 0, High = 1, Full = 2 };

  class FightServerClientInfo : public Object {
   public:
    PingHelper::ZoneType ZoneType = PingHelper::ZoneType::Pub;
    std::string ZoneId, ZoneName;
    std::string SpeedTestUrl;  // host and port of an echo; empty: can't be measured
    std::string FightServiceId;
    ZoneWorkload Workload = ZoneWorkload::Idle;
    int32_t Delay = -1;  // ms; -1 before it was measured, `unreachable` when that failed

    bool IsPingable() const { return !SpeedTestUrl.empty(); }
  };
  using Zone = Ref<FightServerClientInfo>;

  static constexpr int32_t unreachable = 9999;
  static constexpr const char* LAN_NAME = "$Lan";

  UNSAVED std::vector<Zone> OnlineZones;
  UNSAVED Zone Lan;
  std::string LocationCountry = "UnKnown", LocationRegion = "UnKnown", LocationCity = "UnKnown";
  int32_t ChoseZoneIdx = -1;
  UNSAVED bool ReportDelayData = false;  // that has been done in this run
  // Tells where this device is, as JSON. Without an address nobody is asked.
  std::string IPINFO_API_URL;
  // Who knows the addresses of hosts when the system doesn't.
  static OrderedMap<std::string, std::string> Dns_Parse_Channel;
  // Of the server that this device runs itself, which writes it here.
  HIDDEN static inline std::string LocalFightAddress;

  void Init() { OnlineZones.clear(); }
  Task<> RequestFightServers();
  Task<int32_t> PingByUdp(std::string zone, std::string url);
  void TestPingForLocalZone() { Measure({Lan}).Forget(); }
  static Task<std::string> TryGetRealIpFromDns(std::string host);

  void SetLocalZone(Zone zone) { Lan = std::move(zone); }
  void DelLocalZone() { Lan = nullptr; }
  bool IsLocalZone(const std::string& zoneId) const;
  void AddLocalFightService() const;

  std::string GetChoseZone() const;
  int32_t GetChoseZoneDelay() const;
  std::vector<Zone> GetOnlineZones() const { return OnlineZones; }
  std::vector<Zone> GetOnlineZonesAndLocalZones() const;
  bool FinishedSpeedTest() const;

  HIDDEN static ZoneWorkload WorkloadOf(uint32_t load, uint32_t mostLoad);

 private:
  static std::string NameOf(const ::orvane::zarn::world::FightService& service);
  const FightServerClientInfo* ChosenZone() const;
  Task<> Measure(std::vector<Zone> zones);
  Task<> ReportDelays();
  Task<> FindLocation();

  int32_t discovery = 0;
};

}  // namespace zarn::Engine::Network
