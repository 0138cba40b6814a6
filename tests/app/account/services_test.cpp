/*
 * Tests the pieces that find and reach the services, without a whole client: the loaders for the
 * locale and the world, the connection with its heartbeat, and the measuring of zones. They build
 * on each other at run time: the locale gives the address of the list, the list that of the world,
 * and the connection needs a sign-in first. Each fixture makes its component afresh and talks to
 * the test service, whose answers are bent by orders.
 */
#include <gmock/gmock.h>

#include "app/account/account_hooks.h"
#include "app/account/services/connect_service.h"
#include "app/account/services/locale_loader.h"
#include "app/account/services/ping_helper.h"
#include "app/account/services/service_loader.h"
#include "app/ui/window/ui_manager.h"
#include "framework/native/host_info.h"
#include "host/settings/settings_manager.h"
#include "orvane/orvservice/connect/connect.pb.h"
#include "orvane/orvservice/list/list.pb.h"
#include "orvane/orvservice/locale/locale.pb.h"
#include "orvane/zarn/public/world/world.pb.h"
#include "service/service_bench.h"

namespace zarn {
namespace {

using Engine::Network::ConnectService;
using Engine::Network::PingHelper;
using Moxa::Native::HostInfo;
using testing::ElementsAre;
using testing::HasSubstr;

// ---- Where the services are

class Loaders : public ServiceTest {
 protected:
  Ptr<GameObject> manager = GameObject::Create("Communication");
  Ptr<LocaleLoader> locale = manager->AddComponent<LocaleLoader>();
  Ptr<SettingsManager> settings = GameObject::Create("Settings")->AddComponent<SettingsManager>();
  Ref<NetworkSettings> network = MakeRef<NetworkSettings>();

  Loaders() {
    rest->GetService("list")->Url.clear();
    settings->GameSettings->networkSettings = network;
    HostInfo::arguments = {"services=" + service.Url("/locale")};
  }
  ~Loaders() override { HostInfo::arguments.clear(); }

  // A document with entries of these ids, each with a list service named like it.
  void Serve(const std::vector<std::string>& ids) {
    Json entries = Json::List();
    for (const std::string& id : ids) {
      Json urls = Json::List();
      urls.Add("http://" + id);
      const Json services = Json::Object({{"list", Json::Object({{"urls", urls}})}, {"empty", Json::Object()}});
      entries.Add(Json::Object({{"id", id}, {"services", services}}));
    }
    // The document travels as text inside the order, so it is written out before the order itself
    // is.
    const Json rule = Json::Object({{"path", "/locale"}, {"body", Json::Object({{"entries", entries}}).Write()}});
    service.Control(Json::Object({{"honest", true}, {"rule", rule}}).Write());
  }
};

TEST_F(Loaders, ChooseTheLastRegionOrTheFirstOfOurs) {
  // The entry "301" is passed over even when it was the last region used. An unknown last id falls
  // back to the first that is left, and with none left nothing is chosen.
  const struct {
    std::vector<std::string> entries;
    std::string last, chosen;
  } cases[] = {
      {{"301", "a", "b"}, "", "a"}, {{"301", "a", "b"}, "b", "b"}, {{"301", "a"}, "gone", "a"},
      {{"301", "a"}, "301", "a"},   {{"301"}, "301", ""},          {{}, "", ""},
  };
  for (const auto& [entries, last, chosen] : cases) {
    Serve(entries);
    network->lastServerId = last;
    locale->Entry = nullptr;
    rest->GetService("list")->Url.clear();
    EXPECT_EQ(Wait(locale->TryLoadAsync()), !chosen.empty());
    EXPECT_EQ(rest->GetService("list")->Url, chosen.empty() ? "" : "http://" + chosen);
    // A failed choice leaves the last id as it was.
    EXPECT_EQ(network->lastServerId, chosen.empty() ? last : chosen);
  }
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("No entry was provided by locale."));
}

TEST_F(Loaders, FindTheWorldThroughTheLocale) {
  const auto services = manager->AddComponent<ServiceLoader>();
  service.Control(R"({"set": {"switches": {"nppa": true, "guest": false}, "closed_until": "2999-01-01T00:00:00+08:00"}})");
  // Asked for before the locale is known: the task stays open and completes once the load that
  // starts below has ended.
  const Task<bool> loaded = services->GetResultAsync();
  rest->GetService("world")->Url = "http://old";
  ASSERT_TRUE(Wait(locale->TryLoadAsync()));
  services->EnsureLoadAsync();
  services->EnsureLoadAsync();  // by somebody else
  ASSERT_TRUE(Wait(loaded));
  EXPECT_EQ(rest->GetService("world")->Url, service.Url("/world"));
  EXPECT_TRUE(services->GetSwitch("nppa"));
  EXPECT_FALSE(services->GetSwitch("guest"));
  // A switch the service didn't name counts as off.
  EXPECT_FALSE(services->GetSwitch("unheard"));
  EXPECT_TRUE(services->IsServerClosed());
}

TEST_F(Loaders, AskForTheNetworkAndTryAgain) {
  service.Control(R"({"rule": {"path": "/locale", "status": 404, "times": 1}})");
  const auto windows = GameObject::Create("Windows")->AddComponent<Moxa::UI::UIManager>();
  windows->SetEnabled(false);
  bench.TakeErrors();  // it has no canvas
  Delegate<void()> confirm;
  // Plays the part of the player: the callback of the dialog is kept, and calling it later is the
  // tap on OK.
  windows->OnDialogOk.Add([&](const std::string&, const Delegate<void()>& callback) { confirm = callback; });
  locale->EnsureLoadAsync();
  ASSERT_TRUE(StepUntil([&] { return static_cast<bool>(confirm); }));
  EXPECT_THAT(bench.TakeErrors(),
              HasSubstr("Failed to load locale with exception:\n IoError: Failed to get locale from server."));
  confirm();
  // The 404 was for one request, so the second try succeeds.
  EXPECT_TRUE(Wait(locale->GetResultAsync()));

  // Nobody loads for this task, and destroying its owner ends it with an error instead of leaving
  // it open.
  const Task<bool> never = manager->AddComponent<ServiceLoader>()->GetResultAsync();
  NamedObject::DestroyImmediate(manager);
  EXPECT_THROW(never.Result(), DisposedError);
}

// ---- The connection

class Connection : public ServiceTest {
 protected:
  const Ref<ConnectService> connect = MakeRef<ConnectService>();
  std::vector<bool> states;
  int answers = 0;

  Connection() {
    SignIn();
    // With an interval of 1 s, each step of 1.01 s below passes one heartbeat.
    connect->m_heartbeatInterval = 1;
    // The listeners are added before the connection starts, or the first state and the first
    // answer could be missed.
    connect->OnStatusChanged.Add([this](bool isAlive) { states.push_back(isAlive); });
    connect->OnHeartbeat.Add([this] { ++answers; });
    const Task<> start = connect->InitializeAsync();
    EXPECT_TRUE(StepUntil([&] { return start.IsCompleted() && answers == 1; }));
  }
  ~Connection() override { connect->Dispose(); }
};

TEST_F(Connection, IsAliveAsLongAsThereAreAnswers) {
  EXPECT_THAT(states, ElementsAre(true));
  service.Control(R"({"silence_sockets": true})");
  const auto pass = [](int seconds) {
    for (int i = 0; i < seconds; ++i) MainLoop::Step(1.01);
  };
  // Two intervals without an answer are borne; the third, after 3.03 s, ends it.
  pass(2);
  EXPECT_THAT(states, ElementsAre(true));
  pass(1);
  EXPECT_THAT(states, ElementsAre(true, false));
  service.Control(R"({"silence_sockets": false})");
  MainLoop::Step(1.01);
  ASSERT_TRUE(StepUntil([&] { return states.size() == 3; }));
  connect->Stop();
  // The second stop changes nothing, so the list ends with a single false.
  connect->Stop();
  EXPECT_THAT(states, ElementsAre(true, false, true, false));
}

TEST_F(Connection, EndsWhenThePlayerSignsInElsewhere) {
  service.Control(R"({"push": {"type": "orvservice.connect.KickoutNotify"}})");
  ASSERT_TRUE(StepUntil([&] { return states.size() == 2; }));
  EXPECT_FALSE(connect->Alive());
}

TEST_F(Connection, TellsOfFights) {
  std::vector<std::string> fights;
  accountHooks.enterFight = [&](const auto& notice, const std::string& address) {
    fights.push_back(notice.fightfieldid() + "@" + address);
  };
  service.Control(R"({"push": {"type": "zarn.world.EnterFightNotify", "message": {"fightFieldid": "room"}}})");
  EXPECT_TRUE(StepUntil([&] { return !fights.empty(); }));
  // The hook outlives the test while fights doesn't, so it is taken away first. The notice named
  // no address, hence nothing after the @.
  accountHooks.enterFight = nullptr;
  EXPECT_THAT(fights, ElementsAre("room@"));
}

// ---- Zones

class Zones : public ServiceTest {
 protected:
  Ptr<PingHelper> zones = GameObject::Create("Zones")->AddComponent<PingHelper>();
};

TEST_F(Zones, AreMeasured) {
  EXPECT_FALSE(zones->FinishedSpeedTest());
  SignIn();
  const Task<> search = zones->RequestFightServers();
  ASSERT_TRUE(StepUntil([&] { return search.IsCompleted(); }));
  search.Result();
  ASSERT_EQ(zones->OnlineZones.size(), 1u);
  EXPECT_GE(zones->OnlineZones[0]->Delay, 1);
  EXPECT_LT(zones->OnlineZones[0]->Delay, 1000);
  EXPECT_TRUE(zones->FinishedSpeedTest());
  EXPECT_EQ(zones->GetChoseZone(), "UnKnown");
  zones->ChoseZoneIdx = 0;
  EXPECT_EQ(zones->GetChoseZone(), "near");
  // One zone was found, so index 1 lies past the end.
  zones->ChoseZoneIdx = 1;
  EXPECT_EQ(zones->GetChoseZoneDelay(), -1);
}

TEST_F(Zones, WithWrongAddressesHaveNoDelay) {
  // No port, no number, port 0, and a port above 65535.
  for (const char* url : {"127.0.0.1", "127.0.0.1:x", "127.0.0.1:0", "127.0.0.1:70000"}) {
    EXPECT_EQ(Wait(zones->PingByUdp("zone", url)), -1) << url;
  }
}

TEST_F(Zones, AreFullBeforeTheLastPlaceIsTaken) {
  using Load = PingHelper::ZoneWorkload;
  // A load of 50 of 100 is still idle, 51 to 90 high, 91 full. With 3,000,000,000 of
  // 4,294,967,295, about 70 %, a product with 100 would overflow 32 bits. A zone with no places is
  // full once it has any load.
  const struct {
    uint32_t load, most;
    Load expected;
  } cases[] = {{50, 100, Load::Idle}, {51, 100, Load::High}, {90, 100, Load::High},
               {91, 100, Load::Full}, {1, 0, Load::Full},    {3'000'000'000, UINT32_MAX, Load::High},
               {0, 0, Load::Idle}};
  for (const auto& [load, most, expected] : cases) EXPECT_EQ(PingHelper::WorkloadOf(load, most), expected) << load;
}

}  // namespace
}  // namespace zarn
