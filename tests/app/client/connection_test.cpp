/*
 * Tests connections that leave the program: a script talking to an echo server, room codes that
 * outlast a restart, and what a lounge shows of a visitor. The servers and the friend run inside
 * the test and are reached over the loopback address. Each test starts the client, waits in
 * SceneLogin and then drives both sides, polling with play.Until while answers are on their way.
 */
#include <arpa/inet.h>

#include "LsApi.pb.h"
#include "app/client/play.h"
#include "app/lockstep/host/fight_svr_manager.h"
#include "app/lockstep/host/join_code.h"
#include "framework/asset/asset_manager.h"
#include "math/support/online_rooms.h"
#include "math/support/pvp_define.h"
#include "net/fight_server/fight_svr.h"
#include "net/lockstep/seat_request.h"
#include "net/transport/peers.h"

namespace zarn {
namespace {

TEST(Connections, ServeScripts) {
  const NetModule::TcpEcho server;
  Play play;
  Workers::areUsed = true;
  play.Reach("SceneLogin");
  // The events are set before Connect, so none can come too early. The answer is stored in
  // globalThis because a later script reads it.
  play.Script(R"(
    const {Connection, ConnectionParam, ConnectionType, GameNetPack} = CS.NetModule;
    const pack = new GameNetPack();
    pack.msgID = 7;
    pack.body = new Uint8Array([1, 2, 3]).buffer;
    globalThis.connection = new Connection(new ConnectionParam('127.0.0.1', )" +
              std::to_string(server.port) + R"(, ConnectionType.Tcp));
    connection.ConnectedEvent = open => open.SendData(pack);
    connection.RecvMsgEvent = (from, answer) => {
      globalThis.answer = `${answer.msgID}: ${new Uint8Array(answer.body)}`;
      from.Close();
    };
    connection.Connect();
  )");
  // The comma runs Update on each try and then gives back whether the answer is there. Without
  // Update the events would not be handed to the script.
  play.Until([&] { return play.Script<bool>("connection.Update(), !!globalThis.answer"); });
  EXPECT_EQ(play.Script<std::string>("answer"), "7: 1,2,3");
  EXPECT_EQ(play.Script<int>("connection.GetConnectState()"), 3);
}

// Friends keep their codes when the program that gave them is killed, and their programs keep them, too.
TEST(Connections, KeepTheCodesOfRooms) {
  Play play;
  Workers::areUsed = true;
  play.Reach("SceneLogin");
  KnownRooms before;
  before.Load();
  // The number of the process spreads programs over 19700 to 19759; 12345 gives 45 and so 19745.
  // It is saved before the room opens, as hosting reads it from there.
  before.port = 19'700 + getpid() % 60;  // other programs take the first ones
  before.Save();
  const auto open = [] { return FightSvrManager::Instance()->HostFight("ScenePvpBreed", 2); };
  const std::string own = open();
  JoinCode code = *JoinCode::FromText(own);
  EXPECT_EQ(code.relay.port, before.port);
  // Stands for the program of a friend, with a room of its own beside the one hosted above.
  FightServer::FightSvr friends;
  ASSERT_TRUE(friends.StartFightServer());
  ::orvane::orvservice::fight::ApiCreateFieldPostReq room;
  room.set_specify_fieldid("friend");
  room.set_version(FightSvrManager::VersionOfThisProgram());
  // The key is set to 7 while the call is made. With the relay below, the code now names the
  // friend's room and no longer the own one.
  ASSERT_TRUE(friends.OpenLounge(room, std::to_string(code.key = 7), "ScenePvp", 2));
  code.relay = {INADDR_LOOPBACK, static_cast<uint16_t>(friends.GetTcpPort())};
  const Task<std::string> answer = FightSvrManager::JoinByCode(code.ToText());
  play.Until([&] { return answer.IsCompleted(); });
  // An empty text means that joining was not refused.
  EXPECT_EQ(answer.Result(), "");
  play.Stop();
  play.Start();
  play.Reach("SceneLogin");
  // The same call after a restart must give the same text, so both port and key were kept.
  EXPECT_EQ(open(), own);
  EXPECT_EQ(play.Script<std::string>("require('lib/lounge').friendsCode"), code.ToText()) << "and not his own one";
  const auto file = Moxa::Asset::AssetManagerBase::TryGetAccountWritablePath("Rooms");
  EXPECT_EQ(std::filesystem::status(file.value()).permissions(),
            std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
  // This is static and would carry the room over into the next test.
  PvpDefine::ls_info->Clear();
}

// Otherwise one of them could close the room for all.
TEST(Connections, ShowFriendsWhateverTheyTellOfThemselves) {
  Play play;
  Workers::areUsed = true;
  play.Reach("SceneLogin");
  play.Script("lounge = require('lib/lounge'); require('lib/together').takeName('x'.repeat(1e5)); lounge.open()");
  const JoinCode code = *JoinCode::FromText(play.Script<std::string>("lounge.code"));
  ::orvane::orvservice::fight::SeatReq friendly;
  friendly.set_key(std::to_string(code.key));
  friendly.set_version(FightSvrManager::VersionOfThisProgram());
  friendly.set_program("friend");
  // A name that is no text and one of invisible letters both fall back to "Player 2". In the third
  // a zero-width space behind "<" breaks the tag, and the sign that turns the direction of writing
  // is dropped. The raw strings leave the escapes for the JSON reader.
  for (const auto& [told, shown] : {std::pair(R"({"name": {"toString": 1}})", "Player 2"),
                                    {R"({"name": "\u3164\u2800"})", "Player 2"},
                                    {R"({"name": "<b>Bo\u202E"})", "<\u200Bb>Bo"}}) {
    friendly.set_user_data(told);
    ::orvane::orvservice::fight::SeatRsp seat;
    const auto relay = NetModule::EndPoint{INADDR_LOOPBACK, code.relay.port};
    ASSERT_EQ(LockstepModule::AskForSeat(relay, friendly, std::chrono::seconds(5), seat), 0);
    play.Script("refusal = undefined; lounge.visit('ScenePvp', false).then(answer => refusal = answer)");
    play.Until([&] { return play.Script<bool>("refusal !== undefined"); });
    // The refusal is put before the name, so one comparison checks that the visit was allowed and
    // what is shown.
    EXPECT_EQ(play.Script<std::string>("refusal + lounge.state.seats[1].name"), shown);
  }
  play.Script(
      "require('lib/saves').active().set('runOfTeam', {dark: [5, 7]}); refusal = undefined;"
      "lounge.visit('ScenePvpBreed', false).then(answer => refusal = answer)");
  play.Until([&] { return play.Script<bool>("refusal !== undefined"); });
  ::orvane::orvservice::fight::SeatRsp seat;
  // Asks again, because the answer carries what the host tells by now. The two entries of dark
  // arrive as the number 2, not as the list.
  ASSERT_EQ(LockstepModule::AskForSeat({INADDR_LOOPBACK, code.relay.port}, friendly, std::chrono::seconds(5), seat), 0);
  EXPECT_NE(seat.seats(0).user_data().find("\"dark\":2"), std::string::npos) << "they read that the run waits";
  PvpDefine::ls_info->Clear();
}

}  // namespace
}  // namespace zarn
