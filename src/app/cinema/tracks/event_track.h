#pragma once

#include <string>

#include "app/cinema/tracks/track_clips.h"

// Films tell the scripts where they are.
namespace zarn::CustomTimeline {

struct TLEventElement {
  std::string BroadKey, BroadVal;
};

class TLEventBehaviour : public TLBehaviour {
 public:
  List<TLEventElement> events;
  bool Pause = false;  // the film waits until the scripts let it go on
  UNSAVED int32_t index = 0;

  void DoStart(Ptr<TimelineDirector> director, const TimelineClip& clip);
  void DoStop() { played = false; }
};

class TLEventClip : public TLClip<TLEventBehaviour> {
 public:
  ClipCaps clipCaps = ClipCaps::None;
};

class TLEventTrack : public TimelineTrack {
 public:
  HIDDEN Ref<TimelineMixer> CreateMixer(TimelineDirector& director) override;
};

}  // namespace zarn::CustomTimeline
