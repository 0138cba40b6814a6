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
    return holder && holder->signature == &signatureOf<A...> ? &static_cast<const Holder<A...>&>(*holder).event : nullptr;
  }

 private:
  template <class... A> static inline const char signatureOf = 0;  // its address tells

  struct Base {
    explicit Base(const char* signature) : signature(signature) {}
    virtual ~Base() = default;
    virtual size_t Count() const = 0;
    const char* const signature;
  };
  template <class... A> struct Holder : Base {
    Holder() : Base(&signatureOf<A...>) {}
    size_t Count() const override { return event.Count(); }
    Event<A...> event;
  };

  template <class... A> Event<A...>& Require() {
    if (!holder || holder->Count() == 0) holder = std::make_unique<Holder<A...>>();
    if (holder->signature != &signatureOf<A...>) throw ArgumentError("The listeners here take other arguments.");
    return static_cast<Holder<A...>&>(*holder).event;
  }

  std::unique_ptr<Base> holder;
};

}  // namespace zarn::Moxa
