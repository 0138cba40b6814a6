#include "app/render/light/shadow.h"

#include "app/render/light/light_source.h"
#include "app/render/light/shadow_caster.h"
#include "app/render/light/zarn_shadowed_light.h"

namespace zarn {

List<ShadowedLight>& Shadow::Pending() {
  static List<ShadowedLight> lights;
  return lights;
}

void Shadow::DrawShadow(const List<ShadowedLight>& lights, RenderContext& context) {
  int drawn = 0;
  for (const ShadowedLight& light : lights) {
    if (!light.Light) continue;
    if (Enable && drawn < MaxShadowedLightCount) drawn += RenderShadow(light);
    else light.Light->WillRenderShadow(false);
  }
  if (drawn > 0) context.Execute(_cmd);
  _cmd.Reset();
}

bool Shadow::RenderShadow(const ShadowedLight& light) {
  const Ptr<LightSource> source = light.Light->Source;
  if (!source) return false;
  _needRender.clear();
  source->Cull(ShadowCaster::AllRenderers(), _needRender);
  if (!_needRender.empty()) {
    static const PropertyId viewProjection = PropertyToID("_ShadowVP"), preTransform = PropertyToID("_PreTransform");
    if (light.Renderer) light.Renderer->Properties().SetMatrix(viewProjection, source->GetVPMatrix());  // to find its own
    _cmd.SetGlobal(viewProjection, source->GetVPMatrix());
    _cmd.SetGlobal(preTransform, source->GetPreTransform());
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
