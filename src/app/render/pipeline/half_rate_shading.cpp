/*
 * Tests by a real draw whether neighbouring pixels are shaded together: a checkerboard goes into a
 * small target, which is read back.
 */
#include "app/render/pipeline/half_rate_shading.h"

#include "app/render/pipeline/command_buffer_extensions.h"
#include "app/render/pipeline/shader_id.h"
#include "engine/gfx/graphics.h"

namespace zarn {

bool ProbeHalfRateShading() {
  Graphics* graphics = Graphics::Current();
  if (graphics == nullptr) return false;
  constexpr int size = 32;
  const Ref<Texture2D> pattern = MakeRef<Texture2D>(size, size);
  // Filtering would blend neighbours and make them alike by itself.
  pattern->filterMode = FilterMode::Point;
  for (int y = 0; y < size; ++y) {
    for (int x = 0; x < size; ++x) pattern->SetPixel(x, y, (x + y) % 2 == 0 ? Color::White() : Color::Black());
  }
  // A copy, so that the keyword and the pattern don't get into the material shared by all blits.
  const Ref<Material> material = MakeRef<Material>(*CommandBufferExtensions::BlitCopy());
  material->EnableKeyword("_DECK_HRS_CHECK");
  material->SetTexture(ShaderID::MainTex, pattern);

  const Ref<RenderTexture> target = MakeRef<RenderTexture>(size, size);
  CommandBuffer buffer("Half rate shading");
  buffer.SetTarget(target, LoadAction::DontCare);
  buffer.DrawFullScreen(material);
  buffer.SetTarget(RenderTarget::Camera());
  CommandBufferExtensions::ExecuteImmediate(buffer);
  const std::vector<Color32> pixels = graphics->GetDevice().ReadPixels(target);
  // Shaded singly, the first two are white and black, as 0 + 0 is even and 1 + 0 is odd.
  return pixels.size() > 1 && pixels[0] == pixels[1];
}

}  // namespace zarn
