#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace zarn {

enum class LogLevel { Debug, Info, Warning, Error };

// Writes a line to the log; from any thread. Until somebody sets another sink, and when that one
// fails, it goes to standard error.
void Log(LogLevel level, std::string_view tag, std::string_view message);

using LogSink = std::function<void(LogLevel level, std::string_view tag, std::string_view message)>;
// Returns the sink before, for putting it back. An empty one means standard error.
LogSink SetLogSink(LogSink sink);

}  // namespace zarn
