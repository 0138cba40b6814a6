#include "app/account/local_account.h"

#include <algorithm>

#include "engine/core/json.h"
#include "framework/asset/record_file.h"
#include "framework/data/config_utility.h"
#include "framework/extension/util.h"
#include "framework/native/host_info.h"
#include "framework/text_hash.h"

namespace zarn {

using Moxa::Asset::RecordFile;

namespace {

// Folders are named after it.
bool IsId(const std::string& text) {
  return !text.empty() && std::all_of(text.begin(), text.end(), [](char c) { return c >= '0' && c <= '9'; });
}

// The same at each start, so that the player's folder is found again when nothing else is left.
std::string IdOfDevice() {
  return std::to_string(Moxa::CalculateHash(Moxa::Native::HostInfo::deviceId) % 900'000'000 + 100'000'000);
}

std::string ReadId(const std::string& path) {
  std::string id;
  if (ConfigUtility::TryGetConfigData(path, ConfigUtility::localAccountKey, id) && IsId(id)) return id;
  id = IdOfDevice();
  RecordFile::Write(path, Json::Object({{ConfigUtility::localAccountKey, id}}).Write(), Moxa::Util::Salt(), "{}", 1);
  return id;
}

}  // namespace

std::string LocalAccount::Id() {
  static std::string known, id;  // it is asked for with each path of the player's
  const std::string path = ConfigUtility::gameDataPath();
  if (id.empty() || known != path + RecordFile::Mark(path)) {
    id = ReadId(path);
    known = path + RecordFile::Mark(path);
  }
  return id;
}

}  // namespace zarn
