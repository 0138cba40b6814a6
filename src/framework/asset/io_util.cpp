/*
 * Answers questions about files and folders by handing them to the native layer, and computes file
 * digests. Internal paths are told by their prefix alone, without a look at the disk.
 */
#include "framework/asset/io_util.h"

#include "engine/core/error.h"
#include "engine/core/text.h"
#include "framework/native/host_files.h"
#include "framework/native/native_interface.h"
#include "framework/patch/checksums.h"

namespace zarn::Moxa::Core {

using Native::NativeInterface;

bool IOUtil::IsInternalStreamingPath(std::string_view path) { return path.starts_with(Native::HostFolders::package); }
bool IOUtil::FolderExists(const std::string& path) { return NativeInterface::External_DoesFolderExist(path); }
bool IOUtil::FileExists(const std::string& path) { return Native::IO::Exists(path); }
std::string IOUtil::FilePathCombine(const std::string& d, const std::string& f) {
  return NativeInterface::External_FilePathCombine(d, f);
}

std::optional<std::vector<uint8_t>> IOUtil::CalculateFileChecksum(const std::string& path) {
  // Asked first, so that a missing file gives nothing, while empty digits further down can be
  // taken as a failed read and thrown. FromHex then turns the 32 digits into 16 bytes.
  if (!FileExists(path)) return std::nullopt;
  const std::string digits = Asset::Md5OfFile(path);
  if (digits.empty()) throw IoError("can't read " + path);
  return FromHex(digits);
}

}  // namespace zarn::Moxa::Core
