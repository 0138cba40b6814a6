#pragma once

#include <cstdint>
#include <string>

#include "engine/anim/skeleton/skeleton_data.h"
#include "engine/core/json.h"
#include "engine/gfx/texture.h"
#include "framework/asset/asset_manager.h"

namespace zarn::Moxa::Asset {

// Names an asset and holds it from its first use on. Copies share it; with the last one, or by
// `ReleaseRef`, it is let go.
//
// Authored data gives the asset's path: textures: ["Actor/Hero/body"].
class GUIDReference {
 public:
  uint64_t _guid0 = 0, _guid1 = 0;

  PROPERTY Asset::Guid Guid() const { return {_guid0, _guid1}; }
  PROPERTY bool CheckValid() const { return static_cast<bool>(held->asset); }
  void ReleaseRef();

  HIDDEN void ReadJson(const Json& path);

 protected:
  struct Holder : Object {
    Ptr<NamedObject> asset;
  };
  bool IsMissing() const { return !CheckValid() && Guid() != Asset::Guid(); }

  Ref<Holder> held = MakeRef<Holder>();
};

template <class T> class GUIDReferenceOf : public GUIDReference {
 public:
  PROPERTY const Type* AssetType() const { return &TypeOf<T>(); }
  PROPERTY Ptr<T> Asset() { return Load(); }

  // Null when there is no such asset.
  Ptr<T> Load() {
    if (IsMissing()) held->asset = AssetHelper::LoadAssetByGUID(TypeOf<T>(), Guid(), held);
    return Cast<T>(held->asset);
  }
  Task<Ptr<T>> LoadAsync() {
    const Ref<Holder> holder = held;  // the reference itself may be gone when there is an asset
    if (IsMissing()) {
      const Ptr<NamedObject> loaded = co_await AssetHelper::LoadAssetByGUIDAsync(TypeOf<T>(), Guid(), holder);
      holder->asset = loaded;
    }
    co_return Cast<T>(holder->asset);
  }
};

class SkeletonDataAssetRef : public GUIDReferenceOf<SkeletonData> {};
class Texture2DRef : public GUIDReferenceOf<Texture2D> {};

}  // namespace zarn::Moxa::Asset

namespace zarn::Moxa::Core {

// Base of authored sets whose kind is T itself.
template <class T> class AssetSet : public DataAsset {};

}  // namespace zarn::Moxa::Core
