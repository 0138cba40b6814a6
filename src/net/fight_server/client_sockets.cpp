/*
 * Serves TCP clients from one thread around epoll. Run waits for events: Accept turns a new socket
 * into a Connection, Read cuts the incoming bytes into packs for onMessage, and Drop ends a
 * connection and reports it through onEnd. The map of connections belongs to that thread and has
 * no lock. Other threads reach a client through its Stream, whose mutex guards the backlog and the
 * closing state. Closing has two steps: the sending side is shut down first, then the client has
 * some time to end its own side.
 */
#include "net/fight_server/client_sockets.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <mutex>
#include <system_error>
#include <utility>

#include "engine/core/error.h"
#include "net/fight_server/server_log.h"
#include "net/transport/big_endian.h"
#include "net/transport/transport_clock.h"

namespace zarn::FightServer {

using NetModule::GameNetPack;
using NetModule::NowMillis;

namespace {

constexpr int64_t patienceAtEnd = 2000;       // for a client to take the last messages
constexpr int64_t patienceAtStop = 200;
constexpr size_t largestBacklog = 4 << 20;    // of a client that doesn't read
constexpr size_t readAtOnce = 65'536;
constexpr int64_t patienceForStrangers = 5000;
constexpr rlim_t wantedDescriptors = 4096;

std::string LastError() { return std::generic_category().message(errno); }

// Programs may mostly have more descriptors than they begin with. The last quarter is left to the game.
int RaiseDescriptors() {
  rlimit limit{};
  getrlimit(RLIMIT_NOFILE, &limit);
  if (limit.rlim_cur < wantedDescriptors) {
    limit.rlim_cur = std::min(limit.rlim_max, wantedDescriptors);
    setrlimit(RLIMIT_NOFILE, &limit);
  }
  // With a limit of 4096 this gives 3072, the descriptor number from which Accept begins to drop
  // strangers.
  return static_cast<int>(limit.rlim_cur / 4 * 3);
}

}  // namespace

// Written to by the thread of the rooms, read and closed by that of the sockets.
class ClientSockets::Stream : public ClientStream {
 public:
  Stream(int descriptor, int events, int32_t connId) : descriptor(descriptor), events(events), connId(connId) {}
  // The descriptor is closed with the last owner of the stream, which may be a FightClient. Until
  // then the system can't give its number to another connection, so a late Write can't reach the
  // wrong client.
  ~Stream() override { close(descriptor); }

  void Write(std::span<const uint8_t> bytes) override {
    const std::lock_guard lock(mutex);
    if (isClosing) throw IoError("The connection is closed.");
    // Sent directly only when nothing waits, else new bytes would overtake older ones. If 600 of
    // 1000 bytes get out, the other 400 go into the backlog.
    if (backlog.empty()) bytes = bytes.subspan(SendSome(bytes));
    if (bytes.empty()) return;
    if (backlog.size() + bytes.size() > largestBacklog) throw IoError("The client takes no more messages.");
    // Room is watched for only while there is a backlog. A socket with room would otherwise wake
    // the loop again and again.
    if (backlog.empty()) Watch(true);
    backlog.insert(backlog.end(), bytes.begin(), bytes.end());
  }

  void Close() override {
    const std::lock_guard lock(mutex);
    // A second call must not move closedAt, or the client's time to end would start anew.
    if (isClosing) return;
    isClosing = true;
    closedAt = NowMillis();
    // With a backlog the shutdown is left to WriteBacklog, after the last byte.
    if (backlog.empty()) shutdown(descriptor, SHUT_WR);  // the rest is up to the client
  }

  void WriteBacklog() {
    const std::lock_guard lock(mutex);
    try {
      backlog.erase(backlog.begin(), backlog.begin() + static_cast<std::ptrdiff_t>(SendSome(backlog)));
    } catch (const IoError&) {  // reading will find it too
      // Without a backlog the watch for room ends below. The error comes up again in Read, which
      // drops the connection; that can't be done here, under the lock and without access to the
      // map.
      backlog.clear();
    }
    if (!backlog.empty()) return;
    Watch(false);
    if (isClosing) shutdown(descriptor, SHUT_WR);
  }

  // The time is 0 while the stream is open, so it counts only when the result is true.
  bool IsClosing(int64_t* since = nullptr) const {
    const std::lock_guard lock(mutex);
    if (since != nullptr) *since = closedAt;
    return isClosing;
  }
  int Descriptor() const { return descriptor; }

 private:
  size_t SendSome(std::span<const uint8_t> bytes) const {
    size_t done = 0;
    while (done < bytes.size()) {
      // MSG_NOSIGNAL makes a broken connection an error here, where SIGPIPE would end the whole
      // program. A full socket isn't an error: the count so far is returned.
      const ssize_t sent = send(descriptor, bytes.data() + done, bytes.size() - done, MSG_NOSIGNAL);
      if (sent > 0) done += static_cast<size_t>(sent);
      else if (errno == EAGAIN) break;
      else if (errno != EINTR) throw IoError("send: " + LastError());
    }
    return done;
  }

  void Watch(bool alsoRoom) const {
    // Events carry the id and no pointer, so one that arrives after a Drop finds no entry in the
    // map instead of freed memory.
    epoll_event wanted{.events = EPOLLIN | (alsoRoom ? EPOLLOUT : 0u), .data = {.u32 = static_cast<uint32_t>(connId)}};
    epoll_ctl(events, EPOLL_CTL_MOD, descriptor, &wanted);
  }

  mutable std::mutex mutex;
  std::vector<uint8_t> backlog;
  bool isClosing = false;
  int64_t closedAt = 0;
  const int descriptor, events;
  const int32_t connId;
};

ClientSockets::ClientSockets(int32_t firstPort, int32_t readTimeoutMs, int32_t largestPack, Handlers given,
                             int32_t wantedPort)
    : readTimeoutMs(readTimeoutMs), largestPack(largestPack), handlers(std::move(given)), scarceFrom(RaiseDescriptors()) {
  Listen(firstPort, wantedPort);
  if (port == 0) return;
  events = epoll_create1(EPOLL_CLOEXEC);
  wakeUp = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
  // Listener and wakeUp share the id 0, which no client has, as ++lastConnId starts at 1.
  epoll_event wanted{.events = EPOLLIN, .data = {.u32 = 0}};
  epoll_ctl(events, EPOLL_CTL_ADD, listener, &wanted);
  // Nobody reads the counter of wakeUp. Edge-triggered, it is reported once for a write; otherwise
  // it would keep epoll_wait from ever sleeping again.
  wanted.events |= EPOLLET;
  epoll_ctl(events, EPOLL_CTL_ADD, wakeUp, &wanted);
  // Started last, since Run uses the descriptors and the handlers at once.
  thread = std::thread([this] { Run(); });
}

ClientSockets::~ClientSockets() {
  // Cleared before the write: a thread that woke up earlier would see itself still running and
  // could sleep for another second.
  isRunning = false;
  if (thread.joinable()) {
    const uint64_t one = 1;
    [[maybe_unused]] const ssize_t written = write(wakeUp, &one, sizeof one);
    thread.join();
  }
  connections.clear();
  for (const int one : {listener, events, wakeUp}) {
    if (one >= 0) close(one);
  }
}

void ClientSockets::Listen(int32_t firstPort, int32_t wantedPort) {
  // With firstPort 9000 and wantedPort 9030 it tries 9030 to 9099, then 9000 to 9029. A wanted
  // port outside the range counts as none.
  const int32_t begin = wantedPort >= firstPort && wantedPort < firstPort + PortsToTry ? wantedPort - firstPort : 0;
  for (int32_t i = 0; i < PortsToTry; ++i) {
    const int32_t wanted = firstPort + (begin + i) % PortsToTry;
    listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    const int yes = 1;  // else a program that was killed would keep its port for a minute
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(wanted));
    if (listener >= 0 && bind(listener, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0 &&
        listen(listener, SOMAXCONN) == 0) {
      port = wanted;
      return;
    }
    SvrInfo("TcpServer failed to listen on {0}, err:{1}", wanted, LastError());  // the next one may be free
    // Set back to -1, so that the destructor doesn't close the number again.
    if (listener >= 0) close(std::exchange(listener, -1));
  }
}

void ClientSockets::Run() {
  std::array<epoll_event, 64> ready;
  int64_t nextCheck = 0, stoppedAt = 0;
  for (;;) {
    if (!isRunning) {
      if (stoppedAt == 0) stoppedAt = NowMillis();
      // Repeated each round, which does no harm, as Close returns early the second time. The loop
      // goes on so that backlogs can leave and clients can end, for patienceAtStop at most.
      for (const auto& [id, connection] : connections) connection.stream->Close();
      if (connections.empty() || NowMillis() - stoppedAt > patienceAtStop) break;
    }
    // The second is also the beat for DropSilent when nothing happens. After an error count is -1,
    // and the loop below is skipped.
    const int count = epoll_wait(events, ready.data(), ready.size(), isRunning ? 1000 : 10);
    for (int i = 0; i < count; ++i) {
      const epoll_event& event = ready[static_cast<size_t>(i)];
      const auto found = connections.find(static_cast<int32_t>(event.data.u32));
      // Either a new client, the wake-up, or a connection dropped earlier in this batch. Accept
      // copes with all three, as the listener doesn't block.
      if (found == connections.end()) {
        if (isRunning) Accept();
        continue;
      }
      if (event.events & EPOLLOUT) found->second.stream->WriteBacklog();
      // Read comes last, since it may drop the connection and leave found invalid. Hang-ups and
      // errors go there too, because recv tells the reason.
      if (event.events & (EPOLLIN | EPOLLHUP | EPOLLERR)) Read(found->second);
    }
    if (NowMillis() < nextCheck) continue;
    nextCheck = NowMillis() + 1000;
    DropSilent();
  }
  SvrInfo("tcp listener exit");
}

void ClientSockets::Accept() {
  sockaddr_in address{};
  socklen_t size = sizeof address;
  const int descriptor = accept4(listener, reinterpret_cast<sockaddr*>(&address), &size, SOCK_CLOEXEC | SOCK_NONBLOCK);
  if (descriptor < 0) {
    if (errno == EAGAIN) return;
    SvrWarn("tcp listener accept err:{0}", LastError());
    // The waiting client is reported again at once, so without a pause the loop would spin.
    std::this_thread::sleep_for(std::chrono::milliseconds(10));  // the system may have no more descriptors
    return;
  }
  const int on = 1;
  setsockopt(descriptor, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
  char text[INET_ADDRSTRLEN];
  SvrInfo("Client connected! ip:{0}:{1}", inet_ntop(AF_INET, &address.sin_addr, text, sizeof text), ntohs(address.sin_port));
  const auto client = std::make_shared<FightClient>(++lastConnId, ntohl(address.sin_addr.s_addr));
  const auto stream = std::make_shared<Stream>(descriptor, events, lastConnId);
  client->BindStream(stream);
  connections.emplace(lastConnId, Connection{client, stream, {}, NowMillis()});
  epoll_event wanted{.events = EPOLLIN, .data = {.u32 = static_cast<uint32_t>(lastConnId)}};
  epoll_ctl(events, EPOLL_CTL_ADD, descriptor, &wanted);
  // The system gives out the lowest free number, so a high one shows how many descriptors the
  // whole program has in use.
  if (descriptor >= scarceFrom) DropOldestStranger();
}

void ClientSockets::DropOldestStranger() {
  // Ids rise and the map is sorted by them, so the first stranger is the oldest. It can be the
  // client just accepted, when all others are in rooms.
  const auto stranger = std::ranges::find_if(connections, [](const auto& one) { return !one.second.client->isInRoom; });
  if (stranger != connections.end()) Drop(stranger->first, "There are too many.");
}

// One piece at a time, so that everybody has a turn.
void ClientSockets::Read(Connection& connection) {
  std::array<uint8_t, readAtOnce> bytes;
  const ssize_t got = recv(connection.stream->Descriptor(), bytes.data(), bytes.size(), 0);
  if (got < 0 && (errno == EAGAIN || errno == EINTR)) return;
  // Drop destroys the connection behind the reference, so each call of it here returns at once.
  const int32_t connId = connection.client->ConnId;
  if (got < 0) return Drop(connId, LastError());
  if (got == 0) return Drop(connId, "The connection was closed by the other side.");
  // Reading goes on after Close only to notice the client's end; the bytes are thrown away.
  if (connection.stream->IsClosing()) return;  // nobody wants it any more
  connection.lastRead = NowMillis();

  std::vector<uint8_t>& unread = connection.unread;
  unread.insert(unread.end(), bytes.begin(), bytes.begin() + got);
  std::span<const uint8_t> rest = unread;
  while (rest.size() >= GameNetPack::PackSizeLen) {
    const uint32_t length = NetModule::BigEndian::ToUInt32(rest);
    // The length covers the overhead and the body, but not itself; a smaller one would leave no
    // room for the overhead. Both limits are checked before waiting for the rest, so unread can't
    // grow to whatever a client announces.
    if (length < GameNetPack::Overhead) return Drop(connId, Format("bytesSize len={0} err", length));
    if (length > static_cast<uint32_t>(largestPack)) {
      return Drop(connId, Format("bytesSize len={0} over max:{1}", length, largestPack));
    }
    if (rest.size() < GameNetPack::PackSizeLen + length) break;
    const auto pack = rest.subspan(GameNetPack::PackSizeLen, length);
    const auto body = pack.subspan(GameNetPack::Overhead);
    FightMsg message{{NetModule::BigEndian::ToUInt16(pack), {body.begin(), body.end()}}, connection.client, nullptr};
    if (!handlers.onMessage(std::move(message))) return Drop(connId, "It sends too much before it is in a room.");
    rest = rest.subspan(GameNetPack::PackSizeLen + length);
  }
  // Done after the loop, because rest points into unread. If 30 of 100 bytes are the beginning of
  // a pack, the first 70 go.
  unread.erase(unread.begin(), unread.end() - static_cast<std::ptrdiff_t>(rest.size()));
}

void ClientSockets::DropSilent() {
  const int64_t now = NowMillis();
  for (auto next = connections.begin(); next != connections.end();) {
    // Moved on before Drop erases the entry; the other iterators of a map stay valid.
    const auto& [connId, connection] = *next++;
    int64_t closedAt = 0;
    if (connection.stream->IsClosing(&closedAt)) {
      if (now - closedAt > patienceAtEnd) Drop(connId, "It doesn't end.");
    } else if (now - connection.lastRead > readTimeoutMs) {
      Drop(connId, "It has been silent for too long.");
    } else if (!connection.client->isInRoom && now - connection.since > patienceForStrangers) {
      Drop(connId, "It has not logged in.");
    }
  }
}

void ClientSockets::Drop(int32_t connId, const std::string& reason) {
  // The id must be in the map; the callers take it from there.
  const auto found = connections.find(connId);
  const Connection connection = std::move(found->second);
  connections.erase(found);
  // Taken out by hand, as a client that still holds the stream keeps the descriptor open, and
  // epoll would go on reporting it.
  epoll_ctl(events, EPOLL_CTL_DEL, connection.stream->Descriptor(), nullptr);
  SvrWarn("HandleConnection id={0}, exp={1}", connId, reason);
  connection.stream->Close();
  handlers.onEnd(connection.client);
}

}  // namespace zarn::FightServer
