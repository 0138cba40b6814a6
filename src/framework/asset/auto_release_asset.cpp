/*
 * Loads an asset for a component and registers a holder with it that releases the asset later, in
 * the component's name. Holders of the same asset are equal and have the same hash, so they can be
 * recognized as duplicates.
 */
#include "framework/asset/auto_release_asset.h"

namespace zarn::Moxa::Asset {

int32_t AutoReleaseAsset::GetHashCodeEx() const { return (asset ? asset->InstanceId() : 0) - 1225961901; }

bool AutoReleaseAsset::Equals(const Core::AutoReleasable& other) const {
  const auto* same = dynamic_cast<const AutoReleaseAsset*>(&other);
  return same != nullptr && same->asset == asset;
}

Ptr<NamedObject> DelegatedBehaviourAssetEx::LoadAssetByType(Core::DelegatedBehaviour& bev, const Type* type,
                                                            const std::string& refPath, const std::string& assetName) {
  const auto manager = AssetManagerBase::Instance();
  const Ptr<NamedObject> asset = manager ? manager->LoadSubAsset(type, refPath, assetName, &bev) : nullptr;
  // Registered even when nothing was loaded; the holder then has a null asset, which the hash
  // counts as 0.
  bev.TryRegisterAutoReleasable(MakeRef<AutoReleaseAsset>(asset));
  return asset;
}

}  // namespace zarn::Moxa::Asset
