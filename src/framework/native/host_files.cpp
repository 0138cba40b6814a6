#include "framework/native/host_files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <filesystem>

#include "framework/native/file_system.h"

namespace zarn::Moxa::Native {

namespace fs = std::filesystem;

namespace {

[[noreturn]] void Fail(const std::string& path) { throw FileError(path, errno); }

class Descriptor {
 public:
  Descriptor(const std::string& path, int flags, mode_t mode = 0644)
      : path(path), number(open(path.c_str(), flags | O_CLOEXEC, mode)) {}
  ~Descriptor() {
    if (number >= 0) close(number);
  }
  Descriptor(const Descriptor&) = delete;
  bool IsOpen() const { return number >= 0; }
  bool IsFile() const {
    struct stat status;
    return fstat(number, &status) == 0 && S_ISREG(status.st_mode);
  }

  std::string ReadAll() const {
    struct stat status;
    if (fstat(number, &status) != 0) Fail(path);
    std::string bytes(static_cast<size_t>(status.st_size), '\0');
    size_t done = 0;
    for (ssize_t got = 1; got > 0 && done < bytes.size();) {
      got = read(number, bytes.data() + done, bytes.size() - done);
      if (got < 0 && errno == EINTR) got = 1;
      else if (got < 0) Fail(path);
      else done += static_cast<size_t>(got);
    }
    bytes.resize(done);
    return bytes;
  }
  void WriteAll(std::string_view bytes) const {
    while (!bytes.empty()) {
      const ssize_t put = write(number, bytes.data(), bytes.size());
      if (put < 0 && errno != EINTR) Fail(path);
      if (put > 0) bytes.remove_prefix(static_cast<size_t>(put));
    }
  }
  void Flush() const {
    if (fsync(number) != 0) Fail(path);
  }
  // Waits for other programs that write here. False when the file has got another name or none meanwhile.
  bool Lock() const {
    while (flock(number, LOCK_EX) != 0 && errno == EINTR) {
    }
    struct stat opened, present;
    return fstat(number, &opened) == 0 && stat(path.c_str(), &present) == 0 && opened.st_ino == present.st_ino;
  }
  void Clear() const {
    if (ftruncate(number, 0) != 0) Fail(path);
  }

 private:
  const std::string path;
  const int number;
};

// False when another client, which writes the same, was quicker with the temporary file.
bool ReplaceFile(const std::string& file, const std::string& temporary, std::string_view bytes, mode_t mode) {
  const Descriptor descriptor(temporary, O_WRONLY | O_CREAT, mode);
  if (!descriptor.IsOpen()) Fail(temporary);
  if (!descriptor.Lock()) return false;
  try {
    descriptor.Clear();
    descriptor.WriteAll(bytes);
    descriptor.Flush();
    if (std::rename(temporary.c_str(), file.c_str()) != 0) Fail(file);
  } catch (const IoError&) {
    unlink(temporary.c_str());  // a full disk needs the room
    throw;
  }
  return true;
}

void WriteFile(const std::string& file, std::string_view bytes, mode_t mode) {
  std::error_code ignored;  // whatever else is there makes room
  if (fs::is_directory(file, ignored)) throw IoError(file + " is a directory.");
  const fs::path folder = fs::path(file).parent_path();
  MakeFolder(folder);
  while (!ReplaceFile(file, file + "_tmp", bytes, mode)) {
  }
  const Descriptor directory(folder.empty() ? "." : folder.string(), O_RDONLY);
  if (directory.IsOpen()) directory.Flush();  // the new name itself
}

std::string Folder(const char* variable, const char* below) {
  const char* set = std::getenv(variable);
  if (set != nullptr && *set != '\0') return std::string(set) + "/zarn";
  const char* home = std::getenv("HOME");
  return std::string(home == nullptr ? "." : home) + below + "/zarn";
}

int OpenFolder(const std::string& folder) { return open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC); }

}  // namespace

FileError::FileError(const std::string& path, int number) : IoError(path + ": " + std::strerror(number)), number(number) {}

FolderLock::FolderLock(const std::string& folder) : descriptor(OpenFolder(folder)) {
  while (descriptor >= 0 && flock(descriptor, LOCK_EX) != 0 && errno == EINTR) {
  }
}
FolderLock::~FolderLock() {
  if (descriptor >= 0) close(descriptor);
}

void HostFolders::SetDefaults(std::string packageFolder) {
  package = std::move(packageFolder);
  writable = Folder("XDG_DATA_HOME", "/.local/share");
  persistent = writable + "/shared";
  temporaryCache = Folder("XDG_CACHE_HOME", "/.cache");
}

std::string IO::GetWritablePath() {
  if (HostFolders::writable.empty()) throw IoError("There is no writable folder.");
  MakeFolder(HostFolders::writable);
  static std::string closed;
  if (closed != HostFolders::writable) {
    closed = HostFolders::writable;
    std::error_code ignored;  // it may be somebody else's
    fs::permissions(closed, fs::perms::owner_all, ignored);
  }
  return HostFolders::writable;
}

void MakeFolder(const std::string& folder) {
  std::error_code failure;
  if (!folder.empty()) fs::create_directories(folder, failure);
  if (failure) throw FileError(folder, failure.value());
}

bool IO::Exists(const std::string& file) {
  struct stat status;
  return stat(file.c_str(), &status) == 0 && S_ISREG(status.st_mode);
}

std::optional<std::string> IO::ReadAllBytes(const std::string& file) {
  const Descriptor descriptor(file, O_RDONLY | O_NONBLOCK);  // nobody may ever write into a pipe
  if (descriptor.IsOpen() && descriptor.IsFile()) return descriptor.ReadAll();
  if (!descriptor.IsOpen() && errno != ENOENT && errno != ENOTDIR) Fail(file);
  return std::nullopt;
}

void IO::WriteAllBytes(const std::string& file, std::string_view bytes) { WriteFile(file, bytes, 0644); }
void IO::WriteSecret(const std::string& file, std::string_view bytes) { WriteFile(file, bytes, 0600); }

void IO::CopyDirectory(const std::string& from, const std::string& to, bool recursive) {
  if (!fs::is_directory(from)) throw IoError("Source directory '" + from + "' does not exist.");
  fs::create_directories(to);
  for (const fs::directory_entry& entry : fs::directory_iterator(from)) {
    const fs::path target = to / entry.path().filename();
    if (!entry.is_directory()) fs::copy_file(entry.path(), target, fs::copy_options::overwrite_existing);
    else if (recursive) CopyDirectory(entry.path(), target);
  }
}

}  // namespace zarn::Moxa::Native
