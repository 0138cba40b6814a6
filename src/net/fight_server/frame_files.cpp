/*
 * Keeps the frames of one fight in a folder of its own, as serialized files whose names tell the
 * range they hold. Save writes a range, and Load picks the files by their names alone before it
 * reads them. An empty folder path switches the whole thing off.
 */
#include "net/fight_server/frame_files.h"

#include <algorithm>
#include <fstream>

#include "LsApi.pb.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "net/fight_server/server_log.h"

namespace zarn::FightServer {

namespace fight = ::orvane::orvservice::fight;
namespace fs = std::filesystem;

namespace {

// Ids come from outside: one like ".." must not lead out of the server's own folder.
std::string FolderNameOf(const std::string& fieldId) {
  // "a b" becomes "a%20b". The percent sign is escaped as well, so two ids never share a folder.
  // An empty id would name the root itself; AddField refuses those.
  std::string name;
  for (const char c : fieldId) {
    const bool isPlain = (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '-' || c == '_';
    if (isPlain) name += c;
    else name += "%" + ToHex(std::span(reinterpret_cast<const uint8_t*>(&c), 1));
  }
  return name;
}

struct FrameFile {
  fs::path path;
  uint32_t first = 0, last = 0;
};

std::vector<FrameFile> FindFiles(const fs::path& folder) {
  std::vector<FrameFile> files;
  std::error_code error;
  for (const fs::directory_entry& entry : fs::directory_iterator(folder, error)) {
    const std::string name = entry.path().filename().string();
    const std::vector<std::string_view> ends = Split(name, "-");
    if (ends.size() != 2) continue;
    // "120-239" gives 120 and 239; other names are skipped. A missing folder yields no files.
    const auto first = ParseNumber<uint32_t>(ends[0]), last = ParseNumber<uint32_t>(ends[1]);
    if (first && last) files.push_back({entry.path(), *first, *last});
  }
  // A directory has no fixed order, and Load stops at the first file beyond its range.
  std::ranges::sort(files, {}, &FrameFile::first);
  return files;
}

}  // namespace

FrameFiles::FrameFiles(const std::string& root, const std::string& fieldId, int32_t framesPerFile)
    : framesPerFile(framesPerFile) {
  if (!root.empty() && framesPerFile >= 1) folder = fs::path(root) / FolderNameOf(fieldId);
}

bool FrameFiles::Save(const fight::FrameInFile& frames) const {
  // Needs at least one frame, in ascending order, since the ends of the list name the file.
  const uint32_t first = frames.frame_list(0).frame_seq();
  const uint32_t last = frames.frame_list(frames.frame_list_size() - 1).frame_seq();
  const fs::path path = folder / Format("{0}-{1}", first, last);
  try {
    fs::create_directories(folder);
    std::ofstream file(path, std::ios::binary);
    // Throws at once if the opening failed.
    file.exceptions(std::ios::failbit | std::ios::badbit);
    const std::string bytes = frames.SerializeAsString();
    file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    // Closed by hand, because the destructor would swallow an error of the last flush.
    file.close();
    SvrInfo("SaveFrameToFile ok! fileName:{0}", path.string());
    return true;
  } catch (const std::exception& e) {
    SvrErr("SaveFrameToFile err, fileName:{0}, err:{1}", path.string(), e.what());
    std::error_code ignored;
    fs::remove(path, ignored);  // half of it would be found again
    return false;
  }
}

std::optional<std::vector<fight::FrameInfo>> FrameFiles::Load(uint32_t first, uint32_t last) const {
  std::vector<fight::FrameInfo> found;
  if (!AreUsed()) return found;
  for (const FrameFile& file : FindFiles(folder)) {
    // For 150 to 180, a file 1-100 is skipped, 101-200 is read, and 201-300 ends the search.
    if (last < file.first) break;
    if (file.last < first) continue;
    fight::FrameInFile frames;
    std::ifstream stream(file.path, std::ios::binary);
    if (!frames.ParseFromIstream(&stream)) {
      SvrErr("GetFrameFromFile err, fileName:{0}", file.path.string());
      return std::nullopt;
    }
    for (fight::FrameInfo& frame : *frames.mutable_frame_list()) {
      if (frame.frame_seq() >= first && frame.frame_seq() <= last) found.push_back(std::move(frame));
    }
  }
  return found;
}

void FrameFiles::DeleteAll() const {
  std::error_code ignored;
  if (AreUsed()) fs::remove_all(folder, ignored);
}

}  // namespace zarn::FightServer
