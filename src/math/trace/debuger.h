#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/marks.h"
#include "engine/core/pointers.h"
#include "math/trace/log_line.h"

namespace zarn::LogTrack {

// Shows the debugger's lines somewhere else than on standard output. What a line is about may be told beside it.
class IDebugerConsole {
 public:
  virtual ~IDebugerConsole() = default;
  virtual void Log(std::string_view msg, Ptr<Object> context) = 0;
  virtual void LogWarning(std::string_view msg, Ptr<Object> context) = 0;
  virtual void LogError(std::string_view msg, Ptr<Object> context) = 0;
};

// Into the engine's log.
class EngineDebugerConsole : public IDebugerConsole {
 public:
  void Log(std::string_view msg, Ptr<Object> context) override;
  void LogWarning(std::string_view msg, Ptr<Object> context) override;
  void LogError(std::string_view msg, Ptr<Object> context) override;
};

// Onto standard output, warnings in yellow and errors in red.
class SystemColorConsole : public IDebugerConsole {
 public:
  void Log(std::string_view msg, Ptr<Object> context) override;
  void LogWarning(std::string_view msg, Ptr<Object> context) override;
  void LogError(std::string_view msg, Ptr<Object> context) override;
};

// The log of the trace tools, and the owner of the folder in which traces are saved. A line names its caller:
// "> 20:15:03.250 Battle::Tick() text". Errors always reach the engine's log.
class Debuger {
 public:
  static inline bool EnableLog = true, EnableLogVerbose = false;
  static inline bool EnableTime = true, EnableDate = false;
  static inline bool EnableSave = false;  // also into a file of the folder
  static inline bool EnableStack = false, EnableErrorStack = true;  // there, the functions that were running
  static inline std::string LogFileDir, LogFileName;
  static inline std::string Prefix = "> ";

  // An empty folder stands for "DebugerLog" among the player's files.
  HIDDEN static void Init(std::string logFileDir = {}, std::shared_ptr<IDebugerConsole> console = {});

  HIDDEN static void Log(const LogLine& line);
  HIDDEN static void LogVerbose(const LogLine& line);
  HIDDEN static void LogWarning(const LogLine& line);
  HIDDEN static void LogError(const LogLine& line);
  // The same for scripts.
  static void LogText(const std::string& message) NAMED("Log") { Log({message, std::source_location()}); }
  static void LogVerboseText(const std::string& message) NAMED("LogVerbose") {
    LogVerbose({message, std::source_location()});
  }
  static void LogWarningText(const std::string& message) NAMED("LogWarning") {
    LogWarning({message, std::source_location()});
  }
  static void LogErrorText(const std::string& message) NAMED("LogError") { LogError({message, std::source_location()}); }

  // As it is: without time, prefix and file. Errors go into the engine's log, whatever the console.
  static void Internal_Log(const std::string& msg, Ptr<Object> context = {});
  static void Internal_LogWarning(const std::string& msg, Ptr<Object> context = {});
  static void Internal_LogError(const std::string& msg, Ptr<Object> context = {});

  static std::string CheckLogFileDir();  // made when it is missing; empty when that fails
  static std::string GenLogFileName();   // from the time: "2024_05_01T20_15_03.log"

 private:
  static void LogToFile(const std::string& line, bool hasStack);
};

// Lets any object log under its own name: what its field `LOG_TAG` says, or its type.
struct DebugerExtension {
  static std::string GetLogTag(Ptr<Object> obj);
  static void Log(Ptr<Object> obj, const std::string& message);
  static void LogWarning(Ptr<Object> obj, const std::string& message);
  static void LogError(Ptr<Object> obj, const std::string& message);
};

}  // namespace zarn::LogTrack
