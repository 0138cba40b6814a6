/*
 * Plays the cues of a film's audio track on the bound audio component. On each pass the mixer
 * compares whether a clip should be heard with its played flag, and calls DoStart or DoStop on a
 * change. The playback kept by DoStart is what DoStop ends.
 */
#include "app/cinema/tracks/audio_track.h"

#include "engine/core/type.h"

namespace zarn::CustomTimeline {

using Moxa::Sonavox::SonavoxAudioAssist;

namespace {

class TLAudioMixBehaviour : public TLMixBehaviour<TLAudioBehaviour> {
 public:
  TLAudioMixBehaviour(const TLAudioTrack& track, TimelineDirector& director)
      : TLMixBehaviour(track, director), Guid(track.Guid), Target(Cast<SonavoxAudioAssist>(director.Binding(track))) {}

  void Process(const Ptr<Object>& bound, std::span<const TimelineInput> inputs) override {
    const auto audio = Cast<SonavoxAudioAssist>(bound);
    if (!audio) return;
    ForClips(inputs, [&](TLAudioBehaviour& clip, TimelineClip& timing, double, bool isInside) {
      clip.SetTarget(audio, &timing, Guid);
      // A film that is not playing counts as being outside the clip, so a pause leads to DoStop,
      // and going on inside the clip plays the cue again.
      const bool isHeard = isInside && Director->state() == TimelineState::Playing;
      if (isHeard && !clip.played) clip.DoStart();
      if (!isHeard && clip.played) clip.DoStop();
    });
  }

  void OnGraphStop() override {
    // This also reaches sounds that DoStop has left running for PlayUntilEnd.
    if (Target) Target->StopSoundAll(true);
  }

 private:
  const CustomTimeline::Guid Guid;
  const Ptr<SonavoxAudioAssist> Target;
};

}  // namespace

const Type* TLAudioTrack::outputKind() const { return &TypeOf<SonavoxAudioAssist>(); }

Ref<TimelineMixer> TLAudioTrack::CreateMixer(TimelineDirector& director) {
  // The new Guid must be set before the mixer is made, because its constructor copies it.
  Guid = TimelineUtil::NewGuid();
  for (const Ref<TimelineClip>& clip : clips) {
    if (const auto audio = Cast<TLAudioClip>(clip)) audio->displayName = audio->clipTemplate->CueName;
  }
  return MakeRef<TLAudioMixBehaviour>(*this, director);
}

void TLAudioBehaviour::SetTarget(Ptr<SonavoxAudioAssist> target, Ptr<TimelineClip> clip, const Guid& trackGuid) {
  m_target = target;
  m_clip = clip;
  m_trackGuid = trackGuid;
}

void TLAudioBehaviour::DoStart() {
  m_cachePb = m_target->PlaySound(CueName, Type);
  played = true;
}

void TLAudioBehaviour::DoStop() {
  if (!PlayUntilEnd && m_cachePb != invalidPlayback && m_target) m_target->StopSound(m_cachePb);
  played = false;
}

}  // namespace zarn::CustomTimeline
