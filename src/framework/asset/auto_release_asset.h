#pragma once

#include <string>

#include "framework/asset/asset_manager.h"

namespace zarn::Moxa::Asset {

// An asset that a component loaded, and lets go of when it is destroyed.
class AutoReleaseAsset : public Core::AutoReleasable {
 public:
  explicit AutoReleaseAsset(Ptr<NamedObject> asset) : asset(asset) {}

  const Ptr<NamedObject> asset;

  HIDDEN void Release(Core::DelegatedBehaviour& owner) override { AssetHelper::ReleaseAsset(asset, &owner); }
  int32_t GetHashCodeEx() const override;
  bool Equals(const Core::AutoReleasable& other) const override;
};

// Loading for a component: what it gets stays loaded as long as it lives.
struct DelegatedBehaviourAssetEx {
  using Callback = Delegate<void(Ptr<NamedObject>)>;

  // The path is taken whole; an empty name means the main asset.
  EXTENSION static Ptr<NamedObject> LoadAssetByType(Core::DelegatedBehaviour& bev, const Type* type,
                                                    const std::string& refPath, const std::string& assetName = {});
  // The callback is told of a missing asset too; without an asset manager it isn't called.
  template <class T> static Ptr<T> Load(Core::DelegatedBehaviour& bev, const std::string& refPath,
                                        const std::string& assetName = {},
                                        const Delegate<void(Ptr<T>)>& callback = nullptr) {
    const auto manager = AssetManagerBase::Instance();
    const Ptr<T> asset = manager ? manager->LoadSubAsset<T>(refPath, assetName, &bev, callback) : nullptr;
    bev.TryRegisterAutoReleasable(MakeRef<AutoReleaseAsset>(asset));
    return asset;
  }
  // The callback is told of an asset only.
  template <class T> static Task<Ptr<T>> LoadAsync(Core::DelegatedBehaviour& bev, std::string refPath,
                                                   std::string assetName = {}, Delegate<void(Ptr<T>)> callback = nullptr) {
    const Ref<Core::DelegatedBehaviour> owner(&bev);
    const auto manager = AssetManagerBase::Instance();
    if (!manager) co_return nullptr;
    const Ptr<T> asset =
        co_await manager->LoadSubAssetAsync<T>(std::move(refPath), std::move(assetName), owner, std::move(callback));
    if (owner) owner->TryRegisterAutoReleasable(MakeRef<AutoReleaseAsset>(asset));
    co_return asset;
  }
  EXTENSION static Task<Ptr<NamedObject>> LoadAsync(Core::DelegatedBehaviour& bev, std::string refPath,
                                                    std::string assetName = {}, Callback callback = nullptr) {
    return LoadAsync<NamedObject>(bev, std::move(refPath), std::move(assetName), std::move(callback));
  }
};

}  // namespace zarn::Moxa::Asset
