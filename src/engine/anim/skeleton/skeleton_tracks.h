#pragma once

#include "engine/anim/skeleton/skeleton.h"
#include "engine/core/event.h"

namespace zarn {

// An animation on a track. It reads as null once another one has taken its place.
class SkeletonTrackEntry : public Object {
 public:
  Ref<SkeletonMotion> animation;  // null: the empty one, which shows the setup pose
  int track = 0;
  bool loop = false;
  float trackTime = 0;  // counts on in loops
  float timeScale = 1;
  float mixDuration = 0;  // in which it takes over from the one before

  PROPERTY float animationTime() const;  // within the animation

 private:
  friend class SkeletonTracks;
  float mixTime = 0;
  Ref<SkeletonMotion> former;  // that it takes over from
  float formerTime = 0;
};

// What a skeleton plays. Each track changes what those below it have left, as far as its animation goes.
class SkeletonTracks : public Object {
 public:
  explicit SkeletonTracks(Ref<SkeletonData> data) : data(std::move(data)) {}

  using Entry = SkeletonTrackEntry;

  // Where the new animation moves nothing, the pose of the old one stays, unless they fade or the empty one stood
  // between them.
  Ref<Entry> SetAnimation(int track, Ref<SkeletonMotion> animation, bool loop);
  Ref<Entry> SetEmptyAnimation(int track, float mixDuration);
  void ClearTrack(int track);  // what it has moved goes back to the setup pose
  void ClearTracks();
  Ref<Entry> GetCurrent(int track) const;
  PROPERTY int trackCount() const { return current.Count(); }

  Event<Ref<Entry>> started;
  Event<Ref<Entry>> ended;      // another one has taken its place, or the track was cleared
  Event<Ref<Entry>> completed;  // it has come to its end; when it loops, each time
  Event<Ref<Entry>, SkeletonEvent> eventPassed;

  void Advance(float seconds, bool tellsEvents = true);
  HIDDEN void Apply(Skeleton& skeleton);

 private:
  Ref<Entry> Begin(int track, Ref<SkeletonMotion> animation, float mixDuration);
  void Wipe(const Ref<SkeletonMotion>& motion);
  void TellPassed(const Ref<Entry>& entry, double since, bool tellsEvents);

  const Ref<SkeletonData> data;
  List<Ref<Entry>> current;          // by track
  List<Ref<SkeletonMotion>> wiped;   // whose traces vanish with the next pose
};

}  // namespace zarn
