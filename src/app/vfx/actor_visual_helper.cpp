#include "app/vfx/actor_visual_helper.h"

namespace zarn {

void ActorVisualHelper::OnPostProcessEffect(Ptr<Moxa::VFX::VFXEffectHub>, LayerInfo, int32_t, float) {}
void ActorVisualHelper::UpdateRenderOrderImpl(Ptr<Moxa::VFX::VFXEffectHub>, Ptr<VFXEffectExtension>, LayerInfo) {}

}  // namespace zarn
