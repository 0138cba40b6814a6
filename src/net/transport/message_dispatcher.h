#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <unordered_map>
#include <vector>

#include "net/transport/message_body.h"

namespace zarn::NetModule {

// Handlers by the id of the message that they take. `Sender` is who a server got it from; clients have none.
template <class... Sender> class MessageDispatcher {
 public:
  using Handler = std::function<void(Sender..., std::span<const uint8_t> body)>;

  // One id may have several, which are called in this order.
  void Add(uint32_t messageId, Handler handler) { _msgCallbacks[messageId].push_back(std::move(handler)); }

  // For handlers that take the decoded message. A body that can't be read is an error of `Invoke`.
  template <class Message> void Add(uint32_t messageId, std::function<void(Sender..., const Message&)> handler) {
    Add(messageId, Handler([handler = std::move(handler)](Sender... sender, std::span<const uint8_t> body) {
          handler(sender..., ReadBody<Message>(body));
        }));
  }

  // False when nobody takes this id.
  bool Invoke(uint32_t messageId, Sender... sender, std::span<const uint8_t> body) const {
    const auto found = _msgCallbacks.find(messageId);
    if (found == _msgCallbacks.end()) return false;
    for (const Handler& handler : found->second) handler(sender..., body);
    return true;
  }

 private:
  std::unordered_map<uint32_t, std::vector<Handler>> _msgCallbacks;
};

}  // namespace zarn::NetModule
