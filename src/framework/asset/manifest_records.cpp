/*
 * Converts asset manifests between their working form, plain records and records with numbered
 * strings. Packing replaces each path by its place in StringPack, and unpacking looks the places
 * up again. Building a working manifest unifies the spelling of paths and leads each GUID to a
 * path without its language. Dependencies keep their order throughout, since it is the order of
 * loading.
 */
#include "framework/asset/manifest_records.h"

#include <unordered_map>
#include <unordered_set>

#include "engine/core/hash.h"
#include "framework/asset/asset_manifest.h"
#include "framework/asset/asset_provider.h"

namespace zarn::Moxa::Asset {

ZippedManifestJson::ZippedManifestJson(const AssetManifestJson& assetManifest) : CurVersion(VERSION) {
  std::unordered_map<std::string, int32_t, TextHashIgnoreCase, TextEqualIgnoreCase> places;
  const auto pack = [&](const std::string& text) {
    // The count before the push is the index that a new text will get. If "data/a" was stored at
    // 0, a later "Data/A" also yields 0 and comes back as "data/a", because the map ignores case.
    const auto [place, isNew] = places.try_emplace(text, StringPack.Count());
    if (isNew) StringPack.push_back(text);
    return place->second;
  };
  for (const AssetManifestJson::Entry& entry : assetManifest.Entries) {
    Entry packed{pack(entry.Asset), {}};
    for (const std::string& dependency : entry.Dependencies) packed.Dependencies.push_back(pack(dependency));
    Entries.push_back(std::move(packed));
  }
  for (const AssetManifestJson::GUIDEntry& entry : assetManifest.GuidEntries) {
    // GUIDs stay as text; only the bundle's path is packed.
    GuidEntries.push_back({entry.Guids, pack(entry.Asset)});
  }
}

AssetManifestJson ZippedManifestJson::ToAssetManifestJson() const {
  AssetManifestJson manifest;
  for (const Entry& packed : Entries) {
    AssetManifestJson::Entry entry{StringPack[packed.Asset], {}};
    // Places aren't checked here beforehand, so a bad one ends the conversion with the list's
    // IndexError.
    for (const int32_t dependency : packed.Dependencies) entry.Dependencies.push_back(StringPack[dependency]);
    manifest.Entries.push_back(std::move(entry));
  }
  for (const GUIDEntry& packed : GuidEntries) manifest.GuidEntries.push_back({packed.Guids, StringPack[packed.Asset]});
  return manifest;
}

AssetManifest::AssetManifest(const AssetManifestJson& json) {
  // A path is spelled everywhere as where it comes first.
  std::unordered_set<std::string, TextHashIgnoreCase, TextEqualIgnoreCase> paths;
  // The set ignores case and insert returns the element already there, so this gives the first
  // spelling seen.
  const auto intern = [&](const std::string& path) { return *paths.insert(path).first; };
  for (const AssetManifestJson::Entry& entry : json.Entries) {
    std::vector<std::string> dependencies;
    for (const std::string& dependency : entry.Dependencies) dependencies.push_back(intern(dependency));
    // Dependencies are interned before the bundle itself, so a spelling in its dependencies can
    // come before its own.
    Add(intern(entry.Asset), std::move(dependencies));
  }
  for (const AssetManifestJson::GUIDEntry& entry : json.GuidEntries) {
    for (const std::string& digits : entry.Guids) {
      const Guid guid = Guid::Parse(digits);
      // The first entry for a GUID wins. Bundles of several languages may list the same one, and
      // "data/i18n/en/story" and "data/i18n/de/story" both lead to "data/story". Digits that
      // aren't a GUID make Parse throw.
      if (GetRefPath(guid) == nullptr) Add(guid, intern(IAssetProvider::RemoveVarientInfo(entry.Asset)));
    }
  }
}

AssetManifestJson AssetManifest::ToAssetManifestJson() const {
  AssetManifestJson json;
  OrderedMap<std::string, List<std::string>> ofBundle;
  // Turns the map from GUID to path around, so that each path gets one entry with all its GUIDs.
  // These paths have no language part any more, unlike those of the bundles.
  for (const auto& [guid, path] : guids) ofBundle[path].push_back(guid.ToString());
  for (const auto& [path, digits] : ofBundle) json.GuidEntries.push_back({digits, path});
  for (const auto& [path, dependencies] : bundles) json.Entries.push_back({path, dependencies});
  return json;
}

}  // namespace zarn::Moxa::Asset
