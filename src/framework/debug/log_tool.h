#pragma once

#include <cstdint>
#include <exception>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/any.h"
#include "engine/core/marks.h"
#include "engine/core/pointers.h"

namespace zarn::Moxa::Debug {

enum class LogLevel : int32_t { Debug = 0, Info = 1, Warning = 2, Error = 3 };

class LogTags;

// The logger that everything above the engine calls. Each entry has a level and a tag that names its area.
// Only errors pass; the scripts filter their own entries by the table of tags and write them with `DoLog`.
class LogTool {
 public:
  // Lets the engine's log write lines in this form, and keeps the last errors. Once, when the program begins.
  HIDDEN static void Install();

  static std::string ProcessLog(LogLevel level, std::string_view tag, std::string_view message);
  static bool ShouldLog(LogLevel level, std::string_view tag);
  // Whether such an entry passes, and then its line.
  static bool Log(LogLevel level, std::string_view tag, std::string_view message, std::string& fullMessage);

  // `context` is the object that an entry is about; the platform's log shows none.
  using Context = Ptr<Object>;
  static void LogError(std::string_view tag, std::string_view message, const Context& = {}) {
    Log(LogLevel::Error, tag, message);
  }
  static void LogWarning(std::string_view tag, std::string_view message, const Context& = {}) {
    Log(LogLevel::Warning, tag, message);
  }
  static void LogInfo(std::string_view tag, std::string_view message, const Context& = {}) {
    Log(LogLevel::Info, tag, message);
  }
  static void LogDebug(std::string_view tag, std::string_view message, const Context& = {}) {
    Log(LogLevel::Debug, tag, message);
  }
  // These differ where the platform's log has stack traces.
  static void LogWithStack(std::string_view tag, std::string_view message, const Context& = {}) { LogDebug(tag, message); }
  static void InfoWithStack(std::string_view tag, std::string_view message, const Context& = {}) { LogInfo(tag, message); }
  static void WarningNoStack(std::string_view tag, std::string_view message, const Context& = {}) {
    LogWarning(tag, message);
  }
  static void LogException(std::string_view message, std::string_view callstack = {}, const Context& = {});
  HIDDEN static void LogException(std::string_view tag, const std::exception_ptr& error);
  static bool Assert(bool condition, std::string_view message, const Context& = {});
  static bool Assert(bool condition, std::string_view message, const Any& arg, const Context& = {});  // `arg` stands for {0}

  // Without any gate.
  static void DoLog(LogLevel level, std::string_view tag, std::string_view message, const Context& = {});

  PROPERTY static Ptr<LogTags> Tags();  // of the LogViewer; null until there is one
  static void LogErrorCallBackForCache(std::string_view text, std::string_view stack, LogLevel kind);  // keeps errors
  static std::string DumpErrorCache();

  // Work that was going on when one of these ended may fail unseen.
  static inline const std::vector<std::string> IgnoreDisposedExceptionObjectNames{"MobileAuthenticatedStream",
                                                                                  "ServiceLoader", "LocaleLoader"};

 private:
  static void OnUnseenError(const std::exception_ptr& error);
  static void Log(LogLevel level, std::string_view tag, std::string_view message);
};

// The last different errors, for reports that players send.
class LogErrorCache {
 public:
  static void Add(std::string_view text);
  static std::string Dump();

 private:
  static constexpr size_t ITEM_BUDGET = 4;
  static constexpr size_t MAX_LEN = 500;
};

}  // namespace zarn::Moxa::Debug
