/*
 * Defines how handlers are tied to messages by the full name of their type, and how a component's
 * handlers end with it. The typed calls of IMessenger wrap a Delegate for T in a
 * TypedMessageHandler and pass it on under the name from T's descriptor. Adding gives a
 * MessengerHandlerContext, which holds what is needed to remove the handler later.
 * AutoReleaseMessenger keeps such a context for its owner, and DelegatedBehaviourMessenger joins
 * the two steps.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "config/message_value_type.h"
#include "framework/core/delegated_behaviour.h"

namespace zarn::Moxa::Network {

using ProtoMessage = google::protobuf::Message;
using MessageHandler = Delegate<void(std::shared_ptr<ProtoMessage>)>;

class IMessenger;

// One handler of one type of message on one messenger.
struct MessengerHandlerContext {
  std::string messageType;  // the full name
  MessageHandler messageHandler;
  Ptr<IMessenger> messenger;

  // All three members count: the same handler for the same type on another messenger is a
  // different context.
  bool operator==(const MessengerHandlerContext&) const = default;
};

// A handler of messages of one class. Two are equal when what they were made from is.
template <class T> class TypedMessageHandler final : public DelegateTarget<void, std::shared_ptr<ProtoMessage>> {
 public:
  explicit TypedMessageHandler(Delegate<void(const T&)> handler) : handler(std::move(handler)) {}
  void Call(std::shared_ptr<ProtoMessage> message) const override {
    // A null message is dropped. One of another class makes the cast throw std::bad_cast, so the
    // name the handler was added under must be that of T.
    if (message) handler(dynamic_cast<const T&>(*message));
  }
  bool IsAlive() const override { return static_cast<bool>(handler); }
  bool Equals(const DelegateTarget& other) const override {
    // A handler for another class of messages fails this cast and is unequal.
    auto* same = dynamic_cast<const TypedMessageHandler*>(&other);
    return same != nullptr && same->handler == handler;
  }

 private:
  Delegate<void(const T&)> handler;
};

// Sends messages and hands out those that come.
class IMessenger {
 public:
  virtual ~IMessenger() = default;
  virtual void SendMessage(const std::shared_ptr<ProtoMessage>& message) = 0;
  virtual void SendMessage(const std::string& messageType, const std::vector<uint8_t>& bytes) = 0;
  virtual MessengerHandlerContext AddHandler(const std::string& messageType, MessageHandler handler) = 0;
  // The same context, whether or not there was such a handler.
  virtual MessengerHandlerContext RemoveHandler(const std::string& messageType, MessageHandler handler) = 0;

  template <class T> HIDDEN MessengerHandlerContext AddHandler(Delegate<void(const T&)> handler) {
    // Ends in the overload that takes a name, so a messenger has only that one to implement.
    return AddHandler(TypeName<T>(), Typed(std::move(handler)));
  }
  template <class T> HIDDEN MessengerHandlerContext RemoveHandler(Delegate<void(const T&)> handler) {
    // Typed makes a new wrapper here, so the one that was added can be recognised only by
    // equality, not by its address.
    return RemoveHandler(TypeName<T>(), Typed(std::move(handler)));
  }

 private:
  // The explicit std::string also serves versions of protobuf where full_name gives a string_view.
  template <class T> static std::string TypeName() { return std::string(T::descriptor()->full_name()); }
  template <class T> static MessageHandler Typed(Delegate<void(const T&)> handler) {
    return MessageHandler(std::make_shared<TypedMessageHandler<T>>(std::move(handler)));
  }
};

// Takes a handler off its messenger when the component that added it is destroyed.
class AutoReleaseMessenger : public Core::AutoReleasable {
 public:
  explicit AutoReleaseMessenger(MessengerHandlerContext context) : handlerContext(std::move(context)) {}

  static Ref<AutoReleaseMessenger> Register(Core::DelegatedBehaviour& owner, MessengerHandlerContext context);
  static void Unregister(Core::DelegatedBehaviour& owner, MessengerHandlerContext context);

  void Release(Core::DelegatedBehaviour& owner) override;
  int32_t GetHashCodeEx() const override;
  bool Equals(const Core::AutoReleasable& other) const override;

 private:
  // What Equals and GetHashCodeEx go by; empty once Release has run.
  MessengerHandlerContext handlerContext;
};

// Handlers of a component, which end with it.
class DelegatedBehaviourMessenger {
 public:
  EXTENSION static void RegisterHandler(Core::DelegatedBehaviour& owner, Ptr<IMessenger> messenger,
                                        const std::string& messageType, MessageHandler handler);
  EXTENSION static void UnregisterHandler(Core::DelegatedBehaviour& owner, Ptr<IMessenger> messenger,
                                          const std::string& messageType, MessageHandler handler);
  EXTENSION static void SendMessage(Core::DelegatedBehaviour& owner, Ptr<IMessenger> messenger,
                                    const std::shared_ptr<ProtoMessage>& message);

  // The same for a class of messages.
  template <class T> HIDDEN static void RegisterHandler(Core::DelegatedBehaviour& owner, Ptr<IMessenger> messenger,
                                                        Delegate<void(const T&)> handler) {
    // The messenger makes the context, so the handler has been added before the owner gets its
    // entry.
    AutoReleaseMessenger::Register(owner, messenger->AddHandler<T>(std::move(handler)));
  }
  template <class T> HIDDEN static void UnregisterHandler(Core::DelegatedBehaviour& owner, Ptr<IMessenger> messenger,
                                                          Delegate<void(const T&)> handler) {
    // Needs a delegate equal to the registered one, since any other gives an entry that Equals
    // rejects.
    AutoReleaseMessenger::Unregister(owner, messenger->RemoveHandler<T>(std::move(handler)));
  }
};

}  // namespace zarn::Moxa::Network
