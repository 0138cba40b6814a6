#include <gmock/gmock.h>

#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_obj.h"
#include "app/lockstep/waiting/lobby_service.h"
#include "app/lockstep/waiting/pvp_wait_logic.h"
#include "app/lockstep/waiting/scene_wait.h"
#include "app/root/scene_manager.h"
#include "app/client/play.h"
#include "config/messages.h"
#include "net/rest/rest_manager.h"
#include "net/services/rest_calls.h"
#include "orvane/orvservice/lobby/lobby.pb.h"
#include "orvane/zarn/client/client.pb.h"
#include "orvane/zarn/public/world/world.pb.h"
#include "service/service.h"

namespace zarn {
namespace {

using Engine::Network::LobbyService;
using Moxa::Network::Rest::RestManager;

// A signed-in player, who enters the room where players wait.
class WaitingRoom : public testing::Test {
 protected:
  TestService service;
  Play play;

  WaitingRoom() {
    play.Tap("Login", "Start");
    play.Reach("SceneLobby");
    const auto world = RestManager::Instance()->GetService("world");
    RestManager::Instance()->GetService("account")->Url = service.Url("/account");
    world->Url = service.Url("/world");
    const auto request = ProtoExtension::FromJson("orvane.orvservice.account.ApiGuestRequest", R"({"guestid": "me"})");
    world->Identity = MakeRef<Moxa::Network::Identity>();
    world->Identity->AccessToken = Reply(Calls::PostAsync(RestManager::Instance()->ResourceAt("account", "guest"), *request))["token"].ToText();
    const Json player = Reply(Calls::GetAsync(RestManager::Instance()->ResourceAt("world", "Auth", true)));
    world->Identity->AccessToken = player["accesstoken"].ToText();
    world->Identity->AccountId = player["userid"].ToText();
    Moxa::Scene::SceneManager::LoadScene("SceneWait");
    play.Reach("SceneWait");
    play.Until([] { return SceneWait::Instance() && SceneWait::Instance()->m_roomState == PvpRoomState::Run; });
  }

  using Calls = Engine::Network::Rest::RestRequestExtension;
  Json Reply(const Task<Moxa::Network::Rest::RestAsyncResult>& call) {
    play.Until([&] { return call.IsCompleted(); });
    return Json::Parse(Engine::Network::Rest::RestResponseExtension::GetText(call.Result().Response));
  }
  static PvpWaitLogic& Room() { return *PvpWaitLogic::Instance(); }
};

TEST_F(WaitingRoom, ShowsWhoComesMovesAndLeaves) {
  ASSERT_TRUE(BattleBase::Cur->PlayerSelf);
  service.Control(R"({"visitor": {"id": "77", "name": "Ada", "hero": 103501, "kind": 1, "pos_x": 2000, "pos_y": 0, "dir": -1}})");
  play.Until([] { return Room().m_playerList.size() == 2 && Room().FindPlayer("77"); });
  play.Until([] { return Room().FindPlayer("77")->LogicActiveState(); });
  const Ptr<PlayerObj> ada = Room().FindPlayer("77");
  EXPECT_NEAR(static_cast<float>(ada->PositionFp().x), 2, 0.01);
  EXPECT_LT(ada->DirFp(), Fp::Zero);
  service.Control(R"({"visitor": {"id": "77", "kind": 2, "cmd": 15, "cmd_x": 1000}})");
  play.Until([&] { return ada->PositionFp().x > Fp(3); });
  service.Control(R"({"visitor": {"id": "77", "leaves": true}})");
  play.Until([] { return Room().m_playerList.size() == 1; });
  EXPECT_FALSE(Room().FindPlayer("77"));
}

TEST_F(WaitingRoom, LeadsBackWhenTheLobbyIsLost) {
  EXPECT_EQ(Room().m_RoomID, 1);
  Room().RequestRoomSwitch(9);
  play.Until([&] { return play.log.find("[lobby] RecvError, roomid: 9, err: RoomNotExist") != std::string::npos; });
  play.TakeErrors();
  Room().QuitRoom(9);
  play.Reach("SceneLobby");
}

TEST(Lobbies, ChooseTheFullestWithRoom) {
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
  EXPECT_EQ(choose({{10, 50}, {40, 50}, {40, 50}, {46, 50}}), 1);
  EXPECT_EQ(choose({{45, 50}}), 0);
  EXPECT_EQ(choose({{UINT32_MAX, 50}, {46, 50}}), -1);
  std::string host;
  int32_t port = 0;
  EXPECT_TRUE(LobbyService::ParseIpPort("a:7", host, port));
  for (const char* wrong : {"a", "a:", "a:b"}) EXPECT_FALSE(LobbyService::ParseIpPort(wrong, host, port)) << wrong;
}

}  // namespace
}  // namespace zarn
