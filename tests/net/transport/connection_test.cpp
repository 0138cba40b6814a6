/*
 * Runs real connections against echo servers on the local machine and checks what their owner is
 * told. Client records messages and errors from the callbacks, and its Until loop drives the
 * connection by calling Update until a condition holds or time runs out. On top of that,
 * ExpectEcho sends a random list and compares what comes back, over TCP, RDP and KCP. The other
 * tests break something on purpose: the server, the dial, the heartbeat, the limit on descriptors,
 * or the connection itself from inside a callback.
 */
#include "net/transport/connection.h"

#include <gtest/gtest.h>

#include <sys/resource.h>

#include <chrono>
#include <filesystem>
#include <future>
#include <random>
#include <thread>

#include "engine/core/log.h"
#include "net/transport/peers.h"
#include "net/transport/socket.h"

namespace zarn::NetModule {
namespace {

using namespace std::chrono_literals;

// The callbacks capture this, so a Client must stay where it was built while its connection lives.
// They are set before Connect, so that no early event is missed, and they fill the vectors without
// a lock, which relies on their running on the thread that calls Update.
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

  // The condition is tested before the first Update, so one that already holds costs no waiting. A
  // condition that returns false must leave the connection in place, because Update is called on
  // it right after.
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

TEST(Socket, GivesUpAtOnceWhenItsDeadlineHasPassed) {
  Socket socket(Socket::Kind::Udp);
  std::promise<void> answered;
  // Without this thread a Receive that ignores its deadline would hang the test for good. After
  // five seconds Stop breaks the wait, and the expectation of no exception fails instead.
  std::thread patience([&, answer = answered.get_future()] {
    if (answer.wait_for(5s) == std::future_status::timeout) socket.Stop();  // which it would tell of
  });
  uint8_t buffer[8];
  EXPECT_NO_THROW(EXPECT_FALSE(socket.Receive(buffer, std::chrono::steady_clock::now() - 1s)));
  // Lets the helper thread end at once; otherwise join would wait out its five seconds.
  answered.set_value();
  patience.join();
}

std::vector<GameNetPack> RandomMessages(size_t count, size_t largest, uint32_t seed = 11) {
  std::mt19937 random(seed);
  std::vector<GameNetPack> messages(count);
  for (GameNetPack& pack : messages) {
    pack.msgID = static_cast<uint16_t>(100 + random() % 900);
    // About one body in fifty may reach largest - 1 bytes, the others have 0 to 59. Empty bodies
    // therefore occur too, and largest must not be zero, as it serves as a divisor.
    pack.body.resize(random() % (random() % 50 == 0 ? largest : 60));
    for (uint8_t& byte : pack.body) byte = static_cast<uint8_t>(random());
  }
  return messages;
}

void ExpectEcho(Client& client, const std::vector<GameNetPack>& messages) {
  ASSERT_TRUE(client.Connects());
  for (const GameNetPack& pack : messages) client.connection->SendData(pack);
  // Waiting for at least the expected number also ends when there are too many, so a duplicate
  // shows up in the exact comparison below and not as a timeout.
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
  const NetStatistics& statistics = client.connection->Statistics();
  EXPECT_EQ(statistics._receivePackets, 10'000);
  EXPECT_EQ(statistics._sendPackets, 10'000);
  EXPECT_EQ(statistics._receive, statistics._send);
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

TEST(Connection, TellsWhatTravelsOverRdp) {
  using RDP::RdpLog;
  std::mutex mutex;
  std::string log;
  // The sink writes to locals of this test, and lines may come from several threads, hence the
  // lock. The inner block destroys client and server before the old sink returns, so their last
  // lines still find log and mutex alive.
  const LogSink before = SetLogSink([&](LogLevel, std::string_view, std::string_view line) {
    const std::lock_guard lock(mutex);
    log += line;
  });
  bool* const switches[] = {&RdpLog::ConnectLog, &RdpLog::BufLog, &RdpLog::PackLog,  &RdpLog::PackTypeLog,
                            &RdpLog::SeqLog,     &RdpLog::AckLog, &RdpLog::QueueLog, &RdpLog::SendErrLog};
  for (bool* on : switches) *on = true;
  {
    RdpEcho server;
    Client client(server.port, ConnectionType::Rdp);
    // The ID goes out as the bytes 1 and 2 and the body as 3, which is why the log must show
    // binLen=3 and data=1,2,3.
    ExpectEcho(client, {{0x0102, {3}}});
  }
  for (bool* on : switches) *on = false;
  SetLogSink(before);
  for (const char* line : {"[Conn] send RDP dial buffer.", "[Buf] writeOne. binLen=3. data=1,2,3,",
                           "[Pack] WriteTo size=3, buffer.len=3, Seq=0", "[PackType] Write PacketKind=",
                           "[Seq] Send Pack: [0]", "[ACK] Send ack=1, ackBits=0", "[Que] (send) Write queue load.Seq=0"}) {
    EXPECT_NE(log.find(line), log.npos) << line;
  }
}

std::unique_ptr<Peer> MakeEcho(ConnectionType type) {
  if (type == ConnectionType::Rdp) return std::make_unique<RdpEcho>();
  if (type == ConnectionType::Kcp) return std::make_unique<KcpEcho>();
  return std::make_unique<TcpEcho>();
}

ptrdiff_t CountThreads() {
  // Linux keeps one entry in this directory for each thread of the process.
  return std::distance(std::filesystem::directory_iterator("/proc/self/task"), std::filesystem::directory_iterator());
}

// Owners close or drop their connection at any moment, servers go away. Until then everything arrives, whole,
// in order and without gaps.
TEST(Connection, DeliversUpToItsEnd) {
  enum class End { None, Close, Drop, DropInside, ServerGone };
  const ptrdiff_t threads = CountThreads();
  std::mt19937 random(5);
  size_t sent = 0, arrived = 0;
  for (uint32_t round = 0; sent < 10'000; ++round) {
    // The values 1, 2 and 3 take turns by round, while the way a round ends is drawn at random.
    const auto type = static_cast<ConnectionType>(1 + round % 3);
    const auto end = static_cast<End>(random() % 5);
    std::unique_ptr<Peer> server = MakeEcho(type);
    Client client(server->port, type);
    ASSERT_TRUE(client.Connects());
    const std::vector<GameNetPack> messages = RandomMessages(1 + random() % 400, 20'000, round);
    // Except for None, the end comes at 0 to size - 1 received messages. DropInside acts on the
    // message after that many, which therefore exists: with endAt 0 the first message drops the
    // connection.
    const size_t endAt = end == End::None ? messages.size() : random() % messages.size();
    if (end == End::DropInside) {
      client.connection->RecvMsgEvent = [&](auto, const GameNetPack& pack) {
        client.received.push_back(pack);
        if (client.received.size() > endAt) client.connection = nullptr;
      };
    }
    size_t given = 0;
    // Serves as the condition for Until but also does the sending, up to 19 messages a call, so
    // that sending and receiving overlap and the end can fall in the middle of both.
    const auto step = [&] {
      for (size_t burst = random() % 20; burst > 0 && given < messages.size(); --burst) {
        client.connection->SendData(messages[given++]);
      }
      return client.received.size() >= endAt || !client.errors.empty();
    };
    if (end == End::DropInside) {
      // Until can't be used here: after an Update that dropped the connection it would call step
      // again, which sends through the null pointer. This loop looks at the connection before
      // every round.
      for (int i = 0; i < 20'000 && client.connection; ++i) {
        step();
        client.connection->Update();
        std::this_thread::sleep_for(100us);
      }
      ASSERT_FALSE(client.connection);
    } else {
      ASSERT_TRUE(client.Until(step)) << client.received.size() << " of " << endAt;
    }
    if (end == End::Close) client.connection->Close();
    if (end == End::Drop) client.connection = nullptr;
    if (end == End::ServerGone) {
      server = nullptr;
      ASSERT_TRUE(client.Until([&] {
        if (client.errors.empty()) client.connection->SendData({5, {}});  // datagrams tell only the next sender
        return !client.errors.empty();
      }));
    }
    // The comparison turns into 1 or 0: exactly one error when the server went away, none when the
    // owner ended things or nothing happened.
    EXPECT_EQ(client.errors.size(), end == End::ServerGone) << round;
    // Nothing may arrive that wasn't sent; it also keeps the index into messages within range
    // below.
    ASSERT_LE(client.received.size(), given);
    for (size_t i = 0; i < client.received.size(); ++i) {
      ASSERT_EQ(client.received[i].msgID, messages[i].msgID) << i << " in round " << round;
      ASSERT_EQ(client.received[i].body, messages[i].body) << i << " in round " << round;
    }
    sent += given;
    arrived += client.received.size();
  }
  // Rounds cut short lose messages by design. If nearly all were lost, the comparisons above would
  // have proved little.
  EXPECT_GT(arrived, sent / 3);
  // Client and server of each round are gone by now, so a higher number means that a dropped
  // connection left a thread running.
  EXPECT_EQ(CountThreads(), threads);
}

// Nothing listens there, or something that doesn't answer.
TEST(Connection, FailsToDialInTime) {
  uint16_t closed, silent;
  // Binding and closing yields a port number that was free a moment ago. The second socket stays
  // bound but is not read, so a dial to it gets no answer and no refusal.
  close(Bind(SOCK_DGRAM, closed));
  const int listener = Bind(SOCK_DGRAM, silent);
  const struct {
    uint16_t port;
    ConnectionType type;
    int32_t limit;
  } dials[] = {
      {closed, ConnectionType::Rdp, 15'000}, {closed, ConnectionType::Tcp, 15'000}, {silent, ConnectionType::Rdp, 300}};
  for (const auto& [port, type, limit] : dials) {
    Client client(port, type, [&](ConnectionParam& param) { param.ConnectTimeout = limit; });
    // Five seconds is well under the 15,000 ms limit of the closed ports, so those must fail by
    // being refused. Only the silent port has to run into its own limit of 300 ms.
    EXPECT_TRUE(client.Until([&] { return !client.errors.empty(); }, 5s));
    EXPECT_EQ(client.errors, std::vector{ConnectionError::ConnectFailed});
    EXPECT_THROW(client.connection->Connect(), InvalidOperationError);
  }
  close(listener);
}

TEST(Connection, TellsThatTheSystemHasNoSocketLeft) {
  rlimit before, none;
  getrlimit(RLIMIT_NOFILE, &before);
  none = before;
  // Only the soft limit is lowered, since a process may raise that again up to the hard one. It
  // holds for the whole process, so it covers just the call to Connect.
  none.rlim_cur = 0;
  const auto connection = MakeOwn<Connection>(ConnectionParam("127.0.0.1", 1, ConnectionType::Tcp));
  std::vector<ConnectionError> errors;
  connection->ConnectErrorEvent = [&](auto, ConnectionError error) { errors.push_back(error); };
  setrlimit(RLIMIT_NOFILE, &none);
  connection->Connect();
  setrlimit(RLIMIT_NOFILE, &before);
  connection->Update();
  EXPECT_EQ(errors, std::vector{ConnectionError::ConnectFailed});
}

TEST(Connection, TellsOfMessagesBeforeTheFailureBehindThem) {
  TcpEcho server;
  Client client(server.port, ConnectionType::Tcp);
  ASSERT_TRUE(client.Connects());
  client.connection->SendData({500, {1, 2, 3}});
  server.WaitForAnswer();
  server.dropClient = true;
  client.connection->SendData({501, {}});
  // No Update runs meanwhile, so the answer and the broken connection are both waiting when Until
  // starts. The message must still be handed over, though the failure is already known.
  std::this_thread::sleep_for(50ms);
  EXPECT_TRUE(client.Until([&] { return !client.errors.empty(); }));
  ASSERT_EQ(client.received.size(), 1u);
  EXPECT_EQ(client.errors, std::vector{ConnectionError::RecvBroken});
}

TEST(Connection, TellsNothingOnceItIsDropped) {
  TcpEcho server;
  Client client(server.port, ConnectionType::Tcp);
  ASSERT_TRUE(client.Connects());
  client.connection->RecvMsgEvent = [&](auto, auto&) { client.connection = nullptr; };
  client.connection->SendData({500, {1}});
  server.WaitForAnswer();
  server.dropClient = true;
  client.connection->SendData({501, {}});
  std::this_thread::sleep_for(50ms);
  EXPECT_TRUE(client.Until([&] { return !client.connection; }));  // at once, when both the answer and the failure are there
  EXPECT_TRUE(client.errors.empty());
}

TEST(Connection, MeasuresTheRoundTripAndNoticesSilence) {
  // Once a chunk above 100 bytes arrives, mute stays set and every later answer is emptied.
  // Heartbeats are echoed until the 200-byte message below silences the server, with the TCP
  // connection itself still open.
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

// It takes nothing any more, so that neither messages nor heartbeats leave.
TEST(Connection, NoticesAServerThatHangs) {
  uint16_t port;
  const int listener = Bind(SOCK_STREAM, port);
  // Nobody calls accept, but the kernel completes the handshake for a listening socket, so the
  // client counts as connected. The 14 MB sent below are more than the socket buffers are expected
  // to hold, and sending gets stuck.
  listen(listener, 1);
  Client client(port, ConnectionType::Tcp, [](ConnectionParam& param) {
    param.HeartTickTime = 50;
    param.HeartTickTimeout = 200;
  });
  ASSERT_TRUE(client.Connects());
  for (int i = 0; i < 7; ++i) client.connection->SendData({9, std::vector<uint8_t>(2'000'000)});
  EXPECT_TRUE(client.Until([&] { return !client.errors.empty(); }, 3s));
  EXPECT_EQ(client.errors, std::vector{ConnectionError::HeartTimeout});
  close(listener);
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
    // Set in every case, so an error told after the drop raises calls to 2 and fails the test. A
    // callback that doesn't come within the 2000 rounds leaves it at 0.
    client.connection->ConnectErrorEvent = [&](auto, auto) { drop(); };
    for (int i = 0; i < 2000 && client.connection; ++i) {
      if (client.connection->GetConnectState() == ConnectionState::Connected) {
        if (when == When::Error) server.dropClient = true;
        // With the two bytes of the ID, a body of MaxPackSize - 1 makes MaxPackSize + 1, one byte
        // too many.
        client.connection->SendData({5, std::vector<uint8_t>(when == When::Refusal ? Connection::MaxPackSize - 1 : 10)});
      }
      // SendData may have led to a drop as well, so the pointer is looked at again.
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
    // Each message leaves at least 40 ms after the last echo, twice the 20 ms set above. The first
    // frame has none before it and so shows a delay of 0; the later ones are enough for the count
    // of 2.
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
