#pragma once

#include <string>

#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"
#include "framework/native/criteria.h"

namespace zarn::Moxa::UI {

// Which template stands for a window or widget on the platform that runs: one that is named for it, or else the one
// with the platform's suffix.
class WindowSpecialization : public DataAsset {
 public:
  struct PlatformSpecializationEntry {
    Moxa::Platform platform = Moxa::Platform::Unknown;
    std::string suffix;
  };
  struct PlatformEntry {
    Moxa::Platform platform = Moxa::Platform::Unknown;
    std::string windowName;
  };
  struct SpecializationEntry {
    std::string baseWindowName;
    List<PlatformEntry> platformEntries;
  };

  List<PlatformSpecializationEntry> platformSpecializationEntries;
  List<SpecializationEntry> windowSpecializationEntries;

  std::string GetWindowSpecializedName(const std::string& baseName) const;
};

}  // namespace zarn::Moxa::UI
