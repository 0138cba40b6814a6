#pragma once

#include <type_traits>

#include "engine/core/delegate.h"

namespace zarn::Moxa::Core {

void LogCallbackError();  // the one that is being handled

struct ExtensionNoGen {
  // For callbacks that scripts may have set: what they throw is logged, and the result is the empty one.
  template <class R, class... A> static R SafeInvoke(const Delegate<R(A...)>& action, std::type_identity_t<A>... arguments) {
    try {
      return action(arguments...);
    } catch (...) {
      LogCallbackError();
    }
    if constexpr (!std::is_void_v<R>) return R{};
  }
};

}  // namespace zarn::Moxa::Core
