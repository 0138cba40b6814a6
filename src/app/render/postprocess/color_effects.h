/*
 * Declares effects that recolour a picture. Grayscale and Tint only draw by themselves, Vignette
 * only within the shared pass, and ColorControl can do both. In the shared pass Prepare decides
 * whether an effect takes part, UpdateProperties then sets its values, and CleanUp undoes what
 * would otherwise stay behind in the material.
 */
#pragma once

#include "app/render/postprocess/post_process_base.h"

namespace zarn {

// The player's own settings of the picture; 50 changes nothing.
class ColorControl : public PostProcessBase, public IUberPostProcessComponent {
 public:
  float Brightness = 50, Saturation = 50, Contrast = 50, Gamma = 50;

  PROPERTY bool NeedRender() const;

  HIDDEN bool DoRender(RenderTarget source, RenderTarget destination, int width, int height) override;
  HIDDEN bool Prepare(RenderTarget, int, int) override { return NeedRender(); }
  HIDDEN void UpdateProperties(zarn::Material& material) override;
  // The values may stay in the material, as the keyword is what turns this part on and off.
  HIDDEN void CleanUp(zarn::Material&) override {}
  HIDDEN std::string_view Keyword() const override { return "_COLOR_CONTROL"; }
};

class Grayscale : public PostProcessBase {
 public:
  float grayLerp = 1;
  bool grayByAlpha = false;

  HIDDEN bool DoRender(RenderTarget source, RenderTarget destination, int width, int height) override;
};

class Tint : public PostProcessBase {
 public:
  Color tintColor{1, 1, 1, 1};
  Color addColor{0, 0, 0, 0};

  HIDDEN bool DoRender(RenderTarget source, RenderTarget destination, int width, int height) override;
};

// Darkens towards the edges. Only together with others.
class Vignette : public PostProcessBase, public IUberPostProcessComponent {
 public:
  float Intensity = 0;
  // Written with its namespace because the member hides the type's name inside this class.
  zarn::Color Color;
  Vector2 CenterOffset;
  Vector2 CenterScale{1, 1};
  float Smoothness = 0;
  bool Roundness = false;

  // False tells a layered stack that the target is untouched, so it carries on with the picture it
  // had.
  HIDDEN bool DoRender(RenderTarget, RenderTarget, int, int) override { return false; }
  HIDDEN bool Prepare(RenderTarget, int, int) override { return Intensity > 0; }
  HIDDEN void UpdateProperties(zarn::Material& material) override;
  HIDDEN void CleanUp(zarn::Material& material) override;
  HIDDEN std::string_view Keyword() const override { return {}; }
};

}  // namespace zarn
