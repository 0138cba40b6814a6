/*
 * Fills the materials of stage lights and lets equal lights share them. UpdateMat first settles
 * the shadow camera, then asks TryInstanceMaterial for materials; if these are the light's to
 * fill, LightInfo::UpdateMaterial writes the values and a shareable set is registered under its
 * LightInfo. Lights with a shadow or a MeshBuilder keep materials of their own, since those carry
 * values that LightInfo doesn't compare.
 */
#include "app/render/light/zarn_light.h"

#include "app/render/light/light_source.h"
#include "app/render/light/mesh_builder.h"
#include "app/render/material/map_resource_manager.h"
#include "engine/core/hash.h"
#include "engine/scene/game_object.h"
#include "math/physics/layer_helper.h"

namespace zarn {

// Compares what ends up in the materials. m_enable and LightLayer are left out because they are
// set on each renderer, so lights that differ in them can still share.
bool LightInfo::operator==(const LightInfo& o) const {
  return Mask == o.Mask && TextureMask == o.TextureMask && HighlightColor == o.HighlightColor &&
         BrightColor == o.BrightColor && AmbientColor == o.AmbientColor && VolumeColor == o.VolumeColor &&
         HightlightThickness == o.HightlightThickness && offset.x == o.offset.x && offset.y == o.offset.y &&
         Luminosity == o.Luminosity && Emission == o.Emission;
}

// Uses fewer fields than the comparison: lights that differ just in HightlightThickness get the
// same hash, and operator== tells them apart. A field added here must also be compared there, or
// equal lights could hash differently.
size_t LightInfo::Hash::operator()(const LightInfo& light) const {
  size_t hash = std::hash<const void*>()(light.Mask.Get()) ^ std::hash<const void*>()(light.TextureMask.Get());
  for (const float number :
       {light.HighlightColor.r, light.HighlightColor.g, light.BrightColor.r, light.BrightColor.g, light.AmbientColor.r,
        light.AmbientColor.g, light.VolumeColor.r, light.offset.x, light.offset.y, light.Luminosity, light.Emission}) {
    hash = MixHash(hash ^ std::hash<float>()(number));
  }
  return hash;
}

void LightInfo::UpdateMaterial(List<Ref<Material>>& materials, Renderer& renderer, int32_t order) const {
  // The texture of the Mask sprite wins over TextureMask.
  const Ref<Texture> mask = Mask && Mask->texture ? Ref<Texture>(Mask->texture) : TextureMask;
  if (m_enable && !materials.empty() && materials[0]) {
    Material& light = *materials[0];
    light.SetVector("_Pos", {offset.x, offset.y, 0, 0});
    light.SetTexture("_MainTex", mask);
    light.SetColor("_HighlightColor", HighlightColor);
    light.SetColor("_BrightColor", BrightColor);
    light.SetColor("_AmbientColor", AmbientColor);
    light.SetFloat("_Emission", Emission);
    light.SetFloat("_Luminosity", Luminosity);
    light.SetFloat("_HighlightThickness", HightlightThickness);
    renderer.renderingLayerMask = LightLayer | 1;
  }
  if (m_enable && materials.size() > 1) {
    Ref<Material>& volume = materials[1];
    const Ref<Material>& unlit = MapResourceManager::Instance()->UnlitMat;
    // A volume colour without alpha empties the second slot. Otherwise the copy of UnlitMat is
    // made once and then reused.
    if (VolumeColor.a <= 0) {
      volume = nullptr;
    } else if (!volume && unlit) {
      volume = MakeRef<Material>(*unlit);
      volume->SetName("Unlit(Instance)");
    }
    if (volume) {
      volume->SetColor("_TintColor", VolumeColor);
      volume->SetTexture("_MainTex", mask);
    }
  }
  renderer.SetEnabled(m_enable);
  renderer.sortingOrder = order;
}

void ZarnLight::Start() {
  gameObject().layer = static_cast<int>(LayerHelper::ObjectLayer::ZarnLight);
  const Ptr<MeshRenderer> own = gameObject().GetOrAddComponent<MeshRenderer>();
  // Materials already on the renderer would pass for this light's own in TryInstanceMaterial, and
  // would be written to.
  own->sharedMaterials.clear();
  m_renderer = own;
  UpdateMat();
}

void ZarnLight::UpdateMat() {
  if (!m_renderer) return;
  UpdateLightSource();
  List<Ref<Material>> materials;
  if (TryInstanceMaterial(materials)) {
    if (Source && !materials.empty()) materials[0]->SetTexture("_ShadowMap", Source->ShadowMap());
    Light.UpdateMaterial(materials, *m_renderer, m_order);
    // Only now they look like this light.
    if (isSharing && Light.m_enable) MapResourceManager::Instance()->AddSharedZarnLightMat(Light, materials);
  }
  // Repeated here for a light that took shared materials, as UpdateMaterial didn't run for it.
  m_renderer->SetEnabled(Light.m_enable);
  m_renderer->sortingOrder = m_order;
  m_renderer->renderingLayerMask = Light.LightLayer | 1;
  m_renderer->sharedMaterials = std::move(materials);
  // New materials don't know the shape yet.
  if (const Ptr<Light2D::MeshBuilder> shape = GetComponent<Light2D::MeshBuilder>()) {
    for (const Ref<Material>& material : m_renderer->sharedMaterials) shape->UpdateMat(material);
  }
}

bool ZarnLight::TryInstanceMaterial(List<Ref<Material>>& materials) {
  const Ptr<MapResourceManager> resources = MapResourceManager::Instance();
  // Must be read before isSharing changes, as it asks about the state until now. A light that has
  // shared so far must not write into those materials, so it gets new copies; one that had its own
  // keeps them.
  const bool hadOwn = !isSharing && m_renderer->sharedMaterial();
  isSharing = !Light.UseShadow && !GetComponent<Light2D::MeshBuilder>();
  if (const auto* shared = isSharing ? resources->TryGetSharedZarnLightMat(Light) : nullptr) {
    materials = *shared;
    return false;
  }
  if (hadOwn) {
    materials = m_renderer->sharedMaterials;
  } else if (resources->LightMapMat) {
    materials = {MakeRef<Material>(*resources->LightMapMat), nullptr};
    materials[0]->SetName("LightMap(Instance)");
  }
  return true;
}

}  // namespace zarn
