#pragma once

#include "engine/core/delegate.h"
#include "framework/debug/log_tool.h"

namespace zarn {

// Calls what scripts may have put there; an error of theirs is logged and the caller goes on.
template <class... P, class... A> void SafeInvoke(const Delegate<void(P...)>& callback, A&&... arguments) {
  if (!callback) return;
  try {
    callback(std::forward<A>(arguments)...);
  } catch (...) {
    Moxa::Debug::LogTool::LogException("Js", std::current_exception());
  }
}

}  // namespace zarn
