/*
 * Puts materials on renderers and writes the components' fields into them as shader properties.
 * MaterialUpdater copies its original onto the renderer, and ZarnLit fills in that copy;
 * UnlitObject starts from the manager's UnlitMat instead. Fields changed later reach the material
 * only through another UpdateMat.
 */
#include "app/render/material/material_components.h"

#include "app/render/material/map_resource_manager.h"
#include "engine/scene/game_object.h"

namespace zarn {

void MaterialUpdater::SetOriginalMaterial(Ref<Material> material) {
  m_originalMaterial = std::move(material);
  RefreshMaterial();
}

void MaterialUpdater::RefreshMaterial() {
  const Ptr<zarn::Renderer> renderer = Renderer();
  if (!renderer) return;
  const Ref<Material> present = renderer->sharedMaterial();
  if (!m_originalMaterial) {
    renderer->SetSharedMaterial(nullptr);
  } else if (!present || present->shader != m_originalMaterial->shader) {
    renderer->SetSharedMaterial(MakeRef<Material>(*m_originalMaterial));
  }
  AfterUpdateMaterial();
}

void ZarnLit::Start() {
  // Without an m_renderer this call returns early, as Renderer() is null. That's why
  // RefreshMaterial runs again once the components are found, and before UpdateMat, which needs a
  // material to write to.
  MaterialUpdater::Start();
  if (!gameObject().inLoadedScene()) return;
  if (!m_renderer) m_renderer = gameObject().GetOrAddComponent<MeshRenderer>();
  if (!m_mesh) m_mesh = gameObject().GetOrAddComponent<MeshFilter>();
  RefreshMaterial();
  UpdateMat();
}

void ZarnLit::UpdateMat() {
  const Ref<Material> material = m_renderer && gameObject().inLoadedScene() ? m_renderer->sharedMaterial() : nullptr;
  if (!material) return;
  material->SetFloat("_HighlightThickness", HighlightThickness);
  material->SetTexture("_MainTex", MainTex);
  material->SetTexture("_BrightTex", BrightTex);
}

void ZarnLit::ApplyMesh(Ref<Mesh> mesh) {
  if (m_mesh) m_mesh->sharedMesh = std::move(mesh);
}

void UnlitObject::UpdateMat() {
  if (!m_renderer || !gameObject().inLoadedScene()) return;
  // UnlitMat is copied only for a renderer without a material; one that is there already is
  // written to directly.
  if (const Ref<Material>& unlit = MapResourceManager::Instance()->UnlitMat; unlit && !m_renderer->sharedMaterial()) {
    m_renderer->SetSharedMaterial(MakeRef<Material>(*unlit));
    m_renderer->sharedMaterial()->SetName("Unlit(Instance)");
  }
  const Ref<Material> material = m_renderer->sharedMaterial();
  if (!material) return;
  material->SetColor("_TintColor", TintColor);
  material->SetTexture("_MainTex", Mask);
  material->SetInt("_BlendDst", static_cast<int>(Dst));
  material->SetInt("_BlendSrc", static_cast<int>(Src));
  // The shape writes last, so its values stand where both set the same property.
  if (const Ptr<Light2D::MeshBuilder> shape = GetComponent<Light2D::MeshBuilder>()) shape->UpdateMat(material);
}

}  // namespace zarn
