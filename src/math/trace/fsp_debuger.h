#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "math/trace/trace_value.h"

// Leaves a record in the trace of the current logic frame: which call this is, and up to 15 numbers.
//
//   FSP_TRACK(778, origin, size, angle);
//
// While nothing is traced it costs one test of a flag, and the values are not computed. Every call has an id
// of its own. Some functions have theirs from tools/trace_ids.tsv; for all others write 0, and
// `tools/trace_ids.py number` puts a free id there.
#define FSP_TRACK(id, ...) \
  do { \
    if (::zarn::FSPDebuger::EnableLogTrackInternal) [[unlikely]] \
      ::zarn::FSPDebuger::Track<id>(__VA_ARGS__); \
  } while (false)

namespace zarn {
namespace LogTrack {
struct LogLine;
struct LogTrackFile;
}  // namespace LogTrack

// Records what the battle code did in the last logic frames. When two clients of a fight have come to
// different states, comparing their records shows the first call in which they parted.
class FSPDebuger {
 public:
  static constexpr int MaxId = 4095, MaxValueCount = 15;

  static inline constinit bool EnableLogTrackInternal = false;  // a traced frame is being simulated
  static inline constinit bool TempLogTrack = false;            // this fight is traced
  static inline constinit bool EnableLogTrack = true;

  // Set by the server at the start of a fight: how many frames to keep, and on which devices.
  static inline constinit int32_t TrackBufferSize = 2;
  static inline constinit bool TrackForceOpen = false;
  static inline constinit bool LowTrackOpen = false, MidTrackOpen = false, HighTrackOpen = false;

  // By how many records and values a frame's store grows.
  static inline constinit int32_t ListLogTrackCapacityStep_Item = 1500, ListLogTrackCapacityStep = 4000;

  // The frame that is recorded, or was the last.
  static inline constinit int32_t ms_currFrameIndex = 0;

  // Lines that begin with the frame: "Frame#12:Battle::Tick() text". Warnings and errors are always written.
  static inline constinit bool EnableLogFrame = false, EnableLogFrameVerbose = false;
  HIDDEN static void LogFrame(const LogTrack::LogLine& line);
  HIDDEN static void LogFrameVerbose(const LogTrack::LogLine& line);
  HIDDEN static void LogFrameStack(const LogTrack::LogLine& line) { LogFrame(line); }
  HIDDEN static void LogFrameWarning(const LogTrack::LogLine& line);
  HIDDEN static void LogFrameError(const LogTrack::LogLine& line);
  // The same for scripts.
  static void LogFrameText(const std::string& message) NAMED("LogFrame");
  static void LogFrameVerboseText(const std::string& message) NAMED("LogFrameVerbose");
  static void LogFrameStackText(const std::string& message) NAMED("LogFrameStack") { LogFrameText(message); }
  static void LogFrameWarningText(const std::string& message) NAMED("LogFrameWarning");
  static void LogFrameErrorText(const std::string& message) NAMED("LogFrameError");

  static void BeginTrack();
  static void EndTrack();  // what was recorded can still be saved
  static void EnterTrackFrame(int32_t frameIndex);

  // It saves the registers itself, so that functions don't have to while nothing is traced.
  template <int id, class... A> [[gnu::noinline, gnu::cold, clang::preserve_most]] HIDDEN static void Track(A... values) {
    constexpr int count = (0 + ... + TraceValue<A>::count);
    static_assert(id >= 0 && id <= MaxId, "ids of traced calls go up to 4095");
    static_assert(count <= MaxValueCount, "a traced call has at most 15 numbers");
    int64_t numbers[count + 1];
    [[maybe_unused]] int64_t* next = numbers;
    ((TraceValue<A>::Write(next, values), next += TraceValue<A>::count), ...);
    LogTrack(id, {numbers, count});
  }
  // Between BeginTrack and the first frame, records are dropped.
  HIDDEN static void LogTrack(int32_t id, std::span<const int64_t> values);
  // Folds the beginning of a text into a number that can be traced.
  static int64_t SParam2Long(std::string_view text);

  HIDDEN static LogTrack::LogTrackFile CreateTrackFile(const std::string& fspVersion);
  // Saves the kept frames in the log folder and returns the file's path; an empty one when that failed.
  static std::string SaveTrack(const std::string& fspVersion, int32_t errorFrameIndex, const std::string& tag);
  static std::string GenLogTrackFileFullPath(const std::string& tag, const std::string& ext);
  // Sends a file to url/name, and waits for it.
  static void UploadLogFile(const std::string& url, const std::string& logPath, const std::string& method);
  static int32_t GetRealUsedMemorySize();
};

}  // namespace zarn
