#pragma once

#include <string>

#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"

namespace zarn {

// Authored data that all battles share. None when it is missing, or before there are any assets; both are logged.
template <class T> Ptr<T> LoadBattleData(const std::string& path) {
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  if (assets) return assets->LoadAsset<T>(path, {});
  Moxa::Debug::LogTool::LogError("Gameplay", "AssetManager is not Initialized.");
  return {};
}

}  // namespace zarn
