#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/assets/bundle.h"
#include "engine/core/hash.h"
#include "engine/core/ordered_map.h"

namespace zarn::Moxa::Asset {

// An open bundle with everything in it.
class AssetContext : public Object {
 public:
  AssetContext(std::string refPath, Ref<AssetBundle> bundle, std::vector<Ptr<NamedObject>> assets);

  const std::string m_refPath;
  const Ref<AssetBundle> m_bundle;
  const std::vector<Ptr<NamedObject>> Assets;  // never empty; the first is the main asset

  // The first asset of that name (in any case) and type; without a name the main asset if its type fits,
  // else the first named one of the type.
  Ptr<NamedObject> Find(std::string_view assetName, const Type& type) const;

 private:
  OrderedMap<std::string, std::vector<Ptr<NamedObject>>, TextHashIgnoreCase, TextEqualIgnoreCase> byName;
};

// Who holds which bundle. A holder holds or doesn't, however often it asked; it is known weakly, so one
// that dies lets go. Nothing is unloaded but in `Collect` and `ReleaseAll`.
class AssetContextDataBase {
 public:
  Ptr<AssetContext> Get(std::string_view refPath) const;
  Ptr<AssetContext> Get(const Ptr<NamedObject>& asset) const;
  void Add(Ref<AssetContext> context);

  void Retain(const Ptr<AssetContext>& context, const Ptr<Object>& retainer);
  void Release(const Ptr<AssetContext>& context, const Ptr<Object>& retainer);
  void ReleaseRetainer(const Ptr<Object>& retainer);
  // Unloads what nobody holds, and what only that has held.
  void Collect();
  void ReleaseAll();
  size_t Count() const { return contexts.size(); }

 private:
  // A life is never lived twice, so it tells holders apart even where storage is used again.
  struct Holder {
    Object::Life life;
    bool operator==(const Holder& other) const { return life.cell == other.life.cell && life.count == other.life.count; }
  };
  struct HolderHash {
    size_t operator()(const Holder& holder) const { return MixHash(uint64_t{holder.life.cell} << 32 | holder.life.count); }
  };
  struct Entry {
    Ref<AssetContext> context;
    std::unordered_set<Holder, HolderHash> holders;
  };

  void Remove(const std::string& refPath);

  OrderedMap<std::string, Entry> contexts;                    // by reference path
  std::unordered_map<const Object*, std::string> ofAsset;     // reference path; assets live as long as their context
  std::unordered_map<Holder, std::unordered_set<std::string>, HolderHash> held;
};

}  // namespace zarn::Moxa::Asset
