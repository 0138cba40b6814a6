/*
 * Plays the client through the room where players wait for a fight, while a test service takes the
 * other side: Control hands it JSON, and it lets visitors come, friends call and notices arrive.
 * The fixture signs in as a guest and stops in the lobby scene; a test then gathers or accepts an
 * invitation. Little happens at once, so tests wait with Until or Reach for a state before they
 * read it, and take the errors they expect. The last test needs no client and checks how a lobby
 * is chosen and an address is split.
 */
#include <arpa/inet.h>
#include <gmock/gmock.h>

#include "LsApi.pb.h"
#include "app/account/account_play.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_ui_info_board.h"
#include "app/lockstep/driver/lock_step_manager.h"
#include "app/lockstep/host/fight_svr_manager.h"
#include "app/lockstep/host/join_code.h"
#include "app/lockstep/modes/pvp_boss.h"
#include "app/lockstep/waiting/lobby_service.h"
#include "app/lockstep/waiting/pvp_wait_logic.h"
#include "app/lockstep/waiting/scene_wait.h"
#include "engine/ui/graphics/mesh_text.h"
#include "math/support/online_rooms.h"
#include "math/support/pvp_define.h"
#include "net/fight_server/fight_svr.h"
#include "net/lockstep/lockstep_base.h"
#include "orvane/orvservice/lobby/lobby.pb.h"
#include "orvane/zarn/client/client.pb.h"
#include "orvane/zarn/public/world/world.pb.h"

namespace zarn {
namespace {

using Engine::Network::LobbyService;

// A signed-in player, who may go to the room where players wait for a fight.
class WaitingRoom : public Accounts {
 protected:
  TestService& service = services.service;
  std::string me;

  // The channel is chosen before Start is tapped, as the sign-in needs it. The ID is read once the
  // lobby scene is there and kept in me, because GetPlayerID changes later: in a fight of a team
  // it gives the seat, such as "2".
  WaitingRoom() {
    play.Until([] { return Play::IsOpen("Login"); });
    SdkManager::Instance()->SetSelectAuthChannel("guest");
    Tap("Login", "Start");
    play.Reach("SceneLobby");
    me = PvpRoomInfo::GetPlayerID();
  }

  // For tests that want the room ready. One that needs an earlier state runs the script itself and
  // waits for that.
  void Gather() {
    play.Script("require('lib/team').gather()");
    WaitForRoom();
  }
  // The order matters: the scene comes first, its room runs later, and the window is on top last.
  // Instance is checked before its state is read, since it may still be null.
  void WaitForRoom() {
    play.Reach("SceneWait");
    play.Until([] { return SceneWait::Instance() && SceneWait::Instance()->m_roomState == PvpRoomState::Run; });
    play.Until([] { return Play::TopWindow() == "Waiting"; });  // it takes keys only then
  }
  // A friend, who makes calls of the world service
  void Friend(const std::string& calls) {
    // The text of calls goes in as it is, so it must be a JSON array of pairs, each a name and a
    // message. With "[]" there is a friend who calls nothing.
    service.Control(R"({"friend": {"id": "77", "name": "Ada", "calls": )" + calls + "}}");
  }
  // Instance is not checked, so call this only once the room exists.
  static PvpWaitLogic& Room() { return *PvpWaitLogic::Instance(); }
};

TEST_F(WaitingRoom, ShowsWhoComesMovesAndLeaves) {
  Gather();
  ASSERT_TRUE(BattleBase::Cur->PlayerSelf);
  EXPECT_NEAR(static_cast<float>(BattleBase::Cur->PlayerSelf->PositionFp().x), -4, 0.01);  // where the stage says
  // Places come in thousandths: pos_x 2000 is x = 2. A dir of -1 lets her look left, which DirFp
  // shows as less than zero.
  service.Control(
      R"({"visitor": {"id": "77", "name": "<b>Ada", "hero": 103501, "kind": 1, "pos_x": 2000, "pos_y": 0, "dir": -1}})");
  // The list counts this player too, so one visitor makes two.
  play.Until([] { return Room().m_playerList.size() == 2 && Room().FindPlayer("77"); });
  // A space of no width after the "<" keeps the text from being read as a tag, and the name still
  // looks as it was given.
  play.Until([&] { return TextOf("Waiting", "Panel/Names").ends_with("<\u200Bb>Ada"); });  // a name is no markup
  play.Until([] { return Room().FindPlayer("77")->LogicActiveState(); });
  const Ptr<PlayerObj> ada = Room().FindPlayer("77");
  EXPECT_NEAR(static_cast<float>(ada->PositionFp().x), 2, 0.01);
  EXPECT_LT(ada->DirFp(), Fp::Zero);
  service.Control(R"({"visitor": {"id": "77", "kind": 2, "cmd": 15, "cmd_x": 1000}})");
  // She stands at 2, so passing 3 takes a real walk and not just a correction of her place.
  play.Until([&] { return ada->PositionFp().x > Fp(3); });
  service.Control(R"({"visitor": {"id": "77", "leaves": true}})");
  play.Until([] { return Room().m_playerList.size() == 1; });
  EXPECT_FALSE(Room().FindPlayer("77"));
}

TEST_F(WaitingRoom, ThrowsWhoeverStandsOnTheSpring) {
  Gather();
  const Ptr<PlayerObj> self = BattleBase::Cur->PlayerSelf;
  // He is put on the spring without a key being pressed, so only the stage can lift him above 2.
  self->SetPositionFp({4, 0});
  play.Until([&] { return self->PositionFp().y > Fp(2); });
}

TEST_F(WaitingRoom, LeadsToTheOtherRooms) {
  Gather();
  // A visitor in room 3 gives the list a second room. Room2 below names the row, not the room: the
  // second row shows room 3.
  service.Control(R"({"visitor": {"id": "77", "name": "Ada", "hero": 103501, "kind": 1, "room": 3}})");
  Tap("Waiting", "Rooms");
  const auto showsTwo = [&] {
    return Play::IsOpen("Rooms") && TextOf("Rooms", "Panel/List/Rooms/Room2/Label") == "Room 3: 1 of 4 players";
  };
  play.Until(showsTwo);
  EXPECT_EQ(TextOf("Rooms", "Panel/List/Rooms/Room1/Label"), "Room 1: 1 of 4 players");
  Tap("Rooms", "Panel/List/Rooms/Room1");  // where this player is
  // Tapping the room one is in must not start a switch.
  EXPECT_EQ(Room().m_RoomID, 1);
  Tap("Rooms", "Panel/List/Rooms/Room2");
  // Two players here are this one and Ada, so the list is that of the new room and not what was
  // left of the old one.
  play.Until([] { return Room().m_RoomID == 3 && Room().m_playerList.size() == 2; });
  play.Until([] { return Play::TopWindow() == "Waiting"; });
}

// Blows and jumps choose in menus.
TEST_F(WaitingRoom, LetsKeysLeadTheHero) {
  Gather();
  using enum Plexin::KeyCode;
  // A walk, a blow, a jump and another blow: none of them may press a button of the window or open
  // another.
  for (const auto key : {D, J, K, J}) {
    Play::Press(key);
    Play::Step(30);
    EXPECT_EQ(Play::TopWindow(), "Waiting");
  }
  Play::Press(M);
  play.Until([] { return Play::TopWindow() == "Rooms"; });
  // Measured while the list is open, so the steps of the first D don't count. The places are
  // fixed-point numbers and can be compared exactly.
  const Fp x = BattleBase::Cur->PlayerSelf->PositionFp().x;
  Play::Press(D);
  Play::Step(30);
  EXPECT_EQ(BattleBase::Cur->PlayerSelf->PositionFp().x, x) << "a list is open";
  Play::Press(Escape);
  play.Until([] { return Play::TopWindow() == "Waiting"; });
  Play::Press(D);
  play.Until([&] { return BattleBase::Cur->PlayerSelf->PositionFp().x > x; });
}

TEST_F(WaitingRoom, CarriesGreetings) {
  Gather();
  service.Control(
      R"({"visitor": {"id": "77", "name": "Ada", "hero": 101401, "kind": 1, "pos_x": 2000, "pos_y": 0, "dir": -1}})");
  // The board is awaited as well as the player, since said() reads it without a check.
  play.Until([] { return Room().FindPlayer("77") && Room().FindPlayer("77")->UIInfoBoard; });
  // Words in a hidden bubble count as silence, so a greeting that has faded is not taken for a new
  // one.
  const auto said = [](const Ptr<PlayerObj>& player) {
    const Ptr<Transform> bubble = player->UIInfoBoard->transform().Find("Dialog/NodeStatement");
    return bubble->gameObject().activeInHierarchy() ? bubble->Find("TextStatement")->GetComponent<MeshText>()->text() : "";
  };
  EXPECT_EQ(said(BattleBase::Cur->PlayerSelf), "");
  Tap("Waiting", "Greetings/2");
  play.Until([&] { return said(BattleBase::Cur->PlayerSelf) == "Let's go!"; });
  // Another player's greeting comes as a command, and cmd_x tells which words it means.
  service.Control(R"({"visitor": {"id": "77", "kind": 2, "cmd": 1003, "cmd_x": 3000}})");
  play.Until([&] { return said(Room().FindPlayer("77")) == "Thank you"; });
}

TEST_F(WaitingRoom, LeadsBackWhenTheLobbyIsLost) {
  Gather();
  EXPECT_EQ(Room().m_RoomID, 1);
  // No room 9 exists. The refusal must be logged with the number that was asked for, and quitting
  // must still lead back to the lobby.
  Room().RequestRoomSwitch(9);
  play.Until([&] { return play.log.find("[lobby] RecvError, roomid: 9, err: RoomNotExist") != std::string::npos; });
  play.TakeErrors();
  Room().QuitRoom(9);
  play.Reach("SceneLobby");
}

TEST_F(WaitingRoom, TriesTheNextLobbyWhenOneHasNoAddress) {
  // Set before Gather, so that this server is among those to choose from. Its address has no port
  // and is refused; the player must come into room 1 all the same.
  service.Control(R"({"lobby_server": {"id": "lost", "login_urls": {"tcp": "nowhere"}}})");
  Gather();
  EXPECT_EQ(Room().m_RoomID, 1);
  EXPECT_THAT(play.TakeErrors(), testing::HasSubstr("ParseIpPort err, svrAddr=nowhere"));
}

TEST_F(WaitingRoom, StaysLeftWhenTheLobbyAnswersLate) {
  play.Script("require('lib/team').gather()");
  play.Reach("SceneWait");
  // Ready is the state before Run: the room has been asked for, but no answer is in. Gather would
  // wait too long for this test.
  play.Until([] { return SceneWait::Instance() && SceneWait::Instance()->m_roomState == PvpRoomState::Ready; });
  Room().QuitRoom(0);
  // An empty answer is handed over after the player has quit. It must not bring the room back from
  // Exit.
  const ::orvane::orvservice::lobby::RoomFastJoinRes answer;
  SceneWait::Instance()->InitPlayerList(&answer);
  EXPECT_EQ(SceneWait::Instance()->m_roomState, PvpRoomState::Exit);
  play.Reach("SceneLobby");
}

TEST_F(WaitingRoom, ClosesWithTheConnection) {
  Gather();
  // Nobody quits here; the loss of the connection alone must close the room.
  CommunicationManager::Instance()->StopCommunication();
  play.Reach("SceneLobby");
}

// Whose device carries the fight
class Captain : public LockstepModule::LockstepBase {
 public:
  // Takes the seat of fighter 1, which leaves 2 for the player under test. The room and token must
  // be those that OpenLounge gave.
  void Enter(int32_t port, const std::string& room, const std::string& token) {
    LockstepModule::Define::LsLoginParam login;
    login.RoomId = room;
    login.RoomToken = token;
    login.FighterId = "1";
    login.TcpAddr = "127.0.0.1:" + std::to_string(port);
    login.ConnType = LockstepModule::Define::LsConnType::Tcp;
    LoginRoom(login);
  }

 protected:
  // There is no scene to load on this side, so it reports all as loaded at once.
  void OnLogin(const ::orvane::orvservice::fight::FieldInfo&) override { SendLoading(100); }
};

TEST_F(WaitingRoom, LeadsATeamIntoTheFightOfItsCaptain) {
  // The friend makes a team and invites this player, whose Yes in the message leads to the waiting
  // room without Gather.
  Friend(R"([["CreateTeam", {}], ["SendTeamInvite", {"recver": ")" + me + R"("}]])");
  Tap("Message", "Panel/Yes");
  WaitForRoom();

  FightServer::FightSvr server;
  ASSERT_TRUE(server.StartFightServer());
  play.TakeErrors();  // of ports that other programs have
  ::orvane::orvservice::fight::ApiCreateFieldPostReq field;
  field.set_specify_fieldid("room");
  field.set_max_lifetime_secs(60);
  field.set_version(FightSvrManager::VersionOfThisProgram());
  // The 7 given here comes back in the join code below, beside the address and port where the
  // server listens.
  const auto room = server.OpenLounge(field, "7", "ScenePvpBreed", 2);
  ASSERT_TRUE(room);
  Captain captain;
  captain.Enter(server.GetTcpPort(), room->field_id(), room->token());
  const JoinCode code{{INADDR_LOOPBACK, static_cast<uint16_t>(server.GetTcpPort())}, 7};
  Json fields = Json::Object();
  // The data is JSON text inside JSON: a list of pairs of a player's ID and the code meant for
  // him. Write escapes the inner quotes.
  fields.Set("data", "[[\"" + me + "\", \"" + code.ToText() + "\"]]");
  Friend(R"([["SendTeamBroadcast", )" + fields.Write() + "]]");
  play.Reach("ScenePvpBreed");
  // The captain runs in this thread, so each look at the window first gives him 40 more. Without
  // that his login and loading would stand still.
  play.Until([&] { return captain.Update(40), Play::TopWindow() == "Fight"; });
  EXPECT_EQ(PvpRoomInfo::GetPlayerID(), "2");
}

TEST_F(WaitingRoom, LetsTheCaptainBegin) {
  // The team is laid down in the service itself, with this player first and the friend second, so
  // no invitation is needed.
  service.Control(R"({"set": {"teams": {"t": [")" + me + R"(", "77"]}}, "player": {"team": "t"}})");
  Friend("[]");
  PvpDefine::ls_info->seat = 2;  // in a match of friends before
  Gather();
  service.Control(R"({"visitor": {"id": "77", "name": "Ada", "hero": 101401, "kind": 1}})");
  const auto begin = [] { return Moxa::UI::UIManager::Instance()->FindWindow("Waiting")->transform().Find("Begin"); };
  play.Until([&] { return begin()->gameObject().activeSelf(); });
  Tap("Waiting", "Begin");
  play.Reach("ScenePvpBreed");
  // The seat of 2 set above must be gone: who begins is the captain and has seat 1.
  EXPECT_EQ(PvpDefine::ls_info->seat, 1u);
  play.TakeErrors();  // of ports that other programs have
}

// The services carry fights of the arena; the scene follows after a countdown.
TEST_F(WaitingRoom, CountsDownToTheArena) {
  Gather();
  service.Control(
      R"({"push": {"type": "zarn.world.EnterFightNotify", "message": {"fightFieldid": "room", "fieldType": "PVP", "rdpAddr": "127.0.0.1:9"}}})");
  play.Until([] { return Room().FightCount() == 3; });
  play.Reach("ScenePvp");
  EXPECT_EQ(PvpDefine::ls_info->rdpAddr, "127.0.0.1:9");
  play.TakeErrors();  // nobody is there
}

// Wherever the player is, the services' word leads into the fight of a team, and their settings hold there.
TEST_F(WaitingRoom, IsLeftForTheFightOfATeam) {
  // A static value that outlives the test, so it is put back at the end.
  const int32_t before = LockStepManager::NetDelayValueMs;
  const auto follow = [&](int kind, const std::string& scene) {
    // Each kind has its own delay, 71 for kind 1 and 72 for kind 2, so a value left from the fight
    // before can't pass for the new one.
    const int delay = 70 + kind;
    // Doubled braces are Format's way to write one. The kind fills both the room's name and the
    // subtype.
    service.Control(Format(
        R"({{"push": {{"type": "zarn.world.EnterFightNotify", "message": {{"fightFieldid": "room{0}", "subtype": {0}, "rdpAddr": "127.0.0.1:9", "netDelayValueMs": {1}}}}}}})",
        kind, delay));
    play.Reach(scene);
    EXPECT_EQ(PvpDefine::ls_info->roomID, "room" + std::to_string(kind));
    EXPECT_EQ(LockStepManager::NetDelayValueMs, delay);
  };
  Gather();
  follow(1, "ScenePvpBreed");
  ScenePvpBoss::InitFakeSinglePlayerFighterInfo({});  // as who has played alone before
  follow(2, "ScenePvpBoss");
  play.Reach("SceneLobby");  // nobody is there
  follow(1, "ScenePvpBreed");
  LockStepManager::NetDelayValueMs = before;
  play.TakeErrors();
}

TEST(Lobbies, ChooseTheFullestWithRoom) {
  // Takes pairs of a load and its maximum, and gives the index of the chosen server, or -1 if none
  // has room.
  const auto choose = [](std::vector<std::pair<uint32_t, uint32_t>> loads) {
    std::vector<std::shared_ptr<const LobbyService::Server>> servers;
    for (const auto& [load, most] : loads) {
      const auto server = std::make_shared<LobbyService::Server>();
      server->set_load(load);
      server->set_max_load(most);
      servers.push_back(server);
    }
    return LobbyService::Choose(servers);
  };
  // Of the two at 40 the first is taken. The one at 46 is fuller but too near its limit of 50,
  // while 45 is still let in below.
  EXPECT_EQ(choose({{10, 50}, {40, 50}, {40, 50}, {46, 50}}), 1);
  EXPECT_EQ(choose({{45, 50}}), 0);
  // A huge load must not wrap around to a small one when it is reckoned with.
  EXPECT_EQ(choose({{UINT32_MAX, 50}, {46, 50}}), -1);
  std::string host;
  int32_t port = 0;
  EXPECT_TRUE(LobbyService::ParseIpPort("a:7", host, port));
  // No colon, nothing after it, and a port that is no number.
  for (const char* wrong : {"a", "a:", "a:b"}) EXPECT_FALSE(LobbyService::ParseIpPort(wrong, host, port)) << wrong;
}

}  // namespace
}  // namespace zarn
