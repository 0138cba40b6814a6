/*
 * Opens a WebSocket with a handwritten HTTP/1.1 request over the StreamLink, then leaves the
 * framing to wslay, which calls back into Callbacks for bytes, masks and finished messages. Open
 * sends the request piece by piece and collects the reply; bytes behind the reply's head are
 * frames already, so they go to early and are read before the link is asked again. From then on
 * Exchange runs wslay in both directions, and Receive hands out what OnMessage has queued. Open
 * must have returned true before either is called, or wslay would read the HTTP reply as frames.
 */
#include "net/stream/web_socket.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <wslay/wslay.h>

#include <algorithm>
#include <array>
#include <cstring>

#include "engine/core/text.h"
#include "net/rest/header_map.h"
#include "net/rest/url.h"

namespace zarn::Moxa::Network::Connection {

namespace {

constexpr size_t largestReply = 65'536;
constexpr std::string_view headEnd = "\r\n\r\n";

// Any scheme but wss gives a plain connection.
StreamLink LinkTo(const std::string& url) {
  const Origin origin = Origin::Of(url);
  return StreamLink(origin.host, origin.port, origin.scheme == "wss");
}

std::string RandomKey() {
  std::array<uint8_t, 16> bytes;
  if (RAND_bytes(bytes.data(), bytes.size()) != 1) throw IoError("There are no random numbers.");
  return ToBase64(bytes);
}

// What a server that understands the key answers.
std::string AnswerTo(const std::string& key) {
  const std::string text = key + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
  std::array<uint8_t, 20> hash;
  EVP_Digest(text.data(), text.size(), hash.data(), nullptr, EVP_sha1(), nullptr);
  return ToBase64(hash);
}

// Whether the server speaks the protocol, understands the key, and adds nothing that wasn't asked for.
bool AgreesTo(const CurlBind::HeaderMap& reply, const std::string& expectedKey) {
  const auto get = [&](const char* name) {
    const std::string* value = reply.Find(name);
    return value == nullptr ? std::string() : *value;
  };
  const std::string connection = get("Connection");
  // The header may list several options: "keep-alive, Upgrade" is split at the comma, trimmed, and
  // matches at its second part.
  const bool isUpgrade = std::ranges::any_of(
      Split(connection, ","), [](std::string_view option) { return EqualsIgnoreCase(Trim(option), "upgrade"); });
  return isUpgrade && EqualsIgnoreCase(get("Upgrade"), "websocket") && get("Sec-WebSocket-Accept") == expectedKey &&
         get("Sec-WebSocket-Extensions").empty() && reply.Find("Sec-WebSocket-Protocol") == nullptr;
}

// The head of a reply: false for an interim one, after which the server's answer is still to come. Throws when it refuses.
bool IsConsent(std::string_view head, const std::string& expectedKey) {
  const auto lines = Split(head, "\r\n");
  const auto words = Split(lines.front(), " ");
  const std::string_view status = words.size() > 1 ? words[1] : "";
  // 100 or 103 is interim: ReadUpgrade cuts that head off and looks for the next. 101 starts with
  // 1 too but is the final answer, so the check below judges it.
  if (status.size() == 3 && status.front() == '1' && status != "101") return false;
  CurlBind::HeaderMap headers;
  for (const std::string_view line : lines) {
    // A line without a colon mustn't make substr throw. For "abc" colon becomes 2, so the value
    // starts at 3, the end, and is empty. For an empty line size() - 1 wraps to the largest value,
    // and colon + 1 wraps back to 0.
    const size_t colon = std::min(line.find(':'), line.size() - 1);
    headers.insert_or_assign(std::string(line.substr(0, colon)), std::string(Trim(line.substr(colon + 1))));
  }
  if (words.front() == "HTTP/1.1" && status == "101" && AgreesTo(headers, expectedKey)) return true;
  throw IoError("websocket status not open. (" + std::string(lines.front()) + ")");
}

}  // namespace

struct WebSocket::Callbacks {
  static ssize_t Receive(wslay_event_context* context, uint8_t* buffer, size_t size, int, void* self) {
    auto& socket = *static_cast<WebSocket*>(self);
    // These bytes came before anything the link still holds, so they go first; what doesn't fit
    // the buffer stays for the next call.
    if (!socket.early.empty()) {
      const size_t count = std::min(size, socket.early.size());
      std::memcpy(buffer, socket.early.data(), count);
      socket.early.erase(socket.early.begin(), socket.early.begin() + static_cast<ptrdiff_t>(count));
      return static_cast<ssize_t>(count);
    }
    return Guarded(context, socket, [&]() -> std::optional<size_t> {
      const std::optional<size_t> got = socket.link.Receive({buffer, size});
      if (got == 0u) throw IoError("The server has hung up.");
      return got;
    });
  }
  static ssize_t Send(wslay_event_context* context, const uint8_t* bytes, size_t size, int, void* self) {
    auto& socket = *static_cast<WebSocket*>(self);
    return Guarded(context, socket, [&]() -> std::optional<size_t> {
      const size_t sent = socket.link.Send({bytes, size});
      return sent == 0 ? std::nullopt : std::optional(sent);
    });
  }
  static int MakeMask(wslay_event_context*, uint8_t* buffer, size_t size, void*) {
    return RAND_bytes(buffer, static_cast<int>(size)) == 1 ? 0 : -1;
  }
  // The library takes some registered reasons for a close, such as a restart, for a broken protocol. So they are answered
  // before it judges them.
  static void OnFrame(wslay_event_context*, const wslay_event_on_frame_recv_start_arg* frame, void* self) {
    // An empty string means that a close frame has begun and its code is awaited; without a value
    // OnPart passes over the frame's parts.
    static_cast<WebSocket*>(self)->closeCode =
        frame->opcode == WSLAY_CONNECTION_CLOSE ? std::optional(std::string()) : std::nullopt;
  }
  static void OnPart(wslay_event_context* context, const wslay_event_on_frame_recv_chunk_arg* part, void* self) {
    constexpr int restart = 1012, badGateway = 1014;
    auto& socket = *static_cast<WebSocket*>(self);
    if (!socket.closeCode || socket.closeCode->size() >= 2) return;
    socket.closeCode->append(part->data, part->data + std::min(part->data_length, 2 - socket.closeCode->size()));
    if (socket.closeCode->size() < 2) return;
    const std::string& bytes = *socket.closeCode;
    // Bytes 3 and 244 give 3 * 256 + 244 = 1012. Without the casts a signed char would turn 244
    // into -12 and spoil the result.
    const int code = static_cast<uint8_t>(bytes[0]) << 8 | static_cast<uint8_t>(bytes[1]);
    if (code < restart || code > badGateway) return;
    wslay_event_queue_close(context, static_cast<uint16_t>(code), nullptr, 0);
    // Keeps Exchange from throwing when the library, which judges the frame after this, refuses
    // the code.
    socket.isClosed = true;
  }
  static void OnMessage(wslay_event_context*, const wslay_event_on_msg_recv_arg* message, void* self) {
    auto& socket = *static_cast<WebSocket*>(self);
    if (message->opcode == WSLAY_CONNECTION_CLOSE) socket.isClosed = true;
    if (wslay_is_ctrl_frame(message->opcode)) return;
    socket.messages.emplace_back(message->msg, message->msg + message->msg_length);
  }

 private:
  // No error may pass through the library.
  template <class F> static ssize_t Guarded(wslay_event_context* context, WebSocket& socket, F&& transfer) {
    // Nothing to move right now becomes WOULDBLOCK, which wslay doesn't treat as an error. An
    // exception becomes CALLBACK_FAILURE, and its text waits in failure until Exchange throws it.
    try {
      if (const std::optional<size_t> count = transfer()) return static_cast<ssize_t>(*count);
      wslay_event_set_error(context, WSLAY_ERR_WOULDBLOCK);
    } catch (const std::exception& error) {
      socket.failure = error.what();
      wslay_event_set_error(context, WSLAY_ERR_CALLBACK_FAILURE);
    }
    return -1;
  }
};

WebSocket::WebSocket(const std::string& url, const std::string& bearerToken) : link(LinkTo(url)) {
  const std::string key = RandomKey();
  expectedKey = AnswerTo(key);
  request = "GET " + TargetOf(url) + " HTTP/1.1\r\nHost: " + Origin::Of(url).Authority() +
            "\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Version: 13\r\nSec-WebSocket-Key: " + key +
            "\r\n";
  if (!bearerToken.empty()) request += "Authorization: Bearer " + bearerToken + "\r\n";
  request += "\r\n";

  const wslay_event_callbacks callbacks{.recv_callback = &Callbacks::Receive,
                                        .send_callback = &Callbacks::Send,
                                        .genmask_callback = &Callbacks::MakeMask,
                                        .on_frame_recv_start_callback = &Callbacks::OnFrame,
                                        .on_frame_recv_chunk_callback = &Callbacks::OnPart,
                                        .on_frame_recv_end_callback = nullptr,
                                        .on_msg_recv_callback = &Callbacks::OnMessage};
  // wslay keeps this object's address for the callbacks, so the object must stay in place; the
  // deleted copy constructor sees to that.
  if (wslay_event_context_client_init(&frames, &callbacks, this) != 0) throw std::bad_alloc();
  wslay_event_config_set_max_recv_msg_length(frames, largestMessage);
}

WebSocket::~WebSocket() { wslay_event_context_free(frames); }

bool WebSocket::Open() {
  if (isOpen) return true;
  if (!link.Connect()) return false;
  // What the link took is cut off: of 200 bytes with 150 sent, 50 wait for the next call of Open.
  // The reply is read once none are left.
  request.erase(0, link.Send(AsBytes(request)));
  return request.empty() && ReadUpgrade();
}

bool WebSocket::ReadUpgrade() {
  std::array<uint8_t, 4096> buffer;
  while (!isOpen) {
    const size_t end = reply.find(headEnd);
    if (end != reply.npos) {
      isOpen = IsConsent(std::string_view(reply).substr(0, end), expectedKey);
      reply.erase(0, end + headEnd.size());
      continue;
    }
    if (reply.size() > largestReply) throw IoError("The server's answer has no end.");
    const std::optional<size_t> got = link.Receive(buffer);
    if (!got) return false;
    if (*got == 0) throw IoError("The server has hung up.");
    reply.append(buffer.begin(), buffer.begin() + static_cast<ptrdiff_t>(*got));
  }
  early.assign(reply.begin(), reply.end());
  return true;
}

void WebSocket::Send(std::span<const uint8_t> message) {
  const wslay_event_msg queued{WSLAY_BINARY_FRAME, message.data(), message.size()};
  if (wslay_event_queue_msg(frames, &queued) != 0) throw IoError("The connection is closing.");
}

void WebSocket::Close(std::string_view reason) {
  // Status 1000, sent by a later Exchange. A close frame holds up to 125 bytes, two of them the
  // code, which leaves 123 for the reason.
  wslay_event_queue_close(frames, WSLAY_CODE_NORMAL_CLOSURE, AsBytes(reason).data(), reason.size());
}

bool WebSocket::Exchange() {
  // Receiving comes first, so that the pongs and close answers it queues can leave in the same
  // call. Having nothing to read isn't a failure here.
  const bool isFine = wslay_event_recv(frames) == 0 && wslay_event_send(frames) == 0;
  // The library reads no more after a failure, nor when the other side breaks the rules or sends too much.
  if (!isClosed && !(isFine && wslay_event_get_read_enabled(frames))) {
    throw IoError(failure.empty() ? "The server doesn't keep to the protocol." : failure);
  }
  return !wslay_event_want_write(frames);
}

std::optional<std::vector<uint8_t>> WebSocket::Receive() {
  if (messages.empty() && !isClosed) {
    try {
      Exchange();
    } catch (const IoError&) {
      // The error comes again by itself: failure stays set and wslay's reading stays off, so the
      // next Exchange throws once more.
      if (messages.empty()) throw;  // otherwise next time, after what still came
    }
  }
  if (messages.empty()) {
    // IsOpen turns false here, once the last message is taken, and not when the close frame comes.
    // An empty message from the server also gives an empty vector; IsOpen tells the two apart.
    hasToldEnd = isClosed;
    return isClosed ? std::optional(std::vector<uint8_t>()) : std::nullopt;
  }
  std::vector<uint8_t> message = std::move(messages.front());
  messages.pop_front();
  return message;
}

}  // namespace zarn::Moxa::Network::Connection
