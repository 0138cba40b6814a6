#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/core/task.h"
#include "net/stream/connection_strategy.h"
#include "net/stream/messenger.h"

namespace orvane::orvkit::packit {
class Pack;
}

namespace zarn::Engine::Network {

using Moxa::Network::MessageHandler;
using Moxa::Network::MessengerHandlerContext;
using Moxa::Network::ProtoMessage;

// Messages to and from a service over one connection. What is sent while it is broken goes out once it is back.
class Messenger : public Object, public Moxa::Network::IMessenger {
 public:
  using Pack = orvane::orvkit::packit::Pack;
  using Strategy = Moxa::Network::Connection::ConnectionStrategy;

  Messenger();
  ~Messenger() override;

  Event<std::shared_ptr<Pack>> OnReceiveMessage;  // everything that comes, repeats too

  PROPERTY Ref<Strategy> ConnectionStrategy() const { return m_connectionStrategy; }

  Task<bool> StartAsync(std::string url);
  void Stop();  // what wasn't sent by now never will be
  void Dispose();

  using IMessenger::AddHandler;
  using IMessenger::RemoveHandler;
  void SendMessage(const std::shared_ptr<ProtoMessage>& message) override;
  void SendMessage(const std::string& messageType, const Bytes& data) override;
  MessengerHandlerContext AddHandler(const std::string& messageType, MessageHandler handler) override;
  MessengerHandlerContext RemoveHandler(const std::string& messageType, MessageHandler handler) override;

 private:
  bool IsConnected(int32_t connection) const;
  void StartLoops(Ptr<Strategy>);
  Task<> SendAll(int32_t connection);
  Task<> ReceiveAll(int32_t connection);
  void Receive(const Bytes& frame);
  void Dispatch(const Pack& pack);
  std::shared_ptr<ProtoMessage> Decode(const Pack& pack) const;

  static constexpr size_t m_compressThreshold = 4096;

  bool m_disposed = false;
  int32_t m_seq = 0;           // of the last one that came
  int32_t m_connectionNumber = 0;  // those who work for an earlier connection stop
  Ref<Strategy> m_connectionStrategy;
  std::deque<std::shared_ptr<const Pack>> m_sendQueue;
  std::unordered_map<std::string, Event<std::shared_ptr<ProtoMessage>>> m_messageHandlerDict;
};

}  // namespace zarn::Engine::Network
