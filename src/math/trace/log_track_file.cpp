/*
 * Converts recorded frames to a packed file and back, and writes them as readable text. Serialize
 * puts the version first and then each frame as its index, a length and a message; Save packs
 * that. Open reverses the steps through Gunzip and Parse, keeping only the frames asked for.
 * SaveAsText looks up each record's call in a LogTrackPdbFile. Stopping at the end of a range
 * relies on frames being in ascending order.
 */
#include "math/trace/log_track_file.h"

#include <string_view>

#include "engine/core/error.h"
#include "engine/core/format.h"
#include "engine/core/text.h"
#include "math/trace/codec.h"
#include "math/trace/debuger.h"
#include "math/trace/gzip.h"
#include "math/trace/wire.h"

namespace zarn::LogTrack {
namespace {

// 134217728 bytes, the most that Open lets a file unpack to.
constexpr size_t largestPayload = 128 << 20;

// These numbers are stored in the files, so changing one makes saved traces unreadable.
enum FrameField : uint32_t { FrameIndex = 1, Items = 2, Args = 3 };

std::string ToMessage(const LogTrackFrame& frame) {
  std::string message;
  // A zero index is left out, and the reader then keeps the frame's default.
  if (frame.frameIndex != 0) PutNumber(message, FrameIndex, frame.frameIndex);
  for (const uint16_t item : frame.items) PutNumber(message, Items, item);
  for (const int64_t value : frame.args) PutNumber(message, Args, value);
  return message;
}

LogTrackFrame FromMessage(std::string_view message) {
  LogTrackFrame frame;
  ReadMessage(message, [&](uint32_t field, int64_t number, std::string_view) {
    if (field == FrameIndex) frame.frameIndex = static_cast<int32_t>(number);
    if (field == Items) frame.items.push_back(static_cast<uint16_t>(number));
    if (field == Args) frame.args.push_back(number);
  });
  return frame;
}

// Cuts `count` bytes off the front of the caller's view. The result points into the same bytes and
// copies nothing.
std::string_view Take(std::string_view& payload, size_t count) {
  if (payload.size() < count) throw EndOfStreamError("The file ends too early");
  const std::string_view taken = payload.substr(0, count);
  payload.remove_prefix(count);
  return taken;
}

uint32_t TakeUInt32(std::string_view& payload) { return Codec::ToUInt32(Take(payload, 4)); }

// A line for each record. Ends at the first one that the table or the values don't know.
void AppendRecords(std::string& text, const LogTrackFrame& frame, const LogTrackPdbFile& pdb) {
  size_t next = 0;
  for (const uint16_t item : frame.items) {
    // Undoes the packing of FSPDebuger::LogTrack: 12451 is id 778 with 3 values, so `next` moves
    // on by 3.
    const LogTrackPdbItem& call = pdb.GetItem(item >> 4);
    const size_t end = next + (item & 15);
    if (end > frame.args.size()) throw EndOfStreamError("Values are missing");
    std::vector<std::string> values;
    for (; next < end; ++next) values.push_back(std::to_string(frame.args[next]));
    text +=
        Format("#{0} [H] {1},line:{2},{3}({4})\n", frame.frameIndex, call.file, call.line, call.dbgStr, Join(values, ","));
  }
}

}  // namespace

std::string LogTrackFile::Serialize() const {
  Bytes payload(4 + version.size());
  Codec::PutString(payload, version, 0);
  for (const LogTrackFrame& frame : frames) {
    const std::string message = ToMessage(frame);
    const auto place = static_cast<int32_t>(payload.size());
    // Codec doesn't grow the buffer, so room for index, length and message is made first. After
    // the version "1.0", which fills 7 bytes, a frame has its index at 7, its length at 11 and its
    // message at 15.
    payload.resize(payload.size() + 8 + message.size());
    Codec::PutBytes(payload, frame.frameIndex, place);
    Codec::PutString(payload, message, place + 4);
  }
  return {payload.begin(), payload.end()};
}

LogTrackFile LogTrackFile::Parse(std::string_view payload, int32_t beginF, int32_t endF) {
  LogTrackFile file;
  // The length is taken before the body of Take runs, and `payload` is passed by reference, so the
  // text is read from behind it.
  file.version = Take(payload, TakeUInt32(payload));
  while (!payload.empty()) {
    const int64_t frame = TakeUInt32(payload);
    if (frame > endF) break;
    // Taken even for frames before `beginF`, because the next frame starts behind it. Only wanted
    // ones are decoded.
    const std::string_view message = Take(payload, TakeUInt32(payload));
    if (frame >= beginF) file.frames.push_back(FromMessage(message));
  }
  return file;
}

bool LogTrackFile::Save(const std::string& path) const { return SaveFile(path, Gzip(Serialize())); }

std::optional<LogTrackFile> LogTrackFile::Open(const std::string& path, int32_t beginF, int32_t endF) {
  try {
    const std::optional<std::string> packed = ReadFile(path);
    // A file that can't be read gives null without a line in the log; a broken one is logged
    // below.
    if (!packed) return std::nullopt;
    return Parse(Gunzip(*packed, largestPayload), beginF, endF);
  } catch (const std::exception& error) {
    Debuger::LogError(Format("文件打开失败:{0},{1}", path, error.what()));
    return std::nullopt;
  }
}

bool LogTrackFile::SaveAsText(const std::string& path, const LogTrackPdbFile& pdb, int32_t beginF, int32_t endF) const {
  const std::string doubleLine = std::string(54, '=') + "\n", line = std::string(54, '-') + "\n";
  std::string text;
  for (const LogTrackFrame& frame : frames) {
    // The range counts only when `endF` is above 0; otherwise every frame is written.
    if (endF > 0 && frame.frameIndex < beginF) continue;
    if (endF > 0 && frame.frameIndex > endF) break;
    text += doubleLine + Format("#{0} [H] [EnterFrame]\n", frame.frameIndex) + line;
    // An Error ends only this frame's records. Those already added stay in the text, and the next
    // frame follows.
    try {
      AppendRecords(text, frame, pdb);
    } catch (const Error& error) {
      Debuger::LogError(Format("文件解析出错：{0},{1}", path, error.what()));
    }
    text += doubleLine;
  }
  return SaveFile(path, text);
}

}  // namespace zarn::LogTrack
