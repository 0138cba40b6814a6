/*
 * Creates the two halves of a stage and hands out materials shared by equal looks.
 * UnlitMaterialCache leads from a look to its material and count, and lookOfMaterial leads from a
 * material's id back to the look; both must change together, or ModifyUnlitMaterialImpl can't find
 * the entry of a material. Light materials are kept apart, in lists by LightInfo.
 */
#include "app/render/material/map_resource_manager.h"

#include "engine/core/access.h"
#include "engine/core/format.h"
#include "engine/core/hash.h"
#include "framework/asset/asset_manager.h"

namespace zarn {

std::pair<Ptr<GameObject>, Ptr<GameObject>> MapResourceManager::InstanciateLevel(const std::string& level) {
  // A stage in the retainer is copied from there; only others go through the asset paths.
  if (const auto* held = Retainer ? Retainer->StageDict.Find(level) : nullptr) {
    return {GameObject::Instantiate(held->first), GameObject::Instantiate(held->second)};
  }
  const Ptr<GameObject> model = Moxa::Asset::AssetHelper::InstantiatePrefab("GamePlay/Map/Scenes/" + level);
  return {model, Moxa::Asset::AssetHelper::InstantiatePrefab("GamePlay/Map/SceneLogics/" + level)};
}

// The type of the shape is left out, so looks that differ only there share a hash and are told
// apart by ==. Whatever is added here must be part of that comparison, since equal looks need
// equal hashes.
size_t MapResourceManager::Look::Hash::operator()(const Look& look) const {
  size_t hash = std::hash<const void*>()(look.mask.Get());
  for (const float number : {look.tint.r, look.tint.g, look.tint.b, look.tint.a, look.shape.values.x}) {
    hash = MixHash(hash ^ std::hash<float>()(number));
  }
  return hash;
}

Ref<Material> MapResourceManager::GetSharedUnlitMat(Ref<Texture> mask, Color tint, const Shape& shape) {
  if (!UnlitMat) return nullptr;
  const Look look{mask, tint, shape};
  // A look that isn't there yet gets an empty entry, which the null check below recognises as new.
  // The material is a copy, so UnlitMat itself keeps its values.
  MaterialRef& shared = UnlitMaterialCache[look];
  if (!shared.Material) {
    shared.Material = MakeRef<zarn::Material>(*UnlitMat);
    shared.Material->SetName(Format("Unlit({0})", _unlitId++));
    UpdateMaterial(shared.Material, tint, mask, shape.type);
    lookOfMaterial[shared.Material->InstanceId()] = look;
  }
  ++shared.RefCount;
  return shared.Material;
}

Ref<Material> MapResourceManager::GetSharedUnlitMat(Ref<Texture> mask, Color tint, Ptr<Component> component) {
  return Instance()->GetSharedUnlitMat(mask, tint, Light2D::MeshBuilder::GetShapeType(component.Get()));
}

void MapResourceManager::ModifyUnlitMaterial(Ref<Material>& material, Ref<Texture> mask, Color tint,
                                             Ptr<Component> component) {
  Instance()->ModifyUnlitMaterialImpl(material, {mask, tint, Light2D::MeshBuilder::GetShapeType(component.Get())});
}

void MapResourceManager::ModifyUnlitMaterialImpl(Ref<Material>& material, const Look& look) {
  const Look* present = material ? Find(lookOfMaterial, material->InstanceId()) : nullptr;
  const auto known = present != nullptr ? UnlitMaterialCache.find(*present) : UnlitMaterialCache.end();
  // The material is changed in place only if the cache holds this very one under its look and it
  // was handed out once. After two requests RefCount is 2, and the caller gets a material for the
  // new look while the other user's stays as it was.
  if (known == UnlitMaterialCache.end() || known->second.Material != material || known->second.RefCount != 1) {
    material = GetSharedUnlitMat(look.mask, look.tint, look.shape);
    return;
  }
  // The entry is copied first because erase destroys it. It has to move to the new key, or a later
  // request for the old look would get a material that no longer looks so.
  const MaterialRef own = known->second;
  UnlitMaterialCache.erase(known);
  UnlitMaterialCache[look] = own;
  lookOfMaterial[material->InstanceId()] = look;
  UpdateMaterial(material, look.tint, look.mask, look.shape.type);
}

void MapResourceManager::UpdateMaterial(Ref<Material> material, Color tint, Ref<Texture> mask,
                                        Light2D::MeshBuilder::ShapeType shape) {
  if (!material) return;
  material->SetColor("_TintColor", tint);
  material->SetTexture("_MainTex", mask);
  material->SetInt("_ShapeType", static_cast<int>(shape));
}

const List<Ref<Material>>* MapResourceManager::TryGetSharedZarnLightMat(const LightInfo& light) const {
  // The pointer leads into the map: adding other lights leaves it valid, while storing a list for
  // the same light again changes what it shows.
  const auto found = _sharedZarnLightMaterial.find(light);
  return found != _sharedZarnLightMaterial.end() ? &found->second : nullptr;
}

void MapResourceManager::AddSharedZarnLightMat(const LightInfo& light, List<Ref<Material>> materials) {
  _sharedZarnLightMaterial[light] = std::move(materials);
}

}  // namespace zarn
