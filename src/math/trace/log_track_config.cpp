/*
 * Loads the trace settings from their asset.
 */
#include "math/trace/log_track_config.h"

#include "framework/asset/asset_manager.h"

namespace zarn::LogTrack {

Ptr<LogTrackConfig> LogTrackConfig::AttachCfg() {
  return Moxa::Asset::AssetHelper::LoadAsset<LogTrackConfig>(CreatePath, nullptr);
}

std::string LogTrackConfig::GetLocalSvnVersion() {
  const Ptr<LogTrackConfig> config = AttachCfg();
  // Without the asset, a default object supplies "unknown".
  return config ? config->LocalPdbVersion : LogTrackConfig().LocalPdbVersion;
}

}  // namespace zarn::LogTrack
