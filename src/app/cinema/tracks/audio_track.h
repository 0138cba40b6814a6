/*
 * Declares the clips, the track and the playing state for sounds in films. The saved fields of a
 * behaviour say what to play; the mixer supplies the target through SetTarget before DoStart, and
 * DoStop relies on the playback remembered there.
 */
#pragma once

#include <string>

#include "app/audio/sonavox_audio_assist.h"
#include "app/cinema/tracks/track_clips.h"

// Sounds of films
namespace zarn::CustomTimeline {

using Moxa::Sonavox::AudioSourceType;

class TLAudioBehaviour : public TLBehaviour {
 public:
  std::string CueName;
  AudioSourceType Type = AudioSourceType::UI;
  bool PlayWithSubtitle = false;  // for authors
  bool PlayUntilEnd = false;      // also beyond its clip
  double time = -1;
  UNSAVED ClipCaps mode = ClipCaps::None;
  UNSAVED Ptr<Moxa::Sonavox::SonavoxAudioAssist> m_target;
  UNSAVED Ptr<TimelineClip> m_clip;
  UNSAVED Guid m_trackGuid;
  // Stays invalid until the first DoStart, so DoStop has nothing to end before that.
  UNSAVED PlaybackId m_cachePb = invalidPlayback;

  void SetTarget(Ptr<Moxa::Sonavox::SonavoxAudioAssist> target, Ptr<TimelineClip> clip, const Guid& trackGuid);
  void DoStart();
  void DoStop();
};

class TLAudioClip : public TLClipWithTime<TLAudioBehaviour> {};

class TLAudioTrack : public TimelineTrack {
 public:
  // Renewed each time a mixer is created, so it is not a lasting name of the track.
  UNSAVED CustomTimeline::Guid Guid;
  PROPERTY const Type* outputKind() const override;
  HIDDEN Ref<TimelineMixer> CreateMixer(TimelineDirector& director) override;
};

}  // namespace zarn::CustomTimeline
