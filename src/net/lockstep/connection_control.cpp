/*
 * Turns a server address into a connection and passes that connection's events on to callbacks and
 * registered message handlers. ConnectServer picks one of three addresses by transport, closes
 * what was open and goes on to Open, directly for an IPv4 literal and through the coroutine
 * OpenByName for a name. The counter attempt ties these together: CloseConn raises it, and a
 * look-up that finds it changed gives up silently. Update passes the caller's tick on to the
 * connection.
 */
#include "net/lockstep/connection_control.h"

#include <arpa/inet.h>

#include "LsApi.pb.h"
#include "engine/core/main_loop.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "net/transport/log_helper.h"

namespace zarn::LockstepModule::Internal {

using NetModule::Connection;
using NetModule::ConnectionError;
using NetModule::ConnectionParam;
using NetModule::ConnectionState;
using NetModule::ConnectionType;
using NetModule::GameNetPack;
using NetModule::Log::LogHelper;

namespace {

// Nothing for a value that is no transport
std::optional<ConnectionType> TransportOf(LsConnType type) {
  switch (type) {
    case LsConnType::Rdp: return ConnectionType::Rdp;
    case LsConnType::Kcp: return ConnectionType::Kcp;
    case LsConnType::Tcp: return ConnectionType::Tcp;
  }
  return std::nullopt;
}

bool IsAddressLiteral(const std::string& host) {
  in_addr ignored;
  return inet_pton(AF_INET, host.c_str(), &ignored) == 1;
}

// Zero or less means that the parameter's own default stays.
void SetIfAny(int32_t& value, int32_t given) {
  if (given > 0) value = given;
}

}  // namespace

bool ConnectionControl::ParseIpPort(const std::string& address, std::string& host, int32_t& port) {
  const std::vector<std::string_view> pieces = Split(address, ":");
  const std::optional<int32_t> number = pieces.size() < 2 ? std::nullopt : ParseInt(pieces[1]);
  if (!number) return false;
  host = pieces[0];
  port = *number;
  return true;
}

void ConnectionControl::ConnectServer(const std::string& tcpAddr, const std::string& kcpAddr, const std::string& rdpAddr,
                                      LsConnType connType, int32_t heartTickTimeMs, int32_t heartTimeoutMs,
                                      int32_t checkFrameDelayCount, int32_t netDelayValueMs) {
  const std::optional<ConnectionType> transport = TransportOf(connType);
  // An unknown transport or an empty address is only logged. From an unreadable one on, failures
  // reach OnFailed too, perhaps before this method has returned.
  if (!transport) return LogHelper::ErrorF("Connect Server Unknown connType={0}.", connType);
  const std::string address = connType == LsConnType::Rdp ? rdpAddr : connType == LsConnType::Kcp ? kcpAddr : tcpAddr;
  if (address.empty()) return LogHelper::ErrorF("svrAddr is empty!");
  std::string host;
  int32_t port = 0;
  if (!ParseIpPort(address, host, port)) {
    LogHelper::ErrorF("ParseIpPort err, svrAddr={0}, connType={1}", address, *transport);
    return Fail("This is no address.");
  }
  _tcpAddr = tcpAddr;
  _kcpAddr = kcpAddr;
  _rdpAddr = rdpAddr;
  // Also voids a look-up still under way, and has to come before OpenByName notes the counter.
  CloseConn();

  // Everything is captured by value, because OpenByName may call this on a worker, after this
  // method's arguments have gone.
  const auto makeParam = [=](const std::string& address) {
    ConnectionParam param(address, port, *transport);
    param.SvrFrameMsgID = ::orvane::orvservice::fight::MSG_BroadcastFrame;
    SetIfAny(param.HeartTickTime, heartTickTimeMs);
    SetIfAny(param.HeartTickTimeout, heartTimeoutMs);
    SetIfAny(param.CheckFrameDelayCount, checkFrameDelayCount);
    SetIfAny(param.NetDelayValueMs, netDelayValueMs);
    return param;
  };
  if (!IsAddressLiteral(host)) return OpenByName(this, host, makeParam, connType).Forget();
  try {
    Open(makeParam(host), connType);
  } catch (const ArgumentError&) {  // a port that can't be
    Fail(DescribeCurrentError());
  }
}

Task<> ConnectionControl::OpenByName(Ptr<ConnectionControl> self, std::string host, MakeParam makeParam,
                                     LsConnType connType) {
  const int32_t started = self->attempt;
  self->isFindingHost = true;
  std::optional<ConnectionParam> param;
  std::string failure;
  try {
    param = co_await MainLoop::RunOnWorker([=] { return makeParam(host); });
  } catch (const Error& error) {
    failure = error.what();
  }
  // Asked only when the first way failed. An answer that is no IPv4 literal, an empty one
  // included, leaves param unset, and the first error is what Fail reports.
  if (!param && FindAddress) {
    try {
      const std::string address = co_await FindAddress(host);
      if (IsAddressLiteral(address)) param = makeParam(address);
    } catch (const Error& error) {
      failure = error.what();
    }
  }
  // The object may be gone by now, or CloseConn has raised the counter, say from 3 to 4, while
  // this look-up waited. The state then belongs to a later call, so neither isFindingHost nor a
  // callback may be touched.
  if (!self || self->attempt != started) co_return;
  self->isFindingHost = false;
  if (param) self->Open(*param, connType);
  else self->Fail(failure);
}

void ConnectionControl::Open(const ConnectionParam& param, LsConnType connType) {
  _conn = MakeRef<Connection>(param);
  // The handlers are set before Connect, so that no event can come too early to be heard.
  _conn->ConnectedEvent = {this, &ConnectionControl::OnOpen};
  _conn->ConnectErrorEvent = {this, &ConnectionControl::OnBroken};
  _conn->RecvMsgEvent = {this, &ConnectionControl::OnMessage};
  _conn->Connect();
  LogHelper::DebugF("ConnectServer, ip={0}, port={1}, connType={2}, CheckFrameDelayCount={3}, NetDelayValueMs={4}",
                    param.Addr, param.Port, connType, param.CheckFrameDelayCount, param.NetDelayValueMs);
}

void ConnectionControl::OnOpen(Ptr<Connection> conn) {
  const ConnectionParam& used = conn->InitParam();
  LogHelper::DebugF("ConnectSuccess with type={0}, Addr={1}, port={2}", used.connType, used.Addr, used.Port);
  if (OnConnected) OnConnected();
}

void ConnectionControl::OnBroken(Ptr<Connection> conn, ConnectionError error) {
  const ConnectionParam& used = conn->InitParam();
  LogHelper::DebugF("ConnectFailed with type={0}, Addr={1}, port={2}, err={3}", used.connType, used.Addr, used.Port, error);
  if (OnFailed) OnFailed(error);
}

void ConnectionControl::OnMessage(Ptr<Connection>, const GameNetPack& pack) {
  if (!_dispatcher.Invoke(pack.msgID, pack.body)) LogHelper::ErrorF("msgID={0}, not register", pack.msgID);
}

// The server can't even be asked.
void ConnectionControl::Fail(const std::string& error) {
  LogHelper::WarnF("ConnectServer err={0}", error);
  if (OnFailed) OnFailed(ConnectionError::ConnectFailed);
}

void ConnectionControl::SendMessage(int32_t id, const google::protobuf::MessageLite& message) {
  if (!_conn || _conn->GetConnectState() != ConnectionState::Connected) return;
  // The id travels in 16 bits, so ids have to stay within 65535: 65537 would go out as 1.
  _conn->SendData({static_cast<uint16_t>(id), NetModule::ToBody(message)});
}

void ConnectionControl::Update() {
  const Ref<Connection> conn = _conn;  // its events may replace it
  if (conn) conn->Update();
}

void ConnectionControl::CloseConn() {
  ++attempt;
  isFindingHost = false;
  // The member is emptied first, so whatever Close sets off already finds no connection, and a
  // second call has nothing to close.
  if (const Ref<Connection> old = std::exchange(_conn, nullptr)) old->Close();
}

std::vector<NetModule::FrameTimeInfo> ConnectionControl::GetFrameTimeList() const {
  return _conn ? _conn->FrameList() : std::vector<NetModule::FrameTimeInfo>{};
}
std::vector<int32_t> ConnectionControl::GetPingList() const { return _conn ? _conn->PingList() : std::vector<int32_t>{}; }

}  // namespace zarn::LockstepModule::Internal
