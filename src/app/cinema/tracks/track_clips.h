#pragma once

#include "engine/anim/timeline/timeline.h"
#include "engine/anim/timeline/timeline_director.h"
#include "framework/asset/guid.h"

// What the tracks of films have in common. A clip holds what its author has written in `template`; each run works on
// a copy of that, which its track's mixer starts and stops.
namespace zarn::CustomTimeline {

enum class ClipCaps : int32_t { None = 0, Looping = 1, SpeedMultiplier = 8 };

using Moxa::Asset::Guid;

class TLBehaviour : public TimelineBehaviour {
 public:
  UNSAVED bool played = false;  // started, and not stopped since
  HIDDEN void OnGraphStop() override { played = false; }
};

template <class Behaviour> class TLClip : public TimelineClip {
 public:
  Ref<Behaviour> clipTemplate NAMED("template") = MakeRef<Behaviour>();
  HIDDEN Ref<TimelineBehaviour> CreateBehaviour() const override { return MakeRef<Behaviour>(*clipTemplate); }
};

// With capabilities that the author chooses.
template <class Behaviour> class TLClipWithCaps : public TLClip<Behaviour> {
 public:
  ClipCaps m_clipCaps = ClipCaps::None;
  HIDDEN Ref<TimelineBehaviour> CreateBehaviour() const override {
    const Ref<Behaviour> behaviour = MakeRef<Behaviour>(*this->clipTemplate);
    behaviour->mode = m_clipCaps;
    return behaviour;
  }
};

// As long as its author says, or half a second.
template <class Behaviour> class TLClipWithTime : public TLClipWithCaps<Behaviour> {
 public:
  PROPERTY double standardDuration() const override { return this->clipTemplate->time > 0 ? this->clipTemplate->time : 0.5; }
};

template <class Behaviour> class HIDDEN TLMixBehaviour : public TimelineMixer {
 public:
  TLMixBehaviour(const TimelineTrack& track, TimelineDirector& director) : Clips(track.clips), Director(&director) {}

  const List<Ref<TimelineClip>> Clips;
  const Ptr<TimelineDirector> Director;

 protected:
  // For each clip: what it does, the clip, its own time, and whether the director is inside of it. What is called may
  // end the film.
  template <class F> void ForClips(std::span<const TimelineInput> inputs, F&& call, double endsEarlier = 0) const {
    for (size_t i = 0; i < inputs.size(); ++i) {
      const Ptr<Behaviour> behaviour = Cast<Behaviour>(inputs[i].behaviour);
      if (!behaviour || !Director) continue;
      const double time = Director->time(), end = Clips[i]->end() - endsEarlier;
      call(*behaviour, *Clips[i], inputs[i].localTime, Clips[i]->start < time && time < end);
    }
  }
};

// For authors
struct TimelineUtil {
  // Makes so many clips of this kind at the end of a track, or deletes the last ones.
  static void EnsureTrackContainsClip(TimelineTrack& track, const Type* kind, int32_t count);
  static Guid NewGuid();  // of what exists in this run of the game
};

}  // namespace zarn::CustomTimeline
