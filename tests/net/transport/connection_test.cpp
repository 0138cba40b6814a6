#include "net/transport/connection.h"

#include <gtest/gtest.h>

#include <chrono>
#include <random>
#include <thread>

#include "net/transport/peers.h"

namespace zarn::NetModule {
namespace {

using namespace std::chrono_literals;

struct Client {
  Own<Connection> connection;
  std::vector<GameNetPack> received;
  std::vector<ConnectionError> errors;

  Client(uint16_t port, ConnectionType type, std::function<void(ConnectionParam&)> change = {}) {
    ConnectionParam param("127.0.0.1", port, type);
    if (change) change(param);
    connection = MakeOwn<Connection>(param);
    connection->RecvMsgEvent = [this](Ptr<Connection>, const GameNetPack& pack) { received.push_back(pack); };
    connection->ConnectErrorEvent = [this](Ptr<Connection>, ConnectionError error) { errors.push_back(error); };
    connection->Connect();
  }

  bool Until(const std::function<bool()>& done, std::chrono::milliseconds limit = 20s) {
    const auto end = std::chrono::steady_clock::now() + limit;
    while (!done()) {
      if (std::chrono::steady_clock::now() > end) return false;
      connection->Update();
      std::this_thread::sleep_for(1ms);
    }
    return true;
  }
  bool Connects() {
    return Until([this] { return connection->GetConnectState() == ConnectionState::Connected; });
  }
};

std::vector<GameNetPack> RandomMessages(size_t count, size_t largest) {
  std::mt19937 random(11);
  std::vector<GameNetPack> messages(count);
  for (GameNetPack& pack : messages) {
    pack.msgID = static_cast<uint16_t>(100 + random() % 900);
    pack.body.resize(random() % (random() % 50 == 0 ? largest : 60));
    for (uint8_t& byte : pack.body) byte = static_cast<uint8_t>(random());
  }
  return messages;
}

void ExpectEcho(Client& client, const std::vector<GameNetPack>& messages) {
  ASSERT_TRUE(client.Connects());
  for (const GameNetPack& pack : messages) client.connection->SendData(pack);
  ASSERT_TRUE(client.Until([&] { return client.received.size() >= messages.size(); }))
      << client.received.size() << " of " << messages.size();
  ASSERT_EQ(client.received.size(), messages.size());
  for (size_t i = 0; i < messages.size(); ++i) {
    ASSERT_EQ(client.received[i].msgID, messages[i].msgID) << i;
    ASSERT_EQ(client.received[i].body, messages[i].body) << i;
  }
  EXPECT_TRUE(client.errors.empty());
}

TEST(Connection, DeliversOverTcpWholeAndInOrder) {
  TcpEcho server;
  Client client(server.port, ConnectionType::Tcp);
  ExpectEcho(client, RandomMessages(10'000, 20'000));
}

TEST(Connection, DeliversOverRdpDespiteLossReorderAndDuplicates) {
  RdpEcho server;
  BadNetwork network(server.port, 0.1);
  Client client(network.port, ConnectionType::Rdp);
  ExpectEcho(client, RandomMessages(1'000, 6'000));
}

TEST(Connection, DeliversOverKcpDespiteLossReorderAndDuplicates) {
  KcpEcho server;
  BadNetwork network(server.port, 0.1);
  Client client(network.port, ConnectionType::Kcp);
  ExpectEcho(client, RandomMessages(1'000, 6'000));
}

TEST(Connection, FailsToDialAClosedPort) {
  uint16_t port;
  close(Bind(SOCK_DGRAM, port));
  for (ConnectionType type : {ConnectionType::Rdp, ConnectionType::Tcp}) {
    Client client(port, type, [](ConnectionParam& param) { param.ConnectTimeout = 300; });
    EXPECT_TRUE(client.Until([&] { return !client.errors.empty(); }, 2s));
    EXPECT_EQ(client.errors, std::vector{ConnectionError::ConnectFailed});
    EXPECT_THROW(client.connection->Connect(), InvalidOperationError);
  }
}

TEST(Connection, TellsOfMessagesBeforeTheFailureBehindThem) {
  TcpEcho server;
  Client client(server.port, ConnectionType::Tcp);
  ASSERT_TRUE(client.Connects());
  client.connection->SendData({500, {1, 2, 3}});
  std::this_thread::sleep_for(50ms);
  server.dropClient = true;
  client.connection->SendData({501, {}});
  std::this_thread::sleep_for(50ms);
  EXPECT_TRUE(client.Until([&] { return !client.errors.empty(); }));
  ASSERT_EQ(client.received.size(), 1u);
  EXPECT_EQ(client.errors, std::vector{ConnectionError::RecvBroken});
}

TEST(Connection, MeasuresTheRoundTripAndNoticesSilence) {
  TcpEcho server([mute = false](std::vector<uint8_t>& bytes) mutable {
    mute |= bytes.size() > 100;
    if (mute) bytes.clear();
  });
  Client client(server.port, ConnectionType::Tcp, [](ConnectionParam& param) {
    param.HeartTickTime = 20;
    param.HeartTickTimeout = 150;
  });
  ASSERT_TRUE(client.Connects());
  ASSERT_TRUE(client.Until([&] { return client.connection->PingList().size() >= 2; }, 2s));
  EXPECT_GE(client.connection->RTT(), 0);
  client.connection->SendData({9, std::vector<uint8_t>(200)});
  EXPECT_TRUE(client.Until([&] { return client.connection->RTT() == -1; }, 2s));
  EXPECT_TRUE(client.Until([&] { return !client.errors.empty(); }, 2s));
  EXPECT_EQ(client.errors, std::vector{ConnectionError::HeartTimeout});
}

TEST(Connection, MayBeDroppedInsideEachOfItsCallbacks) {
  enum class When { Connected, Message, Error, Refusal };
  for (When when : {When::Connected, When::Message, When::Error, When::Refusal}) {
    TcpEcho server;
    Client client(server.port, ConnectionType::Tcp);
    int calls = 0;
    const auto drop = [&] {
      ++calls;
      client.connection = nullptr;
    };
    if (when == When::Connected) client.connection->ConnectedEvent = [&](auto) { drop(); };
    if (when == When::Message) client.connection->RecvMsgEvent = [&](auto, auto&) { drop(); };
    client.connection->ConnectErrorEvent = [&](auto, auto) { drop(); };
    for (int i = 0; i < 2000 && client.connection; ++i) {
      if (client.connection->GetConnectState() == ConnectionState::Connected) {
        if (when == When::Error) server.dropClient = true;
        client.connection->SendData({5, std::vector<uint8_t>(when == When::Refusal ? Connection::MaxPackSize - 1 : 10)});
      }
      if (client.connection) client.connection->Update();
      std::this_thread::sleep_for(1ms);
    }
    EXPECT_EQ(calls, 1) << static_cast<int>(when);
  }
}

TEST(Connection, NoticesLateFrames) {
  TcpEcho server;
  Client client(server.port, ConnectionType::Tcp, [](ConnectionParam& param) {
    param.CheckFrameDelayCount = 2;
    param.NetDelayValueMs = 20;
  });
  ASSERT_TRUE(client.Connects());
  for (size_t i = 1; i <= 4; ++i) {
    client.connection->SendData({1004, {}});
    ASSERT_TRUE(client.Until([&] { return client.received.size() == i; }));
    std::this_thread::sleep_for(40ms);
  }
  const auto frames = client.connection->FrameList();
  ASSERT_EQ(frames.size(), 4u);
  EXPECT_EQ(frames[0].TimeMsDelay, 0);
  EXPECT_GE(frames[3].TimeMsDelay, 30);
  EXPECT_TRUE(client.connection->NetDelay());
}

}  // namespace
}  // namespace zarn::NetModule
