/*
 * Tests whole servers through real sockets on this machine. A server makes rooms and hands out
 * tokens; clients built on the game's own lockstep code play in them, while bare sockets send
 * whatever a test likes. The clients move only when the test calls Update, mostly inside a
 * condition that Until asks again and again, whereas the server goes on by itself. So a test
 * starts a server, makes a room, enters with its token, and then keeps all its players updated
 * while it waits.
 */
#include "net/fight_server/fight_svr.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <deque>
#include <random>
#include <thread>

#include "NetModule.pb.h"
#include "engine/core/main_loop.h"
#include "engine/core/wait.h"
#include "net/fight_server/client_sockets.h"
#include "net/fight_server/room_bench.h"
#include "net/lockstep/connection_control.h"
#include "net/lockstep/lockstep_base.h"
#include "net/lockstep/seat_request.h"
#include "net/transport/http_request.h"

namespace zarn::FightServer {
namespace {

using namespace std::chrono_literals;
using LockstepModule::Define::LockStepState;
using LockstepModule::Define::LsConnType;
using LockstepModule::Define::LsLoginParam;
using NetModule::Pack;

// Asks about every millisecond until the answer is yes or the limit is over. The condition is
// asked before the clock is looked at, so it runs at least once, and it may do work itself, such
// as updating players. The wide default keeps a busy machine from failing a test.
bool Until(const std::function<bool()>& done, std::chrono::milliseconds limit = 60s) {
  for (const auto end = std::chrono::steady_clock::now() + limit; !done(); std::this_thread::sleep_for(1ms)) {
    if (std::chrono::steady_clock::now() > end) return false;
  }
  return true;
}

// A client that plays: it loads at once, and keeps all frames.
class Player : public LockstepModule::LockstepBase {
 public:
  // The text of each frame in order. As the client asks for all from frame 0, the index here is
  // also the number of the frame.
  std::vector<std::string> frames;
  // What happened besides frames, one word each with a space after it. Tests compare the whole, so
  // an empty string means no error, loss or end so far.
  std::string notes;

  bool Enter(int32_t port, const std::string& fighter, const std::string& token, bool reconnect = false,
             const std::string& host = "127.0.0.1") {
    LsLoginParam login;
    login.RoomId = "room";
    login.RoomToken = token;
    login.FighterId = fighter;
    login.TcpAddr = host + ":" + std::to_string(port);
    login.ConnType = LsConnType::Tcp;
    // So short that a client which wrongly tries again does it many times within one test.
    login.ReconnectTimeMs = 50;
    login.Reconnect = reconnect;
    return LoginRoom(login);
  }
  void Send(const std::string& input) { SendInput({reinterpret_cast<const uint8_t*>(input.data()), input.size()}); }

 protected:
  void OnLogin(const fight::FieldInfo&) override { SendLoading(100); }
  // Asking from the first frame on gives a program that joins late the whole match, not just what
  // follows.
  void OnBeginLockstep() override { SyncFrame(0); }
  void OnRecvFrame(const fight::FrameInfo& frame) override { frames.push_back(HeardStream::Describe(frame)); }
  // Frames from an answer take the same way as live ones, so there is a single list to compare.
  void OnSyncFrame(const fight::SyncFrameRsp& answer) override {
    for (const fight::FrameInfo& frame : answer.framelist()) OnRecvFrame(frame);
  }
  void OnError(fight::LsErr error) override { notes += Format("error:{0} ", static_cast<int>(error)); }
  void OnGameEnd(const fight::FieldClose& notice) override {
    notes += Format("end:{0} ", static_cast<int>(notice.reason()));
  }
  void OnOtherLogin() override { notes += "other "; }
  void OnDisconnected() override { notes += "lost "; }
};

struct Server {
  // Stands before the server, so it is made first and goes last, and covers the server's start and
  // end too.
  const Quiet quiet;
  FightSvr server;
  std::string token;

  Server() { EXPECT_TRUE(server.StartFightServer()); }
  // With 5 ms a frame, 200 frames take about a second. A failed ASSERT leaves only this function,
  // and the test goes on with an empty token.
  void MakeRoom(std::initializer_list<const char*> fighters, int32_t frameMs = 5) {
    auto request = RoomFor(fighters);
    request.set_frame_interval_ms(frameMs);
    const auto room = server.CreateFightField(request);
    ASSERT_TRUE(room);
    token = room->token();
  }
};

// Else each would throw the other out for ever.
TEST(FightServers, LeaveTheSeatToTheLastProgramOfAPlayer) {
  Server server;
  server.MakeRoom({"a"});
  Player before, after;
  before.Enter(server.server.GetTcpPort(), "a", server.token);
  // The comma runs the update first and gives the last part as the result. The first program must
  // be in the match before the second one takes its seat.
  ASSERT_TRUE(Until([&] { return before.Update(40), !before.frames.empty(); }));
  after.Enter(server.server.GetTcpPort(), "a", server.token);
  // More than 200 frames are over a second, in which the first program could have come back some
  // twenty times at 50 ms each. A single "other" shows that it stays away.
  const auto play = [&] { return before.Update(40), after.Update(40), after.frames.size() > 200; };
  EXPECT_TRUE(Until(play));
  EXPECT_EQ(before.notes, "other ");
  EXPECT_EQ(after.notes, "");
}

std::vector<uint8_t> Login(const std::string& room, const std::string& fighter, const std::string& token) {
  fight::LoginReq request;
  request.set_field_id(room);
  request.set_fighter_id(fighter);
  request.set_token(token);
  return Pack(fight::MSG_Login, request);
}

// Bytes as they come, without any manners.
class RawClient {
 public:
  explicit RawClient(int32_t port) : descriptor(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    EXPECT_EQ(connect(descriptor, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
  }
  ~RawClient() { close(descriptor); }
  // A copy would close the same descriptor a second time.
  RawClient(const RawClient&) = delete;

  // Without MSG_NOSIGNAL, writing to a connection the server has ended would kill the whole test
  // by a signal. This way it is just false.
  bool Send(std::span<const uint8_t> bytes) const {
    return send(descriptor, bytes.data(), bytes.size(), MSG_NOSIGNAL) == static_cast<ssize_t>(bytes.size());
  }
  void Drain() const {
    uint8_t bytes[65'536];
    while (recv(descriptor, bytes, sizeof bytes, MSG_DONTWAIT) > 0) {
    }
  }
  // Reads away whatever still comes until the server hangs up. Zero bytes are a proper end, and an
  // error other than EAGAIN, such as a reset, counts as one too.
  bool IsEnded(std::chrono::milliseconds patience = 5s) const {
    uint8_t bytes[65'536];
    return Until([&] { return recv(descriptor, bytes, sizeof bytes, MSG_DONTWAIT) == 0 || (errno != EAGAIN && errno != 0); },
                 patience);
  }

 private:
  const int descriptor;
};

TEST(FightServers, GiveAllTheSameFramesWhateverGetsLost) {
  Server server;
  server.MakeRoom({"a", "b"});
  Player a;
  auto b = MakeRef<Player>();
  ASSERT_TRUE(a.Enter(server.server.GetTcpPort(), "a", server.token));
  b->Enter(server.server.GetTcpPort(), "b", server.token);
  int sent = 0;
  const auto play = [&](size_t frames) {
    return Until([&] {
      a.Update(40);
      b->Update(40);
      // At most one input for each frame received, numbered from 0, so that the search below can
      // tell which is missing.
      if (a.frames.size() > static_cast<size_t>(sent)) a.Send("a" + std::to_string(sent++));
      return a.frames.size() >= frames && b->frames.size() >= frames;
    });
  };
  ASSERT_TRUE(play(200));
  EXPECT_EQ(server.server.GetFightField("room")->CloseReason, fight::E_FCR_None);

  // Another process of the same player takes over, and begins at the first frame.
  const std::vector<std::string> before = b->frames;
  // The old player goes without a word to the server, and the new one knows nothing of the match.
  // That its frames are the same from index 0 on proves that the history was sent to it.
  b = MakeRef<Player>();
  b->Enter(server.server.GetTcpPort(), "b", server.token);
  ASSERT_TRUE(play(600));
  for (size_t i = 0; i < 600; ++i) ASSERT_EQ(a.frames[i], b->frames[i]) << i;
  // The bracket at the end matters: without it a4990 would pass for a499. Inputs may still be
  // under way after 600 frames, so play goes on until this one is seen.
  const auto hasLastInput = [](const std::string& frame) { return frame.find("(0:a499)") != std::string::npos; };
  while (std::ranges::none_of(a.frames, hasLastInput)) ASSERT_TRUE(play(a.frames.size() + 1));
  std::string all;
  for (const std::string& frame : a.frames) all += frame;
  for (int i = 0, at = 0; i < 500; ++i) {
    // Each search starts where the last input was found, so an input that came before its
    // predecessor isn't found and fails the test.
    const size_t found = all.find("(0:a" + std::to_string(i) + ")", static_cast<size_t>(at));
    ASSERT_NE(found, std::string::npos) << "input " << i << " is lost, or out of its order";
    at = static_cast<int>(found);
  }
  server.server.StopFightField("room");
  // The comparison takes in all notes, so it also shows that neither had an error or lost its
  // connection before the end.
  EXPECT_TRUE(Until([&] { return a.Update(40), b->Update(40), a.notes == "end:1 " && b->notes == "end:1 "; })) << a.notes;
}

// Whatever a peer sends, the fight of the others goes on.
TEST(FightServers, AreNotDisturbedByHostilePeers) {
  Server server;
  server.MakeRoom({"a", "b"});
  const int32_t port = server.server.GetTcpPort();
  Player a, b, stranger;
  a.Enter(port, "a", server.token);
  b.Enter(port, "b", server.token);
  stranger.Enter(port, "c", server.token);
  // Wants 100 frames more than a has now, so each call proves anew that the match goes on.
  const auto playOn = [&] {
    const size_t frames = a.frames.size() + 100;
    return Until([&] { return a.Update(40), b.Update(40), stranger.Update(40), a.frames.size() >= frames; });
  };
  ASSERT_TRUE(playOn());
  // The room has no seat for c. One error in all these frames shows that a refused client doesn't
  // keep trying.
  EXPECT_EQ(stranger.notes, "error:1003 ");

  // Each begins with a length the server doesn't accept. It has to hang up by itself, as it can't
  // tell where the next message would begin.
  for (const std::vector<uint8_t>& bytes :
       std::vector<std::vector<uint8_t>>{{0, 0, 0, 1, 5}, {0, 0, 0, 0}, {1, 0, 0, 0, 4, 26}, {255, 255, 255, 255, 4, 26}}) {
    const RawClient peer(port);
    peer.Send(bytes);
    EXPECT_TRUE(peer.IsEnded());
  }
  {  // 16 MB, without a look at the answer
    const RawClient peer(port);
    std::vector<uint8_t> large(16 << 20);
    large[0] = 1;
    // The result isn't looked at, since the server may well hang up in the middle.
    peer.Send(large);
  }
  // This connection and the flooding one stay open until the end of the test, so the fighters play
  // on beside them.
  const RawClient guest(port);
  guest.Send(Login("..", "a", server.token));
  guest.Send(Login("room", "a", "guess"));
  guest.Send(Pack(7, fight::FieldClose()));
  const std::vector<uint8_t> broken = {0, 0, 0, 5, 3, 232, 255, 255, 255};
  guest.Send(broken);

  // A member of another room that floods its own, and never reads.
  auto other = RoomFor({"x"});
  other.set_specify_fieldid("other");
  const std::string otherToken = server.server.CreateFightField(other)->token();
  const RawClient flood(port);
  flood.Send(Login("other", "x", otherToken));
  fight::LoadingReq loaded;
  loaded.set_progress(100);
  flood.Send(Pack(fight::MSG_Loading, loaded));
  fight::SyncFrameReq sync;
  // Far beyond any frame there is. 2000 such questions with nobody reading the answers must not
  // hold up the other room.
  sync.set_frame_end(1 << 30);
  for (int i = 0; i < 2000; ++i) flood.Send(Pack(fight::MSG_SyncFrame, sync));
  EXPECT_TRUE(playOn());
  EXPECT_EQ(a.notes + b.notes, "");
}

// Each connection takes a descriptor from the game that hosts the fight.
TEST(FightServers, SendAwayWhoeverDoesNotSignIn) {
  Server server;
  server.MakeRoom({"a", "b"});
  const int32_t port = server.server.GetTcpPort();
  Player a, b;
  a.Enter(port, "a", server.token);
  // The match can't start without b, so there are no frames to wait for yet, and the state of the
  // login has to do.
  ASSERT_TRUE(Until([&] { return a.Update(40), a.LsState == LockStepState::kLsLoginFinish; }));
  // These clients can be neither copied nor moved. A deque leaves its elements in place when it
  // grows, where a vector would have to move them.
  std::deque<RawClient> strangers;
  for (int i = 0; i < 500; ++i) strangers.emplace_back(port);
  b.Enter(port, "b", server.token);
  ASSERT_TRUE(Until([&] { return a.Update(40), b.Update(40), !b.frames.empty(); })) << "their number keeps nobody out";
  // They have sent nothing at all, so it is the server that must end each of them.
  for (const RawClient& stranger : strangers) ASSERT_TRUE(stranger.IsEnded(15s));
  const size_t frames = a.frames.size();
  EXPECT_TRUE(Until([&] { return a.Update(40), b.Update(40), a.frames.size() > frames + 50; }));
  EXPECT_EQ(a.notes + b.notes, "");
}

// Nor do fighters wait for what strangers send.
TEST(FightServers, LetNoStrangerFloodThem) {
  Server server;
  int lines = 0;
  std::mutex mutex;
  // Set after the server was made, since its Quiet comes first. Log lines may come from several
  // threads at once, hence the lock.
  SetLogSink([&](LogLevel, std::string_view, std::string_view) {
    const std::lock_guard lock(mutex);
    ++lines;
  });
  server.MakeRoom({"a"});
  const int32_t port = server.server.GetTcpPort();
  Player a;
  a.Enter(port, "a", server.token);
  ASSERT_TRUE(Until([&] { return a.Update(40), !a.frames.empty(); }));
  std::atomic<bool> isOver = false;
  std::atomic<int> sentAway = 0;
  std::vector<std::thread> strangers;
  for (int i = 0; i < 3; ++i) {
    strangers.emplace_back([&] {
      const std::vector<uint8_t> guess = Login("room", "a", "guess");
      while (!isOver) {
        const RawClient peer(port);
        // Sends the same wrong login until the server hangs up, which makes Send fail. Then it is
        // counted, and the loop comes back with a new connection.
        while (!isOver && peer.Send(guess)) {
        }
        ++sentAway;
      }
    });
  }
  // How many frames go by without what was sent before them. Seconds would tell how busy this machine is.
  std::vector<std::ptrdiff_t> missed;
  for (int i = 0; i < 100; ++i) {
    const std::string input = "(0:" + std::to_string(i) + ")";
    const auto isInFrame = [&](const std::string& frame) { return frame.ends_with(input); };
    const auto before = static_cast<std::ptrdiff_t>(a.frames.size());
    a.Send(std::to_string(i));
    EXPECT_TRUE(Until([&] { return a.Update(40), std::ranges::any_of(a.frames, isInFrame); }, 5s));
    // Counts the frames between sending and seeing the input. With 20 frames known, index 20 would
    // be the very next one and give 0, and index 22 gives 2.
    missed.push_back(std::ranges::find_if(a.frames, isInFrame) - a.frames.begin() - before);
  }
  // The count of those sent away can lag behind the hundred inputs, so this is waited for before
  // the threads are stopped.
  EXPECT_TRUE(Until([&] { return a.Update(40), sentAway > 0; })) << "strangers are sent away";
  isOver = true;
  // The threads use variables of this test by reference and must be over before these go.
  for (std::thread& stranger : strangers) stranger.join();
  std::ranges::sort(missed);
  // The middle of a hundred sorted values, so a few slow moments don't matter. Fewer than 4 frames
  // are less than 20 ms.
  EXPECT_LT(missed[50], 4) << "strangers are heard first";
  // The strangers send far more wrong logins than this, so not every one may write a line.
  EXPECT_LT(lines, 3000);
}

// Its key is short enough to be read out.
TEST(FightServers, LetNobodyTryManyKeys) {
  Server server;
  ASSERT_TRUE(server.server.OpenLounge(RoomFor({}), "17"));
  const auto ask = [&](const std::string& key, fight::SeatRsp& seat, const std::string& token = "") {
    fight::SeatReq request;
    request.set_key(key);
    request.set_token(token);
    const auto port = static_cast<uint16_t>(server.server.GetTcpPort());
    return static_cast<int>(LockstepModule::AskForSeat({INADDR_LOOPBACK, port}, request, 5s, seat));
  };
  fight::SeatRsp seat;
  EXPECT_EQ(ask("17", seat), 0);
  EXPECT_EQ(seat.fighter_id(), "2");
  EXPECT_EQ(seat.token().size(), 32u);
  // The same wrong key twenty times counts as one try, as a friend's program may simply be asking
  // again.
  for (int i = 0; i < 20; ++i) EXPECT_EQ(ask("16", seat), fight::E_FieldNotExist) << "his host isn't back yet";
  // Nine other keys and the 16 from above make ten different wrong ones. After that even the right
  // key is refused.
  for (int i = 0; i < 9; ++i) EXPECT_EQ(ask(std::to_string(i), seat), fight::E_FieldNotExist);
  EXPECT_EQ(ask("17", seat), fight::E_TooManyTries) << "also when it was the right one at last";
  // A token given out before goes past the count, so strangers behind the same address can't lock
  // a friend out.
  EXPECT_EQ(ask("17", seat, seat.token()), 0) << "a friend at the same address keeps his seat";
}

// Whoever forges a sender could otherwise let two servers answer each other without end.
TEST(FightServers, AnswerPingsOfClientsAlone) {
  const Server server;
  // Sends a ping from the highest free port of the given range and tells whether it comes back.
  // With 0 the system picks a port.
  const auto isAnswered = [&](uint16_t firstPort, uint16_t lastPort) {
    const int descriptor = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    const auto isBound = [&](int port) {
      return address.sin_port = htons(static_cast<uint16_t>(port)),
             bind(descriptor, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0;
    };
    int port = lastPort;
    while (!isBound(port) && port > firstPort) --port;
    // The address was that of the sender up to here. Only the port changes, as both are on this
    // machine.
    address.sin_port = htons(static_cast<uint16_t>(server.server.GetPingPort()));
    sendto(descriptor, "ping", 4, 0, reinterpret_cast<sockaddr*>(&address), sizeof address);
    // One more than the four bytes read, so that a zero ends the text.
    char answer[5] = {};
    // An answer that should come gets five seconds. Where silence is expected the whole time is
    // always spent, so that is kept short.
    const bool isThere = Until([&] { return recv(descriptor, answer, 4, MSG_DONTWAIT) == 4; }, port == 0 ? 5000ms : 300ms);
    close(descriptor);
    return isThere && std::string(answer) == "ping";
  };
  EXPECT_TRUE(isAnswered(0, 0));
  EXPECT_FALSE(isAnswered(12'000, 12'099));
}

Task<std::string> FindSlowly() {
  // Four times as long as the client's 50 ms between tries, so further tries fall due while the
  // name is still being looked up.
  co_await Delay(200);
  co_return "127.0.0.1";
}

TEST(FightServers, AreFoundAgainByNameHoweverLongThatTakes) {
  using LockstepModule::Internal::ConnectionControl;
  Server server;
  server.MakeRoom({"a"});
  int asked = 0;
  // The first question is answered at once with no address, the second one slowly. The former
  // function is kept, as this one refers to a local variable and must not stay in place after the
  // test.
  const auto before = std::exchange(ConnectionControl::FindAddress, [&](const std::string&) {
    return ++asked == 1 ? FinishedTask(std::string()) : FindSlowly();
  });
  Player a;
  a.Enter(server.server.GetTcpPort(), "a", server.token, false, "nowhere.invalid");  // tries again every 50 ms
  // The slow answer goes on only when the main loop takes a step, so that is part of the waiting.
  EXPECT_TRUE(Until([&] { return MainLoop::Step(0.001), a.Update(40), !a.frames.empty(); }));
  // A third question would mean that the client gave up a search still under way, and with a slow
  // enough name service it would never get in.
  EXPECT_EQ(asked, 2);
  EXPECT_EQ(a.notes, "lost ");
  // Nothing since the exchange leaves the test early, as EXPECT goes on after a failure, so this
  // line is reached.
  ConnectionControl::FindAddress = before;
}

// Over a slow line each question more would delay the answers to all that follow.
TEST(FightServers, AreAskedOnceForWhatWasMissed) {
  const Quiet quiet;
  std::mutex mutex;
  std::string questions;
  ClientPtr asker;
  // Plays the server's part: it lets the client in, tells it that the match is at frame 1500, and
  // then only writes down what it asks. The lock is needed because messages don't arrive on the
  // thread of the test.
  const auto onMessage = [&](const FightMsg& message) {
    const std::lock_guard lock(mutex);
    asker = message.client;
    asker->isInRoom = true;
    if (message.pack.msgID == fight::MSG_Login) asker->SendMsg(fight::MSG_Login, fight::LoginRsp());
    if (message.pack.msgID == fight::MSG_Loading) {
      fight::StartNtf start;
      start.set_nowserverframe(1500);
      asker->SendMsg(fight::MSG_StartNty, start);
    }
    if (message.pack.msgID != fight::MSG_SyncFrame) return true;
    const auto question = NetModule::ReadBody<fight::SyncFrameReq>(message.pack.body);
    questions += Format("{0}-{1} ", question.frame_start(), question.frame_end());
    return true;
  };
  // Declared after all that its handler uses, so it is gone before any of that is.
  ClientSockets relay(19'800, 20'000, 1 << 17, {onMessage, [](const ClientPtr&) {}});
  Player a;
  a.Enter(relay.Port(), "a", "");
  const auto heard = [&] {
    a.Update(40);
    const std::lock_guard lock(mutex);
    return questions;
  };
  // "0-999 " has six characters, so more than six would be a second question. The client has 1500
  // ms without any answer in which to ask it.
  EXPECT_FALSE(Until([&] { return heard().size() > 6; }, 1500ms));
  EXPECT_EQ(heard(), "0-999 ");
  fight::SyncFrameRsp answer;
  // The answer names its end but lists no frames. Those left out count as empty, which makes the
  // 1000 below, and the next question goes from 1000 to 1500.
  answer.set_frame_end(999);
  asker->SendMsg(fight::MSG_SyncFrame, answer);
  EXPECT_TRUE(Until([&] { return heard() == "0-999 1000-1500 "; })) << questions;
  EXPECT_EQ(a.frames.size(), 1000u);
}

// Real messages with some bytes changed. MUTATIONS says how many, as for datagrams in tests/net/transport.
TEST(FightServers, SurviveChangedMessages) {
  const char* wanted = std::getenv("MUTATIONS");
  const int count = wanted == nullptr ? 3000 : std::atoi(wanted);
  Server server;
  server.MakeRoom({"a", "b"});
  const int32_t port = server.server.GetTcpPort();
  Player a, b;
  a.Enter(port, "a", server.token);
  b.Enter(port, "b", server.token);

  fight::LoadingReq loading;
  loading.set_progress(100);
  fight::InputReq input;
  input.set_input_info("input");
  input.set_input_seq(5);
  fight::SyncFrameReq sync;
  sync.set_frame_end(50);
  fight::HashCheckReq hash;
  hash.set_frame_seq(3);
  hash.set_check_byte("17");
  fight::InGameLoadingReq step;
  step.set_step("3");
  step.set_progress(100);
  ::Heartbeat beat;
  beat.set_timestamp_ms(77);
  const std::vector<std::vector<uint8_t>> samples = {
      Login("mutants", "m", ""),        Pack(fight::MSG_Loading, loading),
      Pack(fight::MSG_Input, input),    Pack(fight::MSG_SyncFrame, sync),
      Pack(fight::MSG_HashCheck, hash), Pack(fight::MSG_InGameLoading, step),
      Pack(fight::MSG_HeartBeat, beat), Pack(fight::MSG_Quit, fight::QuitLockstepReq())};
  // The fixed seed gives the same changes in each run, so a failure can be repeated.
  std::mt19937 random(9);
  auto room = RoomFor({"m", "n"});
  room.set_specify_fieldid("mutants");
  std::string token = server.server.CreateFightField(room)->token();
  auto peer = std::make_unique<RawClient>(port);
  for (int i = 0; i < count; ++i) {
    std::vector<uint8_t> pack = samples[random() % samples.size()];
    // The login among the samples has no token. About every eighth pack is one with the right
    // token instead, so that many of the others get past the door and reach the room.
    if (random() % 8 == 0) pack = Login("mutants", random() % 2 == 0 ? "m" : "n", token);
    // None to three bytes are changed, so about a quarter of the packs stay as they are and keep
    // the room going.
    for (uint32_t changes = random() % 4; changes > 0; --changes) {
      // Changes mostly spare the four bytes of length in front. Otherwise nearly every pack would
      // end the connection before its content was read.
      const size_t from = random() % 50 == 0 ? 0 : 4;  // a wrong length ends the connection
      pack[from + random() % (pack.size() - from)] = static_cast<uint8_t>(random());
    }
    if (!peer->Send(pack)) peer = std::make_unique<RawClient>(port);
    // Answers are thrown away, as a connection that never reads would fill up and stop taking
    // part.
    peer->Drain();
    // The two fighters must be updated now and then, or they would fall silent for the whole
    // flood.
    if (i % 100 == 0) a.Update(500), b.Update(500);
  }
  const size_t frames = a.frames.size();
  EXPECT_TRUE(Until([&] { return a.Update(500), b.Update(500), a.frames.size() > frames + 50; }));
  EXPECT_EQ(a.notes + b.notes, "");
}

TEST(FightServers, MakeRoomsForOtherProgramsOfTheDevice) {
  const Quiet quiet;
  FightSvr closed;
  // An address open to the whole network is refused, and the server then doesn't start at all.
  // Only the device itself may ask for rooms.
  closed.SetHttpListenAddr("http://0.0.0.0");
  EXPECT_FALSE(closed.StartFightServer());
  FightSvr server;
  server.SetHttpListenAddr("http://127.0.0.1");
  ASSERT_TRUE(server.StartFightServer());
  const auto post = [&](const std::string& path, const std::string& body) {
    // A request that fails gives "failed", which keeps it apart from the empty answer of a server
    // that refuses.
    return NetModule::SendHttpRequest("POST", server.GetHttpAddr() + path, body).value_or("failed");
  };
  const std::string request = RoomFor({"a", "b"}).SerializeAsString();
  // The path counts to the last character: without the slash at its end no room is made.
  EXPECT_EQ(post("fight/createfight", request), "");
  EXPECT_EQ(post("fight/createfight/", "broken"), "");
  // The cut falls right before the token, which the test can't know in advance.
  EXPECT_EQ(post("fight/createfight/", request).substr(0, 27), R"({"fieldId":"room","token":")");
  EXPECT_EQ(post("fight/createfight/", request), "") << "it exists";
  EXPECT_TRUE(server.GetFightField("room"));
}

}  // namespace
}  // namespace zarn::FightServer
