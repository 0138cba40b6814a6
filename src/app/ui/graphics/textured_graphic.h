#pragma once

#include "engine/ui/graphics/graphic.h"

namespace zarn::Moxa::UI {

// Base of graphics that make a mesh of their own and show a texture on it.
class TexturedGraphic : public Graphic {
 public:
  SAVED PROPERTY Ref<Texture> texture() const { return m_Texture; }
  void SetTexture(Ref<Texture> texture);
  PROPERTY Ref<Texture> mainTexture() const override { return m_Texture ? m_Texture : TextureOf(*this); }

  // What a graphic shows that has no texture: its material's, or else plain white.
  HIDDEN static Ref<Texture> TextureOf(const Graphic& graphic);

 private:
  Ref<Texture> m_Texture;
};

}  // namespace zarn::Moxa::UI
