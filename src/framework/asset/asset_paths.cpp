/*
 * Turns one asset path into the places where a variant of it may lie, and a variant's path back
 * into the plain one. Candidates run from the most specific to the path as given, so the order of
 * the list is the order of preference. The joins trim their parts, which lets a language part
 * carry a slash at its end.
 */
#include "framework/asset/asset_paths.h"

#include "engine/core/text.h"

namespace zarn::Moxa::Asset {

namespace {

constexpr std::string_view platformFolder = "__android";
constexpr std::string_view slashes = "\\/";

}  // namespace

// An empty first part adds no slash, so "" and "__android" give "__android" and the path stays
// relative.
std::string AssetPaths::CombinePath(std::string_view p1, std::string_view p2) {
  const std::string first(Trim(p1, slashes));
  return (first.empty() ? "" : first + "/") + std::string(Trim(p2, slashes));
}

std::vector<std::string> AssetPaths::GetCandidatePaths(std::string_view path, std::string_view i18nPart,
                                                       std::string_view fallbackPart) {
  if (path.empty()) return {};
  const size_t slash = path.rfind('/');
  // Without a slash, npos + 1 wraps to 0 and the file is the whole path.
  const std::string_view file = path.substr(slash + 1);
  const std::string_view folder = slash == std::string_view::npos ? std::string_view() : path.substr(0, slash);
  const std::string platform = CombinePath(folder, platformFolder);
  std::vector<std::string> candidates;
  for (std::string_view part : {i18nPart, fallbackPart}) {
    if (part.empty()) continue;
    candidates.push_back(CombinePath(CombinePath(platform, part), file));
    candidates.push_back(CombinePath(CombinePath(folder, part), file));
  }
  candidates.push_back(CombinePath(platform, file));
  candidates.emplace_back(path);
  return candidates;
}

std::string AssetPaths::RemoveVarientInfo(std::string_view path) {
  std::string result(path);
  for (size_t at = 0; at < result.size(); ++at) {
    if (!StartsWithIgnoreCase(std::string_view(result).substr(at), "/i18n/")) continue;
    // The language begins 6 characters on, behind "/i18n/". The slash after it stays, so
    // "data/i18n/en/story" loses just "/i18n/en". With no further slash, or an empty language, the
    // path is left alone.
    const size_t end = result.find('/', at + 6);
    if (end != std::string::npos && end > at + 6) result.erase(at, end - at);
  }
  return result;
}

std::string AssetPaths::ExtractAssetName(std::string& refPath) {
  // The first dot splits, so "UI/Icons.sword.big" leaves "UI/Icons" in refPath and returns
  // "sword.big". Without a dot refPath keeps its value.
  const size_t dot = refPath.find('.');
  if (dot == std::string::npos) return {};
  std::string name = refPath.substr(dot + 1);
  refPath.resize(dot);
  return name;
}

}  // namespace zarn::Moxa::Asset
