#pragma once

#include <string>

#include "engine/core/converters.h"
#include "engine/core/event.h"
#include "engine/core/list.h"
#include "engine/scene/game_object.h"

namespace zarn {

// A listener that stands in a template: calls the method of that name on the components of an object.
struct WiredCall {
  Ptr<GameObject> target;
  std::string method;
  Any argument;              // none: the method is called without
  bool passesValue = false;  // the event's value is the argument

  void Call(const Any& value) const {
    if (target) target->SendMessage(method, passesValue ? value : argument);
  }
};

// Calls those of the template first, then those that were added by code.
template <class... A> void RaiseWired(const List<WiredCall>& wired, const Event<A...>& event, const A&... value) {
  const List<WiredCall> calls = wired;
  for (const WiredCall& call : calls) {
    if constexpr (sizeof...(A) == 0) call.Call({});
    else call.Call(ToAny(value...));
  }
  event.Raise(value...);
}

}  // namespace zarn
