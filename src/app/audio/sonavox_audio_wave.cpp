/*
 * Reads the output of a lent source at an interval and keeps, for each sample, a peak that falls
 * slowly. Update drives it: it lets go of a source that has passed to another target, attaches
 * again through SetSource, and calls RefreshPCMData when the interval is over. That raises
 * OnPCMUpdated, and those who draw then ask GetData for values.
 */
#include "app/audio/sonavox_audio_wave.h"

#include <algorithm>
#include <cmath>

#include "app/audio/sonavox_audio_assist.h"
#include "framework/time/clocks.h"

namespace zarn::Moxa::Sonavox {

// ---- What it listens to

Ptr<SonatomSourceEx> SonavoxAudioWave::WantedSource() const { return Source ? Source->GetSource(AudioSourceType) : nullptr; }

void SonavoxAudioWave::SetSource(Ptr<SonavoxAudioAssist> assist) {
  Source = assist;
  if (!assist) return;
  if (!m_analyzer) {
    const auto count = static_cast<size_t>(m_numberOfSample);
    m_currentPcmData.assign(count, 0);
    m_pcmData.assign(count, 0);
    m_analyzer = MakeOwn<OutputAnalyser>();
    m_attachedPlayer = nullptr;
  }
  const Ptr<SonatomSourceEx> source = WantedSource();
  // A failed attach isn't noted, so while nothing is attached Update tries again on its next call.
  if (!source || source.Get() == m_attachedPlayer.Get() || !m_analyzer->Attach(*source)) return;
  m_attachedPlayer = source;
  attachedTarget = source->Target;
}

void SonavoxAudioWave::SetSource(Ptr<GameObject> object) {
  SetSource(object ? object->GetComponent<SonavoxAudioAssist>() : nullptr);
}

void SonavoxAudioWave::SetNumberOfSample(int32_t count) {
  m_numberOfSample = std::max(count, 1);
  // Without an analyser, SetSource makes the buffers anew in the new size and attaches again even
  // to the same source.
  m_analyzer = nullptr;
  SetSource(Source);
}

// ---- Reading

void SonavoxAudioWave::Update() {
  // Its source may serve somebody else by now.
  if (m_attachedPlayer && m_attachedPlayer->Target.Get() != attachedTarget.Get()) {
    m_analyzer->Detach();
    m_attachedPlayer = nullptr;
  }
  if (!m_attachedPlayer) SetSource(Source);
  // Counted in unscaled milliseconds. With an interval of 16 and frames of 10 ms the counter goes
  // 10, 20, and the third call reads.
  if (m_timeCounter >= SampleInterval) {
    RefreshPCMData();
    m_timeCounter = 0;
  } else {
    m_timeCounter += GameTime::unscaledDeltaTime() * 1000;
  }
}

void SonavoxAudioWave::RefreshPCMData() {
  if (!m_analyzer) return;
  m_analyzer->ReadPcm(MonitoredChannelId, m_currentPcmData);
  for (size_t i = 0; i < m_pcmData.size(); ++i) {
    // With Damping 50, a peak of 0.8 and a sample of 0.3 give 0.4; the next reading would fade to
    // 0.2, so 0.3 wins. NaN is replaced, as it would otherwise stay for good.
    const float faded = m_pcmData[i] - m_pcmData[i] * Damping / 100, sample = m_currentPcmData[i];
    m_pcmData[i] = std::isnan(faded) || faded < sample ? sample : faded;
  }
  OnPCMUpdated.Raise(this);
}

float SonavoxAudioWave::GetData(float t) const {
  if (m_pcmData.empty()) return 0;
  // With 32 samples, 0.5 is place 15.5, halfway between samples 15 and 16. At 1 there is no right
  // neighbour, so the last sample is returned.
  const float place = std::clamp(t, 0.f, 1.f) * static_cast<float>(m_pcmData.size() - 1);
  const auto i = static_cast<size_t>(place);
  if (i + 1 >= m_pcmData.size()) return m_pcmData.back();
  return std::lerp(m_pcmData[i], m_pcmData[i + 1], place - static_cast<float>(i));
}

// ---- Those who draw it

void SonavoxAudioWave::WaveHandleBehaviour::Awake() { SetAudioWave(GetComponent<SonavoxAudioWave>()); }

void SonavoxAudioWave::WaveHandleBehaviour::SetAudioWave(Ptr<SonavoxAudioWave> wave) {
  const Delegate<void(Ptr<SonavoxAudioWave>)> listener(this, &WaveHandleBehaviour::UpdateData);
  // Leaving the old wave first keeps it from calling a handler that is destroyed or listens
  // elsewhere.
  if (_audioWave) _audioWave->OnPCMUpdated.Remove(listener);
  _audioWave = wave;
  if (_audioWave) _audioWave->OnPCMUpdated.Add(listener);
}

}  // namespace zarn::Moxa::Sonavox
