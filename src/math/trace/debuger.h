#pragma once

#include <memory>
#include <source_location>
#include <string>
#include <string_view>

#include "engine/core/marks.h"

namespace zarn::LogTrack {

// Shows the debugger's lines somewhere else than on standard output.
class IDebugerConsole {
 public:
  virtual ~IDebugerConsole() = default;
  virtual void Log(std::string_view msg) = 0;
  virtual void LogWarning(std::string_view msg) = 0;
};

// Into the engine's log.
class EngineDebugerConsole : public IDebugerConsole {
 public:
  void Log(std::string_view msg) override;
  void LogWarning(std::string_view msg) override;
};

// The log of the trace tools, and the owner of the folder in which traces are saved. A line names its caller:
// "> 20:15:03.250 Battle::Tick() text". Errors always reach the engine's log.
class Debuger {
 public:
  using Caller = std::source_location;

  static inline bool EnableLog = true, EnableLogVerbose = false;
  static inline bool EnableTime = true, EnableDate = false;
  static inline bool EnableSave = false;  // also into a file of the folder
  static inline std::string LogFileDir, LogFileName;
  static inline std::string Prefix = "> ";

  // An empty folder stands for "DebugerLog" among the player's files.
  HIDDEN static void Init(std::string logFileDir = {}, std::shared_ptr<IDebugerConsole> console = {});

  HIDDEN static void Log(std::string_view message, Caller caller = Caller::current());
  HIDDEN static void LogVerbose(std::string_view message, Caller caller = Caller::current());
  HIDDEN static void LogWarning(std::string_view message, Caller caller = Caller::current());
  HIDDEN static void LogError(std::string_view message, Caller caller = Caller::current());

  static std::string CheckLogFileDir();  // made when it is missing; empty when that fails
  static std::string GenLogFileName();   // from the time: "2024_05_01T20_15_03.log"

 private:
  static std::string GetLogText(std::string_view message, const Caller& caller);
  static void LogToFile(const std::string& line);
};

}  // namespace zarn::LogTrack
