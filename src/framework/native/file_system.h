#pragma once

#include <string>

#include "engine/core/error.h"

namespace zarn::Moxa::Native {

// What the system refuses to do with a file, and its number for that.
class FileError : public IoError {
 public:
  FileError(const std::string& path, int number);
  const int number;
};

void MakeFolder(const std::string& folder);  // and those above it

// While it lives, other programs that want to lock the same folder wait. Nothing happens without such a folder.
class FolderLock {
 public:
  explicit FolderLock(const std::string& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;

 private:
  const int descriptor;
};

}  // namespace zarn::Moxa::Native
