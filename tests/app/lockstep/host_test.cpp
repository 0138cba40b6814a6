#include <gtest/gtest.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "LsApi.pb.h"
#include "app/lockstep/host/fight_svr_manager.h"
#include "app/lockstep/host/join_code.h"
#include "engine/bench.h"
#include "engine/core/random.h"
#include "framework/native/host_files.h"
#include "math/support/pvp_define.h"
#include "net/fight_server/fight_svr.h"
#include "net/lockstep/connection_control.h"
#include "net/rest/rest_manager.h"

namespace zarn {
namespace {

namespace fight = ::orvane::orvservice::fight;

TEST(Hosts, GiveOutSeats) {
  Bench bench;
  SetLogSink([](LogLevel, std::string_view, std::string_view) {});
  Moxa::Native::HostFolders::writable = std::filesystem::temp_directory_path() / ("host_" + std::to_string(getpid()));
  GameObject::Create("Services")->AddComponent<Moxa::Network::Rest::RestManager>();
  const auto manager = GameObject::Create("Host")->AddComponent<FightSvrManager>();
  EXPECT_EQ(manager->GetTcpAddr(), "");
  ASSERT_TRUE(manager->StartFightServerByQuonn().Result());
  EXPECT_FALSE(manager->StartFightServerByQuonn().Result()) << "one is enough";

  fight::ApiCreateFieldPostReq request;
  request.set_specify_fieldid("room");
  request.set_max_lifetime_secs(60);
  for (const char* seat : {"1", "2"}) request.add_fighter_infos()->set_id(seat);
  const std::string bytes = request.SerializeAsString();
  EXPECT_FALSE(manager->CreateFightField({bytes.begin(), bytes.end()}).Result().IsNone());
  EXPECT_TRUE(manager->CreateFightField({bytes.begin(), bytes.end()}).Result().IsNone()) << "there is such a room";
  EXPECT_EQ(manager->GetJoinedSeats("room").Count(), 0);

  const std::string code = manager->MakeJoinCode("room", "token", "2", "ScenePvpBreed");
  EXPECT_EQ(FightSvrManager::JoinByCode(" " + code + "\n"), "");
  EXPECT_EQ(PvpDefine::playerID(), 2u);
  EXPECT_EQ(FightSvrManager::MatchScene, "ScenePvpBreed");
  EXPECT_EQ(PvpDefine::ls_info->roomID + " " + PvpDefine::ls_info->roomToken, "room token");
  EXPECT_TRUE(PvpDefine::ls_info->tcpAddr.ends_with(manager->GetTcpAddr())) << PvpDefine::ls_info->tcpAddr;
  EXPECT_FALSE(PvpDefine::ls_info->tcpAddr.starts_with(':'));

  PvpDefine::ls_info->Clear();
  JoinCode other = *JoinCode::FromText(code);
  other.scene = "SceneLobby";
  EXPECT_EQ(FightSvrManager::JoinByCode(other.ToText()), "Join_WrongCode") << "nothing is played there";
  other.scene = "ScenePvp";
  other.content = "patched";
  EXPECT_EQ(FightSvrManager::JoinByCode(other.ToText()), "Join_OtherContent");
  other.program = "0.9";
  EXPECT_EQ(FightSvrManager::JoinByCode(other.ToText()), "Join_OtherProgram");
  EXPECT_EQ(FightSvrManager::JoinByCode("hello"), "Join_WrongCode");
  EXPECT_EQ(PvpDefine::ls_info->roomID, "") << "who differs doesn't even try";

  engineRandom.seed(1);
  const List<std::string> codes = manager->HostFight("ScenePvp", 3);
  EXPECT_EQ(codes.Count(), 2);
  List<std::string> again;
  for (int i = 0; i < 1000 && again.empty(); ++i) {  // the server's thread ends the last match first
    again = manager->HostAgain();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(again, codes) << "players keep their codes for another match";
  engineRandom.seed(1);
  const List<std::string> rush = manager->HostFight("ScenePvpBoss", 2), later = manager->HostFight("ScenePvp", 2);
  ASSERT_FALSE(rush.empty()) << "the other room is still there";
  EXPECT_NE(rush[0], codes[0]) << "a code tells what is played";
  EXPECT_EQ(later[0], codes[0]) << "also in a room that is opened after another one";
  PvpDefine::ls_info->Clear();
  EXPECT_EQ(FightSvrManager::JoinByCode(manager->OwnCode), "");
  EXPECT_EQ(PvpDefine::ls_info->seat, 1u) << "who has opened the room can leave it and come back, too";
  manager->StopFightServerByQuonn();
  EXPECT_FALSE(manager->IsFightServerOpen());
  EXPECT_EQ(PvpDefine::NetProtocol, "Rdp") << "rooms of the services are better served by it";
}

TEST(Hosts, AreFoundWhenTheSystemDoesNotKnowThem) {
  using LockstepModule::Internal::ConnectionControl;
  SetLogSink([](LogLevel, std::string_view, std::string_view) {});
  FightServer::FightSvr server;
  ASSERT_TRUE(server.StartFightServer());
  std::string asked;
  const auto before = std::exchange(ConnectionControl::FindAddress, [&](std::string host) {
    asked = host;
    return FinishedTask(std::string("127.0.0.1"));
  });
  const auto control = MakeRef<ConnectionControl>();
  bool isConnected = false;
  control->OnConnected = [&] { isConnected = true; };
  control->ConnectServer("nowhere.invalid:" + std::to_string(server.GetTcpPort()), "", "",
                         LockstepModule::Define::LsConnType::Tcp, 0, 0, 0, 0);
  for (int i = 0; i < 3000 && !isConnected; ++i) {
    MainLoop::Step(0.01);
    control->Update();
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  EXPECT_TRUE(isConnected);
  EXPECT_EQ(asked, "nowhere.invalid");
  ConnectionControl::FindAddress = before;
  SetLogSink({});
}

TEST(Hosts, KnowPrivateAddresses) {
  SetLogSink([](LogLevel, std::string_view, std::string_view) {});
  for (const char* own : {"10.1.2.3", "172.16.0.1", "172.31.255.255", "192.168.0.1"})
    EXPECT_TRUE(FightSvrManager::IsPrivateIPAddress(own)) << own;
  for (const char* other : {"172.15.0.1", "172.32.0.1", "192.169.0.1", "8.8.8.8", "", "host"})
    EXPECT_FALSE(FightSvrManager::IsPrivateIPAddress(other)) << other;
  SetLogSink({});
}

// Whatever address its network has given it, and whatever its own name leads to.
TEST(Hosts, AreFoundWhereverThereIsANetwork) {
  SetLogSink([](LogLevel, std::string_view, std::string_view) {});
  ifaddrs* cards = nullptr;
  ASSERT_EQ(getifaddrs(&cards), 0);
  bool hasNetwork = false;
  for (const ifaddrs* one = cards; one != nullptr; one = one->ifa_next) {
    const bool isIp4 = one->ifa_addr != nullptr && one->ifa_addr->sa_family == AF_INET;
    hasNetwork |= isIp4 && (one->ifa_flags & IFF_UP) != 0 && (one->ifa_flags & IFF_LOOPBACK) == 0;
  }
  freeifaddrs(cards);
  const std::string address = FightSvrManager::GetLocalIpAddr();
  EXPECT_TRUE(!hasNetwork || !address.empty());
  EXPECT_FALSE(address.starts_with("127.")) << address;
  SetLogSink({});
}

}  // namespace
}  // namespace zarn
