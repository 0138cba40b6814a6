#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "math/trace/log_track_frame.h"
#include "math/trace/log_track_pdb_file.h"

namespace zarn::LogTrack {

// The last frames of a trace, oldest first. The file is one gzip stream of the version's text and the frames;
// its numbers are big-endian, and a frame is a protocol-buffers message between them.
struct LogTrackFile {
  std::string version;  // of the table of call sites that the ids stand in
  std::vector<LogTrackFrame> frames;

  bool Save(const std::string& path) const;
  // The frames whose numbers lie in the range, ends included. None for a file that is missing or broken.
  static std::optional<LogTrackFile> Open(const std::string& path, int32_t beginF, int32_t endF);
  // Frames with a line for each record. All of them, unless endF is above 0.
  bool SaveAsText(const std::string& path, const LogTrackPdbFile& pdb, int32_t beginF, int32_t endF) const;

  // The content of the gzip stream. Parse throws for what is too short or no frame.
  std::string Serialize() const;
  static LogTrackFile Parse(std::string_view payload, int32_t beginF, int32_t endF);
};

}  // namespace zarn::LogTrack
