#pragma once

#include <memory>
#include <vector>

#include "engine/core/delegate.h"

namespace zarn {

// An ordered list of listeners. Duplicates are kept; `Remove` takes the last equal one. `Raise` walks
// the list as it was when it began, skips listeners whose owner's life has ended, and lets an error
// out: the listeners behind it are then not called.
template <class... A> class Event {
 public:
  using Listener = Delegate<void(A...)>;

  void Add(Listener listener) {
    auto changed = Copy();
    changed->push_back(std::move(listener));
    listeners = std::move(changed);
  }

  void Remove(const Listener& listener) {
    if (!listeners) return;
    for (size_t i = listeners->size(); i-- > 0;) {
      if (!((*listeners)[i] == listener)) continue;
      auto changed = Copy();
      changed->erase(changed->begin() + static_cast<std::ptrdiff_t>(i));
      listeners = std::move(changed);
      return;
    }
  }

  void Clear() { listeners = nullptr; }
  size_t Count() const { return listeners ? listeners->size() : 0; }
  explicit operator bool() const { return Count() > 0; }

  void Raise(A... arguments) const {
    if (!listeners) return;
    const std::shared_ptr<const std::vector<Listener>> snapshot = listeners;  // a listener may end this very event
    for (const Listener& listener : *snapshot)
      if (listener) listener.Get()->Call(arguments...);
  }

 private:
  std::shared_ptr<std::vector<Listener>> Copy() const {
    return listeners ? std::make_shared<std::vector<Listener>>(*listeners) : std::make_shared<std::vector<Listener>>();
  }

  std::shared_ptr<const std::vector<Listener>> listeners;
};

}  // namespace zarn
