#pragma once

#include "app/render/material/vfx_effect_extension.h"
#include "app/vfx/layer_info.h"

namespace zarn {

namespace Moxa::VFX {
class VFXEffectHub;
}

// Gives each effect its place among what is drawn, and hangs those of the whole screen on the camera.
struct ActorVisualHelper {
  static constexpr float EFFECT_OFF_Z = 0.1f, EFFECT_OFF_Y = 0;
  static inline int32_t mEffectOrder = 0;  // of the last effect that was ordered by itself
  HIDDEN static inline Ptr<Transform> FullScreenEffectRoot;  // the battle's camera writes it

  static void ResetEffectOrder() { mEffectOrder = 0; }
  // The effect manager calls it for each effect while the program runs.
  static void OnPostProcessEffect(Ptr<Moxa::VFX::VFXEffectHub> hub, LayerInfo layer, int32_t face, float rotate);
  static void UpdateRenderOrderImpl(Ptr<Moxa::VFX::VFXEffectHub> hub, Ptr<VFXEffectExtension> extension, LayerInfo layer);
  static int32_t GetSortinglayer(VFXEffectExtension::Option option);  // an id
};

}  // namespace zarn
