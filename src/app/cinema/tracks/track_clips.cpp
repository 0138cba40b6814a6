/*
 * Brings a track to a wanted number of clips and hands out ids that count up from 1.
 */
#include "app/cinema/tracks/track_clips.h"

namespace zarn::CustomTimeline {

// A negative count empties the track, as 0 does.
void TimelineUtil::EnsureTrackContainsClip(TimelineTrack& track, const Type* kind, int32_t count) {
  while (track.clips.Count() < count) track.CreateClip(kind);
  while (track.clips.Count() > std::max(count, 0)) track.DeleteClip(track.clips.back());
}

Guid TimelineUtil::NewGuid() {
  static uint64_t last = 0;
  return {0, ++last};
}

}  // namespace zarn::CustomTimeline
