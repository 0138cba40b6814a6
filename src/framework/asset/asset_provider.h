#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/named_object.h"

namespace zarn::Moxa::Asset {

enum class AssetLogType : int32_t { None = 0, Warning = 1 };  // whether a miss is reported

// The rules of reference paths. Variants of an asset lie in folders beside it: one for the platform, one for
// each language.
struct IAssetProvider {
  static constexpr const char* AB_EXT = ".ab";
  static constexpr const char* TrimChars = "\\/";

  // Where to look for a path, in this order: the current language, the fallback language, none; each for
  // the platform first. The game's own fallback language goes before the one given.
  static std::vector<std::string> GetCandidatePaths(const std::string& path, const std::string& language);
  // Without slashes at the ends of the parts.
  static std::string CombinePath(std::string_view p1, std::string_view p2);
  static std::string CombinePath(std::string_view p1, std::string_view p2, std::string_view p3);
  static std::string RemoveVarientInfo(std::string_view abPath);  // "data/i18n/en/story" is "data/story"
  static std::string GetPlatformSubstitute() { return "__android"; }
  static bool IsAllLowerCase(std::string_view str);
  static std::string AssertLowerCase(const std::string& str) { return str; }
  static std::string ReplaceSlash(const std::string& path) { return path; }

  static bool CompareName(Ptr<NamedObject> object, const std::string& name);  // every object has the empty name
  static bool IsSupportSdRes(const std::string& path);  // whether there is a small picture of it
};

}  // namespace zarn::Moxa::Asset
