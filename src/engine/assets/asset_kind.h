#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/data_reader.h"
#include "engine/scene/named_object.h"

namespace zarn {

// What stands in a bundle for one asset.
struct AssetSource {
  std::string name;
  std::string_view bytes;
  // Finds other assets and collects what is wrong.
  DataReader& reader;
  // The packer has authored data at hand as it stands in its files, with their lines.
  Json parsed = {};

  Json Data() const { return parsed.IsNull() ? Json::Parse(bytes) : parsed; }
};

// How assets of one kind are made from their bytes. The room that knows a kind declares it:
//
//   const AssetKind textureKind("Texture", {".png", ".jpg"}, &ReadTexture);
//
// The packer puts files with these endings into bundles as they are, or as `pack` changes them.
class AssetKind {
 public:
  using Read = Own<NamedObject> (*)(AssetSource& source);
  using Pack = std::string (*)(AssetSource& source);

  AssetKind(std::string_view name, std::vector<std::string_view> fileEndings, Read read, Pack pack = nullptr);

  static const AssetKind* Find(std::string_view name);
  static const AssetKind* OfFile(std::string_view fileName);  // by the longest ending that fits

  const std::string_view name;
  const std::vector<std::string_view> fileEndings;
  const Read read;
  const Pack pack;
};

}  // namespace zarn
