/*
 * Writes one log line, with local time and a tag, to the engine's log.
 */
#include "net/transport/log_helper.h"

#include <chrono>

#include "engine/core/log.h"

namespace zarn::NetModule::Log {

LevelEnum LogHelper::LogLevel = LevelEnum::Debug;

void LogHelper::Write(LevelEnum level, const std::string& text) {
  static constexpr struct {
    const char* tag;
    zarn::LogLevel level;
  } levels[] = {{"[Debug]: ", zarn::LogLevel::Info},
                {"[Info]: ", zarn::LogLevel::Info},
                {"[Warning]: ", zarn::LogLevel::Warning},
                {"[Error]: ", zarn::LogLevel::Error}};
  // The level's number is the index, so the table must keep the order of LevelEnum. Debug lines
  // arrive in the engine's log as Info.
  const auto& [tag, engineLevel] = levels[static_cast<int>(level)];
  const std::string time = Format("{0:yyyy-MM-dd HH:mm:ss.fff}: ", ToLocalTime(std::chrono::system_clock::now()));
  zarn::Log(engineLevel, "Net", time + tag + text);
}

}  // namespace zarn::NetModule::Log
