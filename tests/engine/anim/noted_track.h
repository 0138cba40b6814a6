#pragma once

#include <functional>

#include "engine/anim/timeline/timeline_director.h"
#include "engine/bench.h"
#include "engine/core/format.h"

namespace zarn {

// A clip that says when it is there: "a=0.5" at that local time, "a-" when its run has ended.
class NotedClip : public TimelineClip {
 public:
  std::string text;
  HIDDEN Ref<TimelineBehaviour> CreateBehaviour() const override;
};

class NotedBehaviour : public TimelineBehaviour {
 public:
  std::string text;
  HIDDEN void OnGraphStop() override { Bench::Note(text + "-"); }
};

class NotedTrack : public TimelineTrack {
 public:
  HIDDEN static inline std::function<void(TimelineDirector&)> onProcess;
  HIDDEN Ref<TimelineMixer> CreateMixer(TimelineDirector& director) override;
};

class NotedMarker : public TimelineMarker {
 public:
  std::string text;
};

class MarkerEar : public Component, public IMarkerReceiver {
 public:
  HIDDEN static inline std::function<void(TimelineDirector&, const std::string&)> onMarker;
  HIDDEN void OnMarker(TimelineMarker& marker, TimelineDirector& director) override;
};

}  // namespace zarn
