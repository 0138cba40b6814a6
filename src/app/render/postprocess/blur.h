#pragma once

#include "app/render/postprocess/post_process_base.h"

namespace zarn {

// Base of blurs that make a picture smaller and smaller, and then larger again.
class LevelBlur : public PostProcessBase {
 public:
  int32_t iteration = 4;
  bool rt16bit = false;
  bool addtiveUpSample = false;

 protected:
  // The blurred picture, half as large; None when it is too small to be halved. Sides stay at least `shortest`
  // pixels long. ReleaseLevels follows, but for the target that `result` names.
  PropertyId BlurInLevels(const RenderTarget& source, int width, int height, int most, int shortest,
                          PropertyId result = PropertyId::None);
  void ReleaseLevels();
  TextureFormat LevelFormat() const { return rt16bit ? TextureFormat::RGB565 : defaultRTForamt; }

 private:
  int levels = 0;
  bool hasResult = false;  // under a name of its own
};

// With a range, only what is brighter than the threshold blurs.
class Blur : public LevelBlur {
 public:
  float blurThreashold = 0;
  float blurRange = 0;

  HIDDEN bool DoRender(RenderTarget source, RenderTarget destination, int width, int height) override;

 protected:
  bool BlurInto(const RenderTarget& source, const RenderTarget& destination, int width, int height);
};

// Leaves the picture as it is; a blurred one becomes a texture for all shaders.
class BlurGlobalTexture : public LevelBlur {
 public:
  std::string textureName;

  HIDDEN bool DoRender(RenderTarget source, RenderTarget destination, int width, int height) override;
};

class QuickBlur : public PostProcessBase {
 public:
  int32_t DownPass = 1;
  int32_t UpPass = 2;
  float pixels = 64;  // from 1 to 128: the more, the coarser
  float blurThreashold = 0;
  float blurRange = 0;

  HIDDEN bool DoRender(RenderTarget source, RenderTarget destination, int width, int height) override;

 private:
  bool Prepare(const RenderTarget& source, int width, int height);
};

// Base of blurs that smear a picture again and again between two targets.
class SmearBlur : public PostProcessBase {
 public:
  int32_t iteration = 3;
  int32_t downsample = 1;
  float threshold = 0.1f;
  float distance = 20;

 protected:
  bool Smear(const RenderTarget& source, const RenderTarget& destination, int width, int height,
             const std::array<PropertyId, 2>& swap);
};

class DirectionalBlur : public SmearBlur {
 public:
  float direction = 0;  // in degrees

  HIDDEN bool DoRender(RenderTarget source, RenderTarget destination, int width, int height) override;
};

class RadialBlur : public SmearBlur {
 public:
  HIDDEN bool DoRender(RenderTarget source, RenderTarget destination, int width, int height) override;
};

}  // namespace zarn
