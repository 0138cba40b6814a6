#include "app/account/local_account.h"

#include <sys/stat.h>

#include <algorithm>

#include "engine/core/json.h"
#include "framework/asset/asset_manager.h"
#include "framework/asset/record_file.h"
#include "framework/data/config_utility.h"
#include "framework/extension/util.h"
#include "framework/native/host_info.h"
#include "framework/text_hash.h"

namespace zarn {

using Moxa::Asset::AssetManagerBase;
using Moxa::Asset::RecordFile;

namespace {

constexpr const char* idKey = "LocalAccountID";

// Folders are named after it.
bool IsId(const std::string& text) {
  return !text.empty() && std::all_of(text.begin(), text.end(), [](char c) { return c >= '0' && c <= '9'; });
}

// The same at each start, so that the player's folder is found again when nothing else is left.
std::string IdOfDevice() {
  return std::to_string(Moxa::CalculateHash(Moxa::Native::HostInfo::deviceId) % 900'000'000 + 100'000'000);
}

// Which content a path stands for: none, or one that was written at some time.
struct FileState {
  std::string path;
  ino_t file = 0;
  int64_t seconds = 0, nanoseconds = 0;

  static FileState Of(const std::string& path) {
    struct stat status;
    if (stat(path.c_str(), &status) != 0) return {path};
    return {path, status.st_ino, status.st_mtim.tv_sec, status.st_mtim.tv_nsec};
  }
  bool operator==(const FileState&) const = default;
};

std::string ReadId(const std::string& path) {
  std::string id;
  if (ConfigUtility::TryGetConfigData(path, idKey, id) && IsId(id)) return id;
  id = IdOfDevice();
  const uint32_t key = Moxa::Util::Salt();
  Json data = Json::Parse(RecordFile::Read(path, key).value_or("{}"));
  data.Set(idKey, id);
  RecordFile::Write(path, data.Write(), key);
  return id;
}

}  // namespace

std::string LocalAccount::Id() {
  static FileState known;  // it is asked for with each path of the player's
  static std::string id;
  const std::string path = AssetManagerBase::GetWritablePath("GameData");
  if (known.path.empty() || known != FileState::Of(path)) {
    id = ReadId(path);
    known = FileState::Of(path);
  }
  return id;
}

}  // namespace zarn
