/*
 * Offers one formatting function per level, each of which checks the shared threshold before it
 * passes the finished text to Write.
 */
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/format.h"

// The transport's own log: lines with a time to the millisecond, from any thread.
namespace zarn::NetModule::Log {

// The order matters, as the threshold compares the numbers.
enum class LevelEnum : int32_t { Debug = 0, Info = 1, Warn = 2, Error = 3 };

class LogHelper {
 public:
  static LevelEnum LogLevel;  // lines below it are not written

  // The text is formatted only if the line will be written, though the caller's arguments are
  // evaluated in any case.
  template <class... A> static void DebugF(std::string_view format, const A&... values) {
    if (IsOn(LevelEnum::Debug)) Write(LevelEnum::Debug, Format(format, values...));
  }
  template <class... A> static void InfoF(std::string_view format, const A&... values) {
    if (IsOn(LevelEnum::Info)) Write(LevelEnum::Info, Format(format, values...));
  }
  template <class... A> static void WarnF(std::string_view format, const A&... values) {
    if (IsOn(LevelEnum::Warn)) Write(LevelEnum::Warn, Format(format, values...));
  }
  template <class... A> static void ErrorF(std::string_view format, const A&... values) {
    if (IsOn(LevelEnum::Error)) Write(LevelEnum::Error, Format(format, values...));
  }

 private:
  // With Warn as the threshold, Warn and Error pass, while Debug and Info don't.
  static bool IsOn(LevelEnum level) { return LogLevel <= level; }
  static void Write(LevelEnum level, const std::string& text);
};

}  // namespace zarn::NetModule::Log
