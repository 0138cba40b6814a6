#pragma once

#include "app/audio/sonavox_audio_wave.h"

namespace zarn::Plot {

// Hands what is heard to the shaders: a texture of one row, "_WaveTex".
class AudioWaveTextureGenerator : public Moxa::Sonavox::SonavoxAudioWave::WaveHandleBehaviour {
 public:
  void UpdateData(Ptr<Moxa::Sonavox::SonavoxAudioWave> wave) override;
};

}  // namespace zarn::Plot
