/*
 * Places a played effect in the scene and in the drawing order. The post-processing step first
 * hangs a full-screen effect on the shared root, then passes any effect on to the step that sets
 * its sorting layer and order. That order is the caller's own, one off the caller's, or the next
 * value of a shared counter, which grows until it is reset.
 */
#include "app/vfx/actor_visual_helper.h"

#include "app/vfx/vfx_effect_hub.h"

namespace zarn {

using Moxa::VFX::VFXEffectHub;

void ActorVisualHelper::OnPostProcessEffect(Ptr<VFXEffectHub> hub, LayerInfo layer, int32_t face, float) {
  const auto extension = hub->GetComponent<VFXEffectExtension>();
  if (extension && extension->ScreenSpace && FullScreenEffectRoot) {
    Transform& place = hub->transform();
    place.SetParent(FullScreenEffectRoot, false);
    place.SetLocalPosition({});
    place.SetLocalRotation({});
    using Direction = VFXEffectExtension::ScreenSpaceDirOption;
    const bool isMirrored = extension->ScreenSpaceDir == Direction::Face && face < 0;
    // InvFace keeps the scale the effect already has; the other directions set it anew, so a
    // mirroring left from an earlier play doesn't stay.
    if (extension->ScreenSpaceDir != Direction::InvFace) place.SetLocalScale({isMirrored ? -1.0f : 1.0f, 1, 1});
  }
  UpdateRenderOrderImpl(hub, extension, layer);
}

void ActorVisualHelper::UpdateRenderOrderImpl(Ptr<VFXEffectHub> hub, Ptr<VFXEffectExtension> extension, LayerInfo layer) {
  using Option = VFXEffectExtension::Option;
  auto sortingLayer = static_cast<int32_t>(layer.sortingLayer);
  int32_t order = layer.orderInLayer;
  if (layer.AutoOrder) {
    if (extension && (extension->m_option == Option::AfterTargetActor || extension->m_option == Option::BeforeTargetActor)) {
      // With order 20 the effect gets 21 or 19 in the caller's layer, and the counter isn't
      // touched.
      hub->SetSortingLayer(sortingLayer, extension->m_option == Option::AfterTargetActor ? order + 1 : order - 1);
      return;
    }
    // The option replaces the caller's layer, even where it maps to Default.
    if (extension) sortingLayer = GetSortinglayer(extension->m_option);
    order = ++mEffectOrder;
  }
  hub->SetSortingLayer(sortingLayer, order);
}

int32_t ActorVisualHelper::GetSortinglayer(VFXEffectExtension::Option option) {
  using Option = VFXEffectExtension::Option;
  using Layer = LayerHelper::ESortingLayer;
  const auto layerOf = [&] {
    switch (option) {
      case Option::MidEffectBack: return Layer::MidEffectBack;
      case Option::MidEffectFront: return Layer::MidEffectFront;
      case Option::NearEffectFront: return Layer::NearEffectFront;
      case Option::FarFullScreenEffect: return Layer::FarFullScreenEffect;
      case Option::NearFullScreenEffect: return Layer::NearFullScreenEffect;
      case Option::FarScene: return Layer::FarScene;
      default: return Layer::Default;
    }
  };
  return static_cast<int32_t>(layerOf());
}

}  // namespace zarn
