#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <random>
#include <thread>

#include "engine/bench.h"
#include "engine/core/text.h"
#include "net/rest/curl/curl_easy.h"
#include "net/rest/url.h"
#include "net/stream/connection_strategy.h"
#include "net/stream/network_state.h"
#include "net/stream/stream_connection.h"
#include "net/web_peer.h"

namespace zarn::Moxa::Network::Connection {
namespace {

using testing::HasSubstr;

std::vector<uint8_t> ToBytes(std::string_view text) { return {text.begin(), text.end()}; }

class Streams : public testing::Test {
 protected:
  Bench bench;
  WebPeer& peer = WebPeer::Get();
  const std::string plain = "ws://127.0.0.1:" + std::to_string(peer.port) + "/socket";
  const std::string secure = "wss://localhost:" + std::to_string(peer.securePort) + "/socket";

  Streams() { CurlBind::CurlEasy::s_capath = peer.certificate; }

  // Frames follow each other without a pause; `frame` is how long the game takes them to be.
  template <class Condition> void StepUntil(Condition&& condition, double frame = 0.001) {
    for (int i = 0; i < 20'000 && !condition(); ++i) {
      MainLoop::Step(frame);
      std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
  }
  template <class T> T Wait(const Task<T>& task, double frame = 0.001) {
    StepUntil([&] { return task.IsCompleted(); }, frame);
    return task.Result();
  }
  Ref<WebSocketConnection> Connect(const std::string& url, Ref<Identity> identity = nullptr) {
    const auto connection = MakeRef<WebSocketConnection>(url, identity);
    EXPECT_TRUE(Wait(connection->ConnectAsync()));
    return connection;
  }
  template <class C> std::string Ask(const Ref<C>& connection, std::string_view text) {
    Wait(connection->SendAsync(ToBytes(text)));
    return std::string(AsText(Wait(connection->ReceiveAsync())));
  }
};

TEST_F(Streams, CarryWholeMessages) {
  const auto identity = MakeRef<Identity>();
  identity->AccessToken = "abc";
  for (const std::string& url : {plain, secure}) {
    const auto connection = Connect(url, identity);
    EXPECT_EQ(Ask(connection, "token"), "Bearer abc");
    for (const size_t size : {1, 125, 126, 65'535, 65'536, 3'000'000}) {
      const std::string text(size, 'a');
      EXPECT_EQ(Ask(connection, text), text);
    }
    EXPECT_EQ(Ask(connection, "parts"), "one two three");
    EXPECT_EQ(Ask(connection, "ping"), "pinged");
    EXPECT_EQ(Ask(connection, "close"), "");
    EXPECT_FALSE(connection->Connected());
    const double before = FrameTime::RealTime();
    EXPECT_TRUE(Wait(connection->ReceiveAsync()).empty());
    EXPECT_NEAR(FrameTime::RealTime() - before, 0.1, 0.01);
  }
  EXPECT_EQ(Ask(Connect(plain), "token"), "none");
}

// Everything may come at once.
TEST_F(Streams, DeliverWhatTheServerSaysBeforeItCloses) {
  const auto connection = Connect(plain);
  Wait(connection->SendAsync(ToBytes("close one two")));
  std::this_thread::sleep_for(std::chrono::milliseconds(100));
  for (const char* text : {"one", "two", ""}) {
    EXPECT_TRUE(connection->Connected());
    EXPECT_EQ(AsText(Wait(connection->ReceiveAsync())), text);
  }
  EXPECT_FALSE(connection->Connected());
}

TEST_F(Streams, FailWithTheirServer) {
  const auto closed = Connect(plain);
  Wait(closed->SendAsync(ToBytes("close")));
  EXPECT_THROW(
      for (int i = 0; i < 5000; ++i) {
        Wait(closed->SendAsync(ToBytes("unheard")));
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
      },
      IoError)
      << "what was lost must not pass for sent";

  const auto connection = Connect(plain);
  EXPECT_THROW(Ask(connection, "abort"), IoError);
  EXPECT_EQ(connection->Status(), Status::Recovering);
  EXPECT_TRUE(Wait(connection->ConnectAsync()));
  EXPECT_THROW(Ask(connection, "endless 9000000000000"), IoError) << "nobody may fill the memory";
  EXPECT_EQ(connection->Status(), Status::Recovering);
  connection->Close();
  EXPECT_EQ(connection->Status(), Status::None);

  const auto noSocket = MakeRef<WebSocketConnection>("ws://127.0.0.1:" + std::to_string(peer.port) + "/echo", nullptr);
  EXPECT_THROW(Wait(noSocket->ConnectAsync()), IoError);
  EXPECT_EQ(noSocket->Status(), Status::Recovering);
}

TEST_F(Streams, BeginWithAServerThatAgrees) {
  const std::string status = "HTTP/1.1 101 Switching\r\n", upgrade = "Upgrade: WebSocket\r\n",
                    connection = "Connection: keep-alive, upgrade\r\n", key = "Sec-WebSocket-Accept: ACCEPT\r\n";
  const auto open = [&](const std::string& reply) {
    return MakeRef<WebSocketConnection>(
        "ws://127.0.0.1:" + std::to_string(peer.port) + "/raw?reply=" + EscapeQueryPart(reply), nullptr);
  };
  const std::string hints = "HTTP/1.1 103 Early Hints\r\nLink: x\r\n\r\n", message = "\xC2\x82\1a";
  const std::string restart = "\xC2\x88\2\3\xC3\xB4", normal = "\xC2\x88\2\3\xC3\xA8", silent("\xC2\x88\0", 3);
  for (const std::string& end : {restart, normal, silent}) {
    const auto socket = open(hints + status + upgrade + connection + key + "\r\n" + message + end);
    EXPECT_TRUE(Wait(socket->ConnectAsync()));
    EXPECT_EQ(AsText(Wait(socket->ReceiveAsync())), "a");
    EXPECT_EQ(AsText(Wait(socket->ReceiveAsync())), "") << "a plain end";
  }
  for (const std::string& refused : {
           "HTTP/1.1 1011 Switching\r\n" + upgrade + connection + key,
           status + connection + key,
           status + "Upgrade: h2c\r\n" + connection + key,
           status + upgrade + "Connection: close\r\n" + key,
           status + upgrade + connection + "Sec-WebSocket-Accept: x\r\n",
           status + upgrade + connection + key + "Sec-WebSocket-Extensions: permessage-deflate\r\n",
           status + upgrade + connection + key + "Sec-WebSocket-Protocol: chat\r\n",
       }) {
    EXPECT_THROW(Wait(open(refused + "\r\n")->ConnectAsync()), IoError) << refused;
  }
}

TEST_F(Streams, TrustCertificatesOfTheNamedHostOnly) {
  const std::string port = std::to_string(peer.securePort);
  const auto known = MakeRef<TcpConnection>("tls://localhost:" + port);
  EXPECT_TRUE(Wait(known->ConnectAsync()));
  EXPECT_TRUE(known->Connected());
  EXPECT_THROW(Wait(known->SendAsync(ToBytes("a"))), NotImplementedError);
  const auto otherName = MakeRef<TcpConnection>("tls://127.0.0.1:" + port);
  EXPECT_THROW(Wait(otherName->ConnectAsync()), IoError);
  EXPECT_EQ(otherName->Status(), Status::Recovering);
  CurlBind::CurlEasy::s_capath = "";
  EXPECT_THROW(Wait(MakeRef<WebSocketConnection>(secure, nullptr)->ConnectAsync()), IoError)
      << "signed by nobody that is known";
  EXPECT_THROW(MakeRef<TcpConnection>(plain), ArgumentError);
}

TEST_F(Streams, NeedANetworkBeyondThisMachineOnly) {
  const auto before = std::exchange(hasNetwork, [] { return false; });
  EXPECT_TRUE(Connect(plain)->Connected());
  const auto far = MakeRef<WebSocketConnection>("wss://example.com/", nullptr);
  try {
    Wait(far->ConnectAsync());
    ADD_FAILURE() << "it can't be reached";
  } catch (const IoError& error) {
    EXPECT_STREQ(error.what(), "network unavailable.");
  }
  EXPECT_EQ(far->Status(), Status::Recovering);
  hasNetwork = before;
}

TEST_F(Streams, TellNobodyOnTheWayATokenAndSaySo) {
  const auto strategy = MakeRef<ConnectionStrategy>();
  strategy->Identity = MakeRef<Identity>();
  strategy->Identity->AccessToken = "abc";
  EXPECT_FALSE(Wait(strategy->ConnectAsync("ws://192.0.2.1/")));
  EXPECT_THAT(bench.TakeErrors(),
              HasSubstr("ws://192.0.2.1/\nArgumentError: With a token, an address must begin with wss."));
}

TEST_F(Streams, CanBeCancelled) {
  const auto connection = MakeRef<WebSocketConnection>(plain, nullptr);
  CancellationSource source;
  const Task<bool> attempt = connection->ConnectAsync(source.Token());
  connection->Close();
  EXPECT_EQ(connection->Status(), Status::Connecting);
  EXPECT_FALSE(Wait(connection->ConnectAsync()));
  EXPECT_EQ(bench.TakeErrors(), "Close the previous websocket connection first.\n");
  source.Cancel();
  EXPECT_FALSE(Wait(attempt));
  EXPECT_EQ(connection->Status(), Status::None);
}

// It takes the connection, and then says nothing.
TEST_F(Streams, DontWaitForASilentServerForever) {
  const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
  socklen_t size = sizeof address;
  ASSERT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&address), size), 0);
  ASSERT_EQ(listen(listener, 5), 0);
  getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
  const std::string place = "127.0.0.1:" + std::to_string(ntohs(address.sin_port));
  const Ref<StreamConnection> connections[] = {MakeRef<WebSocketConnection>("ws://" + place, nullptr),
                                               MakeRef<TcpConnection>("tls://" + place)};
  for (const Ref<StreamConnection>& connection : connections) {
    const double before = FrameTime::RealTime();
    EXPECT_THROW(Wait(connection->ConnectAsync(), 0.1), IoError);
    EXPECT_LT(FrameTime::RealTime() - before, 20);
    EXPECT_EQ(connection->Status(), Status::Recovering);
  }
  close(listener);
}

std::string NumberedMessage(size_t number) {
  return std::to_string(number) + " " + std::string(number * 7919 % 5000, static_cast<char>('a' + number % 26));
}
Task<> SendNumbered(Ref<WebSocketConnection> connection, size_t count, CancellationToken token) {
  for (size_t i = 0; i < count; ++i) co_await connection->SendAsync(ToBytes(NumberedMessage(i)), token);
}
Task<> ReceiveAll(Ref<WebSocketConnection> connection, std::shared_ptr<std::vector<std::string>> into,
                  CancellationToken token) {
  while (connection->Connected()) into->emplace_back(AsText(co_await connection->ReceiveAsync(token)));
}
Task<> Quietly(Task<> task) {
  try {
    co_await task;
  } catch (const IoError&) {
  }
}

// Owners close, cancel or drop their connection at any moment, servers hang up.
TEST_F(Streams, DeliverUpToTheirEnd) {
  enum class End { None, Close, Cancel, Drop, ServerGone };
  std::mt19937 random(6);
  size_t sent = 0, arrived = 0;
  while (sent < 10'000) {
    const auto end = static_cast<End>(random() % 5);
    const size_t count = 1 + random() % 400, endAt = end == End::None ? count : random() % count;
    Ref<WebSocketConnection> connection = Connect(plain);
    const auto received = std::make_shared<std::vector<std::string>>();
    CancellationSource source;
    const Task<> receiving = Quietly(ReceiveAll(connection, received, source.Token()));
    const Task<> sending = Quietly(SendNumbered(connection, count, source.Token()));
    StepUntil([&] { return received->size() >= endAt; });
    ASSERT_GE(received->size(), endAt);
    switch (end) {
      case End::ServerGone: Quietly(connection->SendAsync(ToBytes("abort"))).Forget(); break;
      case End::Cancel: source.Cancel(); break;
      case End::Drop: connection->Dispose(), connection = nullptr; break;
      default: connection->Close();
    }
    StepUntil([&] { return receiving.IsCompleted() && sending.IsCompleted(); });
    ASSERT_TRUE(receiving.IsCompleted() && sending.IsCompleted()) << static_cast<int>(end);
    if (!received->empty() && received->back().empty()) received->pop_back();  // tells of the end
    ASSERT_LE(received->size(), count);
    for (size_t i = 0; i < received->size(); ++i) ASSERT_EQ((*received)[i], NumberedMessage(i));
    sent += count;
    arrived += received->size();
  }
  EXPECT_GT(arrived, sent / 3);
}

class Strategies : public Streams {
 protected:
  Ref<ConnectionStrategy> strategy = MakeRef<ConnectionStrategy>();

  Strategies() {
    strategy->OnConnected.Add([](auto) { Bench::Note("connected"); });
    strategy->OnRecovering.Add([](auto) { Bench::Note("recovering"); });
    strategy->OnRecovered.Add([](auto) { Bench::Note("recovered"); });
    strategy->OnDisconnected.Add([](auto) { Bench::Note("disconnected"); });
  }
  ~Strategies() override { strategy->Dispose(); }
};

TEST_F(Strategies, ComeBackAfterAFailure) {
  EXPECT_TRUE(Wait(strategy->ConnectAsync(plain)));
  EXPECT_FALSE(Wait(strategy->ConnectAsync(plain)));
  EXPECT_EQ(bench.TakeErrors(), "Close the previous connection first.\n");
  EXPECT_EQ(Ask(strategy, "hello"), "hello");
  EXPECT_THROW(Ask(strategy, "abort"), IoError);
  EXPECT_EQ(Bench::TakeNotes(), "connected recovering");
  StepUntil([&] { return strategy->Connection()->Connected(); });
  EXPECT_EQ(Ask(strategy, "again"), "again");
  EXPECT_EQ(Bench::TakeNotes(), "recovered");
  EXPECT_EQ(Ask(strategy, "close"), "") << "the server says goodbye";
  StepUntil([&] { return strategy->Connection()->Connected(); });
  EXPECT_EQ(Ask(strategy, "once more"), "once more");
  EXPECT_EQ(Bench::TakeNotes(), "recovering recovered");
  const auto waiting = strategy->ReceiveAsync();
  strategy->Close();
  EXPECT_TRUE(Wait(waiting).empty()) << "ends quietly";
  EXPECT_TRUE(Wait(strategy->ConnectAsync(plain)));
  EXPECT_EQ(Bench::TakeNotes(), "connected");
}

TEST_F(Strategies, GiveUpAfterGrowingWaits) {
  const double start = FrameTime::RealTime();
  EXPECT_FALSE(Wait(strategy->ConnectAsync("ws://127.0.0.1:1/"), 0.05));
  EXPECT_NEAR(FrameTime::RealTime() - start, 15, 1.5);
  EXPECT_EQ(Bench::TakeNotes(), "disconnected");

  const auto attempt = strategy->ConnectAsync("ws://127.0.0.1:1/");
  for (int i = 0; i < 100; ++i) MainLoop::Step(0.02);
  strategy->Close();
  EXPECT_FALSE(Wait(attempt));
  strategy->MaxRetryCount = 0;
  EXPECT_FALSE(Wait(strategy->ConnectAsync("tcp://127.0.0.1:1")));
  EXPECT_EQ(Bench::TakeNotes(), "disconnected") << "and nothing for the one that was closed";

  EXPECT_FALSE(Wait(strategy->ConnectAsync("udp://a")));
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("Failed to parse url udp://a\nArgumentError: Unsupported url scheme udp"));
}

TEST_F(Strategies, GiveUpOnAServerThatHangsUpAtOnce) {
  Wait(strategy->ConnectAsync(plain));
  const double start = FrameTime::RealTime();
  for (int time = 0; time < strategy->MaxRetryCount; ++time) {
    EXPECT_EQ(Ask(strategy, "close"), "");
    StepUntil([&] { return strategy->Connection()->Connected(); });
    EXPECT_EQ(Bench::TakeNotes(), time == 0 ? "connected recovering recovered" : "recovering recovered");
  }
  EXPECT_GE(FrameTime::RealTime() - start, 15);
  EXPECT_EQ(Ask(strategy, "close"), "");
  EXPECT_EQ(Bench::TakeNotes(), "recovering disconnected");
}

TEST_F(Strategies, HaveNewPatienceOnceAConnectionHasLasted) {
  strategy->MaxRetryCount = 1;
  Wait(strategy->ConnectAsync(plain));
  for (int time = 0; time < 2; ++time) {
    EXPECT_EQ(Ask(strategy, "close"), "");
    StepUntil([&] { return strategy->Connection()->Connected(); });
    for (int i = 0; i < 60; ++i) MainLoop::Step(0.1);
  }
  EXPECT_EQ(Bench::TakeNotes(), "connected recovering recovered recovering recovered");
}

// A failed send and a failed receive both begin to reconnect; the second finds the work done.
TEST_F(Strategies, RecoverOnceWhenBothWaysFail) {
  Wait(strategy->ConnectAsync(plain));
  const auto receiving = strategy->ReceiveAsync();
  Wait(strategy->SendAsync(ToBytes("abort")));
  EXPECT_THROW(Wait(receiving), IoError);
  Wait(strategy->SendAsync(ToBytes("lost")));
  StepUntil([&] { return strategy->Connection()->Connected(); });
  for (int i = 0; i < 300; ++i) MainLoop::Step(0.01);
  EXPECT_EQ(Bench::TakeNotes(), "connected recovering recovered");
}

}  // namespace
}  // namespace zarn::Moxa::Network::Connection
