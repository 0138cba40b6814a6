#pragma once

#include <string>

#include "engine/assets/basic_assets.h"

namespace zarn::LogTrack {

// Where traces go, and which table of call sites belongs to this build. Without addresses nothing is sent.
class LogTrackConfig : public DataAsset {
 public:
  static constexpr const char* CreatePath = "Data/LogTrackConfig";

  std::string LocalPdbVersion = "unknown";
  std::string FtpUrl;         // of the tables of call sites
  std::string ReleaseFtpUrl;  // of traces from players' devices

  static Ptr<LogTrackConfig> AttachCfg();  // null when the asset is missing
  static std::string GetLocalSvnVersion();
};

}  // namespace zarn::LogTrack
