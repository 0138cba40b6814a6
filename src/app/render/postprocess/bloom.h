#pragma once

#include "app/render/postprocess/blur.h"
#include "engine/anim/curve/animation_curve.h"

namespace zarn {

// Bright places shine over their edges. Only on targets that can be brighter than white.
class LevelBloom : public PostProcessBase, public IUberPostProcessComponent {
 public:
  float threshold = 1;
  float intensity = 1;
  bool debug = false;  // the light alone
  int32_t pixels = 64;  // the height of a picture has 1080 / pixels of the smallest ones
  int32_t downIterations = 2;
  float iterFactor = 1;

  HIDDEN bool DoRender(RenderTarget source, RenderTarget destination, int width, int height) override;
  HIDDEN bool Prepare(RenderTarget source, int width, int height) override;
  HIDDEN void UpdateProperties(zarn::Material& material) override;
  HIDDEN void CleanUp(zarn::Material& material) override;
  HIDDEN std::string_view Keyword() const override { return "_BLOOM"; }

 protected:
  struct Steps {
    int prefilterPass, downPass, upPass, applyPass;
    int divisor;     // of the size, for the first step
    int mostLevels;
  };
  virtual Steps GetSteps() const = 0;
  virtual void SetInputs(zarn::Material& material, int levels) = 0;
};

class BloomV2 : public LevelBloom {
 public:
  float softKnee = 0.5f;  // part of the threshold in which the light begins
  AnimationCurve LutCurve = AnimationCurve::Linear(0, 0, 3, 1);  // from brightness to light
  int32_t Clamp = 65472;
  UNSAVED bool _textureDirty = true;  // the curve has changed

  PROPERTY bool HQ() const { return isHighQuality; }
  void SetHQ(bool isHigh) { isHighQuality = isHigh; }

 protected:
  Steps GetSteps() const override;
  void SetInputs(zarn::Material& material, int levels) override;

 private:
  void BuildLut();

  bool isHighQuality = true;
  Ref<Texture2D> _lutTex;
  float _maxLuminace = 3;
};

// The same with fewer pixels.
class QuickBloom : public LevelBloom {
 public:
  float BlendFactor = 0.2f;

 protected:
  Steps GetSteps() const override { return {0, 5, 6, 4, 4, 5}; }
  void SetInputs(zarn::Material& material, int levels) override;
};

class Bloom : public Blur {
 public:
  float threshold = 1;
  float intensity = 1;
  float minLuminance = 0.1f;
  bool debug = false;

  HIDDEN bool DoRender(RenderTarget source, RenderTarget destination, int width, int height) override;
};

}  // namespace zarn
