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
  bev.TryRegisterAutoReleasable(MakeRef<AutoReleaseAsset>(asset));
  return asset;
}

Task<Ptr<NamedObject>> DelegatedBehaviourAssetEx::LoadAsync(Core::DelegatedBehaviour& bev, std::string refPath,
                                                            std::string assetName, Callback callback) {
  return LoadAsync(TypeOf<NamedObject>(), bev, std::move(refPath), std::move(assetName), std::move(callback));
}

Task<Ptr<NamedObject>> DelegatedBehaviourAssetEx::LoadAsync(const Type& type, Core::DelegatedBehaviour& bev, std::string refPath,
                                                            std::string assetName, Callback callback) {
  const Ref<Core::DelegatedBehaviour> owner(&bev);
  const auto manager = AssetManagerBase::Instance();
  if (!manager) co_return nullptr;
  const Ptr<NamedObject> asset = co_await manager->LoadSubAssetAsync(&type, std::move(refPath), std::move(assetName), owner);
  if (!owner) co_return nullptr;
  if (asset) callback(asset);
  owner->TryRegisterAutoReleasable(MakeRef<AutoReleaseAsset>(asset));
  co_return asset;
}

}  // namespace zarn::Moxa::Asset
