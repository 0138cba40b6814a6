#pragma once

#include <atomic>
#include <cstdint>

namespace zarn::NetModule {

// What went over a connection. Counted by its threads, readable by all.
class NetStatistics {
 public:
  void OnSend(int64_t size) { Count(_send, _sendPackets, size); }
  void OnReceive(int64_t size) { Count(_receive, _receivePackets, size); }

  std::atomic<int64_t> _send = 0, _receive = 0;  // bytes, with the framing
  std::atomic<int64_t> _sendPackets = 0, _receivePackets = 0;
  std::atomic<bool> _enabled = true;

 private:
  void Count(std::atomic<int64_t>& bytes, std::atomic<int64_t>& packets, int64_t size) {
    if (!_enabled) return;
    bytes += size;
    ++packets;
  }
};

}  // namespace zarn::NetModule
