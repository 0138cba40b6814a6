/*
 * Plays the sounds of an effect, at once or after a delay that Update counts down. Restart picks
 * the audio component: the one from the target's context, else one on the target, or one on the
 * effect itself when there is no target. Playbacks are remembered by cue, so that Pause and Stop
 * can reach them; Stop must come before the component is let go.
 */
#include "app/vfx/effect_audio.h"

#include "app/audio/sonavox_audio_manager.h"
#include "app/vfx/effect_context.h"
#include "engine/core/format.h"
#include "framework/time/clocks.h"

namespace zarn::Moxa::Sonavox {

void EffectAudio::Restart(Ptr<Transform> target) {
  m_target = target;
  if (ListAudio.empty()) return;
  m_selfAssist = !target;
  const auto context = target ? target->GetComponentInChildren<VFX::IEffectContext>() : nullptr;
  m_assist = context ? context->GetAudioAssist() : nullptr;
  if (!m_assist) {
    m_assist = (target ? target->gameObject() : gameObject()).GetOrAddComponent<SonavoxAudioAssist>();
    m_assist->LightMode = true;
  }
  m_paused = false;
  for (AudioDataForEffect& entry : ListAudio) {
    entry.RemainTime = entry.Delay;
    if (entry.Delay <= 0) PlayAudio(entry);
  }
}

void EffectAudio::PlayAudio(AudioDataForEffect& entry) {
  if (!SonavoxAudioManager::Instance() || !m_assist || entry.CueName.empty()) return;
  // A cue that was started before is cut first, also when another entry of the list named it.
  if (const PlaybackId* before = m_mapCachePb.Find(entry.CueName)) {
    m_assist->StopSound(*before);
    entry.RemainTime = -1;
  }
  m_mapCachePb[entry.CueName] = m_assist->PlaySound(CueOf(entry), entry.Type);
}

std::string EffectAudio::CueOf(const AudioDataForEffect& entry) const {
  const bool isNamed = entry.CueName.find('{') != std::string::npos;
  // Under an actor "wolf" the cue "hit_{0}" becomes "hit_wolf"; without a namer above, it stays as
  // written.
  const auto actor = isNamed ? m_assist->GetComponentInParent<VFX::IActorNamer>(true) : nullptr;
  return actor ? Format(entry.CueName, actor->ActorName()) : entry.CueName;
}

void EffectAudio::Update() {
  if (m_paused) return;
  for (AudioDataForEffect& entry : ListAudio) {
    if (entry.Delay <= 0 || entry.RemainTime <= 0) continue;
    // At time scale 2, a delay of 0.5 is over after 0.25 seconds of game time.
    entry.RemainTime -= GameTime::deltaTime() * m_timeScale;
    if (entry.RemainTime <= 0) PlayAudio(entry);
  }
}

void EffectAudio::Stop() {
  for (AudioDataForEffect& entry : ListAudio) entry.RemainTime = 0;
  if (m_assist && m_selfAssist) {
    m_assist->Release();
  } else if (m_assist) {
    // The component may carry other sounds of the target, so only own ones marked to stop are cut.
    for (const auto& [cue, playback] : m_mapCachePb) {
      const auto info = m_assist->GetPlaybackInfo(playback);
      if (info && info->StopRightNow) m_assist->StopSound(playback);
    }
  }
  m_mapCachePb.clear();
}

void EffectAudio::Pause(bool pause) {
  if (!m_assist) return;
  m_paused = pause;
  for (const auto& [cue, playback] : m_mapCachePb) m_assist->PauseSound(pause, playback);
}

void EffectAudio::OnDisable() {
  Stop();
  m_assist = nullptr;
}

}  // namespace zarn::Moxa::Sonavox
