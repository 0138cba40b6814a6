#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

namespace zarn::LogTrack {

struct LogTrackPdbItem {
  int32_t hash = 0;  // the id in the trace
  int32_t argCount = 0;
  std::string file;
  int32_t line = 0;
  std::string dbgStr;  // the function
};

// The traced calls of one version of the battle code, by id. `tools/trace_ids.py table` writes it.
class LogTrackPdbFile {
 public:
  std::string version;
  std::map<int32_t, LogTrackPdbItem> items;

  // None for a file that is missing or broken.
  static std::optional<LogTrackPdbFile> Open(const std::string& path);
  // Throws KeyNotFoundError.
  const LogTrackPdbItem& GetItem(int32_t hash) const;
  bool Save(const std::string& path) const;
  bool SaveAsCSV(const std::string& path) const;  // as text, a line for each

  // To the store of the trace configuration, as "v" + version + "_" + the file's name; it then is the latest.
  bool UploadToServer(const std::string& localFilePath) const;
  static std::string GetLatestVersionFromServer();  // empty when there is none
};

}  // namespace zarn::LogTrack
