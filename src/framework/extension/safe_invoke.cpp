/*
 * Hands the exception now being handled to the log, so it belongs inside a catch block.
 */
#include "framework/extension/safe_invoke.h"

#include "framework/debug/log_tool.h"

namespace zarn::Moxa::Core {

void LogCallbackError() { Debug::LogTool::LogException("Js", std::current_exception()); }

}  // namespace zarn::Moxa::Core
