#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "net/stream/stream_link.h"

struct wslay_event_context;

namespace zarn::Moxa::Network::Connection {

// The client's side of a WebSocket. Like its link it never waits; each call also answers pings. Failures
// throw IoError.
class WebSocket {
 public:
  static constexpr size_t largestMessage = size_t{16} << 20;

  // The token is for the server alone; empty: none.
  WebSocket(const std::string& url, const std::string& bearerToken);
  ~WebSocket();
  WebSocket(const WebSocket&) = delete;

  bool Open();  // goes on; true once messages can be sent
  bool IsOpen() const { return isOpen && !hasToldEnd; }  // while there may be more to receive
  bool HasServerClosed() const { return isClosed; }      // it reads no more

  void Send(std::span<const uint8_t> message);  // takes it; Exchange sends it
  void Close(std::string_view reason);          // says so to the server, which answers
  // Sends and receives what is possible now. Returns whether everything is sent.
  bool Exchange();
  // The next whole message, whatever it was made of. Empty: the server has closed.
  std::optional<std::vector<uint8_t>> Receive();

 private:
  struct Callbacks;

  bool ReadUpgrade();

  StreamLink link;
  std::string request, reply, expectedKey;
  bool isOpen = false, isClosed = false, hasToldEnd = false;
  std::vector<uint8_t> early;  // what came together with the server's consent
  std::deque<std::vector<uint8_t>> messages;
  wslay_event_context* frames = nullptr;
  std::optional<std::string> closeCode;  // the first bytes of a close frame, while one comes
  std::string failure;  // of the link, while it was called from the frames
};

}  // namespace zarn::Moxa::Network::Connection
