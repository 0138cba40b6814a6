#include "math/trace/debuger.h"

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <system_error>
#include <utility>

#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "framework/native/host_files.h"

namespace zarn::LogTrack {
namespace {

constexpr std::string_view tag = "Trace";

std::shared_ptr<IDebugerConsole> console;
std::ofstream file;

void WriteLine(std::string_view line) { std::printf("%.*s\n", static_cast<int>(line.size()), line.data()); }

// "Battle::Tick" of "void zarn::Moxa::Battle::Tick(int)".
std::string NameOf(const std::source_location& caller) {
  std::string_view name = caller.function_name();
  name = name.substr(0, name.find('('));
  name = name.substr(name.rfind(' ') + 1);
  const size_t function = name.rfind("::");
  if (function == std::string_view::npos || function == 0) return std::string(name);
  const size_t type = name.rfind("::", function - 1);
  return std::string(type == std::string_view::npos ? name : name.substr(type + 2));
}

}  // namespace

void EngineDebugerConsole::Log(std::string_view msg) { zarn::Log(LogLevel::Info, tag, msg); }
void EngineDebugerConsole::LogWarning(std::string_view msg) { zarn::Log(LogLevel::Warning, tag, msg); }

void Debuger::Init(std::string logFileDir, std::shared_ptr<IDebugerConsole> newConsole) {
  LogFileDir = logFileDir.empty() ? Moxa::Native::IO::GetWritablePath() + "/DebugerLog" : std::move(logFileDir);
  console = std::move(newConsole);
  zarn::Log(LogLevel::Info, tag, "LogFileDir=" + LogFileDir);
}

void Debuger::Log(std::string_view message, Caller caller) {
  if (!EnableLog) return;
  const std::string text = GetLogText(message, caller);
  console ? console->Log(Prefix + text) : WriteLine(Prefix + text);
  LogToFile("[I]" + text);
}

void Debuger::LogVerbose(std::string_view message, Caller caller) {
  if (EnableLogVerbose) Log(message, caller);
}

void Debuger::LogWarning(std::string_view message, Caller caller) {
  const std::string text = GetLogText(message, caller);
  console ? console->LogWarning(Prefix + text) : WriteLine(Prefix + text);
  LogToFile("[W]" + text);
}

void Debuger::LogError(std::string_view message, Caller caller) {
  const std::string text = GetLogText(message, caller);
  zarn::Log(LogLevel::Error, tag, Prefix + text);
  LogToFile("[E]" + text);
}

std::string Debuger::GetLogText(std::string_view message, const Caller& caller) {
  const std::string_view time = EnableDate ? "{0:yyyy-MM-dd HH:mm:ss.fff} " : EnableTime ? "{0:HH:mm:ss.fff} " : "";
  return Format(time, MachineClock::now()) + NameOf(caller) + "() " + std::string(message);
}

std::string Debuger::CheckLogFileDir() {
  if (LogFileDir.empty()) {
    LogError("LogFileDir is NULL!");
    return "";
  }
  std::error_code error;
  std::filesystem::create_directories(LogFileDir, error);
  if (!error) return LogFileDir;
  LogError(error.message());
  return "";
}

std::string Debuger::GenLogFileName() { return Format("{0:yyyy_MM_ddTHH_mm_ss}.log", MachineClock::now()); }

void Debuger::LogToFile(const std::string& line) {
  static bool isOpening = false;  // what goes wrong then is logged, and comes back here
  if (!EnableSave || isOpening) return;
  if (!file.is_open()) {
    isOpening = true;
    const std::string folder = CheckLogFileDir();
    LogFileName = GenLogFileName();
    if (!folder.empty()) {
      file.clear();
      file.open(folder + "/" + LogFileName, std::ios::app);
      if (!file.is_open()) LogError("Can't write " + folder + "/" + LogFileName);
    }
    isOpening = false;
    if (!file.is_open()) return;  // the next line tries again
  }
  file << line << std::endl;
}

}  // namespace zarn::LogTrack
