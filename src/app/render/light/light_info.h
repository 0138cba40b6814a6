#pragma once

#include "engine/gfx/renderer.h"
#include "engine/gfx/sprite.h"

namespace zarn {

// What a light looks like. Lights that are equal in this share their materials.
struct LightInfo {
  bool m_enable = false;
  Ref<Sprite> Mask;          // its picture
  Ref<Texture> TextureMask;  // the same, when there is no sprite
  Color HighlightColor{0, 0, 0, 1};
  float HightlightThickness = 1;
  Color BrightColor{0, 0, 0, 1};
  Color AmbientColor{1, 1, 1, 1};
  Color VolumeColor{1, 1, 1, 0};  // of the light as it is seen itself; with an alpha of 0 it isn't
  Vector2 offset;                 // of where it shines from
  float Luminosity = 0.5f;
  float Emission = 0;
  uint32_t LightLayer = 0;  // what it lights: bits of the renderer's mask
  bool UseShadow = false;

  PROPERTY bool Enable() const { return m_enable; }
  void SetEnable(bool enable) { m_enable = enable; }

  // The first material lights, the second one shows the light. An empty place means there is none.
  void UpdateMaterial(List<Ref<Material>>& materials, zarn::Renderer& renderer, int32_t order) const;

  // Not whether it is on, what it lights, nor its shadow.
  bool operator==(const LightInfo& other) const;
  struct HIDDEN Hash {
    size_t operator()(const LightInfo& light) const;
  };
};

}  // namespace zarn
