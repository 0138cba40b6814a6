#pragma once

#include <vector>

#include "engine/anim/timeline/timeline.h"

namespace zarn {

// A timeline as it was when its director began to play it. The tracks, their clips and their markers stay those
// of that moment; times are read as they are.
class TimelineRun : public Object {
 public:
  TimelineRun(const Timeline& timeline, TimelineDirector& director);

  void Start();
  void Stop();

  struct Track {
    Ref<TimelineTrack> track;
    Ref<TimelineMixer> mixer;
    List<Ref<TimelineClip>> clips;
    std::vector<TimelineInput> inputs;
  };
  // Brings the inputs of a track to a moment.
  static void Update(Track& track, double time, double length);

  std::vector<Track> tracks;

  // Those behind one moment and up to another, in their order. Each with its track, or null.
  struct Mark {
    Ref<TimelineMarker> marker;
    Ref<TimelineTrack> track;
  };
  std::vector<Mark> MarksBetween(double after, double upTo) const;

 private:
  std::vector<Mark> marks;
};

}  // namespace zarn
