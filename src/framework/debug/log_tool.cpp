/*
 * Filters and formats log messages and keeps a few recent errors for a dump. Install connects it
 * to the engine's log: ShouldLog becomes the gate, and the sink formats a line, prints it and
 * passes it on to the error cache. LogException and Assert go through Log, which asks ShouldLog
 * before DoLog. Errors pass that filter regardless of tags; lower levels need Reasons::AreTold.
 */
#include "framework/debug/log_tool.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <vector>

#include "engine/core/error.h"
#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/line_limit.h"
#include "engine/core/log_gate.h"
#include "engine/core/task.h"
#include "engine/core/text.h"
#include "framework/debug/log_viewer.h"
#include "framework/debug/reasons.h"

namespace zarn::Moxa::Debug {

namespace {

// Indexed by the number of the level, so the order has to match LogLevel.
constexpr std::string_view levelNames[] = {"Debug", "Info", "Warning", "Error"};

std::mutex cacheMutex;  // errors come from all threads
std::vector<std::string>& Cached() {
  // Never freed, so an error logged while the program ends still finds it. Use it only under
  // cacheMutex.
  static auto* texts = new std::vector<std::string>;
  return *texts;
}

}  // namespace

void LogTool::Install() {
  SetLogSink([](zarn::LogLevel level, std::string_view tag, std::string_view message) {
    static LineLimit limit(200);  // friends in a match can bring about errors, too
    const auto [mayBeWritten, leftOut] =
        limit.Ask(std::chrono::steady_clock::now().time_since_epoch() / std::chrono::seconds(1));
    if (leftOut > 0) std::fprintf(stderr, "%d lines more were left out\n", leftOut);
    // A line over the limit stays out of the error cache, too, unless Reasons::AreTold is set.
    if (!mayBeWritten && !Reasons::AreTold) return;
    const std::string line = ProcessLog(static_cast<LogLevel>(level), tag, message);
    std::fprintf(level == zarn::LogLevel::Error ? stderr : stdout, "%s\n", line.c_str());
    LogErrorCallBackForCache(line, {}, static_cast<LogLevel>(level));
  });
  SetLogGate([](zarn::LogLevel level, std::string_view tag) { return ShouldLog(static_cast<LogLevel>(level), tag); });
  // The variable only has to exist; an empty value counts as well.
  if (std::getenv("REASONS") != nullptr) Reasons::AreTold = true;
  TaskState::onUnseenError = &OnUnseenError;
}

void LogTool::OnUnseenError(const std::exception_ptr& error) {
  try {
    // Rethrowing gives access to the type inside the exception_ptr. Whatever isn't a DisposedError
    // with a listed name is logged below.
    std::rethrow_exception(error);
  } catch (const DisposedError& disposed) {
    if (std::ranges::find(IgnoreDisposedExceptionObjectNames, disposed.what()) != IgnoreDisposedExceptionObjectNames.end())
      return;
  } catch (...) {
  }
  LogException("Task", error);
}

std::string LogTool::ProcessLog(LogLevel level, std::string_view tag, std::string_view message) {
  // A level of 7 gives index 3, "Error"; so does a negative one, which is huge as size_t.
  const size_t name = std::min(static_cast<size_t>(level), std::size(levelNames) - 1);  // scripts may give any
  return Format("[{0:HH:mm:ss}|{1}|{2}] {3}", MachineClock::now(), levelNames[name], tag, message);
}

bool LogTool::ShouldLog(LogLevel level, std::string_view tag) {
  if (level == LogLevel::Error) return true;
  if (!Reasons::AreTold) return false;
  const Ptr<LogTags> tags = Tags();
  return !tags || tags->Enabled(tag, level);
}

bool LogTool::Log(LogLevel level, std::string_view tag, std::string_view message, std::string& fullMessage) {
  const bool passes = ShouldLog(level, tag);
  fullMessage = passes ? ProcessLog(level, tag, message) : "";
  return passes;
}

void LogTool::Log(LogLevel level, std::string_view tag, std::string_view message) {
  if (ShouldLog(level, tag)) DoLog(level, tag, message);
}

void LogTool::DoLog(LogLevel level, std::string_view tag, std::string_view message, const Context&) {
  if (level < LogLevel::Debug || level > LogLevel::Error) return;
  LogAlways(static_cast<zarn::LogLevel>(level), tag, message);
}

void LogTool::LogException(std::string_view message, std::string_view callstack, const Context&) {
  // The view of the formatted text holds because the temporary lives until Log returns.
  Log(LogLevel::Error, "Exception", callstack.empty() ? message : Format("{0} {1}", message, callstack));
}

void LogTool::LogException(std::string_view tag, const std::exception_ptr& error) {
  Log(LogLevel::Error, tag, Describe(error));
}

bool LogTool::Assert(bool condition, std::string_view message, const Context&) {
  if (!condition) Log(LogLevel::Error, "Assert", message);
  return condition;
}

bool LogTool::Assert(bool condition, std::string_view message, const Any& arg, const Context&) {
  return condition || Assert(false, Format(message, arg));
}

Ptr<LogTags> LogTool::Tags() {
  // Keeps the first tags found. Until a viewer exists the result is null, which ShouldLog takes as
  // no restriction by tag.
  static Ptr<LogTags> tags;
  const Ptr<LogViewer> viewer = LogViewer::Instance();
  if (!tags && viewer) tags = viewer->m_tags;
  return tags;
}

void LogTool::LogErrorCallBackForCache(std::string_view text, std::string_view stack, LogLevel kind) {
  if (kind == LogLevel::Error) LogErrorCache::Add(std::string(text) + std::string(stack));
}

std::string LogTool::DumpErrorCache() { return LogErrorCache::Dump(); }

void LogErrorCache::Add(std::string_view text) {
  // Cut before the comparison, so two long texts with the same first MAX_LEN units count as one.
  std::string cut(Utf16Part(text, 0, MAX_LEN));
  std::lock_guard lock(cacheMutex);
  std::vector<std::string>& texts = Cached();
  if (std::ranges::find(texts, cut) != texts.end()) return;
  texts.push_back(std::move(cut));
  // The eighth distinct text makes the oldest ITEM_BUDGET go at once; that number must not exceed
  // 8, or the range would run past the end.
  if (texts.size() > 7) texts.erase(texts.begin(), texts.begin() + ITEM_BUDGET);
}

std::string LogErrorCache::Dump() {
  std::lock_guard lock(cacheMutex);
  const std::vector<std::string>& texts = Cached();
  std::string all;
  // Starts at 0 for a short list, as the unsigned subtraction would wrap around.
  for (size_t i = texts.size() > ITEM_BUDGET ? texts.size() - ITEM_BUDGET : 0; i < texts.size(); ++i) all += texts[i] + "\n";
  return all;
}

}  // namespace zarn::Moxa::Debug
