#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <vector>

#include "net/transport/byte_stream.h"
#include "net/transport/kcp/kcp_link.h"
#include "net/transport/periodic_timer.h"
#include "net/transport/socket.h"

namespace zarn::NetModule::Kcp {

// A KCP link over a connected UDP socket, as a stream of bytes.
class KcpStream : public ByteStream {
 public:
  explicit KcpStream(Socket& socket);
  ~KcpStream() override;

  size_t Read(std::span<uint8_t> buffer) override;
  void Write(std::span<const uint8_t> bytes) override;
  void Close() override;

 private:
  void RequireOpen() const;

  Socket& socket;
  std::atomic<bool> closed = false;
  std::mutex mutex;  // one thread in the link at a time
  KcpLink link;
  std::vector<uint8_t> datagram = std::vector<uint8_t>(65'536);
  std::unique_ptr<PeriodicTimer> updateTimer;
};

}  // namespace zarn::NetModule::Kcp
