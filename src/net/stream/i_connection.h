#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/cancellation.h"
#include "engine/core/marks.h"
#include "engine/core/task.h"

namespace zarn::Moxa::Network::Connection {

enum class Status : int32_t {
  None = 0,        // never connected, closed, or given up
  Connecting = 1,
  Recovering = 2,  // the last attempt or transfer failed; another attempt may start
  Connected = 3,
};

// A connection that carries messages to a service and back. Scripts use it through a ConnectionStrategy.
class IConnection {
 public:
  virtual ~IConnection() = default;

  PROPERTY virtual std::string Uri() const = 0;
  virtual void SetUri(std::string uri) = 0;
  PROPERTY virtual bool Connected() const = 0;
  PROPERTY virtual Connection::Status Status() const = 0;

  // False when it is busy or cancelled; other failures are raised.
  virtual Task<bool> ConnectAsync(CancellationToken token = {}) = 0;
  virtual void Close() = 0;
  virtual Task<> SendAsync(std::vector<uint8_t> message, CancellationToken token = {}) = 0;
  // One whole message; an empty one when there is no connection.
  virtual Task<std::vector<uint8_t>> ReceiveAsync(CancellationToken token = {}) = 0;
  virtual void Dispose() = 0;
};

}  // namespace zarn::Moxa::Network::Connection
