/*
 * Drives a FightSvrManager through hosting, joining and leaving by code against relays in this
 * same process, then checks join codes and address lookups by themselves. Join and lounge calls
 * give back tasks, which finish while the test steps the main loop, so a test starts a call, steps
 * until the task is done and then reads the answer. An empty answer means success, and a text such
 * as Join_Closed names the reason for a refusal. What a join or a match has led to is read from
 * PvpDefine::ls_info and other statics, which outlive a test and have to be put back after it.
 */
#include <gtest/gtest.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "LsApi.pb.h"
#include "app/lockstep/host/fight_svr_manager.h"
#include "app/lockstep/host/join_code.h"
#include "app/lockstep/host/known_rooms.h"
#include "engine/bench.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "framework/native/host_files.h"
#include "framework/native/host_info.h"
#include "math/support/pvp_define.h"
#include "net/fight_server/fight_svr.h"
#include "net/lockstep/connection_control.h"
#include "net/rest/rest_manager.h"
#include "net/transport/message_body.h"

namespace zarn {
namespace {

namespace fight = ::orvane::orvservice::fight;

// The engine and one manager, as a hosting program has them. The bench is declared first, so it is
// there before the constructor creates objects and is destroyed after the manager's pointer.
struct Host {
  Bench bench;
  Ptr<FightSvrManager> manager;

  Host() {
    SetLogSink([](LogLevel, std::string_view, std::string_view) {});
    // The process id keeps programs that run at once apart, but all tests of one process share the
    // folder.
    Moxa::Native::HostFolders::writable = std::filesystem::temp_directory_path() / ("host_" + std::to_string(getpid()));
    GameObject::Create("Services")->AddComponent<Moxa::Network::Rest::RestManager>();
    manager = GameObject::Create("Host")->AddComponent<FightSvrManager>();
  }
  ~Host() {
    manager->StopFightServerByQuonn();
    // The room is static: without this the next test would begin with the room and the seat of
    // this one.
    PvpDefine::ls_info->Clear();
    SetLogSink({});
  }

  // Steps the loop until the condition holds. With at most 30,000 turns that sleep a millisecond
  // each, it gives up after half a minute or somewhat more. The condition is asked before the
  // first step, so one that already holds costs no step.
  bool Until(const std::function<bool()>& isDone) {
    for (int i = 0; i < 30'000; ++i) {
      if (isDone()) return true;
      MainLoop::Step(0.001);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
  }
  // Gives the manager's answer, empty when the join went well. After a timeout the unfinished task
  // isn't read; "nothing" stands in for it and equals no answer that a test expects.
  std::string Join(const std::string& code) {
    const Task<std::string> answer = FightSvrManager::JoinByCode(code);
    EXPECT_TRUE(Until([&] { return answer.IsCompleted(); })) << "longer than anybody waits";
    return answer.IsCompleted() ? answer.Result() : "nothing";
  }
};

TEST(Hosts, MakeRoomsForScripts) {
  Host host;
  EXPECT_EQ(host.manager->GetTcpAddr(), "");
  ASSERT_TRUE(host.manager->StartFightServerByQuonn().Result());
  EXPECT_FALSE(host.manager->StartFightServerByQuonn().Result()) << "one is enough";
  fight::ApiCreateFieldPostReq request;
  request.set_specify_fieldid("room");
  request.set_max_lifetime_secs(60);
  for (const char* seat : {"1", "2"}) request.add_fighter_infos()->set_id(seat);
  const std::string bytes = request.SerializeAsString();
  EXPECT_FALSE(host.manager->CreateFightField({bytes.begin(), bytes.end()}).Result().IsNone());
  // The same bytes name the same field id, so the second request gets no room and the first room
  // stays.
  EXPECT_TRUE(host.manager->CreateFightField({bytes.begin(), bytes.end()}).Result().IsNone()) << "there is such a room";
  host.manager->StopFightField("room");
  int frames = 0;
  // This is a wait of fixed length: the count reaches 100 when it is asked for the hundredth time,
  // after 99 steps. The server gets that long to close itself, which it must not do here.
  host.Until([&] { return ++frames == 100; });
  EXPECT_TRUE(host.manager->IsFightServerOpen()) << "who has started it ends it";
}

// One code for all, and each gets a seat of his own.
TEST(Hosts, LetFriendsInByOneCode) {
  Host host;
  // A reference, so it shows each later join. What has to be compared across joins is copied out
  // of it below.
  const PvpRoomInfo& room = *PvpDefine::ls_info;
  const std::string code = host.manager->HostFight("ScenePvp", 3);
  EXPECT_EQ(code.size(), 19u) << code;
  EXPECT_EQ(room.seat, 1u);
  const std::string hostsToken = room.roomToken, name = room.roomID;

  // A blank in front, small letters and a line break at the end do no harm, as when a code is
  // pasted.
  EXPECT_EQ(host.Join(" " + ToLower(code) + "\n"), "");
  EXPECT_EQ(room.seat, 1u) << "with his own code the host comes back to his match";
  EXPECT_EQ(room.roomToken, hostsToken);
  // Without its own code the manager can't tell that it is the host, so the next join asks for a
  // seat like a stranger. The code is kept, because closing the room further down needs the host
  // again.
  const std::string own = std::exchange(host.manager->OwnCode, "");  // as another program
  EXPECT_EQ(host.Join(code), "");
  EXPECT_EQ(room.seat, 2u);
  EXPECT_EQ(room.roomID, name);
  EXPECT_EQ(FightSvrManager::MatchScene, "ScenePvp");
  const std::string token = room.roomToken;
  EXPECT_NE(token, hostsToken);
  // A third join with the code doesn't take seat 3: this visitor is known from the second one.
  EXPECT_EQ(host.Join(code), "");
  EXPECT_EQ(room.seat, 2u) << "it was killed, and knows its seat";

  host.manager->OwnCode = own;
  EXPECT_EQ(host.manager->FriendsCode(), code);
  EXPECT_TRUE(host.manager->HasLounge());
  host.manager->CloseHosted();
  EXPECT_FALSE(host.manager->HasLounge());
  // The server doesn't have to be closed as soon as CloseHosted returns; it may take some steps.
  EXPECT_TRUE(host.Until([&] { return !host.manager->IsFightServerOpen(); })) << "nobody needs its ports any more";
  EXPECT_EQ(host.Join(code), "Join_Closed");
  EXPECT_NE(host.manager->HostFight("ScenePvp", 3), code) << "who knows the old code isn't invited again";
  // Asked again on purpose: the first time no server was open, now there is one with a new room,
  // and the old code must not lead into it.
  EXPECT_EQ(host.Join(code), "Join_Closed");
}

// Other programs may have taken its port while the host's was closed.
TEST(Hosts, KeepTheirCodeWhenTheirPortIsTaken) {
  Host host;
  KnownRooms known;
  known.Load();
  // The process id spreads programs that run at once over 70 ports, 20 to 89 above the first.
  // Process 1234 gets 1234 % 70 = 44, so the port 64 above it.
  known.port = FightServer::FightSvr::tcpPortBegin + 20 + getpid() % 70;  // the first ones may all be taken
  known.Save();
  const std::string code = host.manager->OpenLounge();
  // The port has to be free before the other server can take it.
  host.manager->StopFightServerByQuonn();
  FightServer::FightSvr other;
  // A code holds the relay's address and port as well as the key, so the port to occupy can be
  // read from it.
  other.SetCfgTcpPort(JoinCode::FromText(code)->relay.port);
  ASSERT_TRUE(other.StartFightServer());
  // Though the port belongs to the other server now, the code stays the same, isn't marked as new,
  // and still lets a newcomer in.
  EXPECT_EQ(host.manager->OpenLounge(), code);
  EXPECT_FALSE(host.manager->IsCodeNew);
  host.manager->OwnCode.clear();  // as another program
  EXPECT_EQ(host.Join(code), "");
  EXPECT_EQ(host.manager->LoungeCode(), code);

  host.manager->StopFightServerByQuonn();
  fight::ApiCreateFieldPostReq match;
  match.set_specify_fieldid("of another window");
  match.set_version(FightSvrManager::VersionOfThisProgram());
  // Now the other server has a lounge under the very key of the code, so whoever types it would
  // end up there. That is the case in which the host has to take a new code.
  ASSERT_TRUE(other.OpenLounge(match, std::to_string(JoinCode::FromText(code)->key)));
  EXPECT_NE(host.manager->OpenLounge(), code) << "it leads there";
  EXPECT_TRUE(host.manager->IsCodeNew);
  other.StopFightServer();
}

TEST(Hosts, SayWhyACodeLeadsNowhere) {
  Host host;
  std::string code = host.manager->HostFight("ScenePvpBoss", 2);
  EXPECT_EQ(host.Join("hello"), "Join_WrongCode");
  std::string wrong = code;
  // Puts a 7 there, or an 8 where a 7 stood, so the text differs from the code whatever was drawn.
  wrong[6] = wrong[6] == '7' ? '8' : '7';
  EXPECT_EQ(host.Join(wrong), "Join_WrongCode");
  // The damaged code serves as a version here, since any text that isn't the real one will do. The
  // second swap puts the real version back.
  Moxa::Native::HostInfo::appVersion.swap(wrong);
  EXPECT_EQ(host.Join(code), "Join_OtherVersion");
  Moxa::Native::HostInfo::appVersion.swap(wrong);
  // Changing the address and writing the text anew gives a well-formed code, so the answer comes
  // from the attempt to connect and not from a check of the text.
  JoinCode other = *JoinCode::FromText(code);
  other.relay.address = 0xC6336401;  // where nobody ever is
  const std::string answer = host.Join(other.ToText());
  // It depends on the machine's network which of the two it is.
  EXPECT_TRUE(answer == "Join_NoHost" || answer == "Join_Closed") << answer;
  // None of the failed joins has touched the room that HostFight entered.
  EXPECT_EQ(PvpDefine::ls_info->seat, 1u) << "the own room is still the next one";
}

// The code stays, whatever is played, and so do the seats.
TEST(Hosts, MeetFriendsBetweenMatches) {
  Host host;
  engineRandom.seed(1);
  const std::string code = host.manager->OpenLounge();
  // The task is a temporary of the caller and lives until this call returns, which covers the
  // whole wait.
  const auto hear = [&](const Task<std::string>& answer) {
    EXPECT_TRUE(host.Until([&] { return answer.IsCompleted(); }));
    return answer.Result();
  };
  const auto visit = [&](const std::string& scene, bool begins) { return hear(host.manager->VisitLounge(scene, begins)); };
  EXPECT_EQ(visit("ScenePvp", true), "");
  // The visit itself goes well, but with one seat taken no match is made, so the room stays
  // without a name.
  EXPECT_EQ(PvpDefine::ls_info->roomID, "") << "nobody plays alone";
  {
    const std::string own = std::exchange(host.manager->OwnCode, "");  // as another program
    EXPECT_EQ(host.Join(code), "");
    host.manager->OwnCode = own;
  }
  EXPECT_EQ(host.manager->OpenLounge(), code) << "it is open";
  EXPECT_EQ(hear(host.manager->KeepSeat()), "");
  EXPECT_EQ(NetModule::ReadBody<fight::SeatRsp>(host.manager->LoungeAsSeen()).seats_size(), 2)
      << "who reads a result learns who waits";
  // The same call as before, but now two are seated, so it does begin a match and fills in the
  // room.
  EXPECT_EQ(visit("ScenePvp", true), "");
  EXPECT_EQ(FightSvrManager::MatchScene, "ScenePvp");
  EXPECT_NE(PvpDefine::ls_info->roomID, "");
  host.manager->StopFightServerByQuonn();
  EXPECT_EQ(visit("ScenePvp", false), "Join_Closed");
  EXPECT_EQ(hear(host.manager->KeepSeat()), "Join_Closed");
  // Sets the engine's random numbers back to where they stood when the lounge was first opened.
  engineRandom.seed(1);
  EXPECT_EQ(host.manager->HostFight("ScenePvpBoss", 2), code) << "also after a start anew";
  EXPECT_EQ(PvpDefine::NetProtocol, "Rdp") << "rooms of the services are better served by it";
}

// An answer that comes late leads nobody back.
TEST(Hosts, StayWhereTheyWentLast) {
  Host host;
  FightServer::FightSvr friends;
  ASSERT_TRUE(friends.StartFightServer());
  fight::ApiCreateFieldPostReq match;
  match.set_specify_fieldid("friends");
  match.set_version(FightSvrManager::VersionOfThisProgram());
  ASSERT_TRUE(friends.OpenLounge(match, "7"));
  // Put together by hand, as this server has no manager. The key must be the number that
  // OpenLounge was given as text above.
  const JoinCode code{NetModule::EndPoint::Resolve("127.0.0.1", static_cast<uint16_t>(friends.GetTcpPort())), 7};
  EXPECT_EQ(host.Join(code.ToText()), "");
  EXPECT_EQ(host.manager->LoungeCode(), code.ToText());
  // Not awaited: the loop isn't stepped before the host opens its own lounge, so the visit is
  // still under way when the host moves. Its answer must not set the lounge back to the friends'
  // one.
  const Task<std::string> visit = host.manager->VisitLounge("", false);
  const std::string own = host.manager->OpenLounge();
  EXPECT_TRUE(host.Until([&] { return visit.IsCompleted(); }));
  EXPECT_EQ(host.manager->LoungeCode(), own);
  friends.StopFightServer();
}

TEST(JoinCodes, FindEveryMistake) {
  // The address is one number with its first byte on top: 0xC0 is 192 and 0x2A is 42. The key lies
  // near the upper end of its range, so that the high digits are in use too.
  const JoinCode code{{0xC0A8012A, 19'700}, JoinCode::keys - 12'345};
  const std::string text = code.ToText();
  const auto same = JoinCode::FromText(text);
  ASSERT_TRUE(same);
  EXPECT_EQ(same->relay.ToString(), "192.168.1.42:19700");
  EXPECT_EQ(same->key, code.key);
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '-') continue;
    // When the sign is the one that already stands there, the text is unchanged and has to be
    // read; with any other it has to be refused.
    for (const char sign : std::string("23456789ABCDEFGHJKMNPQRTUVWXY0")) {
      std::string wrong = text;
      wrong[i] = sign;
      EXPECT_EQ(JoinCode::FromText(wrong).has_value(), wrong == text) << wrong;
    }
    // Any two signs change places, not just neighbours. Two equal ones leave the text as it was,
    // so that must still be read.
    for (size_t j = i + 1; j < text.size(); ++j) {
      std::string swapped = text;
      std::swap(swapped[i], swapped[j]);
      if (text[j] != '-') EXPECT_EQ(JoinCode::FromText(swapped).has_value(), swapped == text) << swapped;
    }
  }
  EXPECT_FALSE(JoinCode::FromText(text.substr(1)));
  EXPECT_FALSE(JoinCode::FromText(text + "2"));
  // The least and the greatest address and key: neither zeros in front nor the largest numbers may
  // get lost on the way through the text.
  for (const JoinCode& one : {JoinCode{{0, 19'666}, 0}, JoinCode{{0xFFFFFFFF, 19'765}, JoinCode::keys - 1}}) {
    EXPECT_EQ(JoinCode::FromText(one.ToText())->ToText(), one.ToText());
  }
}

TEST(Hosts, AreFoundWhenTheSystemDoesNotKnowThem) {
  using LockstepModule::Internal::ConnectionControl;
  SetLogSink([](LogLevel, std::string_view, std::string_view) {});
  FightServer::FightSvr server;
  ASSERT_TRUE(server.StartFightServer());
  std::string asked;
  // The lookup is a static that all connections share, and the new one refers to a local of this
  // test. So the old one is kept and put back before the test ends.
  const auto before = std::exchange(ConnectionControl::FindAddress, [&](std::string host) {
    asked = host;
    return FinishedTask(std::string("127.0.0.1"));
  });
  const auto control = MakeRef<ConnectionControl>();
  bool isConnected = false;
  control->OnConnected = [&] { isConnected = true; };
  // Names that end in .invalid are reserved and lead nowhere, so the connection depends on the
  // replaced lookup.
  control->ConnectServer("nowhere.invalid:" + std::to_string(server.GetTcpPort()), "", "",
                         LockstepModule::Define::LsConnType::Tcp, 0, 0, 0, 0);
  // There is no Host here, so the test steps the loop and updates the connection itself. 3000
  // turns of 5 ms give it 15 seconds or more.
  for (int i = 0; i < 3000 && !isConnected; ++i) {
    MainLoop::Step(0.01);
    control->Update();
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  EXPECT_TRUE(isConnected);
  // The lookup is asked for the name alone, without the port.
  EXPECT_EQ(asked, "nowhere.invalid");
  ConnectionControl::FindAddress = before;
  SetLogSink({});
}

TEST(Hosts, KnowPrivateAddresses) {
  SetLogSink([](LogLevel, std::string_view, std::string_view) {});
  // The block that begins with 172 is tested at both edges: 16 and 31 belong to it, 15 and 32
  // don't. An empty text or a name counts as not private.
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
    // An interface may have no address at all, so the pointer is checked before its family is
    // read.
    const bool isIp4 = one->ifa_addr != nullptr && one->ifa_addr->sa_family == AF_INET;
    hasNetwork |= isIp4 && (one->ifa_flags & IFF_UP) != 0 && (one->ifa_flags & IFF_LOOPBACK) == 0;
  }
  freeifaddrs(cards);
  const std::string address = FightSvrManager::GetLocalIpAddr();
  // This binds in one direction: where there is a network, an address must be found; where there
  // is none, an empty answer is fine, and it passes the next check as well.
  EXPECT_TRUE(!hasNetwork || !address.empty());
  EXPECT_FALSE(address.starts_with("127.")) << address;
  SetLogSink({});
}

}  // namespace
}  // namespace zarn
