/*
 * Keeps the calls that FSP_TRACK reports for the last few logic frames in memory, and saves them
 * as a trace file on request. BeginTrack empties the store and sets the flags, EnterTrackFrame
 * then opens each frame, and LogTrack adds records to the one that `current` points to. EndTrack
 * stops recording but leaves the frames, so SaveTrack can follow it. LogTrackStatistics is told of
 * frames, records and memory along the way. Separate from this, the LogFrame functions write
 * readable lines that begin with the frame's number.
 */
#include "math/trace/fsp_debuger.h"

#include <filesystem>
#include <list>
#include <new>

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "framework/native/game_files.h"
#include "framework/native/host_files.h"
#include "math/trace/debuger.h"
#include "math/trace/log_track_file.h"
#include "math/trace/log_track_statistics.h"
#include "net/transport/http_request.h"

namespace zarn {

using LogTrack::Debuger;
using LogTrack::LogTrackFile;
using LogTrack::LogTrackFrame;
using LogTrack::LogTrackStatistics;

namespace {

// Becomes part of the names that GenLogTrackFileFullPath makes.
constexpr std::string_view platformName =
#if defined(__ANDROID__)
    "Android";
#elif defined(__APPLE__)
    "OSXPlayer";
#elif defined(_WIN32)
    "WindowsPlayer";
#else
    "LinuxPlayer";
#endif

// The last frames, oldest first. Their stores are used again, so that a running trace allocates nothing.
std::list<LogTrackFrame> frames;
// Points into `frames`. A list keeps its elements in place when others are added or moved, so the
// pointer holds until the list is cleared.
LogTrackFrame* current = nullptr;  // null until the first frame

// False when memory has run out: the record is dropped then, whole.
template <class T> bool MakeRoom(std::vector<T>& store, size_t count, int32_t step) {
  if (store.size() + count <= store.capacity()) return true;
  // Growing by at least `count` makes one reserve enough, even for a step smaller than the record.
  const size_t growth = std::max<size_t>(count, step);
  try {
    store.reserve(store.capacity() + growth);
  } catch (const std::bad_alloc&) {
    return false;
  }
  LogTrackStatistics::AddMemAlloc(static_cast<int32_t>(growth * sizeof(T)));
  return true;
}

// The lines go to the Internal_ functions of Debuger, so they carry no time or prefix and don't
// reach its file.
std::string FrameLine(const LogTrack::LogLine& line) {
  return Format("Frame#{0}:{1}() {2}", FSPDebuger::ms_currFrameIndex, line.CallerName(), line.text);
}

}  // namespace

void FSPDebuger::LogFrame(const LogTrack::LogLine& line) {
  if (EnableLogFrame) Debuger::Internal_Log(FrameLine(line));
}
void FSPDebuger::LogFrameVerbose(const LogTrack::LogLine& line) {
  if (EnableLogFrameVerbose) LogFrame(line);
}
void FSPDebuger::LogFrameWarning(const LogTrack::LogLine& line) { Debuger::Internal_LogWarning(FrameLine(line)); }
void FSPDebuger::LogFrameError(const LogTrack::LogLine& line) { Debuger::Internal_LogError(FrameLine(line)); }

void FSPDebuger::LogFrameText(const std::string& message) { LogFrame({message, std::source_location()}); }
void FSPDebuger::LogFrameVerboseText(const std::string& message) { LogFrameVerbose({message, std::source_location()}); }
void FSPDebuger::LogFrameWarningText(const std::string& message) { LogFrameWarning({message, std::source_location()}); }
void FSPDebuger::LogFrameErrorText(const std::string& message) { LogFrameError({message, std::source_location()}); }

// Also resets the folder and console of Debuger to their defaults. `current` must become null
// together with the clearing, which destroys the frame that it points to.
void FSPDebuger::BeginTrack() {
  Debuger::Init();
  frames.clear();
  current = nullptr;
  TempLogTrack = EnableLogTrackInternal = EnableLogTrack;
  LogTrackStatistics::BeginTrack();
}

void FSPDebuger::EndTrack() {
  if (TempLogTrack) {
    // A frame is reported when the next one begins. The last has no successor, so it is reported
    // here.
    if (current != nullptr) LogTrackStatistics::EnterTrackFrame(current->frameIndex);
    LogTrackStatistics::EndTrack();
  }
  TempLogTrack = EnableLogTrackInternal = false;
}

void FSPDebuger::EnterTrackFrame(int32_t frameIndex) {
  // Sets the flag again for each frame of a traced fight, should it have been turned off in
  // between.
  if (TempLogTrack) EnableLogTrackInternal = true;
  if (!EnableLogTrackInternal) return;
  if (current != nullptr) LogTrackStatistics::EnterTrackFrame(current->frameIndex);
  if (!frames.empty() && std::ssize(frames) >= TrackBufferSize) {
    // Moves the oldest frame to the end without copying it. With a TrackBufferSize of 2, the third
    // frame takes over the stores of the first.
    frames.splice(frames.end(), frames, frames.begin());
  } else {
    frames.emplace_back();
    // With the default steps this is room for 6000 records and 16000 values.
    frames.back().items.reserve(4 * ListLogTrackCapacityStep_Item);
    frames.back().args.reserve(4 * ListLogTrackCapacityStep);
  }
  current = &frames.back();
  current->frameIndex = ms_currFrameIndex = frameIndex;
  // Clearing keeps the capacity, which is what makes the reuse worthwhile.
  current->items.clear();
  current->args.clear();
}

void FSPDebuger::LogTrack(int32_t id, std::span<const int64_t> values) {
  if (current == nullptr) return;
  // Both stores get their room before either is written. A record without its values would shift
  // those of all later records, since readers find them by adding up the counts.
  const bool hasRoom = MakeRoom(current->items, 1, ListLogTrackCapacityStep_Item) &&
                       MakeRoom(current->args, values.size(), ListLogTrackCapacityStep);
  if (!hasRoom) return;
  // The upper 12 bits hold the id and the lower 4 the count: id 778 with 3 values gives 778 * 16 +
  // 3 = 12451. The largest, 4095 with 15, is 65535 and just fits.
  current->items.push_back(static_cast<uint16_t>(id << 4 | static_cast<int32_t>(values.size())));
  current->args.insert(current->args.end(), values.begin(), values.end());
  LogTrackStatistics::LogTrack(static_cast<uint32_t>(values.size()));
}

int64_t FSPDebuger::SParam2Long(std::string_view text) {
  int64_t folded = 0;
  // Takes at most eight UTF-16 units. "AB" gives 65 * 256 = 16640, then (16640 + 66) * 256 =
  // 4276736; an empty text gives 0.
  for (const char16_t unit : ToUtf16(text).substr(0, 8)) folded = (folded + unit) << 8;
  return folded;
}

// The frames are copied, so recording can go on while the file is written.
LogTrackFile FSPDebuger::CreateTrackFile(const std::string& fspVersion) {
  return {fspVersion, {frames.begin(), frames.end()}};
}

std::string FSPDebuger::SaveTrack(const std::string& fspVersion, int32_t, const std::string& tag) {
  if (fspVersion.empty()) {
    Debuger::LogError("LogTrackFile无法创建！fspVersion=" + fspVersion);
    return "";
  }
  const std::string path = GenLogTrackFileFullPath(tag, "bin");
  Debuger::Log(path);
  // An empty path, from a folder that could not be made, ends this before anything is packed.
  return !path.empty() && CreateTrackFile(fspVersion).Save(path) ? path : "";
}

std::string FSPDebuger::GenLogTrackFileFullPath(const std::string& tag, const std::string& ext) {
  const std::string folder = Debuger::CheckLogFileDir();
  if (folder.empty()) return "";
  // Replaces the ending of the log's name: time.log becomes time_LogTrack_a_LinuxPlayer.bin for
  // the tag "a" and "bin" on Linux.
  const std::string end = Format("_LogTrack_{0}_{1}.{2}", tag, platformName, ext);
  return folder + "/" + Replace(Debuger::GenLogFileName(), ".log", end);
}

void FSPDebuger::UploadLogFile(const std::string& url, const std::string& logPath, const std::string& method) {
  constexpr std::string_view area = "Trace";
  const std::string name = std::filesystem::path(logPath).filename();
  Log(LogLevel::Info, area, Format("UploadLogFile url={0}, logFileName={1}, logPath={2}", url, name, logPath));
  if (url.empty() || logPath.empty()) return;
  const std::optional<std::string> bytes = Moxa::Native::IO::ReadAllBytes(Moxa::Native::FileToRead(logPath));
  if (!bytes) return;
  // The slash is added here, so `url` should come without one at its end.
  if (NetModule::SendHttpRequest(method, url + "/" + name, *bytes)) {
    Log(LogLevel::Info, area, "File " + logPath + " uploaded successfully!");
  }
}

int32_t FSPDebuger::GetRealUsedMemorySize() {
  size_t bytes = 0;
  for (const LogTrackFrame& frame : frames) {
    // Counts what is reserved, not what is filled: a new frame with the default steps has at least
    // 6000 * 2 + 16000 * 8 = 140000 bytes.
    bytes += frame.items.capacity() * sizeof(uint16_t) + frame.args.capacity() * sizeof(int64_t);
  }
  return static_cast<int32_t>(bytes);
}

}  // namespace zarn
