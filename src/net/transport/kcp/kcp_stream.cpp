/*
 * Runs a KcpLink over a UDP socket. The reader, writers and a 10 ms timer all enter the link under
 * one mutex, and whichever of them is inside sends its datagrams.
 */
#include "net/transport/kcp/kcp_stream.h"

#include <random>

#include "engine/core/error.h"
#include "net/transport/transport_clock.h"

namespace zarn::NetModule::Kcp {

using namespace std::chrono_literals;

namespace {

uint32_t DrawConversation() {
  std::random_device random;
  return std::uniform_int_distribution<uint32_t>(1, 2'147'483'646)(random);
}

// Cutting to 32 bits is fine, as the link compares times by their wrapped difference.
uint32_t Now() { return static_cast<uint32_t>(NowMillis()); }

}  // namespace

KcpStream::KcpStream(Socket& socket)
    : socket(socket), link(DrawConversation(), [&socket](std::span<const uint8_t> bytes) { socket.Send(bytes); }) {
  updateTimer = std::make_unique<PeriodicTimer>(10ms, 10ms, [this] {
    if (closed) return;
    std::lock_guard lock(mutex);
    try {
      link.Update(Now());
    } catch (const Error&) {
      // The reading thread meets the same error and reports it.
    }
  });
}

KcpStream::~KcpStream() { Close(); }

void KcpStream::Close() {
  // Set first, so that a tick that starts from now on leaves the link alone.
  closed = true;
  updateTimer = nullptr;
}

void KcpStream::RequireOpen() const {
  if (closed) throw DisposedError("KcpStream");
}

size_t KcpStream::Read(std::span<uint8_t> buffer) {
  for (;;) {
    RequireOpen();
    {
      std::lock_guard lock(mutex);
      if (const size_t count = link.Receive(buffer); count > 0) return count;
    }
    // Waits without the mutex, or writers and retransmissions would stand still until something
    // arrives.
    const size_t size = socket.Receive(datagram).value_or(0);
    std::lock_guard lock(mutex);
    link.Input(std::span(datagram).first(size), Now());
  }
}

void KcpStream::Write(std::span<const uint8_t> bytes) {
  RequireOpen();
  std::lock_guard lock(mutex);
  // Doesn't wait for the other side's window; what has no room stays queued in the link.
  link.Send(bytes, Now());
}

}  // namespace zarn::NetModule::Kcp
