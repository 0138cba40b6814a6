/*
 * Keeps the owner's side of a connection: a state that moves forward from Undefined to Closed, and
 * the events raised on the way. The threads of Link leave messages in a queue and failures in a
 * record; Update polls both and turns them into events on the owner's thread. So nothing happens
 * for the owner unless it keeps calling Update after Connect.
 */
#include "net/transport/connection.h"

#include "engine/core/error.h"
#include "net/transport/connection_link.h"
#include "net/transport/log_helper.h"
#include "net/transport/transport_clock.h"

namespace zarn::NetModule {

using Log::LogHelper;

ConnectionParam::ConnectionParam(std::string address, int32_t port, ConnectionType type)
    : connType(type), Addr(std::move(address)), Port(port) {
  // Checked before the cast, which would turn 70,000 into port 4,464.
  if (port < 0 || port > 65'535) throw ArgumentOutOfRangeError("port");
  RemoteEndPoint = EndPoint::Resolve(Addr, static_cast<uint16_t>(port));
}

Connection::Connection(ConnectionParam param) : link(std::make_unique<Link>(std::move(param))) {}
Connection::~Connection() = default;

int64_t Connection::NowMillis() { return NetModule::NowMillis(); }
const ConnectionParam& Connection::InitParam() const { return link->param; }
double Connection::RTT() const { return static_cast<double>(link->roundTrip.load()); }
bool Connection::NetDelay() const { return link->isDelayed; }
int32_t Connection::FrameMsDiff() const { return link->frameGap; }
int64_t Connection::LastSeen() const { return link->lastSeen; }
const NetStatistics& Connection::Statistics() const { return link->statistics; }
bool Connection::WasRefused() const { return link->wasRefused; }
std::string Connection::LastThreadException() const { return link->RecordedException(); }

std::vector<FrameTimeInfo> Connection::FrameList() const {
  // The receive thread appends to the list meanwhile, so the copy is made under its mutex.
  std::lock_guard lock(link->listMutex);
  return link->frames;
}

std::vector<int32_t> Connection::PingList() const {
  std::lock_guard lock(link->listMutex);
  return link->pings;
}

void Connection::Connect() {
  if (state != ConnectionState::Undefined) throw InvalidOperationError("A connection connects once.");
  // Doesn't throw when no socket or thread can be had: the failure is recorded, and the next
  // Update reports it.
  link->StartConnecting();
  state = ConnectionState::PrepareConnect;
}

void Connection::Update() {
  const Ref<Connection> keep(this);  // a callback may drop the connection
  if (state == ConnectionState::PrepareConnect) {
    if (!link->IsConnecting()) {
      OnConnectThreadEnded();
    } else if (link->connectStart + link->param.ConnectTimeout < NowMillis()) {
      LogHelper::WarnF("RunConnect Timeout!");
      Fail(ConnectionError::ConnectFailed);
    }
  } else if (state == ConnectionState::Connected) {
    // Messages that came before a failure reach the owner before the failure does.
    const bool hasFailed = link->RecordedError().has_value();
    Dispatch();
    if (hasFailed && state == ConnectionState::Connected && !Ended()) Fail(*link->RecordedError());
  }
}

void Connection::OnConnectThreadEnded() {
  if (const auto error = link->RecordedError()) return Fail(*error);
  state = ConnectionState::Connected;
  // State and threads are ready before the event, so its handler can already call SendData.
  link->StartMessages();
  ConnectedEvent(this);
}

void Connection::Dispatch() {
  GameNetPack pack;
  // The state is checked before each message, since a handler may close the connection; what is
  // still queued then isn't delivered.
  while (state == ConnectionState::Connected && !Ended() && link->receiveQueue.TryPop(pack)) {
    try {
      RecvMsgEvent(this, pack);
    } catch (...) {
      LogHelper::ErrorF("message {0} failed in its handler: {1}", pack.msgID, DescribeCurrentError());
    }
  }
}

void Connection::SendData(GameNetPack pack) {
  if (state != ConnectionState::Connected) throw InvalidOperationError("The connection is not open.");
  const Ref<Connection> keep(this);
  if (pack.GetByteSize() > MaxPackSize) {
    LogHelper::ErrorF("SendDataFail! PackSize = {0}, SendPoolSize = {1}", pack.GetByteSize(), link->sendQueue.ByteSize());
    Fail(ConnectionError::DataOverLimit);
  } else if (!link->sendQueue.TryPush(std::move(pack))) {
    Fail(ConnectionError::WriteBufferError);
  }
}

void Connection::Close() {
  if (state == ConnectionState::Closed) return;
  LogHelper::DebugF("CloseInternal Closing");
  // Set before the threads are stopped, and before Fail raises its event, so a Close from that
  // handler returns at once.
  state = ConnectionState::Closed;
  link->Stop();
}

void Connection::Fail(ConnectionError error) {
  Close();
  ConnectErrorEvent(this, error);
}

}  // namespace zarn::NetModule
