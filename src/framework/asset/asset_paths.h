#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace zarn::Moxa::Asset {

// Variants of an asset lie in folders beside it: one for the platform, one for each language.
struct AssetPaths {
  // Where to look for a path, in this order: the current language, the fallback language, none; each for
  // the platform first. The parts are as "i18n/en/", or empty for no language.
  static std::vector<std::string> GetCandidatePaths(std::string_view path, std::string_view i18nPart,
                                                    std::string_view fallbackPart);
  // Without slashes at the ends of the parts.
  static std::string CombinePath(std::string_view p1, std::string_view p2);
  static std::string RemoveVarientInfo(std::string_view path);  // "data/i18n/en/story" is "data/story"
  // "UI/Icons.sword" is the asset "sword" of "UI/Icons".
  static std::string ExtractAssetName(std::string& refPath);
};

}  // namespace zarn::Moxa::Asset
