#pragma once

#include <atomic>
#include <cstdint>
#include <thread>

namespace zarn::FightServer {

// Sends back what it gets, so that clients can measure how far away this server is.
class PingListener {
 public:
  ~PingListener() { StopPingListen(); }

  bool StartPingListen();  // on the first port that is free, of a hundred
  void StopPingListen();
  int32_t GetPingListenPort() const { return RealListenPort; }

 private:
  void DealPingMsg() const;

  static constexpr int32_t beginPort = 12000, endPort = 12100;
  int32_t RealListenPort = 0;
  std::atomic<bool> m_running = false;
  int m_udpServer = -1;
  std::thread thread;
};

}  // namespace zarn::FightServer
