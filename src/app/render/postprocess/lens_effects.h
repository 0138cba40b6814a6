/*
 * Declares effects that bend, split, coarsen or smooth a picture, with their settings as public
 * fields. A layered stack calls DoRender on each by itself. Two of them can also join the shared
 * pass: their Prepare says whether they take part, and their keyword turns on their piece of the
 * shader. Pixelate has no drawing of its own and works in the shared pass alone.
 */
#pragma once

#include "app/render/postprocess/post_process_base.h"

namespace zarn {

// Colours part towards the edges.
class ChromaticAberration : public PostProcessBase, public IUberPostProcessComponent {
 public:
  float Intensity = 0;
  Vector2 CenterOffset;
  Vector2 CenterScale{1, 1};
  float Smoothness = 0;
  float VerticalStrength = 1;
  float PvpMode = 0;

  HIDDEN bool DoRender(RenderTarget source, RenderTarget destination, int width, int height) override;
  HIDDEN bool Prepare(RenderTarget, int, int) override { return Intensity > 0; }
  HIDDEN void UpdateProperties(zarn::Material& material) override;
  HIDDEN void CleanUp(zarn::Material&) override {}
  HIDDEN std::string_view Keyword() const override { return "_CHROMATIC_ABERRATION"; }
};

class LensDistortion : public PostProcessBase {
 public:
  float Distortion = 0;
  float DisScale = 0.2f;

  HIDDEN bool DoRender(RenderTarget source, RenderTarget destination, int width, int height) override;
};

// Large pixels, together with others only.
class Pixelate : public PostProcessBase, public IUberPostProcessComponent {
 public:
  float PixelateSize = 1;  // up to 100

  PROPERTY bool NeedRender() const;

  HIDDEN bool DoRender(RenderTarget source, RenderTarget destination, int width, int height) override;
  HIDDEN bool Prepare(RenderTarget source, int width, int height) override;
  HIDDEN void UpdateProperties(zarn::Material& material) override;
  HIDDEN void CleanUp(zarn::Material& material) override;
  HIDDEN std::string_view Keyword() const override { return "_PIXELATE"; }

 private:
  // Written by Prepare and read by UpdateProperties: 1920 columns, and rows to match the picture's
  // proportions.
  Vector2 _screenSize;
};

// Unlike Pixelate it draws by itself, and hands its size to the shader unchanged.
class Pixelize : public PostProcessBase {
 public:
  float pixelSize = 2;

  HIDDEN bool DoRender(RenderTarget source, RenderTarget destination, int width, int height) override;
};

class FXAA : public PostProcessBase {
 public:
  float edgeThreshMin = 0.0625f;
  float edgeThresh = 0.166f;
  float edgeSharp = 8;
  bool debug = false;

  HIDDEN bool DoRender(RenderTarget source, RenderTarget destination, int width, int height) override;
};

// Strips of the picture jump aside.
class GlitchDigitalStripe : public PostProcessBase {
 public:
  // The chance that a pixel keeps the grey before it. Higher means longer strips, and at 1 the
  // whole texture is one grey.
  float stripLength = 0.89f;
  float Indensity = 0;
  Color StripColorAdjustColor{1, 1, 1, 1};

  HIDDEN bool DoRender(RenderTarget source, RenderTarget destination, int width, int height) override;

 private:
  void MakeNoise();

  // Kept between pictures so that only its pixels are made anew.
  Ref<Texture2D> noise;
};

}  // namespace zarn
