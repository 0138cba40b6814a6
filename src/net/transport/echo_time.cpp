/*
 * Measures how long a one-byte UDP datagram takes to an echo server and back. MeasureEcho moves
 * the blocking work to a worker, where MeasureBest resolves the host and tries several times over
 * one socket, keeping the shortest delay. A failed try costs only itself; a host that can't be
 * resolved ends the whole measurement.
 */
#include "net/transport/echo_time.h"

#include <arpa/inet.h>

#include <array>

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/main_loop.h"
#include "net/transport/socket.h"

namespace zarn::NetModule {

using std::chrono::duration_cast;
using std::chrono::milliseconds;
using std::chrono::steady_clock;

namespace {

constexpr uint8_t echoAttempts = 3;
constexpr milliseconds echoPatience{1000};

// An answer to an earlier datagram has another number, and is as good as none.
int32_t MeasureOnce(Socket& socket, uint8_t number) {
  std::array<uint8_t, 1> bytes{number};
  const auto start = steady_clock::now();
  socket.Send(bytes);
  // The answer overwrites the number that was sent, in the same one-byte buffer.
  const auto count = socket.Receive(bytes, start + echoPatience);
  if (!count) throw IoError("There was no answer in time.");
  const auto passed = duration_cast<milliseconds>(steady_clock::now() - start);
  // An empty answer leaves the sent number in the buffer, so the count has to be checked as well.
  return *count > 0 && bytes[0] == number ? static_cast<int32_t>(passed.count()) : -1;
}

int32_t MeasureBest(const std::string& host, uint16_t port) {
  EndPoint server;
  // Only a failed lookup becomes this error, so a caller can tell a wrong name from a server that
  // stays silent, which gives -1.
  try {
    server = EndPoint::Resolve(host, port);
  } catch (const Error& error) {
    throw UnknownHostError(error.what());
  }
  int32_t best = -1;
  std::string failure;
  Socket socket(Socket::Kind::Udp);
  socket.Connect(server);
  // The datagrams carry 3, 2 and 1, so a late answer to one can't pass for the answer to the next.
  for (uint8_t number = echoAttempts; number > 0; --number) {
    try {
      const int32_t delay = MeasureOnce(socket, number);
      // Delays of 40, -1 and 25 leave 25.
      if (delay >= 0 && (best < 0 || delay < best)) best = delay;
    } catch (const Error& error) {
      failure = error.what();
    }
  }
  if (best < 0) zarn::Log(LogLevel::Error, "Ping", Format("[UDP] ping {0}, err={1}", server.ToString(), failure));
  return best;
}

}  // namespace

bool IsAddress(const std::string& host) {
  in_addr parsed;
  return inet_pton(AF_INET, host.c_str(), &parsed) == 1;
}

Task<int32_t> MeasureEcho(std::string host, uint16_t port) {
  return MainLoop::RunOnWorker([host, port] { return MeasureBest(host, port); });
}

}  // namespace zarn::NetModule
