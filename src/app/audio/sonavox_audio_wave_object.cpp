/*
 * Turns each reading of a wave into the heights of a row of bars, which are copied from a template
 * at the first update. A bar's height follows the loudness at its place, shaped by a curve and by
 * noise that drifts with time.
 */
#include "app/audio/sonavox_audio_wave_object.h"

#include <algorithm>

#include "fixed/fp_extra.h"
#include "framework/time/clocks.h"

namespace zarn::Moxa::Sonavox {

void SonavoxAudioWaveObject::MakeBars() {
  if (std::exchange(isBuilt, true) || !Tpl) return;
  // Active only while it is copied, so that the copies are active and the template itself stays
  // hidden.
  Tpl->SetActive(true);
  for (int32_t i = 0; i < Count; ++i) {
    const Ptr<GameObject> bar = NamedObject::Instantiate(Tpl, Tpl->transform().parent());
    WavePoints.push_back(&bar->transform());
  }
  Tpl->SetActive(false);
}

float SonavoxAudioWaveObject::HeightAt(float t, float loudness, float noise) const {
  const float range = std::lerp(WaveRange.x, WaveRange.y, std::clamp(loudness, 0.f, 1.f));
  // With the default range, curve and scale, loudness 0.5 and noise 0.5 give 2.5, while 0.01 and
  // 0.4 give 0.04, which is clipped to 0. FinalClamp comes last, so a lower bound above 0 lifts
  // clipped bars too.
  const float height = range * WaveScaleByPosition.Evaluate(t) * OverrallScale * noise;
  return std::clamp(height < LowerClip ? 0 : height, FinalClamp.x, FinalClamp.y);
}

void SonavoxAudioWaveObject::UpdateData(Ptr<SonavoxAudioWave> wave) {
  MakeBars();
  const float time = GameTime::realtimeSinceStartup() * NoiseOffsetByTime;
  for (size_t i = 0; i < WavePoints.size(); ++i) {
    if (!WavePoints[i]) continue;
    // A single bar would divide by zero. Five bars stand at 0, 0.25, 0.5, 0.75 and 1.
    const float t = WavePoints.size() == 1 ? 0 : static_cast<float>(i) / static_cast<float>(WavePoints.size() - 1);
    const auto noise = static_cast<float>(MathFpExtra::PerlinNoise(Fp(t * NoiseOffsetByPos + time), Fp(1)));
    Vector3 scale = WavePoints[i]->localScale();
    scale.y = HeightAt(t, wave->GetData(t), noise);
    WavePoints[i]->SetLocalScale(scale);
  }
}

}  // namespace zarn::Moxa::Sonavox
