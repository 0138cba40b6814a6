#include "app/account/local_account.h"

#include <random>

#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "framework/native/host_info.h"

namespace zarn {

using Moxa::Asset::AssetManagerBase;

std::string LocalAccount::Id() {
  const std::string path = AssetManagerBase::GetWritablePath("GameData");
  const uint32_t key = Moxa::Util::Salt();
  Json data;
  try {
    if (const auto text = AssetManagerBase::ReadString(path, key)) data = Json::Parse(*text);
  } catch (const JsonError&) {
    Moxa::Debug::LogTool::LogError("App", path + " can't be read; it begins anew.");
  }
  if (const Json* known = data.Find("AccountID")) return known->ToText();
  const std::string id = std::to_string(std::random_device()() % 900'000'000 + 100'000'000);
  data.Set("AccountID", id);
  AssetManagerBase::WriteString(path, data.Write(), key);
  return id;
}

}  // namespace zarn
