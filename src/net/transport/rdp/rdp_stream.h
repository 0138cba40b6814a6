#pragma once

#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <memory>
#include <mutex>
#include <vector>

#include "net/transport/byte_stream.h"
#include "net/transport/periodic_timer.h"
#include "net/transport/rdp/packet_queue.h"
#include "net/transport/rdp/rdp_log.h"
#include "net/transport/socket.h"

namespace zarn::NetModule::RDP {

// Reliable, ordered messages over a connected UDP socket. Each new load travels with up to three older
// unacknowledged ones, so that one lost datagram is repaired by the next; what stays unacknowledged is
// sent again.
class RdpStream : public ByteStream, public RdpLog {
 public:
  // Dials the server until it answers, the socket fails or is stopped; throws in the last two cases.
  explicit RdpStream(Socket& socket);
  // The server's end, for a socket that is connected to a peer whose dial was answered.
  static std::unique_ptr<RdpStream> Accept(Socket& socket);
  ~RdpStream() override;

  size_t Read(std::span<uint8_t> buffer) override;         // one whole message
  void Write(std::span<const uint8_t> message) override;   // one whole message
  void Close() override;

  int32_t WriteTimeout = 0;  // ms; 0: a write may wait without limit

 private:
  static constexpr int RedundantNum = 3;

  struct Dialled {};
  RdpStream(Socket& socket, Dialled);

  static void DialServer(Socket& socket);
  void WriteOne(std::span<const uint8_t> payload, bool subPacket);
  void WaitForPlace(const PacketLoad& load);
  void Resend();
  void Send(const char* title, DatagramWriter& writer);
  void SendAck();
  void ReceiveDatagram();

  Socket& socket;
  std::atomic<bool> closed = false;
  std::mutex writeMutex;  // a whole message at a time; the timer sends nothing again meanwhile
  std::mutex ackMutex;
  std::condition_variable acknowledged;
  std::atomic<int64_t> lossAge = 0;     // a load unacknowledged for this long is sent again
  std::atomic<bool> hasResent = false;  // by a writer too; the timer then leaves its turn out
  Window window;                        // used by the reading thread only
  Queue sending{"send"};
  Queue receiving{" recv"};
  std::vector<uint8_t> datagram = std::vector<uint8_t>(65'536);
  std::vector<uint8_t> message;
  uint32_t nextSeq = 0;
  std::unique_ptr<PeriodicTimer> resendTimer;
};

}  // namespace zarn::NetModule::RDP
