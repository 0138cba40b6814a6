#pragma once

#include "engine/gfx/renderer.h"

namespace zarn {

class LightSource;

// Base of the lights that may throw shadows.
class ZarnShadowedLight : public Component {
 public:
  Ptr<LightSource> Source;  // its shadow camera, on a child; made when it needs one

  PROPERTY Ptr<zarn::Renderer> Renderer() const { return m_renderer; }
  // Makes the shadow camera, or destroys it, as the light wants.
  void UpdateLightSource();
  HIDDEN void WillRenderShadow(bool render);
  HIDDEN virtual bool UsesShadow() const { return false; }
  HIDDEN void OnWillRender() override;

 protected:
  Ptr<MeshRenderer> m_renderer;

 private:
  bool wasShadowed = false;
};

// A light of an effect: its material is the effect's own.
class EffectLight : public ZarnShadowedLight {
 public:
  bool UseShadow = true;

  void UpdateShadow();
  HIDDEN bool UsesShadow() const override { return UseShadow; }
  HIDDEN void Start() override;
};

}  // namespace zarn
