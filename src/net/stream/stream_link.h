#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "engine/core/error.h"

namespace zarn::Moxa::Network::Connection {

// A TCP connection, plain or under TLS, that is made and used without ever waiting: its owner asks once a
// frame. A certificate must be trusted and name the host. Failures throw IoError.
class StreamLink {
 public:
  StreamLink(const std::string& host, const std::string& port, bool isSecure);
  ~StreamLink();
  StreamLink(const StreamLink&) = delete;

  bool Connect();  // goes on; true once the connection stands
  // Both take what is possible now. Nothing: no byte has come; 0 bytes: the other side has ended.
  std::optional<size_t> Receive(std::span<uint8_t> buffer);
  size_t Send(std::span<const uint8_t> bytes);

 private:
  void* multi;
  void* easy;
  bool isConnected = false;
};

}  // namespace zarn::Moxa::Network::Connection
