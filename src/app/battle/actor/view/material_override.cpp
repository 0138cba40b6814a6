/*
 * Finds colour sets by id, for actors and bullets also by skin, and writes them into a material.
 * The configured lists are copied into a map at the first lookup, and later lookups read only that
 * map, so changes to the lists after that are not seen. Where two entries share a key, the first
 * stays and the other is logged.
 */
#include "app/battle/actor/view/material_override.h"

#include "engine/core/format.h"
#include "engine/gfx/material.h"
#include "engine/gfx/texture.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

using Moxa::Asset::AssetHelper;
using Moxa::Debug::LogTool;

void MaterialColors::Apply(Ptr<Material> material, Ptr<Object> textureRetainer) {
  FSP_TRACK(59);
  // Lets go of the textures an earlier call loaded under this retainer, before new ones are loaded
  // under it. After the loads it would drop those as well.
  if (textureRetainer) AssetHelper::ReleaseRetainer(textureRetainer);
  material->SetColor("_Emission", Emission);
  material->SetColor("_EmissionX", EmissionX);
  material->SetColor("_EmissionY", EmissionY);
  material->SetColor("_EmissionZ", EmissionZ);
  material->SetColor("_EmissionA", EmissionA);
  material->SetFloat("_AmbientScale", AmbientScale);
  material->SetFloat("_EmissionIntensity", EmissionIntensity);
  if (TextureOverrides.empty()) return;
  // A null retainer will do as long as there are no textures to replace. Otherwise the colours
  // above are already set, and only the textures are left out.
  if (!textureRetainer) {
    return LogTool::LogError(
        "Asset", "目前角色不允许使用贴图覆盖，请检查配置。 null texture retainer is not allowed for material override.");
  }
  for (const TextureOverride& change : TextureOverrides) {
    const Ptr<NamedObject> texture =
        AssetHelper::LoadAssetByGUID(TypeOf<Texture2D>(), change.TexRef.Guid(), textureRetainer);
    material->SetTexture(change.PropertyName, Ref<Texture>(Cast<Texture>(texture)));
  }
}

void ActorMaterialOverride::FillCache() const {
  if (!cache.empty() || _configs.empty()) return;
  // Actors come first, so where an actor and a bullet share id and skin, the actor's colours stay.
  for (const List<ColorConfig>* configs : {&_configs, &_bulletConfigs}) {
    for (const ColorConfig& config : *configs) {
      for (const Ref<MaterialColors>& entry : config.Entries) {
        if (cache.try_emplace({config.key.Id, entry->Skin}, entry).second) continue;
        LogTool::LogError("Asset",
                          Format("ActorMaterialOverride General 有重复配置, ID:{0} skin:{1}", config.key.Id, entry->Skin));
      }
    }
  }
}

bool ActorMaterialOverride::TryGetOverride(int32_t id, const std::string& skin, Ptr<MaterialColors>& colors) const {
  FSP_TRACK(63, id);
  FillCache();
  auto found = cache.find({id, skin});
  // A skin without colours of its own gets the general ones of the id. If those are missing too,
  // colors becomes null and the result is false.
  if (found == cache.end()) found = cache.find({id, ""});
  colors = found == cache.end() ? nullptr : Ptr<MaterialColors>(found->second);
  return static_cast<bool>(colors);
}

bool ActorMaterialOverride::TryGetOverride(int32_t id, bool skeletal, Ptr<MaterialColors>& colors) const {
  FSP_TRACK(64, id, skeletal);
  return TryGetOverride(id, std::string(), colors);
}

bool AvatarSkinColors::TryGetOverride(int32_t id, Ptr<General>& general) const {
  FSP_TRACK(70, id);
  if (cache.empty()) {
    for (const Ref<General>& entry : _generalConfigs) {
      // try_emplace leaves an existing entry alone, so the first config of an id wins.
      if (cache.try_emplace(entry->Id, entry).second) continue;
      LogTool::LogError("Asset", Format("AvatarSkinColors General 有重复配置, ID:{0}", entry->Id));
    }
  }
  const auto found = cache.find(id);
  general = found == cache.end() ? nullptr : Ptr<General>(found->second);
  return static_cast<bool>(general);
}

}  // namespace zarn
