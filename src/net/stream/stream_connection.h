#pragma once

#include <memory>
#include <string>

#include "engine/core/pointers.h"
#include "net/rest/identity.h"
#include "net/stream/i_connection.h"

namespace zarn::Moxa::Network::Connection {

class StreamLink;
class WebSocket;

// What all kinds have in common: the states and the way through them.
class StreamConnection : public Object, public IConnection {
 public:
  PROPERTY std::string Uri() const override { return m_uri; }
  void SetUri(std::string uri) override { m_uri = std::move(uri); }
  PROPERTY bool Connected() const override { return m_status == Connection::Status::Connected && IsOpen(); }
  PROPERTY Connection::Status Status() const override { return m_status; }

  Task<bool> ConnectAsync(CancellationToken token = {}) override;
  void Close() override;
  void Dispose() override;

 protected:
  // ArgumentError unless the address begins with one of the two.
  StreamConnection(std::string uri, const char* name, const char* plainScheme, const char* secureScheme);

  virtual Task<> Open(CancellationToken token) = 0;
  virtual bool IsOpen() const = 0;
  virtual void Cleanup() = 0;

  std::string m_uri;
  Connection::Status m_status = Connection::Status::None;

 private:
  const std::string name;
  bool m_disposed = false;
};

// For "tcp" and "tls" addresses. No form of messages is agreed on for them: it only connects.
class TcpConnection : public StreamConnection {
 public:
  explicit TcpConnection(std::string uri);
  ~TcpConnection() override;

  Task<> SendAsync(std::vector<uint8_t> message, CancellationToken token = {}) override;
  Task<std::vector<uint8_t>> ReceiveAsync(CancellationToken token = {}) override;

 protected:
  Task<> Open(CancellationToken token) override;
  bool IsOpen() const override { return m_stream != nullptr; }
  void Cleanup() override;

 private:
  std::shared_ptr<StreamLink> m_stream;
};

// For "ws" and "wss" addresses. Each message is a binary one of the WebSocket.
class WebSocketConnection : public StreamConnection {
 public:
  WebSocketConnection(std::string uri, Ref<Identity> identity);
  ~WebSocketConnection() override;

  Task<> SendAsync(std::vector<uint8_t> message, CancellationToken token = {}) override;
  Task<std::vector<uint8_t>> ReceiveAsync(CancellationToken token = {}) override;

 protected:
  Task<> Open(CancellationToken token) override;
  bool IsOpen() const override;
  void Cleanup() override;

 private:
  void KeepTokenPrivate() const;  // throws ArgumentError where others could read it

  Ref<Identity> m_identity;
  std::shared_ptr<WebSocket> m_websocketClient;
};

}  // namespace zarn::Moxa::Network::Connection
