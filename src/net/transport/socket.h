#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "engine/core/error.h"

namespace zarn::NetModule {

// A blocking call ended because its socket was stopped.
ZARN_ERROR(StoppedError, Error);
ZARN_ERROR(RefusedError, IoError);  // the device is there, but nobody listens at that port

struct EndPoint {
  uint32_t address = 0;  // IPv4 in host order
  uint16_t port = 0;

  // Takes an address literal as it is; looks other names up, which blocks. Throws when there is none.
  static EndPoint Resolve(const std::string& host, uint16_t port);
  std::string ToString() const;
};

// An IPv4 socket whose blocking calls can be ended by another thread. The descriptor is closed by the
// destructor, after the threads that use it: a late write could otherwise land in a reused one.
class Socket {
 public:
  enum class Kind { Tcp, Udp };
  using Deadline = std::optional<std::chrono::steady_clock::time_point>;

  explicit Socket(Kind kind);
  Socket(Kind kind, int connected);  // takes the descriptor over
  ~Socket();
  Socket(const Socket&) = delete;
  Socket& operator=(const Socket&) = delete;

  void Connect(const EndPoint& peer, Deadline deadline = std::nullopt);
  void SetNoDelay();
  // Waits for bytes or one datagram; 0 at the end of a TCP stream, nothing when the deadline has passed.
  std::optional<size_t> Receive(std::span<uint8_t> buffer, Deadline deadline = std::nullopt);
  // TCP: all of it, waiting for room. UDP: one datagram, dropped when there is no room.
  void Send(std::span<const uint8_t> bytes);

  // From any thread: every blocking call ends with StoppedError, now and later.
  void Stop();
  bool IsStopped() const;

 private:
  bool Wait(short events, Deadline deadline);

  const Kind kind;
  int descriptor = -1;
  int stopSignal = -1;
};

}  // namespace zarn::NetModule
