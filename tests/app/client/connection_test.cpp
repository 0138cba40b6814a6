#include "app/client/play.h"
#include "net/transport/peers.h"

namespace zarn {
namespace {

TEST(Connections, ServeScripts) {
  const NetModule::TcpEcho server;
  Play play;
  play.Reach("SceneLogin");
  play.Script(R"(
    const {Connection, ConnectionParam, ConnectionType, GameNetPack} = CS.NetModule;
    const pack = new GameNetPack();
    pack.msgID = 7;
    pack.body = new Uint8Array([1, 2, 3]).buffer;
    globalThis.connection = new Connection(new ConnectionParam('127.0.0.1', )" + std::to_string(server.port) + R"(, ConnectionType.Tcp));
    connection.ConnectedEvent = open => open.SendData(pack);
    connection.RecvMsgEvent = (from, answer) => {
      globalThis.answer = `${answer.msgID}: ${new Uint8Array(answer.body)}`;
      from.Close();
    };
    connection.Connect();
  )");
  play.Until([&] { return play.Script<bool>("connection.Update(), !!globalThis.answer"); });
  EXPECT_EQ(play.Script<std::string>("answer"), "7: 1,2,3");
  EXPECT_EQ(play.Script<int>("connection.GetConnectState()"), 3);
}

}  // namespace
}  // namespace zarn
