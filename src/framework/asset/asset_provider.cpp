/*
 * Applies the rules of reference paths with the language parts that the asset manager supplies. A
 * path is split into folder and file, which are joined again with the platform folder and the
 * language parts. The result is a list of names to try, not a check of what exists. Folder
 * prefixes and object names are compared without regard to case.
 */
#include "framework/asset/asset_provider.h"

#include "engine/core/text.h"
#include "framework/asset/asset_manager.h"

namespace zarn::Moxa::Asset {

std::string IAssetProvider::CombinePath(std::string_view p1, std::string_view p2) {
  return std::string(Trim(p1, TrimChars)) + "/" + std::string(Trim(p2, TrimChars));
}
std::string IAssetProvider::CombinePath(std::string_view p1, std::string_view p2, std::string_view p3) {
  return CombinePath(p1, p2) + "/" + std::string(Trim(p3, TrimChars));
}

std::vector<std::string> IAssetProvider::GetCandidatePaths(const std::string& path, const std::string& language) {
  if (path.empty()) return {};
  const size_t slash = path.rfind('/');
  // For a path without a slash, npos + 1 wraps to 0, so the file is the whole path and the folder
  // is empty.
  const std::string file = path.substr(slash + 1), folder = slash == std::string::npos ? "" : path.substr(0, slash);
  const std::string platformFolder = CombinePath(folder, GetPlatformSubstitute());
  std::vector<std::string> candidates;
  for (const std::string& part : {AssetManagerBase::GetI18nPart(), AssetManagerBase::GetFallBackI18nPart(language)}) {
    // A language part may be empty, and then its two candidates would merely repeat the ones
    // without a language.
    if (part.empty()) continue;
    candidates.push_back(CombinePath(platformFolder, part, file));
    candidates.push_back(CombinePath(folder, part, file));
  }
  candidates.push_back(CombinePath(platformFolder, file));
  candidates.push_back(path);
  return candidates;
}

std::string IAssetProvider::RemoveVarientInfo(std::string_view abPath) {
  std::string result(abPath);
  for (size_t at = 0; at < result.size(); ++at) {
    if (!StartsWithIgnoreCase(std::string_view(result).substr(at), "/i18n/")) continue;
    const size_t end = result.find('/', at + 6);
    // Erases from the slash before "i18n" up to the slash behind the language, which then joins
    // what is left. An empty language isn't erased.
    if (end != std::string::npos && end > at + 6) result.erase(at, end - at);
  }
  return result;
}

bool IAssetProvider::CompareName(Ptr<NamedObject> object, const std::string& name) {
  // An empty name is settled first, so the object isn't touched in that case.
  return name.empty() || EqualsIgnoreCase(object->name(), name);
}

// Characters that have no lower case, such as digits and slashes, pass.
bool IAssetProvider::IsAllLowerCase(std::string_view str) { return ToLower(str) == str; }

bool IAssetProvider::IsSupportSdRes(const std::string& path) {
  return AssetManagerBase::ResolutionLevel == 0 &&
         (StartsWithIgnoreCase(path, "UI/Atlas/") || StartsWithIgnoreCase(path, "Actor/"));
}

}  // namespace zarn::Moxa::Asset
