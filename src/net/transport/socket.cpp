/*
 * Gives a non-blocking IPv4 socket the look of a blocking one: whatever has to wait does so in one
 * poll over two descriptors, the socket and an eventfd. A stop writes to the eventfd and nothing
 * here reads it back, so it stays readable and later waits throw as well. Receiving waits before
 * it reads, while sending tries at once and waits only when there is no room.
 */
#include "net/transport/socket.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>

namespace zarn::NetModule {

namespace {

[[noreturn]] void ThrowSystemError(const char* what, int code = errno) {
  throw IoError(std::string(what) + ": " + std::generic_category().message(code));
}

sockaddr_in ToSystemAddress(const EndPoint& endPoint) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(endPoint.address);
  address.sin_port = htons(endPoint.port);
  return address;
}

}  // namespace

EndPoint EndPoint::Resolve(const std::string& host, uint16_t port) {
  addrinfo hints{};
  hints.ai_family = AF_INET;
  addrinfo* found = nullptr;
  if (const int code = getaddrinfo(host.c_str(), nullptr, &hints, &found); code != 0) {
    throw IoError(host + ": " + gai_strerror(code));
  }
  EndPoint result{.port = port};
  const bool any = found != nullptr;
  // Only the first result counts. Its address is copied out before the list is freed, and the
  // throw comes after that, so neither way leaks the list.
  if (any) result.address = ntohl(reinterpret_cast<sockaddr_in*>(found->ai_addr)->sin_addr.s_addr);
  freeaddrinfo(found);
  if (!any) throw Error("Provided remoteIPAddress string was not succesfully parsed.");
  return result;
}

std::string EndPoint::ToString() const {
  const in_addr bytes{htonl(address)};
  char text[INET_ADDRSTRLEN];
  return std::string(inet_ntop(AF_INET, &bytes, text, sizeof text)) + ":" + std::to_string(port);
}

Socket::Socket(Kind kind)
    : Socket(kind, socket(AF_INET, (kind == Kind::Tcp ? SOCK_STREAM : SOCK_DGRAM) | SOCK_CLOEXEC, 0)) {}

Socket::Socket(Kind kind, int connected) : kind(kind), descriptor(connected) {
  if (descriptor < 0) ThrowSystemError("socket");
  fcntl(descriptor, F_SETFL, fcntl(descriptor, F_GETFL) | O_NONBLOCK);
  stopSignal = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
  if (stopSignal < 0) {
    const int code = errno;
    // A constructor that throws gets no destructor call, so the descriptor is closed by hand;
    // errno was kept because close may change it.
    close(descriptor);
    ThrowSystemError("eventfd", code);
  }
}

Socket::~Socket() {
  close(descriptor);
  close(stopSignal);
}

void Socket::Stop() {
  const uint64_t one = 1;
  [[maybe_unused]] const ssize_t written = write(stopSignal, &one, sizeof one);
}

bool Socket::IsStopped() const {
  pollfd stop{stopSignal, POLLIN, 0};
  return poll(&stop, 1, 0) > 0;
}

// False when the deadline has passed.
bool Socket::Wait(short events, Deadline deadline) {
  pollfd watched[2] = {{descriptor, events, 0}, {stopSignal, POLLIN, 0}};
  for (;;) {
    int timeout = -1;
    if (deadline) {
      // Rounds up: 0.4 ms left become 1, not 0, so the wait doesn't end before the deadline. A
      // deadline already past gives 0, which still looks once. It is worked out anew after a
      // signal.
      const auto left = std::chrono::ceil<std::chrono::milliseconds>(*deadline - std::chrono::steady_clock::now());
      timeout = static_cast<int>(std::max<int64_t>(0, left.count()));
    }
    const int ready = poll(watched, 2, timeout);
    if (ready < 0 && errno == EINTR) continue;
    if (ready < 0) ThrowSystemError("poll");
    // Checked before the result, so a stop wins over bytes that are ready too.
    if (watched[1].revents != 0) throw StoppedError("The connection was stopped.");
    return ready > 0;
  }
}

void Socket::Connect(const EndPoint& peer, Deadline deadline) {
  const sockaddr_in address = ToSystemAddress(peer);
  if (connect(descriptor, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0) return;
  int code = errno;
  socklen_t size = sizeof code;
  if (code == EINPROGRESS) {
    if (!Wait(POLLOUT, deadline)) ThrowSystemError("connect", ETIMEDOUT);
    // The outcome of the handshake replaces EINPROGRESS in code: 0 when connected, otherwise the
    // reason.
    getsockopt(descriptor, SOL_SOCKET, SO_ERROR, &code, &size);
  }
  if (code == ECONNREFUSED) throw RefusedError("connect: nobody listens there");
  if (code != 0) ThrowSystemError("connect", code);
}

void Socket::SetNoDelay() {
  const int on = 1;
  setsockopt(descriptor, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
}

std::optional<size_t> Socket::Receive(std::span<uint8_t> buffer, Deadline deadline) {
  for (;;) {
    if (!Wait(POLLIN, deadline)) return std::nullopt;
    const ssize_t got = recv(descriptor, buffer.data(), buffer.size(), 0);
    if (got >= 0) return static_cast<size_t>(got);
    // Readiness can turn out false, as for a datagram dropped by its checksum, so EAGAIN goes back
    // to waiting.
    if (errno != EAGAIN && errno != EINTR) ThrowSystemError("recv");
  }
}

void Socket::Send(std::span<const uint8_t> bytes) {
  while (!bytes.empty()) {
    // Without MSG_NOSIGNAL a closed peer would raise SIGPIPE, which ends the process by default,
    // instead of an error.
    const ssize_t sent = send(descriptor, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    if (sent >= 0) {
      // TCP may take only a part: of 1000 bytes with 600 taken, the last 400 go round again.
      bytes = bytes.subspan(static_cast<size_t>(sent));
    } else if (errno == EAGAIN) {
      if (kind == Kind::Udp) return;  // as good as lost on the way
      Wait(POLLOUT, std::nullopt);
    } else if (errno != EINTR) {
      ThrowSystemError("send");
    }
  }
}

}  // namespace zarn::NetModule
