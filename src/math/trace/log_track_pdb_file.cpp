/*
 * Turns the table of traced calls into bytes and back, writes it as text, and exchanges files and
 * version numbers with an HTTP store. A table is one message, with an inner message for each item
 * and a text for the version. ToMessage and ToItem must stay mirror images of each other. Requests
 * go through Send, which gives none without a store address, so an upload then fails before
 * anything is sent.
 */
#include "math/trace/log_track_pdb_file.h"

#include <filesystem>

#include "engine/core/error.h"
#include "engine/core/format.h"
#include "math/trace/debuger.h"
#include "math/trace/log_track_config.h"
#include "math/trace/wire.h"
#include "net/transport/http_request.h"

namespace zarn::LogTrack {
namespace {

enum TableField : uint32_t { Items = 1, Version = 2 };
enum ItemField : uint32_t { Hash = 1, ArgCount = 2, File = 3, Line = 4, DbgStr = 5 };

std::string ToMessage(const LogTrackPdbItem& item) {
  std::string message;
  // Zero is left out, since ToItem starts from zeros. A negative number comes back whole: -1 is
  // widened to 64 bits, and the cast to int32_t gives -1 again.
  const auto putNumber = [&](ItemField field, int32_t number) {
    if (number != 0) PutNumber(message, field, number);
  };
  putNumber(Hash, item.hash);
  putNumber(ArgCount, item.argCount);
  PutText(message, File, item.file);
  putNumber(Line, item.line);
  PutText(message, DbgStr, item.dbgStr);
  return message;
}

LogTrackPdbItem ToItem(std::string_view message) {
  LogTrackPdbItem item;
  ReadMessage(message, [&](uint32_t field, int64_t number, std::string_view text) {
    switch (field) {
      case Hash: item.hash = static_cast<int32_t>(number); break;
      case ArgCount: item.argCount = static_cast<int32_t>(number); break;
      case File: item.file = text; break;
      case Line: item.line = static_cast<int32_t>(number); break;
      case DbgStr: item.dbgStr = text; break;
    }
  });
  return item;
}

// Empty without a configuration, or without an address in it.
std::string StoreAddress() {
  const Ptr<LogTrackConfig> config = LogTrackConfig::AttachCfg();
  return config && !config->FtpUrl.empty() ? config->FtpUrl + "/pdbCache" : "";
}

std::optional<std::string> Send(const std::string& method, const std::string& path, const std::string& body) {
  const std::string store = StoreAddress();
  return store.empty() ? std::nullopt : NetModule::SendHttpRequest(method, store + path, body);
}

}  // namespace

std::optional<LogTrackPdbFile> LogTrackPdbFile::Open(const std::string& path) {
  try {
    const std::optional<std::string> bytes = ReadFile(path);
    if (!bytes) return std::nullopt;
    LogTrackPdbFile table;
    // Fields may come in any order, and unknown ones are passed over. When an id occurs twice, the
    // later item wins. A broken inner message throws out of ToItem and costs the whole table.
    ReadMessage(*bytes, [&](uint32_t field, int64_t, std::string_view text) {
      if (field == Version) table.version = text;
      if (field != Items) return;
      const LogTrackPdbItem item = ToItem(text);
      table.items.insert_or_assign(item.hash, item);
    });
    return table;
  } catch (const std::exception& error) {
    Debuger::LogError(Format(" 文件打开失败：{0},{1}", path, error.what()));
    return std::nullopt;
  }
}

const LogTrackPdbItem& LogTrackPdbFile::GetItem(int32_t hash) const {
  const auto found = items.find(hash);
  if (found == items.end()) throw KeyNotFoundError(Format("No call has the id {0}", hash));
  return found->second;
}

bool LogTrackPdbFile::Save(const std::string& path) const {
  std::string bytes;
  // The map goes by rising id, so equal tables give equal bytes.
  for (const auto& [hash, item] : items) PutText(bytes, Items, ToMessage(item));
  PutText(bytes, Version, version);
  return SaveFile(path, bytes);
}

bool LogTrackPdbFile::SaveAsCSV(const std::string& path) const {
  std::string text = std::to_string(items.size());
  for (const auto& [hash, item] : items) {
    text += Format("\n{0,5},{1,5},{2,5}  {3},{4}", hash, item.argCount, item.line, item.file, item.dbgStr);
  }
  return SaveFile(path, text);
}

bool LogTrackPdbFile::UploadToServer(const std::string& localFilePath) const {
  const std::string name = std::filesystem::path(localFilePath).filename();
  const std::optional<std::string> bytes = ReadFile(localFilePath);
  // The table goes first, and && stops at the first failure, so the store isn't told of a version
  // whose table it didn't take. The bytes come from the local file, the version from this object.
  const bool isSent = bytes && Send("POST", "/v" + version + "_" + name, *bytes) && Send("POST", "/latest_version", version);
  std::error_code ignored;
  // After a failure the file stays, so the upload can be repeated. An error in removing it doesn't
  // change the result.
  if (isSent) std::filesystem::remove(localFilePath, ignored);
  else Debuger::LogError(Format("上传最新版本失败：{0}", version));
  return isSent;
}

std::string LogTrackPdbFile::GetLatestVersionFromServer() { return Send("GET", "/latest_version", "").value_or(""); }

}  // namespace zarn::LogTrack
