#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/error.h"
#include "engine/core/hash.h"
#include "engine/core/ordered_map.h"
#include "framework/asset/guid.h"
#include "framework/asset/manifest_records.h"

namespace zarn::Moxa::Asset {

// Lists every bundle with those it depends on, in load order, and tells which one holds an asset.
//
// Its text form has each path once and refers to it by its hexadecimal number:
//
//   FastManifest V3
//   N:2                      strings: one path a line
//   ui/icons
//   ui/font
//   N:2                      bundles, each with its dependencies below it
//   0
//    1
//   1
//   N:1                      bundles with the GUIDs of their assets below them
//   0
//    5f0c…
//   ----
class AssetManifest {
 public:
  AssetManifest() = default;
  explicit AssetManifest(std::string_view text);  // throws FormatError, DuplicateKeyError
  explicit AssetManifest(const AssetManifestJson& json);  // the same; of an asset named twice, the first counts
  explicit AssetManifest(const ZippedManifestJson& manifestRaw) : AssetManifest(manifestRaw.ToAssetManifestJson()) {}

  void Add(std::string path, std::vector<std::string> dependencies);
  void Add(Guid guid, std::string path);

  // Paths are found in any case. Null when there is no such bundle.
  const std::string* GetLowerCase(std::string_view path) const;
  const std::vector<std::string>* GetDependencies(std::string_view path) const;
  const std::string* GetRefPath(Guid guid) const;

  std::string ToString() const;
  AssetManifestJson ToAssetManifestJson() const;

 private:
  using Bundles = OrderedMap<std::string, std::vector<std::string>, TextHashIgnoreCase, TextEqualIgnoreCase>;
  Bundles bundles;  // the dependencies of each path
  OrderedMap<Guid, std::string> guids;
};

}  // namespace zarn::Moxa::Asset
