/*
 * Looks up one key in a JSON record file, which is read and parsed anew on each call.
 */
#include "framework/data/config_utility.h"

#include "framework/asset/asset_manager.h"
#include "framework/asset/record_file.h"
#include "framework/extension/util.h"

namespace zarn {

using Moxa::Asset::AssetManagerBase;
using Moxa::Asset::RecordFile;

std::string ConfigUtility::gameDataPath() { return AssetManagerBase::GetWritablePath("GameData"); }

Json ConfigUtility::Find(const std::string& path, const std::string& key) {
  if (path.empty()) return {};
  // When Read gives no text, the key is looked up in an empty object instead.
  return Json::Parse(RecordFile::Read(path, Moxa::Util::Salt()).value_or("{}"))[key];
}

}  // namespace zarn
