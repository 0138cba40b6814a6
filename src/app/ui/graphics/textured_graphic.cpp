/*
 * Keeps a texture, whose change marks the whole graphic dirty, and finds a substitute from the
 * material, which may itself be missing or have none.
 */
#include "app/ui/graphics/textured_graphic.h"

namespace zarn::Moxa::UI {

void TexturedGraphic::SetTexture(Ref<Texture> texture) {
  if (texture == m_Texture) return;
  m_Texture = std::move(texture);
  SetAllDirty();
}

Ref<Texture> TexturedGraphic::TextureOf(const Graphic& graphic) {
  const Ref<Material> material = graphic.sharedMaterial();
  Ref<Texture> texture = material ? material->mainTexture() : nullptr;
  return texture ? texture : Ref<Texture>(Texture2D::WhiteTexture());
}

}  // namespace zarn::Moxa::UI
