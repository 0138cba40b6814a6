/*
 * Adds a glow around bright places, in two ways. LevelBloom filters the bright part into
 * _BloomResult, passes it down a chain of smaller targets and back up, and then applies it over
 * the source; its subclasses choose the passes and the material's inputs. UpdateProperties, the
 * apply pass and CleanUp make sense only after Prepare has returned true, as that is when
 * _BloomResult exists. Bloom filters at full size instead and leaves the blurring to its base
 * class. Both decline to draw when the pipeline's format isn't the bright one.
 */
#include "app/render/postprocess/bloom.h"

#include <algorithm>
#include <cmath>

#include "app/render/pipeline/shader_id.h"
#include "app/render/pipeline/zarn_render_pipeline.h"
#include "app/render/postprocess/level_chain.h"

namespace zarn {

namespace {

const PropertyId bloomResult = PropertyToID("_BloomResult"), luminance = PropertyToID("_Luminance"),
                 bluredLuminance = PropertyToID("_BluredLuminance");

auto LevelIds() {
  auto ids = BlurHelper::Names<BlurHelper::MAX_ITERATION>("_Bloom_{0}");
  ids[0] = bloomResult;
  return ids;
}
// Has to stand below bloomResult: statics of one file are initialised in order, and LevelIds reads
// it.
const auto levelIds = LevelIds();

// Only there anything can be brighter than white.
bool HasBrightTarget() {
  const Ptr<ZarnRenderPipeline> pipeline = ZarnRenderPipeline::Current();
  return pipeline && pipeline->Format == TextureFormat::RG11B10Float;
}

// The sRGB curve below 1 and a plain power from there on. Both give 1 at 1, so the threshold
// doesn't jump; 0.5 becomes about 0.214.
float GammaToLinear(float value) {
  if (value <= 0.04045f) return value / 12.92f;
  return value < 1 ? std::pow((value + 0.055f) / 1.055f, 2.4f) : std::pow(value, 2.2f);
}

// 64 gives 16.875; 200 would give 5.4 and is raised to 8.
float SmallestLevel(int32_t pixels) { return std::max(1080 / static_cast<float>(std::max(pixels, 1)), 8.0f); }

}  // namespace

bool LevelBloom::Prepare(RenderTarget source, int width, int height) {
  const Ref<zarn::Material> material = Material();
  const Steps steps = GetSteps();
  const float smallest = SmallestLevel(pixels);
  const int w = width / steps.divisor, h = height / steps.divisor;
  // Declines before any target is taken, so a caller that gets false has nothing to release.
  if (!material || !HasBrightTarget() || smallest > static_cast<float>(std::min(w, h))) return false;

  const int levelWidth = w * 3 / 2, levelHeight = h * 3 / 2;
  // For BloomV2 at 1920x1080 with the default fields, the chain is measured from 1440x810. Five
  // halvings would fit above 16.875, but downIterations allows 2: _BloomResult and one level below
  // it.
  const int levels = BlurHelper::GetIterLimit(levelWidth, levelHeight, std::min(downIterations, steps.mostLevels), smallest);
  SetInputs(*material, levels);
  GetRT(bloomResult, w, h);
  Blit(source, bloomResult, material, steps.prefilterPass);
  RenderTarget current = bloomResult;
  const int made =
      MakeLevels(levelWidth, levelHeight, levels - 1, smallest, steps.mostLevels, [&](int index, int levelW, int levelH) {
        // One further on, because name 0 is _BloomResult, which the prefilter has just filled.
        const PropertyId level = levelIds[static_cast<size_t>(index) + 1];
        GetRT(level, levelW, levelH);
        Blit(current, level, material, steps.downPass);
        current = level;
      });
  // With two levels made, 2 is drawn into 1 and 1 into _BloomResult. Each smaller target is
  // released after its only remaining use, so _BloomResult alone is left for CleanUp.
  for (int index = made - 1; index >= 0; --index) {
    const PropertyId larger = levelIds[static_cast<size_t>(index)];
    BlitLoad(current, larger, material, steps.upPass);
    ReleaseRT(current.temporary);
    current = larger;
  }
  return true;
}

void LevelBloom::UpdateProperties(zarn::Material& material) { material.SetFloat("_Intensity", iterFactor * intensity); }
void LevelBloom::CleanUp(zarn::Material&) { ReleaseRT(bloomResult); }

bool LevelBloom::DoRender(RenderTarget source, RenderTarget destination, int width, int height) {
  if (!Prepare(source, width, height)) return false;
  const Ref<zarn::Material> material = Material();
  if (debug) buffer->SetGlobal(ShaderID::SourceTex, Ref<Texture>(Texture2D::BlackTexture()));
  else buffer->SetGlobal(ShaderID::SourceTex, source);
  UpdateProperties(*material);
  SetRt(destination);
  DrawFullScreen(material, GetSteps().applyPass);
  CleanUp(*material);
  return true;
}

LevelBloom::Steps BloomV2::GetSteps() const {
  const int lower = isHighQuality ? 0 : 1;
  return {lower, 2 + lower, 4 + lower, 6, 2, 7};
}

void BloomV2::SetInputs(zarn::Material& material, int levels) {
  // The small addend keeps 0.25 / knee finite when softKnee or the threshold is 0.
  const float limit = GammaToLinear(threshold), knee = limit * softKnee + 1e-5f;
  material.SetVector("_Threshold", {limit, limit - knee, 2 * knee, 0.25f / knee});
  // Must come before _Params is set, because BuildLut renews _maxLuminace.
  if (_textureDirty) BuildLut();
  material.SetTexture("_LutTex", _lutTex);
  // Levels can be 0: a side just as long as the smallest level gives log2(1.5), which truncates to
  // 0.
  const float spread = 5 / static_cast<float>(std::max(levels, 1)) * static_cast<float>(pixels) / 64;
  material.SetVector("_Params", {static_cast<float>(Clamp), intensity, _maxLuminace, spread});
}

// Samples the curve at 64 even steps from 0 to its end time, the last step falling on the end.
// Whoever changes LutCurve must set _textureDirty, or the old table stays in use.
void BloomV2::BuildLut() {
  constexpr int size = 64;
  if (!_lutTex) _lutTex = MakeRef<Texture2D>(size, 1, TextureFormat::R8);
  _maxLuminace = LutCurve.endTime();
  for (int i = 0; i < size; ++i) {
    const float value = LutCurve.Evaluate(_maxLuminace / (size - 1) * static_cast<float>(i));
    _lutTex->Data()[static_cast<size_t>(i)] = static_cast<uint8_t>(255 * std::clamp(value, 0.0f, 1.0f));
  }
  _lutTex->MarkChanged();
  _textureDirty = false;
}

void QuickBloom::SetInputs(zarn::Material& material, int) {
  material.SetFloat("_Threshold", threshold);
  iterFactor = 1;
}

bool Bloom::DoRender(RenderTarget source, RenderTarget destination, int width, int height) {
  const Ref<zarn::Material> material = Material();
  if (!material || !HasBrightTarget()) return false;
  // Passes 1 to 3 of the same material belong to the blur of the base class.
  constexpr int prefilterPass = 0, applyPass = 4;
  GetRT(luminance, width, height, LevelFormat());
  GetRT(bluredLuminance, width, height, LevelFormat());
  material->SetFloat("_Threshold", threshold);
  Blit(source, luminance, material, prefilterPass);
  const bool isBlurred = BlurInto(luminance, bluredLuminance, width, height);
  if (isBlurred && debug) {
    Blit(bluredLuminance, destination, nullptr, 0);
  } else if (isBlurred) {
    material->SetFloat("_Intensity", intensity);
    material->SetFloat("_MinLuminance", minLuminance);
    // Set again because BlurInto has pointed it at the luminance.
    buffer->SetGlobal(ShaderID::SourceTex, source);
    Blit(bluredLuminance, destination, material, applyPass);
  }
  // Outside the branches, since both targets are taken even when the picture proves too small to
  // blur.
  ReleaseRT(luminance);
  ReleaseRT(bluredLuminance);
  return isBlurred;
}

}  // namespace zarn
