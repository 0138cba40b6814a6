/*
 * Writes the lockstep driver's log lines under one common tag, and passes events and code on to
 * the scripts.
 */
#pragma once

#include <string_view>

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "host/script/js_manager.h"

namespace zarn {

template <class... A> void InfoLockstep(std::string_view format, const A&... values) {
  Log(LogLevel::Info, "LockStep", Format(format, values...));
}
template <class... A> void WarnLockstep(std::string_view format, const A&... values) {
  Log(LogLevel::Warning, "LockStep", Format(format, values...));
}
template <class... A> void ErrorLockstep(std::string_view format, const A&... values) {
  Log(LogLevel::Error, "LockStep", Format(format, values...));
}

// Does nothing while there are no scripts
inline void EvalInScripts(const std::string& text, const std::string& chunk) {
  const auto scripts = JsManager::Instance();
  // The manager can be there without an environment, so both are checked.
  if (scripts && scripts->Env()) scripts->Env()->Eval(text, chunk);
}
// Goes through the static Broadcast, so unlike EvalInScripts it makes no check of its own.
inline void TellScripts(const std::string& event, const std::string& payload = "") { JsManager::Broadcast(event, payload); }

}  // namespace zarn
