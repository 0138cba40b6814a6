#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/core/task.h"
#include "net/lockstep/ls_login_param.h"
#include "net/transport/connection.h"
#include "net/transport/message_dispatcher.h"

namespace zarn::LockstepModule::Internal {

using Define::LsConnType;
using MessageDispatcher = NetModule::MessageDispatcher<>;

// The client's hold on the network: at most one connection to a relay, over one of three transports.
class ConnectionControl : public Object {
 public:
  ~ConnectionControl() override { CloseConn(); }

  // Knows hosts that the system doesn't: the answer is an address, or empty. Filled where the services are known.
  static inline std::function<Task<std::string>(std::string host)> FindAddress;

  std::function<void()> OnConnected;
  std::function<void(NetModule::ConnectionError)> OnFailed;  // a try that failed, or a connection that broke

  template <class Message> void RegisterOneMessage(int32_t id, std::function<void(const Message&)> handler) {
    _dispatcher.Add<Message>(static_cast<uint32_t>(id), std::move(handler));
  }
  void RegisterOneMessage(int32_t id, MessageDispatcher::Handler handler) {
    _dispatcher.Add(static_cast<uint32_t>(id), std::move(handler));
  }

  // Replaces the connection. An address that can't be read is logged and leaves the old one alone.
  void ConnectServer(const std::string& tcpAddr, const std::string& kcpAddr, const std::string& rdpAddr, LsConnType connType,
                     int32_t heartTickTimeMs, int32_t heartTimeoutMs, int32_t checkFrameDelayCount, int32_t netDelayValueMs);
  static bool ParseIpPort(const std::string& address, std::string& host, int32_t& port);
  void SendMessage(int32_t id, const google::protobuf::MessageLite& message);  // dropped while not connected
  void Update();
  void CloseConn();
  bool IsFindingHost() const { return isFindingHost; }  // the connection itself hasn't been tried yet
  bool WasRefused() const { return _conn && _conn->WasRefused(); }  // nobody listens there

  // Without a connection -1, false and empty
  int32_t GetPing() const { return _conn ? static_cast<int32_t>(_conn->RTT()) : -1; }
  int32_t GetFrameMsDiff() const { return _conn ? _conn->FrameMsDiff() : -1; }
  bool NetDelay() const { return _conn && _conn->NetDelay(); }
  std::vector<NetModule::FrameTimeInfo> GetFrameTimeList() const;
  std::vector<int32_t> GetPingList() const;

 private:
  using MakeParam = std::function<NetModule::ConnectionParam(const std::string& host)>;

  static Task<> OpenByName(Ptr<ConnectionControl> self, std::string host, MakeParam makeParam, LsConnType connType);
  void Open(const NetModule::ConnectionParam& param, LsConnType connType);
  void Fail(const std::string& error);
  void OnOpen(Ptr<NetModule::Connection> conn);
  void OnBroken(Ptr<NetModule::Connection> conn, NetModule::ConnectionError error);
  void OnMessage(Ptr<NetModule::Connection> conn, const NetModule::GameNetPack& pack);

  Ref<NetModule::Connection> _conn;
  MessageDispatcher _dispatcher;
  std::string _tcpAddr, _kcpAddr, _rdpAddr;
  int32_t attempt = 0;  // a look-up that ends after the next one began is forgotten
  bool isFindingHost = false;
};

}  // namespace zarn::LockstepModule::Internal
