#include "engine/anim/timeline/timeline_run.h"

#include <algorithm>

namespace zarn {

TimelineRun::TimelineRun(const Timeline& timeline, TimelineDirector& director) {
  for (const Ref<TimelineMarker>& marker : timeline.markers) marks.push_back({marker, nullptr});
  for (const Ref<TimelineTrack>& track : timeline.tracks) {
    if (!track) continue;
    for (const Ref<TimelineMarker>& marker : track->markers) marks.push_back({marker, track});
    Track run{track, track->CreateMixer(director), track->clips, {}};
    for (const Ref<TimelineClip>& clip : run.clips) run.inputs.push_back({clip->CreateBehaviour()});
    tracks.push_back(std::move(run));
  }
}

void TimelineRun::Start() {
  for (const Track& track : tracks) {
    if (track.mixer) track.mixer->OnGraphStart();
    for (const TimelineInput& input : track.inputs) {
      if (input.behaviour) input.behaviour->OnGraphStart();
    }
  }
}

void TimelineRun::Stop() {
  End();
  for (const Track& track : tracks) {
    if (track.mixer) track.mixer->OnGraphStop();
    for (const TimelineInput& input : track.inputs) {
      if (input.behaviour) input.behaviour->OnGraphStop();
    }
  }
}

static float WeightAt(const TimelineRun::Track& track, const TimelineClip& clip, double time, double length) {
  const bool isInside = time >= clip.start && (time < clip.end() || (time == clip.end() && time >= length));
  if (!isInside) return 0;
  double in = clip.easeIn, out = clip.easeOut;
  for (const Ref<TimelineClip>& other : track.clips) {
    const double overlap = std::min(other->end(), clip.end()) - std::max(other->start, clip.start);
    if (overlap <= 0) continue;
    if (other->start < clip.start) in = std::max(in, overlap);
    if (other->start > clip.start) out = std::max(out, overlap);
  }
  const double coming = in > 0 ? (time - clip.start) / in : 1;
  const double going = out > 0 ? (clip.end() - time) / out : 1;
  return static_cast<float>(std::clamp(std::min(coming, going), 0.0, 1.0));
}

void TimelineRun::Update(Track& track, double time, double length) {
  for (size_t i = 0; i < track.clips.size(); ++i) {
    const TimelineClip& clip = *track.clips[i];
    track.inputs[i].weight = WeightAt(track, clip, time, length);
    track.inputs[i].localTime = clip.ToLocalTime(time);
  }
}

std::vector<TimelineRun::Mark> TimelineRun::MarksBetween(double after, double upTo) const {
  std::vector<Mark> found;
  for (const Mark& mark : marks) {
    if (mark.marker && mark.marker->time > after && mark.marker->time <= upTo) found.push_back(mark);
  }
  std::ranges::stable_sort(found, {}, [](const Mark& mark) { return mark.marker->time; });
  return found;
}

}  // namespace zarn
