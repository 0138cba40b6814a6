/*
 * Installs files by way of two folders beside the target: one named `.incomplete` collects them,
 * and its renaming to `.complete` decides that they count. FinishLocked merges the second into the
 * target and can be repeated after a crash. The constructor, Commit and Finish each make a Turn
 * first, an flock on the target folder. Commit ends the turn, and a destructor that still finds
 * one deletes what was gathered.
 */
#include "framework/patch/folder_install.h"

#include <fcntl.h>
#include <sys/file.h>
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
  // Kept before close, which may overwrite errno.
  const int code = errno;
  if (descriptor >= 0) close(descriptor);
  if (!isDone) throw IoError(folder + ": " + std::strerror(code));
}

// Can be done again from any point at which it was broken off.
void MoveInto(const fs::path& from, const fs::path& to) {
  // Links aren't followed, so a link in this place is replaced by a real folder.
  if (!fs::is_directory(fs::symlink_status(to))) fs::remove(to);
  fs::create_directories(to);
  // Listed in full first, since the renames take entries out of the folder being walked.
  const std::vector<fs::directory_entry> entries(fs::directory_iterator(from), fs::directory_iterator{});
  for (const fs::directory_entry& entry : entries) {
    const fs::path target = to / entry.path().filename();
    if (entry.is_directory()) {
      MoveInto(entry.path(), target);
    } else {
      // A file can't be renamed over a folder, whereas an older file is simply replaced.
      if (fs::is_directory(fs::symlink_status(target))) fs::remove_all(target);
      fs::rename(entry.path(), target);
    }
  }
}

// The caller must hold the turn, or this deletes what another install is gathering.
void FinishLocked(const std::string& folder) {
  fs::remove_all(GatheredName(folder));
  const std::string complete = CompleteName(folder);
  if (!fs::exists(complete)) return;
  MoveInto(complete, folder);
  // `.complete` marks an unfinished move, so it goes only after the moved files are on the disk.
  Flush(folder);
  fs::remove_all(complete);
}

}  // namespace

FolderInstall::Turn::Turn(const std::string& folder, bool waits) {
  fs::create_directories(folder);
  descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  int result = 0;
  // A signal can break off the wait with EINTR, and then it starts again.
  do result = flock(descriptor, waits ? LOCK_EX : LOCK_EX | LOCK_NB);
  while (result != 0 && errno == EINTR);
  isTaken = result != 0 && errno == EWOULDBLOCK;
}

FolderInstall::Turn::~Turn() {
  if (descriptor >= 0) close(descriptor);
}

FolderInstall::FolderInstall(std::string into) : folder(std::move(into)), gathered(GatheredName(folder)) {
  // Not in the initializer list, as `turn` is declared before `folder` and would read an unset
  // name.
  turn.emplace(folder, true);
  FinishLocked(folder);
  fs::create_directories(gathered);
}

FolderInstall::~FolderInstall() {
  std::error_code ignored;  // the next one tries again
  if (turn) fs::remove_all(gathered, ignored);
}

void FolderInstall::Commit() {
  // Contents reach the disk before the rename, so `.complete` never stands for half-written files.
  Flush(gathered);
  fs::rename(gathered, CompleteName(folder));  // from here on the new files count
  FinishLocked(folder);
  turn.reset();
}

void FolderInstall::Finish(const std::string& folder) {
  const Turn turn(folder, false);
  if (!turn.IsTaken()) FinishLocked(folder);
}

}  // namespace zarn::Moxa::Asset
