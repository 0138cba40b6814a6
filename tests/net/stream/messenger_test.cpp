#include "net/stream/messenger.h"

#include <google/protobuf/wrappers.pb.h>

#include <algorithm>

#include "engine/bench.h"

namespace zarn::Moxa::Network {
namespace {

using google::protobuf::Int32Value;

class Messenger : public Object, public IMessenger {
 public:
  std::vector<MessengerHandlerContext> handlers;

  void SendMessage(const std::shared_ptr<ProtoMessage>& message) override {
    for (const auto& entry : std::vector(handlers)) {
      if (entry.messageType == message->GetTypeName()) entry.messageHandler(message);
    }
  }
  void SendMessage(const std::string&, const std::vector<uint8_t>&) override {}
  MessengerHandlerContext AddHandler(const std::string& type, MessageHandler handler) override {
    return handlers.emplace_back(type, handler, this);
  }
  MessengerHandlerContext RemoveHandler(const std::string& type, MessageHandler handler) override {
    const MessengerHandlerContext context{type, handler, this};
    std::erase(handlers, context);
    return context;
  }
};

class Panel : public Core::DelegatedBehaviour {
 public:
  int32_t sum = 0;
  void OnNumber(const Int32Value& number) { sum += number.value(); }
  Delegate<void(const Int32Value&)> Handler() { return {this, &Panel::OnNumber}; }
};

TEST(Messengers, ForgetHandlersOfDestroyedComponents) {
  Bench bench;
  const auto messenger = MakeRef<Messenger>();
  const auto first = GameObject::Create()->AddComponent<Panel>(), second = GameObject::Create()->AddComponent<Panel>();
  for (const auto& panel : {first, second}) {
    DelegatedBehaviourMessenger::RegisterHandler<Int32Value>(*panel, messenger, panel->Handler());
  }
  EXPECT_THROW(DelegatedBehaviourMessenger::RegisterHandler<Int32Value>(*first, messenger, first->Handler()), ArgumentError);
  DelegatedBehaviourMessenger::UnregisterHandler<Int32Value>(*first, messenger, first->Handler());
  const auto number = std::make_shared<Int32Value>();
  number->set_value(5);
  DelegatedBehaviourMessenger::SendMessage(*first, messenger, number);
  EXPECT_EQ(first->sum, 0);
  EXPECT_EQ(second->sum, 5);
  NamedObject::DestroyImmediate(Ptr<GameObject>(&second->gameObject()));
  EXPECT_TRUE(messenger->handlers.empty());
}

}  // namespace
}  // namespace zarn::Moxa::Network
