#include "engine/assets/asset_kind.h"

namespace zarn {

namespace {

std::vector<const AssetKind*>& All() {
  static auto* all = new std::vector<const AssetKind*>;  // kinds are static objects of many sources
  return *all;
}

}  // namespace

AssetKind::AssetKind(std::string_view name, std::vector<std::string_view> fileEndings, Read read, Pack pack)
    : name(name), fileEndings(std::move(fileEndings)), read(read), pack(pack) {
  All().push_back(this);
}

const AssetKind* AssetKind::Find(std::string_view name) {
  for (const AssetKind* kind : All())
    if (kind->name == name) return kind;
  return nullptr;
}

const AssetKind* AssetKind::OfFile(std::string_view fileName) {
  const AssetKind* best = nullptr;
  size_t length = 0;
  for (const AssetKind* kind : All()) {
    for (std::string_view ending : kind->fileEndings) {
      if (ending.size() <= length || !fileName.ends_with(ending)) continue;
      best = kind;
      length = ending.size();
    }
  }
  return best;
}

}  // namespace zarn
