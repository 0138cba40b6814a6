#include "app/account/local_account.h"

#include <algorithm>
#include <random>

#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "framework/extension/util.h"

namespace zarn {

using Moxa::Asset::AssetManagerBase;

namespace {

// Folders are named after it.
bool IsId(const std::string& text) {
  return !text.empty() && std::all_of(text.begin(), text.end(), [](char c) { return c >= '0' && c <= '9'; });
}

}  // namespace

std::string LocalAccount::Id() {
  const std::string path = AssetManagerBase::GetWritablePath("GameData");
  const uint32_t key = Moxa::Util::Salt();
  Json data;
  try {
    if (const auto text = AssetManagerBase::ReadString(path, key)) data = Json::Parse(*text);
    const std::string known = data["AccountID"].ToText();
    if (IsId(known)) return known;
  } catch (const JsonError&) {
    Moxa::Debug::LogTool::LogError("App", path + " can't be read; it begins anew.");
    data = {};
  }
  const std::string id = std::to_string(std::random_device()() % 900'000'000 + 100'000'000);
  data.Set("AccountID", id);
  AssetManagerBase::WriteString(path, data.Write(), key);
  return id;
}

}  // namespace zarn
