#pragma once

#include <cstdint>
#include <string>

#include "engine/core/list.h"
#include "engine/core/marks.h"

namespace zarn::Moxa::Asset {

// A manifest as records, for tools that write and read them as data.
struct AssetManifestJson {
  struct Entry {
    std::string Asset;  // the path of a bundle
    List<std::string> Dependencies;  // in load order
  };
  struct GUIDEntry {
    List<std::string> Guids;
    std::string Asset;  // the bundle that these are in
  };
  List<Entry> Entries;
  List<GUIDEntry> GuidEntries;
};

// The same with each path written once.
struct ZippedManifestJson {
  static constexpr const char* VERSION = "1.0";

  struct Entry {
    int32_t Asset = 0;  // its place in StringPack
    List<int32_t> Dependencies;
  };
  struct GUIDEntry {
    List<std::string> Guids;
    int32_t Asset = 0;
  };
  std::string CurVersion;
  List<Entry> Entries;
  List<GUIDEntry> GuidEntries;
  List<std::string> StringPack;

  ZippedManifestJson() = default;
  explicit ZippedManifestJson(const AssetManifestJson& assetManifest);
  AssetManifestJson ToAssetManifestJson() const;  // IndexError for a place that isn't there
  PROPERTY bool IsValid() const { return CurVersion == VERSION; }
};

}  // namespace zarn::Moxa::Asset
