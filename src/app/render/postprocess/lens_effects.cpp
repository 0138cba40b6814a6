/*
 * Feeds the settings of lens, pixel, edge and glitch effects to their shaders. Drawn alone, an
 * effect sets its own material and draws one full-screen pass, or returns false without a
 * material. ChromaticAberration and Pixelate also serve the shared pass, where Prepare comes
 * before UpdateProperties; Pixelate needs that order, since it measures the picture in the first
 * and divides by the result in the second.
 */
#include "app/render/postprocess/lens_effects.h"

#include <algorithm>

#include "app/render/pipeline/command_buffer_extensions.h"
#include "app/render/pipeline/shader_id.h"
#include "engine/core/nearly_equal.h"
#include "engine/core/random.h"
#include "framework/debug/log_tool.h"

namespace zarn {

void ChromaticAberration::UpdateProperties(zarn::Material& material) {
  if (Intensity <= 0) return;
  const Vector2 place = GetCenterWithOffset(CenterOffset, CenterScale);
  material.SetVector("_Chroma_Params", {3 * Intensity, place.x, place.y, 5 * Smoothness});
  material.SetVector("_Chroma_Params2", {VerticalStrength, PvpMode, 0, 0});
}

bool ChromaticAberration::DoRender(RenderTarget source, RenderTarget destination, int, int) {
  // At zero strength the material isn't even asked for, and the caller keeps its picture.
  const Ref<zarn::Material> material = Intensity > 0 ? Material() : nullptr;
  if (!material) return false;
  static const PropertyId blitTexture = PropertyToID("_BlitTex");
  SetRt(destination);
  // DrawFullScreen takes no source, so the picture reaches the shader as a global texture.
  buffer->SetGlobal(blitTexture, source);
  UpdateProperties(*material);
  DrawFullScreen(material, 0);
  return true;
}

bool LensDistortion::DoRender(RenderTarget source, RenderTarget destination, int, int) {
  const Ref<zarn::Material> material = Material();
  if (!material) return false;
  buffer->SetGlobal(ShaderID::SourceTex, source);
  material->SetFloat("_DisScale", DisScale);
  material->SetFloat("_Distortion", Distortion);
  Blit(source, destination, material, 0);
  return true;
}

bool Pixelate::NeedRender() const { return !AreNearlyEqual(PixelateSize, 1); }

bool Pixelate::Prepare(RenderTarget, int width, int height) {
  constexpr float columns = 1920;  // of the picture, however many pixels it has
  // Blocks thus cover the same share of the picture at any resolution: 2400 by 1080 gives 1080 /
  // 2400 * 1920 = 864 rows. A width of 0 counts as 1 to avoid dividing by zero.
  _screenSize = {columns, static_cast<float>(height) / static_cast<float>(std::max(width, 1)) * columns};
  return NeedRender();
}

void Pixelate::UpdateProperties(zarn::Material& material) {
  // The limit is written back into the setting itself, so 150 reads as 100 from then on.
  PixelateSize = std::clamp(PixelateSize, 1.0f, 100.0f);
  material.SetVector("_Pixelate_Params",
                     {PixelateSize / _screenSize.x, PixelateSize / _screenSize.y, PixelateSize, PixelateSize});
}

// Puts back the values of a block size of 1.
void Pixelate::CleanUp(zarn::Material& material) { material.SetVector("_Pixelate_Params", {1, 1, 1, 1}); }

bool Pixelate::DoRender(RenderTarget, RenderTarget, int, int) {
  Moxa::Debug::LogTool::LogError(
      "Render", "No Implementation Pixelate for this Postprocess Mode, concate marrowick for more information.");
  return false;
}

bool Pixelize::DoRender(RenderTarget source, RenderTarget destination, int, int) {
  const Ref<zarn::Material> material = Material();
  if (!material) return false;
  material->SetFloat("_PixelSize", pixelSize);
  Blit(source, destination, material, 0);
  return true;
}

bool FXAA::DoRender(RenderTarget source, RenderTarget destination, int, int) {
  const Ref<zarn::Material> material = Material();
  if (!material) return false;
  material->SetFloat("_EdgeThresholdMin", edgeThreshMin);
  material->SetFloat("_EdgeThreshold", edgeThresh);
  material->SetFloat("_EdgeSharpness", edgeSharp);
  MaterialExtensions::SetKeyword(*material, "_DEBUG", debug);
  Blit(source, destination, material, 0);
  return true;
}

// Rows of one grey after the other; new ones in every picture.
void GlitchDigitalStripe::MakeNoise() {
  constexpr int size = 20;
  if (!noise) {
    noise = MakeRef<Texture2D>(size, size);
    // Without smoothing between pixels the strips keep hard edges.
    noise->filterMode = FilterMode::Point;
  }
  std::uniform_real_distribution<float> draw(0, 1);
  float gray = draw(engineRandom);
  for (int y = 0; y < size; ++y) {
    for (int x = 0; x < size; ++x) {
      if (draw(engineRandom) > stripLength) gray = draw(engineRandom);
      noise->SetPixel(x, y, {gray, gray, gray, 1});
    }
  }
}

bool GlitchDigitalStripe::DoRender(RenderTarget source, RenderTarget destination, int, int) {
  const Ref<zarn::Material> material = Material();
  if (!material) return false;
  MakeNoise();
  material->SetTexture("_NoiseTex", noise);
  material->SetColor("_StripColorAdjustColor", StripColorAdjustColor);
  material->SetFloat("_Indensity", Indensity);
  Blit(source, destination, material, 0);
  return true;
}

}  // namespace zarn
