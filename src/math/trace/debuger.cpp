/*
 * Turns a message and its caller into a line for the console and, when EnableSave is set, for a
 * log file. The public calls build the text with LineOf, pass it on with Prefix to the Internal_
 * functions, and give it to LogToFile with a mark for its level. The file is opened by the first
 * line that needs it and then stays open. Init has to set LogFileDir before that, since an empty
 * one leaves no file to open.
 */
#include "math/trace/debuger.h"

#include <execinfo.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <system_error>
#include <utility>

#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/type.h"
#include "framework/native/game_files.h"
#include "framework/native/host_files.h"

namespace zarn::LogTrack {
namespace {

constexpr std::string_view tag = "Trace";

// While this is null, plain lines and warnings go to standard output.
std::shared_ptr<IDebugerConsole> console;
std::ofstream file;

// A string_view need not end in a null character, so its length is passed along.
void WriteLine(std::string_view line) { std::printf("%.*s\n", static_cast<int>(line.size()), line.data()); }

// The functions that are running, the innermost first. addr2line makes lines of the addresses.
std::string RunningFunctions() {
  void* calls[64];
  const int count = backtrace(calls, std::size(calls));
  // The names lie in one block from malloc, so freeing the outer pointer frees them all. It is
  // null when memory is short, and the loop then adds nothing.
  const std::unique_ptr<char*, decltype(&std::free)> names(backtrace_symbols(calls, count), &std::free);
  std::string text;
  // Entries 0 and 1 are this function and LogToFile, as long as neither is inlined.
  for (int i = 2; names && i < count; ++i) text += std::string("\n    ") + names.get()[i];
  return text;
}

// EnableDate wins over EnableTime, as its pattern holds the time too. With both off the line
// starts with the caller.
std::string LineOf(const LogLine& line) {
  const std::string_view time = Debuger::EnableDate   ? "{0:yyyy-MM-dd HH:mm:ss.fff} "
                                : Debuger::EnableTime ? "{0:HH:mm:ss.fff} "
                                                      : "";
  return Format(time, MachineClock::now()) + line.CallerName() + "() " + std::string(line.text);
}

}  // namespace

// "Battle::Tick" of "void zarn::Moxa::Battle::Tick(int)".
std::string LogLine::CallerName() const {
  // This goes first, because the cut at the first '(' would otherwise end the name inside the
  // namespace.
  const std::string full = Replace(caller.function_name(), "(anonymous namespace)::", "");
  std::string_view name = full;
  name = name.substr(0, name.find('('));
  // Without a space rfind gives npos, and npos + 1 is 0, so the whole name stays.
  name = name.substr(name.rfind(' ') + 1);
  const size_t function = name.rfind("::");
  if (!tag.empty()) return tag + "::" + std::string(function == name.npos ? name : name.substr(function + 2));
  // The empty name that scripts pass ends here too. Zero is caught because function - 1 would wrap
  // around below.
  if (function == std::string_view::npos || function == 0) return std::string(name);
  // In "zarn::Moxa::Battle::Tick" the last "::" is at 18 and the one before it at 10, so the
  // result starts at 12.
  const size_t type = name.rfind("::", function - 1);
  return std::string(type == std::string_view::npos ? name : name.substr(type + 2));
}

void EngineDebugerConsole::Log(std::string_view msg, Ptr<Object>) { zarn::Log(LogLevel::Info, tag, msg); }
void EngineDebugerConsole::LogWarning(std::string_view msg, Ptr<Object>) { zarn::Log(LogLevel::Warning, tag, msg); }
void EngineDebugerConsole::LogError(std::string_view msg, Ptr<Object>) { zarn::Log(LogLevel::Error, tag, msg); }

void SystemColorConsole::Log(std::string_view msg, Ptr<Object>) { WriteLine(msg); }
void SystemColorConsole::LogWarning(std::string_view msg, Ptr<Object>) { WriteLine(Format("\033[33m{0}\033[0m", msg)); }
void SystemColorConsole::LogError(std::string_view msg, Ptr<Object>) { WriteLine(Format("\033[31m{0}\033[0m", msg)); }

// Both settings are replaced each time: without arguments the folder becomes the default one and
// the console is dropped.
void Debuger::Init(std::string logFileDir, std::shared_ptr<IDebugerConsole> newConsole) {
  LogFileDir = logFileDir.empty() ? Moxa::Native::IO::GetWritablePath() + "/DebugerLog" : std::move(logFileDir);
  console = std::move(newConsole);
  zarn::Log(LogLevel::Info, tag, "LogFileDir=" + LogFileDir);
}

void Debuger::Internal_Log(const std::string& msg, Ptr<Object> context) {
  console ? console->Log(msg, context) : WriteLine(msg);
}

void Debuger::Internal_LogWarning(const std::string& msg, Ptr<Object> context) {
  console ? console->LogWarning(msg, context) : WriteLine(msg);
}

void Debuger::Internal_LogError(const std::string& msg, Ptr<Object>) { zarn::Log(LogLevel::Error, tag, msg); }

// EnableLog silences the file as well as the console.
void Debuger::Log(const LogLine& line) {
  if (!EnableLog) return;
  const std::string text = LineOf(line);
  Internal_Log(Prefix + text);
  LogToFile("[I]" + text, false);
}

// Needs both EnableLogVerbose and EnableLog to show anything.
void Debuger::LogVerbose(const LogLine& line) {
  if (EnableLogVerbose) Log(line);
}

void Debuger::LogWarning(const LogLine& line) {
  const std::string text = LineOf(line);
  Internal_LogWarning(Prefix + text);
  LogToFile("[W]" + text, false);
}

void Debuger::LogError(const LogLine& line) {
  const std::string text = LineOf(line);
  Internal_LogError(Prefix + text);
  LogToFile("[E]" + text, EnableErrorStack);
}

// A null object or an unknown type gives an empty tag.
std::string DebugerExtension::GetLogTag(Ptr<Object> obj) {
  const Type* type = obj ? TypeOf(*obj) : nullptr;
  if (type == nullptr) return "";
  const Type::FoundField named = type->FindField("LOG_TAG");
  return named ? GetMember(obj, "LOG_TAG").ToString() : std::string(type->Name());
}

void DebugerExtension::Log(Ptr<Object> obj, const std::string& message) {
  // A default source_location has an empty function name, so this wrapper doesn't appear as the
  // caller.
  Debuger::Log({GetLogTag(obj), message, std::source_location()});
}
void DebugerExtension::LogWarning(Ptr<Object> obj, const std::string& message) {
  Debuger::LogWarning({GetLogTag(obj), message, std::source_location()});
}
void DebugerExtension::LogError(Ptr<Object> obj, const std::string& message) {
  Debuger::LogError({GetLogTag(obj), message, std::source_location()});
}

// Failures are logged here, so callers only have to test for the empty text.
std::string Debuger::CheckLogFileDir() {
  if (LogFileDir.empty()) {
    LogError("LogFileDir is NULL!");
    return "";
  }
  try {
    std::filesystem::create_directories(Moxa::Native::FileToWrite(LogFileDir));
    return LogFileDir;
  } catch (const std::exception& error) {
    LogError(error.what());
    return "";
  }
}

std::string Debuger::GenLogFileName() { return Format("{0:yyyy_MM_ddTHH_mm_ss}.log", MachineClock::now()); }

void Debuger::LogToFile(const std::string& line, bool hasStack) {
  static bool isOpening = false;  // what goes wrong then is logged, and comes back here
  if (!EnableSave || isOpening) return;
  if (!file.is_open()) {
    isOpening = true;
    const std::string folder = CheckLogFileDir();
    LogFileName = GenLogFileName();
    if (!folder.empty()) {
      // Drops the failure state that an earlier attempt may have left.
      file.clear();
      file.open(folder + "/" + LogFileName, std::ios::app);
      if (!file.is_open()) LogError("Can't write " + folder + "/" + LogFileName);
    }
    isOpening = false;
    if (!file.is_open()) return;  // the next line tries again
  }
  // std::endl flushes, so the line has left the program's buffer even if a crash follows.
  file << line << (hasStack || EnableStack ? RunningFunctions() : "") << std::endl;
}

}  // namespace zarn::LogTrack
