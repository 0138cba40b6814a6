/*
 * Sends log lines from any thread to one replaceable sink, or to standard error. Log asks the gate
 * and hands what passes to LogAlways, which counts errors and then writes under a lock. The same
 * lock guards the change of sink, so none is swapped out by another thread in the middle of a
 * line.
 */
#include "engine/core/log.h"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <utility>

#include "engine/core/log_gate.h"

namespace zarn {

namespace {

std::recursive_mutex& Mutex() {  // a sink may log
  static auto* mutex = new std::recursive_mutex;
  return *mutex;
}

LogSink& Sink() {
  static auto* sink = new LogSink;  // other statics may still log while they end
  return *sink;
}

std::atomic<LogGate> gate = nullptr;
std::atomic<int> errors = 0;

}  // namespace

LogGate SetLogGate(LogGate newGate) { return gate.exchange(newGate); }

int CountErrors() { return errors; }

LogSink SetLogSink(LogSink sink) {
  std::lock_guard lock(Mutex());
  return std::exchange(Sink(), std::move(sink));
}

static void WriteToStandardError(LogLevel level, std::string_view tag, std::string_view message) {
  static constexpr const char* names[] = {"Debug", "Info", "Warning", "Error"};
  // The views need not end in a zero byte, so their lengths are given as precisions.
  std::fprintf(stderr, "[%s|%.*s] %.*s\n", names[static_cast<int>(level)], static_cast<int>(tag.size()), tag.data(),
               static_cast<int>(message.size()), message.data());
}

void Log(LogLevel level, std::string_view tag, std::string_view message) {
  // Read once, so that the pointer tested is the pointer called, even if another thread changes
  // the gate.
  const LogGate passes = gate;
  if (passes == nullptr || passes(level, tag)) LogAlways(level, tag, message);
}

void LogAlways(LogLevel level, std::string_view tag, std::string_view message) {
  if (level == LogLevel::Error) ++errors;
  std::lock_guard lock(Mutex());
  if (!Sink()) return WriteToStandardError(level, tag, message);
  try {
    Sink()(level, tag, message);
  } catch (...) {
    WriteToStandardError(level, tag, message);
  }
}

}  // namespace zarn
