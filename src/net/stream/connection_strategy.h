#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/event.h"
#include "net/rest/identity.h"
#include "net/stream/i_connection.h"

namespace zarn::Moxa::Network::Connection {

// A connection that comes back by itself when it breaks: it tries again after 1, 2, 3… seconds. One that breaks as soon as
// it stands counts as a failed attempt.
class ConnectionStrategy : public Object {
 public:
  using Listeners = Event<Ptr<ConnectionStrategy>>;

  ~ConnectionStrategy() override;

  int32_t MaxRetryCount = 5;
  Ref<Network::Identity> Identity;  // shown to WebSocket servers
  Listeners OnConnected;  // for the first time since it was made or closed
  Listeners OnRecovering;  // a connection broke, and the first new attempt is ahead
  Listeners OnRecovered;  // connected again
  Listeners OnDisconnected;  // all attempts have failed

  PROPERTY Ref<IConnection> Connection() const { return m_connection; }

  // False when it failed for good, or is connected or trying already.
  Task<bool> ConnectAsync(std::string url);
  // A failure is raised here after reconnecting has begun. The end of the connection is none; when it was the
  // server's wish, reconnecting begins too.
  Task<> SendAsync(std::vector<uint8_t> message);
  Task<std::vector<uint8_t>> ReceiveAsync();
  void Close();
  void Dispose();

 private:
  Task<bool> Attempt(CancellationToken token);
  Task<bool> ReconnectAsync(bool reset, CancellationToken token);
  void Tell(const Listeners& listeners);
  Ref<IConnection> MakeConnection(const std::string& url) const;
  // Whether the error that is being handled only says that nobody wants the connection any more.
  bool IsEnd(const CancellationToken& token) const;
  void Recover(const CancellationToken& token);

  std::optional<CancellationSource> m_taskCancelSource;
  Ref<IConnection> m_connection;
  int32_t m_retryCount = 0;
  int32_t retriesBefore = 0;  // that the present connection took
  double connectedAt = 0;  // in real time
  bool m_wasConnected = false, m_disposed = false;
};

}  // namespace zarn::Moxa::Network::Connection
