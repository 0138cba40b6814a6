/*
 * Holds the parts of timelines and tracks that need more than a line: making clips, measuring the
 * length and finding tracks by name.
 */
#include "engine/anim/timeline/timeline.h"

#include <algorithm>

#include "engine/core/type.h"

namespace zarn {

Ref<TimelineMixer> TimelineTrack::CreateMixer(TimelineDirector&) { return nullptr; }

Ref<TimelineClip> TimelineTrack::CreateClip(const Type* type) {
  if (type == nullptr) ThrowNullReference();
  const Any created = type->Create();
  clips.push_back(Ref<TimelineClip>(created.ToObject<TimelineClip>()));
  // Asked of the finished clip, since each kind may have its own standard duration.
  clips.back()->duration = clips.back()->standardDuration();
  return clips.back();
}

double Timeline::length() const {
  // A set duration wins, even if clips end later; with 0, clips ending at 2 and 5 give 5.
  if (duration > 0) return duration;
  double last = 0;
  for (const Ref<TimelineTrack>& track : tracks) {
    for (const Ref<TimelineClip>& clip : track->clips) last = std::max(last, clip->end());
  }
  return last;
}

Ref<TimelineTrack> Timeline::FindTrack(std::string_view name) const {
  // With equal names the first track is found.
  const auto found = std::ranges::find_if(tracks, [&](const auto& track) { return track->name == name; });
  return found != tracks.end() ? *found : nullptr;
}

}  // namespace zarn
