#pragma once

#include "app/render/postprocess/post_process_stack.h"
#include "app/vfx/vfx_effect_base.h"

namespace zarn::Moxa::VFX {

// Puts the next picture of the game on materials, so that an effect can show it broken or bent.
class FrameCaptureForMaterial : public VFXEffectLite {
 public:
  Ptr<PostProcessStack> m_stack;  // which it goes through
  List<Ref<Material>> m_materials;
  std::string m_mainTexPropName = "_MainTex";

  void Restart(Ptr<IEffectContext> context) override;
  void Stop() override;
  void Kill() override { Stop(); }

 private:
  void Show(const Ref<Texture>& picture) const;

  Ref<RenderTexture> m_renderTexture;
};

}  // namespace zarn::Moxa::VFX
