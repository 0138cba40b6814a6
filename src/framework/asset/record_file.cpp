/*
 * Saves JSON objects so that a crash, a full disk or a second program doesn't cost the player's
 * data. A write locks the folder, finds the valid state on disk, merges the change into it, and
 * then writes a checksummed copy before the file itself. Reading uses the same search, which also
 * repairs a damaged or outdated file from its copy. Changes that can't be saved may wait in memory
 * for TryAgain, and troubles collect until TakeTroubles fetches them.
 */
#include "framework/asset/record_file.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <map>

#include "engine/core/format.h"
#include "engine/core/main_loop.h"
#include "framework/asset/io_util.h"
#include "framework/asset/keyed_file.h"
#include "framework/debug/log_tool.h"
#include "framework/native/file_system.h"
#include "framework/native/game_files.h"
#include "framework/native/host_files.h"

namespace zarn::Moxa::Asset {

namespace fs = std::filesystem;
using Debug::LogTool;
using Native::FileError;
using Native::FolderLock;
using Native::IO;

namespace {

// The length of the eight hexadecimal digits that Checksum writes.
constexpr size_t checksumSize = 8;
constexpr uintmax_t largestSave = 64 << 20;  // what is larger was never saved

// What a later attempt needs to merge again: the new text, the text the caller started from, and
// how many levels of members are merged. With 0 levels the text replaces everything.
struct Change {
  std::string text, known;
  uint32_t keyHash;
  int32_t levels;
};
std::map<std::string, Change> waiting;  // for room, or for a file that can be read
// The last trouble of each path, by which Tell recognizes what was already reported.
std::map<std::string, std::string> troubled;  // by path
std::vector<FileTrouble> untold;

void Warn(const std::string& text) { LogTool::DoLog(Debug::LogLevel::Warning, "IO", text); }

std::string Checksum(std::string_view bytes) {
  return Format("{0:X8}", static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size())));
}

struct FileBytes {
  std::optional<std::string> bytes;
  bool mayBeWhole = false;  // but can't be read just now
};

FileBytes ReadBytes(const std::string& path, bool isSecondTime = false) {
  std::error_code none;
  // On an error file_size returns the largest number, so the error has to be ruled out before
  // comparing.
  if (const auto size = fs::file_size(path, none); !none && size > largestSave) return {};
  try {
    return {IO::ReadAllBytes(path)};
  } catch (const FileError& error) {
    // A loop of links or a special file without a device counts as no file. Other failures get a
    // second attempt, and then the caller learns that the content may still be whole.
    const bool isNoFile = error.number == ELOOP || error.number == ENXIO;
    if (isNoFile) return {};
    if (!isSecondTime) return ReadBytes(path, true);
    Warn(error.what());
    return {std::nullopt, true};
  }
}

// Begins with a checksum, so it is whole or none.
FileBytes ReadCopy(const std::string& path) {
  FileBytes copy = ReadBytes(RecordFile::CopyOf(path));
  if (!copy.bytes) return copy;
  // The min keeps substr from throwing for a copy shorter than a checksum. A short or mismatched
  // copy is then treated as if there were none.
  std::string content = copy.bytes->substr(std::min(checksumSize, copy.bytes->size()));
  if (copy.bytes->size() >= checksumSize && copy.bytes->starts_with(Checksum(content))) return {std::move(content)};
  return {};
}

std::optional<std::string> ObjectIn(const std::optional<std::string>& bytes, uint32_t keyHash) {
  if (!bytes) return std::nullopt;
  std::string text = KeyedFile::DecodeBytes(*bytes, keyHash);
  try {
    // Valid JSON that isn't an object, such as a lone number, counts as no content too.
    if (Json::Parse(text).IsObject()) return text;
  } catch (const JsonError&) {
    // Then it is none.
  }
  return std::nullopt;
}

// Since the program ended between the two writes.
bool IsCopyNewer(const std::string& path) {
  std::error_code none;
  return fs::last_write_time(RecordFile::CopyOf(path), none) > fs::last_write_time(path, none);
}

// The new name; empty when it can't be renamed.
std::string SetAside(const std::string& path) {
  std::string name = path + ".damaged";
  // The status of the link itself is asked, so a broken link also occupies its name. A free name
  // is needed because rename would replace what is there: "a.json.damaged" is followed by
  // "a.json.damaged2".
  for (int number = 2; fs::exists(fs::symlink_status(name)); ++number) name = path + ".damaged" + std::to_string(number);
  std::error_code failure;
  fs::rename(path, name, failure);
  return failure ? "" : name;
}

void ReplaceDamaged(const std::string& path, bool exists, bool hasCopy) {
  const std::string aside = exists ? SetAside(path) : "";
  const std::string what =
      aside.empty() ? "is missing" : "can't be read, and is now called " + fs::path(aside).filename().string();
  Warn(path + " " + what + (hasCopy ? "; its copy takes its place." : "; it begins anew."));
  // With a copy nothing is lost, so the log is enough; without one the trouble is reported.
  if (!hasCopy) RecordFile::Tell("damaged", aside.empty() ? path : aside);
}

struct Content {
  std::optional<std::string> text;
  bool isKnown = true;  // no text then means that there is none
};

// Decides which of file and copy is valid, and repairs the file where it can. Callers hold the
// folder's lock, since this may rename and write. A result that isn't known means that something
// is there which mustn't be overwritten.
Content Find(const std::string& path, uint32_t keyHash) {
  const FileBytes file = ReadBytes(path), copy = ReadCopy(path);
  const std::optional<std::string> text = ObjectIn(file.bytes, keyHash), copied = ObjectIn(copy.bytes, keyHash);
  // Nobody but the program writes encoded ones, and it writes the copy first.
  const bool isStale = copied && file.bytes && Core::IOUtil::MatchMagic(*file.bytes) && *copy.bytes != *file.bytes;
  if (text && !isStale) return {text};
  // The file may be whole and just unreadable for now, so the copy serves without replacing it.
  if (copied && file.mayBeWhole) return {copied};
  // A copy with a right checksum but no object for this key is whole, perhaps written with another
  // key. It and unreadable files are left as they are.
  if (!copied && (copy.bytes || file.mayBeWhole || copy.mayBeWhole)) {
    RecordFile::Tell(copy.bytes ? "foreign" : "unreadable", path);
    return {std::nullopt, false};
  }
  std::error_code ignored;
  const bool exists = fs::exists(fs::symlink_status(path, ignored));
  if (!exists && !copied) return {};
  // Text that gets this far belongs to an outdated file. If the copy is also newer by date, the
  // file can be overwritten without being set aside.
  const bool isOld = text && IsCopyNewer(path);
  if (!isOld) ReplaceDamaged(path, exists, copied.has_value());
  try {
    // A failure here is logged and the copy's content is still returned, so reading works without
    // the repair.
    if (copied) IO::WriteAllBytes(path, *copy.bytes);
  } catch (const std::exception&) {
    LogTool::LogException("IO", std::current_exception());
  }
  return {copied};
}

bool IsPassing(const std::string& what) { return what == "full" || what == "locked" || what == "unreadable"; }

void IsOver(const std::string& path) {
  waiting.erase(path);
  troubled.erase(path);
}

// A version that is absent on either side doesn't count as a difference. Members are searched as
// deep as they are merged: with 2 levels, {"a": {"version": 1}} differs from {"a": {"version":
// 2}}.
bool HasOtherVersion(const Json& kept, const Json& now, int levels) {
  if (!kept.IsObject() || !now.IsObject()) return false;
  const Json &before = kept["version"], &version = now["version"];
  if (!before.IsNull() && !version.IsNull() && before != version) return true;
  return levels > 1 && std::ranges::any_of(kept.Members(), [&](const auto& member) {
           return HasOtherVersion(member.second, now[member.first], levels - 1);
         });
}

Json Merge(const Json& kept, const Change& change, const Json& now) {
  if (change.levels == 0) return now;
  // Without a known text nobody can tell what the caller changed, so the roles are swapped: what
  // is on disk wins, and the new text adds what is absent. At 1 level, {"a": 1} on disk and a new
  // {"a": 2, "b": 3} give {"a": 1, "b": 3}.
  if (change.known.empty()) return RecordFile::MergeSaved(now, {}, kept, change.levels);
  return RecordFile::MergeSaved(kept, Json::Parse(change.known), now, change.levels);
}

std::optional<std::string> Apply(const std::string& path, const Change& change) {
  if (path.empty()) throw IoError("There is nowhere to save.");
  const std::string folder = fs::path(path).parent_path();
  Native::MakeFolder(folder);
  // Held until the end, so that another program that takes the lock can't write between the
  // reading and the replacing.
  const FolderLock lock(folder);
  const Content present = Find(path, change.keyHash);
  // Nothing is written over content that couldn't be judged; the empty result makes Write keep the
  // change.
  if (!present.isKnown) return std::nullopt;
  std::string text = change.text;
  if (present.text) {
    const Json kept = Json::Parse(*present.text), now = Json::Parse(text);
    const Json merged = Merge(kept, change, now);
    if (merged == kept) return present.text;
    // The caller's own text is kept when the merge added nothing to it.
    if (merged != now) text = change.keyHash == 0 ? merged.Write(2) : merged.Write();
    // Done before the file is replaced, so the state with the other version can still be found
    // beside it.
    if (HasOtherVersion(kept, merged, change.levels))
      IO::WriteAllBytes(path + ".old", KeyedFile::EncodeBytes(*present.text, change.keyHash));
  }
  const std::string bytes = KeyedFile::EncodeBytes(text, change.keyHash);
  // The copy has to come first, because Find takes a differing copy for the newer state. If the
  // program ends during this write, the checksum fails and the file still holds the old state.
  IO::WriteAllBytes(RecordFile::CopyOf(path), Checksum(bytes) + bytes);
  IO::WriteAllBytes(path, bytes);
  return text;
}

}  // namespace

std::string RecordFile::CopyOf(const std::string& path) { return path + ".copy"; }

// Each program keeps the same file open and locked for as long as it runs.
bool RecordFile::AreShared() {
  static std::string known;
  static int own = -1;
  static bool areShared = false;
  const std::string file = IO::GetWritablePath() + "/InUse";
  // The answer is found once for each writable folder, so a program that starts later doesn't
  // change it. A new folder closes the old file, which gives up its lock.
  if (known == file) return areShared;
  known = file;
  if (own >= 0) close(own);
  own = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  // The exclusive lock is refused while another program holds its shared one. Other errors don't
  // count as sharing.
  areShared = own >= 0 && flock(own, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
  // Lowers the exclusive lock to a shared one, or takes a shared one beside the others. Later
  // programs then fail to get theirs exclusively and know that they aren't alone.
  if (own >= 0) flock(own, LOCK_SH | LOCK_NB);
  return areShared;
}

// Replacing the file changes its inode and writing to it changes its time, so comparing two marks
// shows a change without reading.
std::string RecordFile::Mark(const std::string& path) {
  struct stat status;
  if (stat(path.c_str(), &status) != 0) return "";
  return Format("{0} {1} {2}", status.st_ino, status.st_mtim.tv_sec, status.st_mtim.tv_nsec);
}

// Carries over what changed between before and now, and leaves the rest as kept has it. At 1
// level, kept {"a": 1, "b": 5}, before {"a": 1, "b": 2} and now {"a": 3, "b": 2} give {"a": 3,
// "b": 5}. At level 0, or where a side isn't an object, now wins whole.
Json RecordFile::MergeSaved(const Json& kept, const Json& before, const Json& now, int levels) {
  if (levels == 0 || !kept.IsObject() || !now.IsObject()) return now;
  const Json known = before.IsObject() ? before : Json::Object();
  Json merged = kept;
  for (const auto& [name, value] : now.Members()) {
    if (!known.Has(name) || value != known[name]) merged.Set(name, MergeSaved(kept[name], known[name], value, levels - 1));
  }
  for (const auto& [name, value] : known.Members()) {
    // Removes what the caller knew and dropped. A member that someone else added isn't in known,
    // so it stays.
    if (!now.Has(name)) merged.Remove(name);
  }
  return merged;
}

std::optional<std::string> RecordFile::Read(const std::string& path, uint32_t keyHash) {
  if (path.empty()) return std::nullopt;
  // Reading needs the lock too, since Find may repair the file.
  const FolderLock lock(fs::path(Native::SavedFile(path)).parent_path());
  const Content present = Find(path, keyHash);
  // While a change still waits for this path, its trouble isn't over. Such a change isn't part of
  // the text returned here.
  if (present.isKnown && !waiting.contains(path)) troubled.erase(path);
  return present.text;
}

std::optional<std::string> RecordFile::Write(const std::string& path, const std::string& text, uint32_t keyHash,
                                             const std::string& known, int32_t levels) {
  const Change change{text, known, keyHash, levels};
  if (!path.empty()) Native::SavedFile(path);
  try {
    std::optional<std::string> written = Apply(path, change);
    if (written) {
      IsOver(path);
      return written;
    }
  } catch (const JsonError&) {
    throw;  // the caller's
  } catch (const std::exception& error) {
    TellUnsaved(path, error);
  }
  // Reached after a failure and when the present content couldn't be judged. A replacement with 0
  // levels isn't kept, as it would later overwrite everything saved meanwhile. A newer change
  // takes the place of the one waiting for the same path.
  if (levels > 0) waiting.insert_or_assign(path, change);
  return std::nullopt;
}

void RecordFile::TryAgain() {
  std::erase_if(troubled, [](const auto& one) { return IsPassing(one.second); });  // what fails again is news
  // Goes through a copy of the map, because Write erases and assigns entries.
  for (const auto& [path, change] : std::map(waiting)) Write(path, change.text, change.keyHash, change.known, change.levels);
}

void RecordFile::Follow(const std::string& from, const std::string& to) {
  for (const auto& [path, change] : std::map(waiting)) {
    // The slash keeps "/data/ab/x" from matching a move of "/data/a". For a move to "/data/b",
    // "/data/a/x" becomes "/data/b/x", and a change already waiting there stays.
    if (!path.starts_with(from + "/")) continue;
    waiting.erase(path);
    waiting.emplace(to + path.substr(from.size()), change);
  }
}

void RecordFile::Close() {
  // The last attempt comes before clearing; what fails now is dropped.
  TryAgain();
  waiting.clear();
  troubled.clear();
  untold.clear();
}

void RecordFile::Tell(const std::string& what, const std::string& path) {
  const bool isPassing = what == "full" || what == "locked" || what == "unreadable";
  // Passing troubles concern the whole device, so one report covers all paths; the others are
  // reported for each path. This must be asked before the path is entered below, or it would find
  // itself.
  const bool isKnown =
      std::ranges::any_of(troubled, [&](const auto& one) { return one.second == what && (isPassing || one.first == path); });
  troubled[path] = what;
  if (isKnown) return;
  untold.push_back({what, path});
  MainLoop::Post([] { Troubled.Raise(); });  // whoever hears it may want to read files
}

void RecordFile::TellUnsaved(const std::string& path, const std::exception& error) {
  LogTool::DoLog(Debug::LogLevel::Error, "IO", error.what());
  const auto* refusal = dynamic_cast<const FileError*>(&error);
  // No space, a used-up quota and a too large file count as full. Other failures, including those
  // that aren't file errors, are reported as locked.
  const bool isFull = refusal && (refusal->number == ENOSPC || refusal->number == EDQUOT || refusal->number == EFBIG);
  Tell(isFull ? "full" : "locked", path);
}

// Leaves the list empty, so each trouble is handed out once.
std::vector<FileTrouble> RecordFile::TakeTroubles() { return std::exchange(untold, {}); }

}  // namespace zarn::Moxa::Asset
