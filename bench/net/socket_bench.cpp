/*
 * Sends 100,000 messages of 48 bytes over TCP and waits for all of them to come back, once through
 * the connection class and once with plain socket calls. The server thread takes one client after
 * another, reads the full amount, and only then returns the same bytes. Both sides must therefore
 * send exactly that many bytes, and each counts what returns before its run is accepted.
 */
#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <cstdlib>
#include <thread>
#include <vector>

#include "net/transport/connection.h"
#include "net_bench.h"
#include "ratio.h"

// Messages of a connection beside a plain loop of send and recv, both with a server in this process that
// answers with all that it got once it has got it.
namespace zarn {
namespace {

using namespace NetModule;

// Six bytes go before each body, so a run sends 100,000 × 54 = 5.4 million bytes each way.
constexpr size_t total = 100'000, bodySize = 48, frameSize = bodySize + 6;
constexpr uint16_t messageId = 100;

class Server {
 public:
  sockaddr_in address{};

  Server() {
    socklen_t size = sizeof address;
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    // No port is set before bind, so the system picks one, and getsockname writes it into address
    // for the clients.
    const bool isReady = bind(listener, reinterpret_cast<sockaddr*>(&address), size) == 0 && listen(listener, 4) == 0 &&
                         getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size) == 0;
    if (!isReady) std::abort();
    thread = std::thread([this] {
      for (int client; (client = accept(listener, nullptr, nullptr)) >= 0; close(client)) Answer(client);
    });
  }
  ~Server() {
    // Wakes the thread from accept, which then fails and ends its loop. The descriptor is closed
    // only after the join, while nobody uses it.
    shutdown(listener, SHUT_RDWR);
    thread.join();
    close(listener);
  }

 private:
  static void Answer(int client) {
    std::vector<char> bytes(total * frameSize);
    // Reading everything before answering lets a client send all its messages without reading in
    // between.
    if (recv(client, bytes.data(), bytes.size(), MSG_WAITALL) != static_cast<ssize_t>(bytes.size())) return;
    if (send(client, bytes.data(), bytes.size(), MSG_NOSIGNAL) < 0) return;
    recv(client, bytes.data(), 1, 0);  // until the other side ends
  }

  const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  std::thread thread;
};

void Check(size_t received) {
  if (received != total) std::printf("only %zu messages came\n", received), std::exit(1);
}

void RunOurs(const sockaddr_in& server) {
  ConnectionParam param("127.0.0.1", ntohs(server.sin_port), ConnectionType::Tcp);
  // The server counts bytes, so messages beyond the expected ones would upset its sum.
  param.EnableDefaultHeartBeat = false;
  const auto connection = MakeOwn<Connection>(param);
  size_t received = 0;
  connection->ConnectedEvent = [](Ptr<Connection> open) {
    for (size_t i = 0; i < total; ++i) open->SendData({messageId, std::vector<uint8_t>(bodySize)});
  };
  connection->RecvMsgEvent = [&](auto, const GameNetPack& pack) { received += pack.body.size() == bodySize; };
  connection->Connect();
  // A closed connection ends the wait too, and Check then reports the messages that are lacking.
  while (received < total && connection->GetConnectState() != ConnectionState::Closed) {
    connection->Update();
    std::this_thread::yield();
  }
  Check(received);
}

void RunPlain(const sockaddr_in& server) {
  const int client = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  const int on = 1;
  // Without this the system could hold small frames back to join them.
  setsockopt(client, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
  if (connect(client, reinterpret_cast<const sockaddr*>(&server), sizeof server) != 0) std::abort();
  // Four bytes of length, highest first, then two of id. The length counts id and body but not
  // itself: 48 + 2 = 50.
  std::array<uint8_t, frameSize> frame{0, 0, 0, bodySize + 2, 0, messageId};
  size_t received = 0;
  for (size_t i = 0; i < total; ++i) send(client, frame.data(), frameSize, MSG_NOSIGNAL);
  for (size_t i = 0; i < total; ++i) {
    // MSG_WAITALL gathers a whole frame even when it arrives in pieces. The buffer can be reused,
    // as all sending is over.
    received += recv(client, frame.data(), frameSize, MSG_WAITALL) == frameSize && frame[5] == messageId;
  }
  close(client);
  Check(received);
}

}  // namespace

void CompareMessages() {
  const Server server;
  CompareRuns(
      "100000 messages, beside plain send and recv", [&] { RunOurs(server.address); }, [&] { RunPlain(server.address); },
      1.5);
}

}  // namespace zarn
