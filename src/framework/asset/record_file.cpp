#include "framework/asset/record_file.h"

#include <zlib.h>

#include <filesystem>

#include "engine/core/format.h"
#include "engine/core/json.h"
#include "framework/asset/io_util.h"
#include "framework/asset/keyed_file.h"
#include "framework/debug/log_tool.h"
#include "framework/native/game_files.h"
#include "framework/native/host_files.h"

namespace zarn::Moxa::Asset {

namespace fs = std::filesystem;
using Debug::LogTool;
using Native::IO;

namespace {

constexpr size_t checksumSize = 8;

// The file itself may be a link that the player has made.
const std::string& InGameFolder(const std::string& path) {
  Native::FileToWrite(fs::path(path).parent_path());
  return path;
}

std::string Checksum(std::string_view bytes) {
  return Format("{0:X8}", static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size())));
}

std::optional<std::string> ReadBytes(const std::string& path) {
  try {
    return IO::ReadAllBytes(path);
  } catch (const IoError&) {
    return std::nullopt;
  }
}

// Begins with a checksum, so it is whole or none.
std::optional<std::string> ReadCopy(const std::string& path) {
  const std::optional<std::string> bytes = ReadBytes(RecordFile::CopyOf(path));
  if (!bytes || bytes->size() < checksumSize) return std::nullopt;
  std::string content = bytes->substr(checksumSize);
  return bytes->starts_with(Checksum(content)) ? std::optional(std::move(content)) : std::nullopt;
}

void WriteCopy(const std::string& path, const std::string& bytes) {
  IO::WriteAllBytes(RecordFile::CopyOf(path), Checksum(bytes) + bytes);
}

std::optional<std::string> ObjectIn(const std::optional<std::string>& bytes, uint32_t keyHash) {
  if (!bytes) return std::nullopt;
  std::string text = KeyedFile::DecodeBytes(*bytes, keyHash);
  try {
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
  for (int number = 2; fs::exists(fs::symlink_status(name)); ++number) name = path + ".damaged" + std::to_string(number);
  std::error_code failure;
  fs::rename(path, name, failure);
  return failure ? "" : name;
}

void SayWhatHappened(const std::string& path, const std::string& aside, bool hasCopy) {
  const std::string what =
      aside.empty() ? "is missing" : "can't be read, and is now called " + fs::path(aside).filename().string();
  LogTool::DoLog(Debug::LogLevel::Warning, "IO",
                 path + " " + what + (hasCopy ? "; its copy takes its place." : "; it begins anew."));
}

}  // namespace

std::string RecordFile::CopyOf(const std::string& path) { return path + ".copy"; }

std::optional<std::string> RecordFile::Read(const std::string& path, uint32_t keyHash) {
  const std::optional<std::string> bytes = ReadBytes(InGameFolder(path)), copy = ReadCopy(path);
  std::optional<std::string> text = ObjectIn(bytes, keyHash);
  // Nobody but the program writes encoded ones, and it writes the copy first.
  const bool isStale = copy && bytes && Core::IOUtil::MatchMagic(*bytes) && *copy != *bytes;
  if (text && !isStale) return text;
  const std::optional<std::string> copied = ObjectIn(copy, keyHash);
  if (text && !copied) return text;
  const bool exists = fs::exists(fs::symlink_status(path));
  if (!exists && !copied) return std::nullopt;
  const bool isOld = text && IsCopyNewer(path);
  if (!isOld) SayWhatHappened(path, exists ? SetAside(path) : "", copied.has_value());
  try {
    if (copied) IO::WriteAllBytes(path, *copy);
  } catch (const std::exception&) {
    LogTool::LogException("IO", std::current_exception());
  }
  return copied;
}

bool RecordFile::Write(const std::string& path, const std::string& text, uint32_t keyHash) {
  const std::string bytes = KeyedFile::EncodeBytes(text, keyHash);
  try {
    WriteCopy(InGameFolder(path), bytes);
    IO::WriteAllBytes(path, bytes);
    return true;
  } catch (const std::exception&) {
    LogTool::LogException("IO", std::current_exception());
    return false;
  }
}

}  // namespace zarn::Moxa::Asset
