/*
 * Copies the current sound samples into a one-row, half-float texture that shaders find under a
 * global name. The texture is reused from call to call and replaced only when its width or format
 * no longer fits.
 */
#include "app/cinema/plot/audio_wave_texture.h"

#include <cstring>

#include "engine/core/log.h"
#include "engine/gfx/shader.h"
#include "engine/gfx/texture.h"

namespace zarn::Plot {

void AudioWaveTextureGenerator::UpdateData(Ptr<Moxa::Sonavox::SonavoxAudioWave> wave) {
  const char* const name = "_WaveTex";
  const List<float>& samples = wave->PCMData();
  if (samples.empty()) return;
  auto texture = Cast<Texture2D>(Shader::Globals().GetTexture(name));
  if (!texture || texture->width() != samples.Count() || texture->format() != TextureFormat::RHalf) {
    const Ref<Texture2D> made = MakeRef<Texture2D>(samples.Count(), 1, TextureFormat::RHalf);
    Shader::SetGlobalTexture(name, made);
    texture = made;
    Log(LogLevel::Info, "Plot", "the texture of sound waves is made anew");
  }
  const std::span<uint8_t> pixels = texture->Data();
  // Each sample takes two bytes: sample 3 goes to bytes 6 and 7, and 512 samples fill 1024.
  for (size_t i = 0; i < samples.size(); ++i) {
    const auto half = static_cast<_Float16>(samples[i]);
    std::memcpy(&pixels[i * sizeof half], &half, sizeof half);
  }
  texture->MarkChanged();
}

}  // namespace zarn::Plot
