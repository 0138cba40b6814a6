/*
 * Forwards to the framework's SafeInvoke; parameter and argument types are deduced separately, so
 * they may differ.
 */
#pragma once

#include <utility>

#include "framework/extension/safe_invoke.h"

namespace zarn {

template <class... P, class... A> void SafeInvoke(const Delegate<void(P...)>& callback, A&&... arguments) {
  Moxa::Core::ExtensionNoGen::SafeInvoke(callback, std::forward<A>(arguments)...);
}

}  // namespace zarn
