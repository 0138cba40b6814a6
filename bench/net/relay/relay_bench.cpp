// How many fights a relay carries: 200 rooms of four, 30 frames a second, on two processors, while 500 strangers connect
// and say nothing. It fails when a client gets fewer than 29.
#include <arpa/inet.h>
#include <sched.h>
#include <sys/epoll.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdio>
#include <vector>

#include "LsApi.pb.h"
#include "engine/core/log.h"
#include "net/fight_server/fight_svr.h"
#include "net/transport/message_body.h"

namespace zarn {

namespace fight = ::orvane::orvservice::fight;
using FightServer::FightSvr;
using NetModule::Pack;
using Clock = std::chrono::steady_clock;

namespace {

constexpr int rooms = 200, seats = 4, strangers = 500;
constexpr double fewestFrames = 29;
constexpr auto warmUp = std::chrono::seconds(2), measured = std::chrono::seconds(10);

// Covers from up to, but not including, to. It binds the calling thread; threads that already run
// keep their own processors.
void UseProcessors(int from, int to) {
  cpu_set_t set;
  CPU_ZERO(&set);
  for (int i = from; i < to; ++i) CPU_SET(static_cast<size_t>(i), &set);
  sched_setaffinity(0, sizeof set, &set);
}

// Adds the time spent in user code and in the kernel, for the whole process or for the calling
// thread, as who says.
double SecondsUsed(int who) {
  rusage used;
  getrusage(who, &used);
  const auto seconds = [](const timeval& time) {
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_usec) / 1e6;
  };
  return seconds(used.ru_utime) + seconds(used.ru_stime);
}

int Connect(int32_t port) {
  const int descriptor = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<uint16_t>(port));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  if (connect(descriptor, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0) std::perror("connect");
  return descriptor;
}

// Whoever of them is sent away comes again.
class Strangers {
 public:
  explicit Strangers(int32_t port) : port(port), descriptors(strangers) {
    for (int& one : descriptors) one = Connect(port);
  }
  ~Strangers() {
    for (const int one : descriptors) close(one);
  }
  void ComeAgain() {
    char byte;
    for (int& one : descriptors) {
      // Zero means that the other side has closed. An open but silent connection gives -1 at once
      // because of MSG_DONTWAIT, and is left alone.
      if (recv(one, &byte, 1, MSG_DONTWAIT) != 0) continue;
      close(one);
      one = Connect(port);
    }
  }

 private:
  const int32_t port;
  std::vector<int> descriptors;
};

// One player: its connection, the bytes that don't make a whole message yet, and what was measured
// of its frames.
struct Client {
  int descriptor = -1;
  std::vector<uint8_t> unread;
  uint32_t inputs = 0;
  int frames = 0;
  Clock::time_point last;
  double longestGap = 0;

  void Send(int id, const google::protobuf::MessageLite& message) const {
    const std::vector<uint8_t> pack = Pack(id, message);
    // MSG_NOSIGNAL keeps a closed connection from ending the process with SIGPIPE.
    [[maybe_unused]] const ssize_t sent = send(descriptor, pack.data(), pack.size(), MSG_NOSIGNAL);
  }

  // Logs in and reports loading as finished in one go, without waiting for an answer in between.
  void Enter(int32_t port, const std::string& room, const std::string& fighter, const std::string& token) {
    descriptor = Connect(port);
    fight::LoginReq login;
    login.set_field_id(room);
    login.set_fighter_id(fighter);
    login.set_token(token);
    Send(fight::MSG_Login, login);
    fight::LoadingReq loading;
    loading.set_progress(100);
    Send(fight::MSG_Loading, loading);
  }

  // Each player does something ten times a second.
  void TakeFrame(bool isMeasured) {
    const auto now = Clock::now();
    if (isMeasured) {
      ++frames;
      longestGap = std::max(longestGap, std::chrono::duration<double, std::milli>(now - last).count());
    }
    // Also kept up to date during the warm-up, so that the first measured gap has a true
    // beginning.
    last = now;
    // Counts frames received, so at 30 a second every third gives ten inputs, numbered 3, 6, 9 and
    // so on.
    if (++inputs % 3 != 0) return;
    fight::InputReq input;
    input.set_input_info("a command of a player");
    input.set_input_seq(inputs);
    Send(fight::MSG_Input, input);
  }

  void Read(bool isMeasured) {
    std::array<uint8_t, 16'384> bytes;
    // One read takes at most 16 KiB. What is left makes epoll report the socket again, as it is
    // watched by level and not by edge.
    const ssize_t got = recv(descriptor, bytes.data(), bytes.size(), MSG_DONTWAIT);
    if (got <= 0) return;
    unread.insert(unread.end(), bytes.begin(), bytes.begin() + got);
    size_t at = 0;
    // A message is a four-byte length that doesn't count itself, a two-byte id and the body, so a
    // length of 50 means 54 bytes. Fewer than six bytes can't be judged yet, and an incomplete
    // message waits for the next read.
    for (; unread.size() - at >= 6;) {
      const std::span<const uint8_t> rest = std::span<const uint8_t>(unread).subspan(at);
      const size_t size = 4 + NetModule::BigEndian::ToUInt32(rest);
      if (rest.size() < size) break;
      if (NetModule::BigEndian::ToUInt16(rest.subspan(4)) == fight::MSG_BroadcastFrame) TakeFrame(isMeasured);
      at += size;
    }
    // Erased once for all messages taken, so that the rest is moved only once.
    unread.erase(unread.begin(), unread.begin() + static_cast<std::ptrdiff_t>(at));
  }
};

bool MeasureRelay() {
  const LogSink before = SetLogSink([](LogLevel, std::string_view, std::string_view) {});
  // With eight processors the server gets 0 and 1 and the clients 2 to 7. With two, the clients
  // share the second one with the server; with one, both share it.
  const auto processors = static_cast<int>(sysconf(_SC_NPROCESSORS_ONLN));
  UseProcessors(0, 2);  // its threads inherit it
  FightSvr server;
  server.StartFightServer();
  UseProcessors(std::min(2, processors - 1), processors);

  Strangers crowd(server.GetTcpPort());
  std::vector<Client> clients(rooms * seats);
  const int events = epoll_create1(EPOLL_CLOEXEC);
  // The index of a room's first client is also the room's id: 0, 4, 8 up to 796.
  for (size_t i = 0; i < clients.size(); i += seats) {
    fight::ApiCreateFieldPostReq request;
    request.set_specify_fieldid(std::to_string(i));
    // 1000 / 33 is about 30.3 frames a second.
    request.set_frame_interval_ms(33);
    request.set_max_lifetime_secs(600);
    for (int seat = 0; seat < seats; ++seat) request.add_fighter_infos()->set_id(std::to_string(seat));
    const std::string token = server.CreateFightField(request)->token();
    for (size_t seat = 0; seat < seats; ++seat) {
      clients[i + seat].Enter(server.GetTcpPort(), request.specify_fieldid(), std::to_string(seat), token);
      // Carries the client's index, by which the loop below finds it again.
      epoll_event wanted{.events = EPOLLIN, .data = {.u64 = i + seat}};
      epoll_ctl(events, EPOLL_CTL_ADD, clients[i + seat].descriptor, &wanted);
    }
  }

  // Lies two seconds ahead; until then clients play but nothing is counted.
  const auto start = Clock::now() + warmUp;
  double usedBefore = 0;
  auto nextStrangers = Clock::now();
  std::array<epoll_event, 256> ready;
  for (auto now = Clock::now(); now < start + measured; now = Clock::now()) {
    const bool isMeasured = now >= start;
    // All clients run on this thread, so the process's time without this thread's is that of the
    // server. It is taken once, at the first pass after the warm-up.
    if (isMeasured && usedBefore == 0) usedBefore = SecondsUsed(RUSAGE_SELF) - SecondsUsed(RUSAGE_THREAD);
    // Waits at most 10 ms, so that the end and the strangers get their turn even when no data
    // comes.
    const int count = epoll_wait(events, ready.data(), ready.size(), 10);
    for (int i = 0; i < count; ++i) clients[ready[static_cast<size_t>(i)].data.u64].Read(isMeasured);
    if (now < nextStrangers) continue;
    nextStrangers = now + std::chrono::milliseconds(100);
    crowd.ComeAgain();
  }
  const double used = SecondsUsed(RUSAGE_SELF) - SecondsUsed(RUSAGE_THREAD) - usedBefore;
  const double seconds = std::chrono::duration<double>(measured).count();
  // The client with the fewest frames decides, since a mean would hide a starving room.
  const auto slowest = std::ranges::min_element(clients, {}, &Client::frames);
  const auto worst = std::ranges::max_element(clients, {}, &Client::longestGap);
  std::printf(
      "relay, %d rooms of %d: %.1f frames a second for the slowest client, longest gap %.0f ms, %.2f of 2 processors\n",
      rooms, seats, slowest->frames / seconds, worst->longestGap, used / seconds);
  for (const Client& client : clients) close(client.descriptor);
  close(events);
  server.StopFightServer();
  SetLogSink(before);
  // Over ten seconds the slowest client needs 290 frames; 289 make 28.9 a second and fail.
  return slowest->frames / seconds >= fewestFrames;
}

}  // namespace
}  // namespace zarn

int main() {
  if (zarn::MeasureRelay()) return 0;
  std::printf("That is too slow.\n");
  return 1;
}
