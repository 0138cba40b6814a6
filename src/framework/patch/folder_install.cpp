#include "framework/patch/folder_install.h"

#include <fcntl.h>
#include <unistd.h>

#include <cstring>
#include <filesystem>
#include <vector>

#include "engine/core/error.h"

namespace zarn::Moxa::Asset {

namespace fs = std::filesystem;

namespace {

std::string GatheredName(const std::string& folder) { return folder + ".incomplete"; }
std::string CompleteName(const std::string& folder) { return folder + ".complete"; }

// Everything that was written in the file system of this folder, with its names.
void Flush(const std::string& folder) {
  const int descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  const bool isDone = descriptor >= 0 && syncfs(descriptor) == 0;
  const int code = errno;
  if (descriptor >= 0) close(descriptor);
  if (!isDone) throw IoError(folder + ": " + std::strerror(code));
}

// Can be done again from any point at which it was broken off.
void MoveInto(const fs::path& from, const fs::path& to) {
  if (!fs::is_directory(fs::symlink_status(to))) fs::remove(to);
  fs::create_directories(to);
  const std::vector<fs::directory_entry> entries(fs::directory_iterator(from), fs::directory_iterator{});
  for (const fs::directory_entry& entry : entries) {
    const fs::path target = to / entry.path().filename();
    if (entry.is_directory()) {
      MoveInto(entry.path(), target);
    } else {
      if (fs::is_directory(fs::symlink_status(target))) fs::remove_all(target);
      fs::rename(entry.path(), target);
    }
  }
}

}  // namespace

FolderInstall::FolderInstall(std::string into) : folder(std::move(into)), gathered(GatheredName(folder)) {
  Finish(folder);
  fs::create_directories(gathered);
}

FolderInstall::~FolderInstall() {
  std::error_code ignored;  // the next one tries again
  fs::remove_all(gathered, ignored);
}

void FolderInstall::Commit() {
  Flush(gathered);
  fs::rename(gathered, CompleteName(folder));  // from here on the new files count
  Finish(folder);
}

void FolderInstall::Finish(const std::string& folder) {
  fs::remove_all(GatheredName(folder));
  const std::string complete = CompleteName(folder);
  if (!fs::exists(complete)) return;
  MoveInto(complete, folder);
  Flush(folder);
  fs::remove_all(complete);
}

}  // namespace zarn::Moxa::Asset
