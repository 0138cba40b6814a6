/*
 * Ties message handlers to the life of a component. Registering adds the handler to the messenger
 * and gives the owner an entry with the returned context; releasing the entry takes the handler
 * off again. Unregistering removes the handler at once and then has the owner drop the entry.
 */
#include "net/stream/messenger.h"

#include "engine/core/hash.h"

namespace zarn::Moxa::Network {

Ref<AutoReleaseMessenger> AutoReleaseMessenger::Register(Core::DelegatedBehaviour& owner, MessengerHandlerContext context) {
  const auto entry = MakeRef<AutoReleaseMessenger>(std::move(context));
  owner.RegisterAutoReleasable(entry);
  return entry;
}

void AutoReleaseMessenger::Unregister(Core::DelegatedBehaviour& owner, MessengerHandlerContext context) {
  // A new entry, which can match the registered one only through GetHashCodeEx and Equals.
  owner.UnrgisterAutoReleasable(MakeRef<AutoReleaseMessenger>(std::move(context)));
}

void AutoReleaseMessenger::Release(Core::DelegatedBehaviour&) {
  // Emptied first, so that a second release finds no messenger and does nothing.
  const MessengerHandlerContext released = std::exchange(handlerContext, {});
  if (released.messenger) released.messenger->RemoveHandler(released.messageType, released.messageHandler);
}

// Equal handlers may be different copies, so only the type counts.
int32_t AutoReleaseMessenger::GetHashCodeEx() const { return static_cast<int32_t>(TextHash()(handlerContext.messageType)); }

bool AutoReleaseMessenger::Equals(const Core::AutoReleasable& other) const {
  auto* same = dynamic_cast<const AutoReleaseMessenger*>(&other);
  return same != nullptr && same->handlerContext == handlerContext;
}

void DelegatedBehaviourMessenger::RegisterHandler(Core::DelegatedBehaviour& owner, Ptr<IMessenger> messenger,
                                                  const std::string& messageType, MessageHandler handler) {
  AutoReleaseMessenger::Register(owner, messenger->AddHandler(messageType, std::move(handler)));
}
void DelegatedBehaviourMessenger::UnregisterHandler(Core::DelegatedBehaviour& owner, Ptr<IMessenger> messenger,
                                                    const std::string& messageType, MessageHandler handler) {
  // RemoveHandler returns the context even when there was no such handler, so the owner is asked
  // to drop the entry either way.
  AutoReleaseMessenger::Unregister(owner, messenger->RemoveHandler(messageType, std::move(handler)));
}
void DelegatedBehaviourMessenger::SendMessage(Core::DelegatedBehaviour&, Ptr<IMessenger> messenger,
                                              const std::shared_ptr<ProtoMessage>& message) {
  // The owner plays no part here.
  messenger->SendMessage(message);
}

}  // namespace zarn::Moxa::Network
