#pragma once

#include <memory>

#include "engine/core/event.h"

namespace zarn::Moxa {

// A list of listeners whose signature is that of the first one; an empty list takes any.
class TypedEvent {
 public:
  template <class... A> void Add(Delegate<void(A...)> listener) { Require<A...>().Add(std::move(listener)); }
  template <class... A> void Remove(const Delegate<void(A...)>& listener) {
    if (holder && holder->Count() > 0) Require<A...>().Remove(listener);
  }
  // Null when the listeners take something else.
  template <class... A> const Event<A...>* As() const {
    auto* same = dynamic_cast<Holder<A...>*>(holder.get());
    return same == nullptr ? nullptr : &same->event;
  }

 private:
  struct Base {
    virtual ~Base() = default;
    virtual size_t Count() const = 0;
  };
  template <class... A> struct Holder : Base {
    size_t Count() const override { return event.Count(); }
    Event<A...> event;
  };

  template <class... A> Event<A...>& Require() {
    if (!holder || holder->Count() == 0) holder = std::make_unique<Holder<A...>>();
    auto* same = dynamic_cast<Holder<A...>*>(holder.get());
    if (same == nullptr) throw ArgumentError("The listeners here take other arguments.");
    return same->event;
  }

  std::unique_ptr<Base> holder;
};

}  // namespace zarn::Moxa
