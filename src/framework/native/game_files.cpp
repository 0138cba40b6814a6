#include "framework/native/game_files.h"

#include <algorithm>
#include <filesystem>
#include <initializer_list>

#include "engine/core/error.h"
#include "framework/native/host_files.h"

namespace zarn::Moxa::Native {

namespace fs = std::filesystem;

namespace {

// Without links and "..", also where nothing is yet; empty for what can't be followed.
fs::path Resolve(const fs::path& path) {
  std::error_code failure;
  const fs::path real = fs::weakly_canonical(fs::absolute(path, failure), failure);
  // A link to nothing would become a way out once somebody writes there.
  for (fs::path part = real; part.has_relative_path(); part = part.parent_path()) {
    if (fs::is_symlink(fs::symlink_status(part, failure))) return {};
  }
  return real.has_filename() ? real : real.parent_path();
}

fs::path ByName(const fs::path& path) {
  std::error_code none;
  return (fs::absolute(path, none) / ".").lexically_normal().parent_path();
}

bool Holds(const fs::path& folder, const fs::path& path) { return std::ranges::mismatch(folder, path).in1 == folder.end(); }

std::string Demand(const std::string& path, std::initializer_list<std::string> folders, fs::path (*find)(const fs::path&)) {
  const fs::path wanted = find(path);
  const bool isOurs = std::ranges::any_of(
      folders, [&](const std::string& folder) { return !folder.empty() && Holds(find(folder), wanted); });
  if (!isOurs) throw IoError("'" + path + "' lies outside the game's own folders.");
  return path;
}

}  // namespace

std::string FileToRead(const std::string& path) {
  return Demand(path, {HostFolders::writable, HostFolders::temporaryCache, HostFolders::persistent, HostFolders::package},
                &Resolve);
}
std::string FileToWrite(const std::string& path) {
  return Demand(path, {HostFolders::writable, HostFolders::temporaryCache, HostFolders::persistent}, &Resolve);
}
std::string SavedFile(const std::string& path) {
  const fs::path named = path;
  const bool climbs = std::ranges::find(named, "..") != named.end();  // perhaps out of a folder that was moved
  return Demand(path, {HostFolders::writable, HostFolders::temporaryCache, HostFolders::persistent},
                climbs ? &Resolve : &ByName);
}

}  // namespace zarn::Moxa::Native
