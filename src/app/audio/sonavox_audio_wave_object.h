#pragma once

#include "app/audio/sonavox_audio_wave.h"
#include "engine/anim/curve/animation_curve.h"
#include "engine/scene/vectors.h"

namespace zarn::Moxa::Sonavox {

// Shows a wave as a row of bars.
class SonavoxAudioWaveObject : public SonavoxAudioWave::WaveHandleBehaviour {
 public:
  Vector2 WaveRange{0, 10};      // heights for silence and for the loudest sound
  Ptr<GameObject> Tpl;           // of one bar
  int32_t Count = 0;
  AnimationCurve WaveScaleByPosition = AnimationCurve::Constant(1);
  float OverrallScale = 1;
  float NoiseOffsetByTime = 0.3f, NoiseOffsetByPos = 0.2f;
  float LowerClip = 0.05f;       // what is lower becomes 0
  Vector2 FinalClamp{0, 999};
  UNSAVED List<Ptr<Transform>> WavePoints;

  void UpdateData(Ptr<SonavoxAudioWave> wave) override;
  HIDDEN float HeightAt(float t, float loudness, float noise) const;

 private:
  void MakeBars();

  bool isBuilt = false;
};

// What somebody has recorded, as data.
class SonavoxAudioReplay : public Component {
 public:
  int32_t AudioCount = 10;
  std::string FilePath;

 private:
  List<Ptr<SonavoxAudioAssist>> m_assists;
  List<std::string> m_names;
  List<PlaybackId> m_pbs;
};

}  // namespace zarn::Moxa::Sonavox
