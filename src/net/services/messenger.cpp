/*
 * Wraps outgoing messages in packs, queues them and sends them one after another, and hands
 * incoming packs to the handlers of their type. Two coroutines do the work for a connection, one
 * sending and one receiving. Both carry the number that the connection had when they began, and
 * end once `m_connectionNumber` has moved on. The queue outlives a broken connection but not a
 * call of Stop.
 */
#include "net/services/messenger.h"

#include "config/messages.h"
#include "engine/core/format.h"
#include "engine/core/lz4.h"
#include "engine/core/text.h"
#include "framework/debug/log_tool.h"
#include "net/rest/secrets.h"
#include "orvane/orvkit/packit/pack.pb.h"

namespace zarn::Engine::Network {

using Moxa::Debug::LogTool;

namespace {

constexpr int compressionLevel = 3;
// 64 MiB, the limit given to the decompression of a received pack.
constexpr size_t largestContent = size_t{64} << 20;

}  // namespace

Messenger::Messenger() : m_connectionStrategy(MakeRef<Strategy>()) {
  // A recovered connection needs new loops just like a first one, since the old ones end with the
  // connection they were started for.
  m_connectionStrategy->OnConnected.Add({this, &Messenger::StartLoops});
  m_connectionStrategy->OnRecovered.Add({this, &Messenger::StartLoops});
}

Messenger::~Messenger() { Dispose(); }

Task<bool> Messenger::StartAsync(std::string url) { return m_connectionStrategy->ConnectAsync(std::move(url)); }

void Messenger::Stop() {
  // The new number makes loops that are still waiting leave the queue alone when they wake.
  // `m_seq` starts over, too, or the first pack of the next connection could pass for a repeat.
  ++m_connectionNumber;
  m_sendQueue.clear();
  m_seq = 0;
  if (m_connectionStrategy) m_connectionStrategy->Close();
}

void Messenger::Dispose() {
  if (std::exchange(m_disposed, true)) return;
  Stop();
  m_messageHandlerDict.clear();
  if (const Ref<Strategy> strategy = std::exchange(m_connectionStrategy, nullptr)) strategy->Dispose();
}

// ---- Sending

void Messenger::SendMessage(const std::shared_ptr<ProtoMessage>& message) {
  if (!message) throw ArgumentError("There is no message to send.");
  const std::string data = ProtoExtension::ByteString(*message);
  SendMessage(message->GetTypeName(), Bytes(data.begin(), data.end()));
}

void Messenger::SendMessage(const std::string& messageType, const Bytes& data) {
  if (m_disposed) return;
  const auto pack = std::make_shared<Pack>();
  pack->set_type(messageType);
  // 4096 bytes still go out as they are, 4097 are compressed. The flag tells the receiver which of
  // the two it got.
  pack->set_lz4(data.size() > m_compressThreshold);
  pack->set_data(pack->lz4() ? CompressLz4(AsText(data), compressionLevel) : std::string(AsText(data)));
  m_sendQueue.push_back(pack);
  // A message stays in the queue while it is being sent, so a size of 1 means that no loop was
  // busy. With more, the running loop or the next connection takes care of it; a second loop would
  // send the first message twice.
  if (m_sendQueue.size() == 1) SendAll(m_connectionNumber).Forget();
}

bool Messenger::IsConnected(int32_t connection) const {
  if (connection != m_connectionNumber || !m_connectionStrategy) return false;
  const auto current = m_connectionStrategy->Connection();
  return current && current->Connected();
}

void Messenger::StartLoops(Ptr<Strategy>) {
  const int32_t connection = ++m_connectionNumber;
  SendAll(connection).Forget();
  ReceiveAll(connection).Forget();
}

// A message leaves the queue once it is sent. When that fails it stays first, for the next connection.
Task<> Messenger::SendAll(int32_t connection) {
  // Keeps the messenger alive while the coroutine waits, even if its last owner lets go.
  const Ref<Messenger> self(this);
  try {
    while (self->IsConnected(connection) && !self->m_sendQueue.empty()) {
      const std::string bytes = ProtoExtension::ByteString(*self->m_sendQueue.front());
      co_await self->m_connectionStrategy->SendAsync(Bytes(bytes.begin(), bytes.end()));
      // During the wait Stop may have emptied the queue, or a newer connection may have taken it
      // over. Removing the first entry then would lose a message that wasn't sent, or touch an
      // empty queue.
      if (connection == self->m_connectionNumber) self->m_sendQueue.pop_front();
    }
  } catch (const Error&) {
    // The connection recovers by itself.
  }
}

// ---- Receiving

Task<> Messenger::ReceiveAll(int32_t connection) {
  const Ref<Messenger> self(this);
  try {
    while (self->IsConnected(connection)) {
      const Bytes frame = co_await self->m_connectionStrategy->ReceiveAsync();
      // The number is checked again after the wait, so that a late frame of an earlier connection
      // isn't dispatched.
      if (connection == self->m_connectionNumber && !frame.empty()) self->Receive(frame);
    }
  } catch (const Error&) {
    // As above.
  }
}

// One that is damaged is left out: those behind it are as good as ever.
void Messenger::Receive(const Bytes& frame) {
  const auto pack = std::make_shared<Pack>();
  if (!ParseMessage(*pack, AsText(frame))) {
    LogTool::LogError("Message", Format("A frame of {0} bytes is damaged.", frame.size()));
    return;
  }
  try {
    // Dispatch catches what decoding and handlers throw, so OnReceiveMessage is raised even then.
    Dispatch(*pack);
    OnReceiveMessage.Raise(pack);
  } catch (...) {
    LogTool::LogException("Message", std::current_exception());
  }
}

void Messenger::Dispatch(const Pack& pack) {
  // Only the last number is compared: of 5, 5 the second is dropped, but in 5, 6, 5 nothing is.
  // Packs numbered 0 always pass.
  if (pack.seq() != 0 && pack.seq() == m_seq) return;  // a repeat
  // Set before decoding, so a repeat isn't tried again even when the first one failed.
  m_seq = pack.seq();
  try {
    const std::shared_ptr<ProtoMessage> message = Decode(pack);
    const auto found = m_messageHandlerDict.find(pack.type());
    if (found != m_messageHandlerDict.end()) found->second.Raise(message);
  } catch (...) {
    LogTool::LogException("Message", std::current_exception());
  }
}

std::shared_ptr<ProtoMessage> Messenger::Decode(const Pack& pack) const {
  const auto message =
      ProtoExtension::FromData(pack.type(), pack.lz4() ? DecompressLz4(pack.data(), largestContent) : pack.data());
  if (!message) {
    const std::string uri = Moxa::Network::HideSecretsInUrl(m_connectionStrategy->Connection()->Uri());
    LogTool::LogError("Message", Format("{0} unknown message type {1}", uri, pack.type()));
  }
  // Null for an unknown type. Dispatch passes that on, so a handler registered for such a type
  // receives null.
  return message;
}

// ---- Handlers

MessengerHandlerContext Messenger::AddHandler(const std::string& messageType, MessageHandler handler) {
  m_messageHandlerDict[messageType].Add(handler);
  return {messageType, std::move(handler), this};
}

MessengerHandlerContext Messenger::RemoveHandler(const std::string& messageType, MessageHandler handler) {
  const auto found = m_messageHandlerDict.find(messageType);
  if (found != m_messageHandlerDict.end()) {
    found->second.Remove(handler);
    // An event without handlers is dropped from the map; AddHandler creates it anew when needed.
    if (!found->second) m_messageHandlerDict.erase(found);
  }
  return {messageType, std::move(handler), this};
}

}  // namespace zarn::Engine::Network
