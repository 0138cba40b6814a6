#pragma once

#include "engine/core/delegate.h"
#include "engine/core/error.h"

namespace zarn::Moxa::Core {

// Stands in a hook until the scripts have put theirs there.
template <class R, class... A> void SetMissing(Delegate<R(A...)>& hook, const char* message) {
  hook = [message](A...) -> R { throw NotImplementedError(message); };
}

}  // namespace zarn::Moxa::Core
