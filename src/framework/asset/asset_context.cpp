/*
 * Finds assets inside an open bundle and keeps the book of who holds which bundle. Add enters a
 * context under its path and its assets under their addresses, which is how an asset leads back to
 * its bundle. Retain and Release change two indexes together, from path to holders and from holder
 * to paths, so ReleaseRetainer needn't search the whole book. Collect goes by the living holders
 * of an entry and works in rounds until one finds nothing to unload.
 */
#include "framework/asset/asset_context.h"

#include "engine/core/type.h"

namespace zarn::Moxa::Asset {

AssetContext::AssetContext(std::string refPath, Ref<AssetBundle> bundle, std::vector<Ptr<NamedObject>> assets)
    : m_refPath(std::move(refPath)), m_bundle(std::move(bundle)), Assets(std::move(assets)) {
  for (const Ptr<NamedObject>& asset : Assets)
    if (!asset->name().empty()) byName[asset->name()].push_back(asset);
}

Ptr<NamedObject> AssetContext::Find(std::string_view assetName, const Type& type) const {
  const auto first = [&](const std::vector<Ptr<NamedObject>>& assets) -> Ptr<NamedObject> {
    for (const Ptr<NamedObject>& asset : assets) {
      const Type* own = asset ? TypeOf(*asset) : nullptr;
      if (own != nullptr && own->Is(type)) return asset;
    }
    return nullptr;
  };
  // A given name is binding: when it is unknown, or its assets are of other types, the result is
  // null and no other asset is tried.
  if (!assetName.empty()) {
    const auto* named = byName.Find(assetName);
    return named == nullptr ? nullptr : first(*named);
  }
  if (const Ptr<NamedObject> main = first({Assets.front()})) return main;
  for (const auto& [name, assets] : byName)
    if (const Ptr<NamedObject> found = first(assets)) return found;
  return nullptr;
}

Ptr<AssetContext> AssetContextDataBase::Get(std::string_view refPath) const {
  const Entry* entry = contexts.Find(refPath);
  return entry == nullptr ? nullptr : Ptr<AssetContext>(entry->context);
}

Ptr<AssetContext> AssetContextDataBase::Get(const Ptr<NamedObject>& asset) const {
  const auto found = ofAsset.find(asset.Get());
  return asset && found != ofAsset.end() ? Get(found->second) : nullptr;
}

void AssetContextDataBase::Add(Ref<AssetContext> context) {
  // An asset that is already known under another path stays with that path, as emplace doesn't
  // overwrite.
  for (const Ptr<NamedObject>& asset : context->Assets) ofAsset.emplace(asset.Get(), context->m_refPath);
  const std::string& path = context->m_refPath;
  contexts[path].context = std::move(context);
}

void AssetContextDataBase::Retain(const Ptr<AssetContext>& context, const Ptr<Object>& retainer) {
  if (!context || !retainer) return;
  const Holder holder{retainer->CurrentLife()};
  contexts.at(context->m_refPath).holders.insert(holder);
  held[holder].insert(context->m_refPath);
}

void AssetContextDataBase::Release(const Ptr<AssetContext>& context, const Ptr<Object>& retainer) {
  if (!context || !retainer) return;
  const Holder holder{retainer->CurrentLife()};
  contexts.at(context->m_refPath).holders.erase(holder);
  if (const auto paths = held.find(holder); paths != held.end()) paths->second.erase(context->m_refPath);
}

void AssetContextDataBase::ReleaseRetainer(const Ptr<Object>& retainer) {
  if (!retainer) return;
  const Holder holder{retainer->CurrentLife()};
  const auto paths = held.find(holder);
  if (paths == held.end()) return;
  for (const std::string& path : paths->second)
    if (Entry* entry = contexts.Find(path)) entry->holders.erase(holder);
  held.erase(paths);
}

void AssetContextDataBase::Remove(const std::string& refPath) {
  // This reference outlives the erased entry, because the context must still be ended and its
  // bundle unloaded below.
  const Ref<AssetContext> context = contexts.at(refPath).context;
  for (const Ptr<NamedObject>& asset : context->Assets) ofAsset.erase(asset.Get());
  contexts.erase(refPath);
  context->End();
  context->m_bundle->Unload(true);
}

void AssetContextDataBase::Collect() {
  std::erase_if(held, [](const auto& entry) { return !Object::IsAlive(entry.first.life); });
  for (bool hasReleased = true; hasReleased;) {
    // Paths are gathered first, because Remove erases from the map that is walked here. If the
    // main asset of B is the last holder of A and nobody holds B, round one removes B, round two
    // A, and round three finds nothing and ends the loop.
    std::vector<std::string> unheld;
    for (auto& [path, entry] : contexts) {
      std::erase_if(entry.holders, [](const Holder& holder) { return !Object::IsAlive(holder.life); });
      if (entry.holders.empty()) unheld.push_back(path);
    }
    // What these held through their main assets is free in the next round.
    for (const std::string& path : unheld) Remove(path);
    hasReleased = !unheld.empty();
  }
}

void AssetContextDataBase::ReleaseAll() {
  // The maps are emptied before the first unload, so a lookup made meanwhile finds nothing instead
  // of a context that has ended.
  const auto ended = std::exchange(contexts, {});
  ofAsset.clear();
  held.clear();
  for (const auto& [path, entry] : ended) {
    entry.context->End();
    entry.context->m_bundle->Unload(true);
  }
}

}  // namespace zarn::Moxa::Asset
