/*
 * Puts skin colours and a set of four textures on a material, and loads textures by name from one
 * asset folder, at once or as a task. Both loaders first release what the retainer has held and
 * then load with that same retainer, so one retainer serves one set of textures at a time.
 */
#include "app/battle/actor/view/skeleton_look.h"

#include "app/battle/actor/actor_resource_manager.h"
#include "engine/gfx/material.h"
#include "engine/gfx/texture.h"
#include "framework/asset/asset_manager.h"

namespace zarn {

using Moxa::Asset::AssetHelper;

void SkeletonLook::SetSkinColor(Ptr<Material> material, const std::string& property, int32_t colorId) {
  const Ptr<AvatarSkinColors::General> skin = ActorResourceManager::GetAvatarSkinColor(colorId);
  if (!material || !skin) return;
  material->SetColor(property, skin->color);
  // Such a property has a blend mode beside its colour: "_SkinHair" also sets the float
  // "_SkinHairMode".
  if (property.starts_with("_Skin")) material->SetFloat(property + "Mode", static_cast<float>(skin->blendMode));
}

void SkeletonLook::SetTextures(Ptr<Material> material, Ptr<Texture> main, Ptr<Texture> extra, Ptr<Texture> extra2,
                               Ptr<Texture> extra3) {
  if (!material) return;
  material->SetMainTexture(Ref<Texture>(main));
  material->SetTexture("_Extra", Ref<Texture>(extra));
  material->SetTexture("_Extra2", Ref<Texture>(extra2));
  material->SetTexture("_Extra3", Ref<Texture>(extra3));
}

List<Ptr<Texture>> SkeletonLook::LoadTextures(const List<std::string>& names, Ptr<Object> retainer) {
  AssetHelper::ReleaseRetainer(retainer);
  List<Ptr<Texture>> textures;
  for (const std::string& name : names) textures.push_back(AssetHelper::LoadAsset<Texture>(skeldaPath + name, retainer));
  return textures;
}

Task<List<Ptr<Texture>>> SkeletonLook::LoadTexturesAsync(List<std::string> names, Ref<Object> retainer, Ptr<Object> owner) {
  AssetHelper::ReleaseRetainer(retainer);
  List<Ptr<Texture>> textures;
  for (const std::string& name : names) {
    textures.push_back(co_await AssetHelper::LoadAssetAsync<Texture>(skeldaPath + name, retainer));
    // The owner may go away while a load is awaited, so it is tested after each one. The retainer
    // comes as a Ref and is still there to be released.
    if (owner) continue;
    AssetHelper::ReleaseRetainer(retainer);
    break;
  }
  co_return textures;
}

}  // namespace zarn
