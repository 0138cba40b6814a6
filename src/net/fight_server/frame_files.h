#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace orvane::orvservice::fight {
class FrameInfo;
class FrameInFile;
}  // namespace orvane::orvservice::fight

namespace zarn::FightServer {

// The frames of a long fight, moved out of memory. Each file is named after its first and its last one.
class FrameFiles {
 public:
  // None are written when the folder is empty or the count below 1.
  FrameFiles(const std::string& root, const std::string& fieldId, int32_t framesPerFile);

  bool AreUsed() const { return !folder.empty(); }
  int32_t FramesPerFile() const { return framesPerFile; }
  bool Save(const ::orvane::orvservice::fight::FrameInFile& frames) const;  // false when it can't be written
  // None at all when a file can't be read: without its inputs a fight would go on in another way.
  std::optional<std::vector<::orvane::orvservice::fight::FrameInfo>> Load(uint32_t first, uint32_t last) const;
  void DeleteAll() const;

 private:
  std::filesystem::path folder;
  int32_t framesPerFile;
};

}  // namespace zarn::FightServer
