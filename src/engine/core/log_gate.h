#pragma once

#include <string_view>

#include "engine/core/log.h"

namespace zarn {

// What `Log` lets through; null: everything.
using LogGate = bool (*)(LogLevel level, std::string_view tag);
LogGate SetLogGate(LogGate gate);  // returns the one before

// Writes a line past the gate, for those who have filtered it themselves.
void LogAlways(LogLevel level, std::string_view tag, std::string_view message);

int CountErrors();  // that were written since the program began

}  // namespace zarn
