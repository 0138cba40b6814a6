/*
 * Keeps one connection to a server going across breaks. ConnectAsync makes the connection and a
 * cancel source; Attempt and ReconnectAsync then call one another until an attempt succeeds, the
 * token is cancelled or the retries run out. SendAsync and ReceiveAsync start the same cycle when
 * a transfer breaks. The cancel source also marks the object as in use: while it isn't cancelled
 * another ConnectAsync is refused, and Close cancels it to stop the waits and clear the way.
 */
#include "net/stream/connection_strategy.h"

#include "engine/core/frame_time.h"
#include "engine/core/wait.h"
#include "framework/debug/log_tool.h"
#include "net/rest/secrets.h"
#include "net/rest/url.h"
#include "net/stream/stream_connection.h"

namespace zarn::Moxa::Network::Connection {

using Debug::LogTool;

namespace {

constexpr double shortestLife = 5;  // seconds, of a connection that was worth having

}  // namespace

ConnectionStrategy::~ConnectionStrategy() {
  if (m_taskCancelSource) m_taskCancelSource->Cancel();
  if (m_connection) m_connection->Dispose();
}

Ref<IConnection> ConnectionStrategy::MakeConnection(const std::string& url) const {
  const std::string scheme = Origin::Of(url).scheme;
  if (scheme == "tcp" || scheme == "tls") return MakeRef<TcpConnection>(url);
  if (scheme == "ws" || scheme == "wss") return MakeRef<WebSocketConnection>(url, Identity);
  throw ArgumentError("Unsupported url scheme " + scheme);
}

Task<bool> ConnectionStrategy::ConnectAsync(std::string url) {
  const Ref<ConnectionStrategy> self(this);
  if (m_taskCancelSource && !m_taskCancelSource->IsCancelled()) {
    LogTool::LogError("Connection", "Close the previous connection first.");
    co_return false;
  }
  try {
    // Made before the cancel source, so an address that throws here leaves no live source behind
    // and the next ConnectAsync isn't refused.
    m_connection = MakeConnection(url);
    m_taskCancelSource.emplace();
    co_return co_await Attempt(m_taskCancelSource->Token());
  } catch (const std::exception&) {
    LogTool::LogError("Connection", "Failed to parse url " + HideSecretsInUrl(url) + "\n" + DescribeCurrentError());
  }
  co_return false;
}

Task<bool> ConnectionStrategy::Attempt(CancellationToken token) {
  const Ref<ConnectionStrategy> self(this);
  try {
    const Ref<IConnection> connection = m_connection;
    // False means busy or cancelled, which isn't tried again; failures are raised instead.
    if (!co_await connection->ConnectAsync(token)) co_return false;
    self->retriesBefore = std::exchange(self->m_retryCount, 0);
    self->connectedAt = FrameTime::RealTime();
    const bool isRecovery = std::exchange(self->m_wasConnected, true);
    self->Tell(isRecovery ? self->OnRecovered : self->OnConnected);
    co_return true;
  } catch (const std::exception&) {
    // The next attempt follows, unless all were made.
  }
  // Outside the handler, since C++ allows no co_await in a catch block.
  co_return co_await self->ReconnectAsync(false, token);
}

// A listener's fault is not one of the connection.
void ConnectionStrategy::Tell(const Listeners& listeners) {
  try {
    listeners.Raise(this);
  } catch (...) {
    LogTool::LogException("Connection", std::current_exception());
  }
}

Task<bool> ConnectionStrategy::ReconnectAsync(bool reset, CancellationToken token) {
  const Ref<ConnectionStrategy> self(this);
  if (m_disposed || token.IsCancelled()) co_return false;
  if (reset) {
    if (m_wasConnected) Tell(OnRecovering);
    // A connection that took 2 retries and breaks after 3 seconds goes on from 2, so the next wait
    // is 3 seconds; had it lasted a minute, it would start from 0 and wait 1 second.
    m_retryCount = FrameTime::RealTime() - connectedAt < shortestLife ? retriesBefore : 0;
  }
  // With a maximum of 5, waits of 1 to 5 seconds add up to 15 before the sixth pass gives up.
  if (++m_retryCount > MaxRetryCount) {
    Tell(OnDisconnected);
    if (!token.IsCancelled()) Close();  // unless a listener has begun anew
    co_return false;
  }
  try {
    co_await WaitRealSeconds(m_retryCount, token);
  } catch (const CancelledError&) {
    co_return false;  // by Close
  }
  co_return co_await self->Attempt(token);
}

bool ConnectionStrategy::IsEnd(const CancellationToken& token) const {
  // Reads the current exception, so this may only be called inside a catch block.
  return token.IsCancelled() || IsCancellation(std::current_exception());
}

void ConnectionStrategy::Recover(const CancellationToken& token) { ReconnectAsync(true, token).Forget(); }

Task<> ConnectionStrategy::SendAsync(std::vector<uint8_t> message) {
  const Ref<ConnectionStrategy> self(this);
  // Copies, since Close and ConnectAsync may put others in their place while this waits.
  const Ref<IConnection> connection = m_connection;
  const CancellationToken token = m_taskCancelSource ? m_taskCancelSource->Token() : CancellationToken();
  try {
    co_await connection->SendAsync(std::move(message), token);
  } catch (const std::exception&) {
    if (IsEnd(token)) co_return;
    self->Recover(token);
    throw;
  }
}

Task<std::vector<uint8_t>> ConnectionStrategy::ReceiveAsync() {
  const Ref<ConnectionStrategy> self(this);
  const Ref<IConnection> connection = m_connection;
  const CancellationToken token = m_taskCancelSource ? m_taskCancelSource->Token() : CancellationToken();
  try {
    // Noted before the wait, because an empty message from a connection that was down already is
    // no goodbye.
    const bool wasConnected = connection->Connected();
    std::vector<uint8_t> message = co_await connection->ReceiveAsync(token);
    // A server that says goodbye, as when it is started anew, is as gone as one that breaks down.
    if (wasConnected && message.empty() && !connection->Connected()) self->Recover(token);
    co_return message;
  } catch (const std::exception&) {
    if (!IsEnd(token)) {
      self->Recover(token);
      throw;
    }
  }
  co_return std::vector<uint8_t>();
}

void ConnectionStrategy::Close() {
  if (m_disposed) return;
  if (m_taskCancelSource) m_taskCancelSource->Cancel();
  // A connection that is still connecting ignores this; the token cancelled above ends its
  // attempt.
  if (m_connection) m_connection->Close();
  // The next success is then told as OnConnected, not OnRecovered.
  m_wasConnected = false;
  m_retryCount = 0;
}

void ConnectionStrategy::Dispose() {
  // Must come before m_disposed is set, as Close does nothing afterwards.
  Close();
  m_connection = nullptr;
  m_disposed = true;
}

}  // namespace zarn::Moxa::Network::Connection
