#pragma once

#include "app/audio/sonatom_source_ex.h"
#include "engine/core/event.h"
#include "engine/core/list.h"

namespace zarn::Moxa::Sonavox {

class SonavoxAudioAssist;

// Listens to what a sound component plays, for those who show it: how loud the latest samples were, falling slowly.
class SonavoxAudioWave : public Component {
 public:
  // Draws such a wave: by default that of its own object.
  class WaveHandleBehaviour : public Component {
   public:
    void SetAudioWave(Ptr<SonavoxAudioWave> wave);
    virtual void UpdateData(Ptr<SonavoxAudioWave> wave) = 0;

    HIDDEN void Awake() override;
    HIDDEN void OnDestroy() override { SetAudioWave(nullptr); }

   private:
    Ptr<SonavoxAudioWave> _audioWave;
  };

  Ptr<SonavoxAudioAssist> Source;
  int32_t MonitoredChannelId = 0;
  Sonavox::AudioSourceType AudioSourceType = Sonavox::AudioSourceType::ThreeD;
  float SampleInterval = 16;  // in milliseconds
  float Damping = 50;         // in percent, at each reading

  Event<Ptr<SonavoxAudioWave>> OnPCMUpdated;

  void SetSource(Ptr<SonavoxAudioAssist> assist);
  void SetSource(Ptr<GameObject> object);
  SAVED PROPERTY int32_t NumberOfSample() const { return m_numberOfSample; }
  void SetNumberOfSample(int32_t count);  // at least 1
  PROPERTY const List<float>& PCMData() const { return m_pcmData; }
  void RefreshPCMData();
  float GetData(float t) const;           // along the samples, from 0 to 1

  HIDDEN void Start() override { SetSource(Source); }
  HIDDEN void OnDestroy() override { m_analyzer = nullptr; }

 private:
  void Update() override;
  Ptr<SonatomSourceEx> WantedSource() const;

  Ptr<SonatomSourceEx> m_attachedPlayer;
  Ptr<Transform> attachedTarget;  // to whom that was lent
  int32_t m_numberOfSample = 32;
  float m_timeCounter = 0;
  Own<OutputAnalyser> m_analyzer;
  List<float> m_currentPcmData, m_pcmData;
};

}  // namespace zarn::Moxa::Sonavox
