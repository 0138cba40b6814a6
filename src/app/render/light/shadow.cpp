/*
 * Renders shadow maps for the lights listed in the current ZarnRenderContext. DrawShadow walks the
 * list and RenderShadow records one light's casters into the shared command buffer, which is
 * executed once at the end. Each light with a source is told whether it got a shadow, so that its
 * material matches.
 */
#include "app/render/light/shadow.h"

#include "app/render/light/light_source.h"
#include "app/render/light/shadow_caster.h"
#include "app/render/light/zarn_shadowed_light.h"
#include "app/render/pipeline/command_buffer_extensions.h"
#include "app/render/pipeline/shader_id.h"

namespace zarn {

void Shadow::DrawShadow(RenderContext& context) {
  int drawn = 0;
  for (const ShadowedLight& light : ZarnRenderContext::Current()->ShadowedLights) {
    if (!light.Light) continue;
    // RenderShadow returns false for a light without casters, so such a light uses up none of the
    // places.
    if (Enable && drawn < MaxShadowedLightCount) drawn += RenderShadow(light);
    else light.Light->WillRenderShadow(false);
  }
  if (drawn > 0) CommandBufferExtensions::Execute(_cmd, context);
}

bool Shadow::RenderShadow(const ShadowedLight& light) {
  const Ptr<LightSource> source = light.Light->Source;
  if (!source) return false;
  _needRender.clear();
  source->Cull(ShadowCaster::AllRenderers(), _needRender);
  if (!_needRender.empty()) {
    // The global matrix below is overwritten by the next light, so the light's own renderer keeps
    // a copy.
    if (light.Renderer)
      light.Renderer->Properties().SetMatrix(ShaderID::ShadowVP, source->GetVPMatrix());  // to find its own
    _cmd.SetGlobal(ShaderID::ShadowVP, source->GetVPMatrix());
    _cmd.SetGlobal(ShaderID::PreTransform, source->GetPreTransform());
    _cmd.SetTarget(source->ShadowMap(), LoadAction::DontCare);
    _cmd.Clear(false, true, Color::Black());
    for (const Ptr<Renderer>& caster : _needRender) {
      if (const Ref<Material> material = caster->sharedMaterial()) _cmd.DrawRenderer(caster, material, 0, 1);
    }
  }
  light.Light->WillRenderShadow(!_needRender.empty());
  return !_needRender.empty();
}

}  // namespace zarn
