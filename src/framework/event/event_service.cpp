/*
 * Logs the exception being handled, so call it inside a catch block.
 */
#include "framework/event/event_service.h"

#include "framework/debug/log_tool.h"

namespace zarn::Moxa::EventService {

void LogListenerError() { Debug::LogTool::LogException(DescribeCurrentError()); }

}  // namespace zarn::Moxa::EventService
