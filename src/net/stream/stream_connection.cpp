/*
 * Runs the states of a connection, and opens, uses and ends the link beneath it for plain streams
 * and WebSockets. ConnectAsync goes from None or Recovering to Connecting, lets the subclass's
 * Open poll its link once a frame, and ends in Connected, in Recovering after a failure or in None
 * after a cancel. A WebSocket transfer that fails with an IoError sets Recovering, from which
 * ConnectAsync may start again. Transfers copy the socket pointer before they wait, since Cleanup
 * may drop it meanwhile.
 */
#include "net/stream/stream_connection.h"

#include "engine/core/frame_time.h"
#include "engine/core/text.h"
#include "engine/core/wait.h"
#include "framework/debug/log_tool.h"
#include "net/rest/url.h"
#include "net/stream/network_state.h"
#include "net/stream/stream_link.h"
#include "net/stream/web_socket.h"

namespace zarn::Moxa::Network::Connection {

using State = Status;  // inside the classes, Status is the property

namespace {

constexpr double patience = 15;  // seconds that a server has to answer

// False from `open` means not yet. It is called before the clock is looked at, so at least one try
// is made. The link is passed by value to live through the waits.
template <class T> Task<> OpenInTime(std::shared_ptr<T> link, bool (T::*open)(), CancellationToken token) {
  const double end = FrameTime::RealTime() + patience;
  while (!((*link).*open)()) {
    if (FrameTime::RealTime() > end) throw IoError("The server doesn't answer.");
    co_await WaitNextFrame(token);
  }
}

}  // namespace

// ---- The states

StreamConnection::StreamConnection(std::string uri, const char* name, const char* plainScheme, const char* secureScheme)
    : m_uri(std::move(uri)), name(name) {
  const std::string scheme = Origin::Of(m_uri).scheme;
  if (scheme == plainScheme || scheme == secureScheme) return;
  throw ArgumentError(
      Format("Only Uris starting with '{0}://' or '{1}://' are supported. (uri)", plainScheme, secureScheme));
}

Task<bool> StreamConnection::ConnectAsync(CancellationToken token) {
  const Ref<StreamConnection> self(this);
  if (m_status != State::None && m_status != State::Recovering) {
    std::string tag = name;
    tag[0] = ToUpper(tag[0]);
    Debug::LogTool::LogError(tag, "Close the previous " + name + " connection first.");
    co_return false;
  }
  // Set before the first wait, so that a second call meanwhile is refused.
  m_status = State::Connecting;
  try {
    Cleanup();  // of an attempt that failed
    co_await Open(token);
    // A cancel may come just as Open succeeds; the handler below then drops the new link.
    token.ThrowIfCancelled();
    self->m_status = State::Connected;
    co_return true;
  } catch (const std::exception& error) {
    self->Cleanup();
    const bool isCancelled = token.IsCancelled() || dynamic_cast<const CancelledError*>(&error) != nullptr;
    self->m_status = isCancelled ? State::None : State::Recovering;
    // A cancel isn't raised but returned as false.
    if (!isCancelled) throw;
  }
  co_return false;
}

void StreamConnection::Close() {
  // The running attempt keeps its state; cancelling its token is the way to end it early.
  if (m_status == State::Connecting) return;
  Cleanup();
  m_status = State::None;
}

void StreamConnection::Dispose() {
  if (!std::exchange(m_disposed, true)) Close();
}

// ---- TCP and TLS

TcpConnection::TcpConnection(std::string uri) : StreamConnection(std::move(uri), "tcp", "tcp", "tls") {}
TcpConnection::~TcpConnection() = default;

Task<> TcpConnection::Open(CancellationToken token) {
  const Ref<TcpConnection> self(this);
  const Origin origin = Origin::Of(m_uri);
  const auto link = std::make_shared<StreamLink>(origin.host, origin.port, origin.scheme == "tls");
  co_await OpenInTime(link, &StreamLink::Connect, token);
  // Stored only when connected, so IsOpen needs no more than a null check.
  self->m_stream = link;
}

void TcpConnection::Cleanup() { m_stream = nullptr; }

Task<> TcpConnection::SendAsync(std::vector<uint8_t>, CancellationToken) {
  // This is no coroutine, so the call itself throws, not the co_await on its task.
  throw NotImplementedError("There are no messages over plain streams.");
}
Task<std::vector<uint8_t>> TcpConnection::ReceiveAsync(CancellationToken) {
  throw NotImplementedError("There are no messages over plain streams.");
}

// ---- WebSockets

namespace {

constexpr double patienceAtEnd = 5;  // seconds that a server has to agree to the end

// Goes on after the connection has forgotten the socket.
Task<> SayGoodbye(std::shared_ptr<WebSocket> socket) {
  try {
    socket->Close("Disconnect");
    const double end = FrameTime::RealTime() + patienceAtEnd;
    while (socket->Exchange(), !socket->HasServerClosed() && FrameTime::RealTime() < end) co_await WaitNextFrame();
  } catch (const Error&) {
    // It has ended one way or the other.
  }
}

}  // namespace

WebSocketConnection::WebSocketConnection(std::string uri, Ref<Identity> identity)
    : StreamConnection(std::move(uri), "websocket", "ws", "wss"), m_identity(std::move(identity)) {
  // An address that won't do is refused before any attempt is made.
  KeepTokenPrivate();
}
WebSocketConnection::~WebSocketConnection() = default;

void WebSocketConnection::KeepTokenPrivate() const {
  const bool hasToken = m_identity && m_identity->IsTokenValid();
  if (hasToken && !Origin::Of(m_uri).IsPrivate()) throw ArgumentError("With a token, an address must begin with wss.");
}

bool WebSocketConnection::IsOpen() const { return m_websocketClient && m_websocketClient->IsOpen(); }

Task<> WebSocketConnection::Open(CancellationToken token) {
  const Ref<WebSocketConnection> self(this);
  // Fails at once instead of using up the 15 seconds of patience.
  if (!IsReachable(Origin::Of(m_uri).host)) throw IoError("network unavailable.");
  KeepTokenPrivate();  // it may be newer than this
  const auto socket = std::make_shared<WebSocket>(m_uri, m_identity ? m_identity->AccessToken : "");
  co_await OpenInTime(socket, &WebSocket::Open, token);
  self->m_websocketClient = socket;
}

void WebSocketConnection::Cleanup() {
  // Taken out first, so the connection counts as closed right away while the goodbye goes on with
  // its own share of the socket.
  const auto socket = std::exchange(m_websocketClient, nullptr);
  if (socket && socket->IsOpen()) SayGoodbye(socket).Forget();
}

Task<> WebSocketConnection::SendAsync(std::vector<uint8_t> message, CancellationToken token) {
  const Ref<WebSocketConnection> self(this);
  // Without a connection the message is dropped and no error is raised.
  if (!Connected()) co_return;
  const auto socket = m_websocketClient;
  try {
    socket->Send(message);
    while (!socket->Exchange()) co_await WaitNextFrame(token);
    if (socket->HasServerClosed()) throw IoError("The server has closed, and reads no more.");
  } catch (const IoError&) {
    // Only for the present socket: after a Close and a new ConnectAsync, the failure of the old
    // one must not change the new state.
    if (self->m_websocketClient == socket) self->m_status = State::Recovering;
    throw;
  }
}

Task<std::vector<uint8_t>> WebSocketConnection::ReceiveAsync(CancellationToken token) {
  const Ref<WebSocketConnection> self(this);
  if (!Connected()) {
    // The pause keeps a caller that receives in a loop from spinning.
    co_await WaitRealSeconds(0.1, token);
    co_return std::vector<uint8_t>();
  }
  const auto socket = m_websocketClient;
  try {
    std::optional<std::vector<uint8_t>> message;
    while (!(message = socket->Receive())) co_await WaitNextFrame(token);
    // An empty message on an open socket is an ordinary one; on a closed socket it is the server's
    // goodbye.
    const bool hasServerClosed = message->empty() && !socket->IsOpen();
    // Left at Connected, the state would make the next ConnectAsync refuse.
    if (hasServerClosed && self->m_websocketClient == socket) self->m_status = State::Recovering;
    co_return std::move(*message);
  } catch (const IoError&) {
    if (self->m_websocketClient == socket) self->m_status = State::Recovering;
    throw;
  }
}

}  // namespace zarn::Moxa::Network::Connection
