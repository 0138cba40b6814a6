/*
 * Unpacks a zip archive with libzip. `UnpackArchive` first adds up the stated sizes against the
 * free space, then goes through the entries in order, checks the name and type of each, and
 * creates the folder or writes the file. On a failure it throws, and what was unpacked before
 * stays in the folder.
 */
#include "net/patch/archive.h"

#include <sys/stat.h>
#include <zip.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <memory>
#include <vector>

#include "engine/core/error.h"
#include "engine/core/text.h"

namespace zarn::Moxa::Asset {

namespace fs = std::filesystem;

namespace {

using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;
using Entry = std::unique_ptr<zip_file_t, decltype(&zip_fclose)>;

// Both kinds of slash separate parts, so `a/../b` and `a\..\b` are refused for their `..`, and
// `/a` for its empty first part.
bool StaysInside(std::string_view name) {
  const auto parts = SplitAny(name, "/\\");
  return !name.empty() && !parts.front().empty() && std::ranges::find(parts, "..") == parts.end();
}

bool IsPlainFileOrFolder(zip_t* archive, zip_uint64_t index) {
  zip_uint8_t system = 0;
  zip_uint32_t attributes = 0;
  zip_file_get_external_attributes(archive, index, 0, &system, &attributes);
  // Archives made on Unix keep the file mode in the upper 16 bits. A type of 0 means that none was
  // recorded, while a link has its own type and is refused.
  const mode_t type = (attributes >> 16) & S_IFMT;
  return system != ZIP_OPSYS_UNIX || type == 0 || type == S_IFREG || type == S_IFDIR;
}

uint64_t SizeOf(zip_t* archive, zip_uint64_t index) {
  zip_stat_t entry{};
  const bool isKnown = zip_stat_index(archive, index, 0, &entry) == 0 && (entry.valid & ZIP_STAT_SIZE) != 0;
  if (!isKnown) throw IoError("An archive doesn't say how much it holds");
  return entry.size;
}

// A few bytes may unpack to more than the device holds.
void DemandRoom(zip_t* archive, const std::string& path, const std::string& folder) {
  uint64_t room = fs::space(folder).available;
  const auto count = static_cast<zip_uint64_t>(zip_get_num_entries(archive, 0));
  for (zip_uint64_t i = 0; i < count; ++i) {
    const uint64_t size = SizeOf(archive, i);
    if (size > room) throw IoError("There is no room for what " + path + " holds");
    // Can't wrap, as `size` was compared first. With 100 bytes free, entries of 60 and 50 fail at
    // the second, because 40 are left.
    room -= size;
  }
}

void UnpackFile(zip_t* archive, zip_uint64_t index, const fs::path& path) {
  const Entry entry(zip_fopen_index(archive, index, 0), &zip_fclose);
  if (!entry) throw IoError(path.string() + ": " + zip_strerror(archive));
  std::ofstream file(path, std::ios::binary | std::ios::trunc);
  std::vector<char> buffer(1 << 18);
  uint64_t left = SizeOf(archive, index);
  zip_int64_t got;
  // Stops when an entry yields more than its stated size, on which `DemandRoom` relied. `got` is
  // then still positive, and the test below throws as it does for a read error.
  while ((got = zip_fread(entry.get(), buffer.data(), buffer.size())) > 0 && static_cast<uint64_t>(got) <= left) {
    file.write(buffer.data(), got);
    left -= static_cast<uint64_t>(got);
  }
  // Closed before the test, because a full device may only show when the buffered rest is written.
  file.close();
  if (got != 0 || !file) throw IoError(path.string() + " can't be unpacked");
}

}  // namespace

void UnpackArchive(const std::string& path, const std::string& folder) {
  int code = 0;
  const Archive archive(zip_open(path.c_str(), ZIP_RDONLY, &code), &zip_discard);
  if (!archive) throw IoError(path + " is no archive (" + std::to_string(code) + ")");
  DemandRoom(archive.get(), path, folder);
  const auto count = static_cast<zip_uint64_t>(zip_get_num_entries(archive.get(), 0));
  for (zip_uint64_t i = 0; i < count; ++i) {
    const char* found = zip_get_name(archive.get(), i, 0);
    // An entry without a readable name gets an empty one, which `StaysInside` refuses.
    const std::string name = found == nullptr ? "" : found;
    if (!StaysInside(name) || !IsPlainFileOrFolder(archive.get(), i)) {
      throw IoError(path + " holds the forbidden entry " + name);
    }
    const fs::path target = fs::path(folder) / name;
    if (name.ends_with('/')) {
      fs::create_directories(target);
    } else {
      fs::create_directories(target.parent_path());
      UnpackFile(archive.get(), i, target);
    }
  }
}

}  // namespace zarn::Moxa::Asset
