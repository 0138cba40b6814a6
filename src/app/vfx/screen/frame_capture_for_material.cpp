/*
 * Takes a screenshot on Restart and sets it on those listed materials that have the named texture
 * property; Stop sets that texture to null and drops the picture.
 */
#include "app/vfx/screen/frame_capture_for_material.h"

#include "engine/gfx/graphics.h"
#include "framework/utility/runtime_utility.h"

namespace zarn::Moxa::VFX {

void FrameCaptureForMaterial::Restart(Ptr<IEffectContext>) {
  if (m_materials.empty() || Graphics::Current() == nullptr) return;
  Utility::RuntimeUtilitly::SreenShotParam param;
  param.stack = m_stack;
  m_renderTexture = Utility::RuntimeUtilitly::TakeScreenShot(param);
  Show(m_renderTexture);
}

void FrameCaptureForMaterial::Show(const Ref<Texture>& picture) const {
  for (const Ref<Material>& material : m_materials) {
    if (material && material->HasProperty(m_mainTexPropName)) material->SetTexture(m_mainTexPropName, picture);
  }
}

void FrameCaptureForMaterial::Stop() {
  // Without a captured picture the materials are left alone, so a second Stop doesn't touch their
  // textures.
  if (!m_renderTexture) return;
  Show(nullptr);
  m_renderTexture = nullptr;
}

}  // namespace zarn::Moxa::VFX
