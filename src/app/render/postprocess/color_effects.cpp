/*
 * Hands the colour effects' settings to shaders as material values. An effect drawn alone takes
 * its own material, sets the values and blits with pass 0; without a material it returns false and
 * draws nothing. For a pass shared with others, UpdateProperties writes into the material it is
 * given instead, and ColorControl goes through that same method both ways.
 */
#include "app/render/postprocess/color_effects.h"

#include <algorithm>

#include "app/render/pipeline/command_buffer_extensions.h"
#include "app/render/pipeline/shader_id.h"

namespace zarn {

namespace {

// 0 to 100 becomes 0.5 to 1.5.
float ToFactor(float part) { return part >= 0 ? std::min(part, 1.0f) + 0.5f : 0.5f; }

}  // namespace

// 50 is neutral because ToFactor(0.5) is 1.
bool ColorControl::NeedRender() const { return Brightness != 50 || Saturation != 50 || Contrast != 50 || Gamma != 50; }

void ColorControl::UpdateProperties(zarn::Material& material) {
  material.SetFloat("_Brightness", ToFactor(Brightness / 100));
  material.SetFloat("_Saturation", ToFactor(Saturation / 100));
  material.SetFloat("_Contrast", ToFactor(Contrast / 100));
  // Gamma runs the other way: 70 gives ToFactor(0.3), which is 0.8, while a Contrast of 70 gives
  // 1.2.
  material.SetFloat("_Gamma", ToFactor((100 - Gamma) / 100));
}

bool ColorControl::DoRender(RenderTarget source, RenderTarget destination, int, int) {
  const Ref<zarn::Material> material = NeedRender() ? Material() : nullptr;
  if (!material) return false;
  UpdateProperties(*material);
  Blit(source, destination, material, 0);
  return true;
}

bool Grayscale::DoRender(RenderTarget source, RenderTarget destination, int, int) {
  const Ref<zarn::Material> material = Material();
  if (!material) return false;
  material->SetFloat("_GrayLerp", grayLerp);
  MaterialExtensions::SetKeyword(*material, "_ENABLE_GRAY_BY_ALPHA", grayByAlpha);
  Blit(source, destination, material, 0);
  return true;
}

bool Tint::DoRender(RenderTarget source, RenderTarget destination, int, int) {
  const Ref<zarn::Material> material = Material();
  if (!material) return false;
  material->SetColor(ShaderID::TintColor, tintColor);
  material->SetColor(ShaderID::AddColor, addColor);
  Blit(source, destination, material, 0);
  return true;
}

void Vignette::UpdateProperties(zarn::Material& material) {
  if (Intensity <= 0) return;
  const Vector2 place = GetCenterWithOffset(CenterOffset, CenterScale);
  material.SetVector("_Vignette_Params1", {Color.r, Color.g, Color.b, Roundness ? 1.0f : 0.0f});
  material.SetVector("_Vignette_Params2", {place.x, place.y, 3 * Intensity, 5 * Smoothness});
}

// Without a keyword nothing else switches the vignette off in the shared material, so its
// strength, the third number, has to go back to 0.
void Vignette::CleanUp(zarn::Material& material) { material.SetVector("_Vignette_Params2", {}); }

}  // namespace zarn
