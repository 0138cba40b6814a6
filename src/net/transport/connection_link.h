#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "net/transport/connection.h"
#include "net/transport/net_queue.h"
#include "net/transport/periodic_timer.h"
#include "net/transport/protocol.h"
#include "net/transport/socket.h"

namespace zarn::NetModule {

// What the threads of a connection work on. The owner's thread starts them and stops them.
class Connection::Link {
 public:
  explicit Link(ConnectionParam param) : param(std::move(param)) {}
  ~Link() { Stop(); }

  void StartConnecting();
  bool IsConnecting() const { return !connectEnded; }
  void StartMessages();  // once the connection stands
  // Ends every thread and closes the socket. No other function may be called afterwards, but for reading.
  void Stop();

  std::optional<ConnectionError> RecordedError() const;
  std::string RecordedException() const;

  const ConnectionParam param;
  NetQueue<> sendQueue{16'777'216, "send"};
  NetQueue<> receiveQueue{16'777'216, "recv"};

  int64_t connectStart = 0;
  std::atomic<int64_t> lastSeen = 0;
  std::atomic<int64_t> roundTrip = 0;
  std::atomic<int32_t> frameGap = 0;
  std::atomic<bool> isDelayed = false;
  std::atomic<bool> wasRefused = false;
  NetStatistics statistics;  // heartbeats that were sent don't count

  mutable std::mutex listMutex;
  std::vector<FrameTimeInfo> frames;
  std::vector<int32_t> pings;

 private:
  enum class Side { Send, Receive };

  void RunConnect();
  void NoteConnectFailure();  // inside a catch block
  void RunSend();
  void RunReceive();
  void RecordFailure(Side side);
  void Record(ConnectionError error, std::string exception);

  void TickHeart();
  void WriteHeart();
  void ReadHeart(const GameNetPack& pack);
  void NoteFrame();
  bool IsDelayed() const;

  std::unique_ptr<Socket> socket;
  std::unique_ptr<ByteStream> stream;
  std::optional<ProtocolReader> reader;
  std::optional<ProtocolWriter> writer;
  std::mutex writerMutex;  // the send thread against the heartbeat
  GameProtocol marshaler;

  std::atomic<bool> connectEnded = false;
  std::atomic<bool> stopping = false;
  std::atomic<bool> heartUnanswered = false;
  int64_t lastFrame = 0;  // used by the receive thread only

  mutable std::mutex errorMutex;
  std::optional<ConnectionError> error;
  std::string exception;

  std::thread connectThread;
  std::thread sendThread;
  std::thread receiveThread;
  std::unique_ptr<PeriodicTimer> heart;
};

}  // namespace zarn::NetModule
