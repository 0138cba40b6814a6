/*
 * Manages the shadow camera of a light and the shadow state of its material. In OnWillRender a
 * light with shadows enters itself in the current context's list; Shadow later answers through
 * WillRenderShadow, which switches texture and keyword. UpdateLightSource needs m_renderer, so
 * both Start methods of the derived lights set that first.
 */
#include "app/render/light/zarn_shadowed_light.h"

#include "app/render/light/light_source.h"
#include "app/render/pipeline/zarn_render_context.h"
#include "engine/gfx/pipeline_asset.h"
#include "engine/scene/game_object.h"

namespace zarn {

void ZarnShadowedLight::UpdateLightSource() {
  if (!UsesShadow()) {
    if (Source) NamedObject::Destroy(&Source->gameObject());
    Source = nullptr;
    return;
  }
  // An existing source is kept, so repeated calls don't pile up children.
  if (Source || !m_renderer) return;
  const Ptr<GameObject> holder = GameObject::Create("LightSource", &transform());
  Source = holder->AddComponent<LightSource>();
  Source->Init(this);
  const Vector3 place = holder->transform().position();
  // Keeps the light's x and y but puts the camera at a world z of 0: a light at (3, 2, 5) gets it
  // at (3, 2, 0).
  holder->transform().SetPosition({place.x, place.y, 0});
}

void ZarnShadowedLight::OnWillRender() {
  if (!PipelineAsset::CurrentPipeline()) return;  // nobody draws shadows, or forgets the list
  if (UsesShadow()) ZarnRenderContext::Current()->ShadowedLights.push_back({this, m_renderer});
  else WillRenderShadow(false);
}

void ZarnShadowedLight::WillRenderShadow(bool render) {
  // The material is touched just when the state flips, not at every call.
  if (render == wasShadowed) return;
  wasShadowed = render;
  const Ref<Material> material = m_renderer ? m_renderer->sharedMaterial() : nullptr;
  if (!material) return;
  material->SetTexture("_ShadowMap", render && Source ? Ref<Texture>(Source->ShadowMap()) : nullptr);
  if (render) material->EnableKeyword("USE_SHADOW");
  else material->DisableKeyword("USE_SHADOW");
}

void EffectLight::Start() {
  m_renderer = GetComponent<MeshRenderer>();
  UpdateShadow();
}

void EffectLight::UpdateShadow() {
  if (!m_renderer || !gameObject().inLoadedScene()) return;
  UpdateLightSource();
  const Ref<Material> material = m_renderer->sharedMaterial();
  if (UseShadow && Source && material) material->SetTexture("_ShadowMap", Source->ShadowMap());
}

}  // namespace zarn
