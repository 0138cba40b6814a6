#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/delegate.h"
#include "engine/core/marks.h"
#include "engine/core/object.h"
#include "net/transport/game_net_pack.h"
#include "net/transport/net_statistics.h"
#include "net/transport/socket.h"

namespace zarn::NetModule {

enum class ConnectionType : int32_t { Undefined = 0, Tcp = 1, Kcp = 2, Rdp = 3 };

enum class ConnectionState : int32_t { Undefined = 0, PrepareConnect = 1, Connected = 2, Closed = 3 };

enum class ConnectionError : int32_t {
  None = 0,
  ConnectFailed = 1,
  SendBroken = 2,
  RecvBroken = 3,
  DataOverLimit = 4,
  HeartTimeout = 5,
  WriteBufferError = 6,
  WorkThreadException = 7,
  ProtocolViolation = 8,
  SendThreadAbort = 9,
  SendThreadInterrupted = 10,
  RecvThreadAbort = 11,
  RecvThreadInterrupted = 12,
};

struct ConnectionParam {
  // Looks a host name up, which blocks.
  ConnectionParam(std::string address, int32_t port, ConnectionType type);

  ConnectionType connType;
  int32_t ConnectTimeout = 15'000;
  uint32_t HeartMsgID = 1;
  bool EnableDefaultHeartBeat = true;
  int32_t HeartTickTime = 1'000;
  int32_t HeartTickTimeout = 15'000;  // silence after which the link counts as dead
  bool LazyHeartbeat = false;         // send heartbeats only after silence
  std::string Addr;
  int32_t Port;
  EndPoint RemoteEndPoint;
  bool AutoFlush = true;
  uint16_t SvrFrameMsgID = 1004;
  int32_t CheckFrameDelayCount = 0;  // how many recent frame gaps are averaged; 0: none
  int32_t NetDelayValueMs = 0;       // an average gap above this counts as delayed; 0: never
};

struct FrameTimeInfo {
  int32_t Seq = 0;
  int32_t TimeMsDelay = 0;  // since the frame message before; 0 for the first
};

// A connection that carries messages to a game server and back. Threads of its own do the work; its
// owner learns of everything inside `Update`, `SendData` or `Close`, on its own thread, and may drop the
// connection inside each callback. A connection is used once.
class Connection : public Object {
 public:
  static constexpr int32_t MaxPackSize = 2'097'152;

  explicit Connection(ConnectionParam param);
  ~Connection() override;

  Delegate<void(Ptr<Connection>)> ConnectedEvent;
  Delegate<void(Ptr<Connection>, ConnectionError)> ConnectErrorEvent;  // the connection is already closed
  Delegate<void(Ptr<Connection>, const GameNetPack&)> RecvMsgEvent;

  void Connect();
  void Update();
  void SendData(GameNetPack pack);
  void Close();

  ConnectionState GetConnectState() const { return state; }
  const ConnectionParam& InitParam() const;
  PROPERTY double RTT() const;         // ms; 0 before the first answer, -1 while one is overdue
  PROPERTY bool NetDelay() const;      // frame messages arrive too slowly
  PROPERTY int32_t FrameMsDiff() const;
  PROPERTY int64_t LastSeen() const;
  PROPERTY std::string LastThreadException() const;
  HIDDEN bool WasRefused() const;  // the device is there, but nobody listens at that port
  PROPERTY std::vector<FrameTimeInfo> FrameList() const;
  PROPERTY std::vector<int32_t> PingList() const;
  HIDDEN const NetStatistics& Statistics() const;
  static int64_t NowMillis();

  static inline bool HeartDebugLog = false;  // a line for each heartbeat; to be set before connecting

 private:
  class Link;

  void OnConnectThreadEnded();
  void Dispatch();
  void Fail(ConnectionError error);

  ConnectionState state = ConnectionState::Undefined;
  std::unique_ptr<Link> link;
};

}  // namespace zarn::NetModule
