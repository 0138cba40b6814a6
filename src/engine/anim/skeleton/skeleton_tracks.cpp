/*
 * Keeps one entry per track and lays their animations over each other on a skeleton. Advance only
 * moves times and raises events; Apply writes the pose. Changes to a track pass through Begin or
 * ClearTrack, which note in a shared list the animations whose traces the next Apply has to
 * remove. Listeners may change tracks during any event, so tracks are updated before the events
 * are raised.
 */
#include "engine/anim/skeleton/skeleton_tracks.h"

#include "engine/anim/clip/passed_events.h"

namespace zarn {

// With a duration of 2, a looping time of 5 gives 1 and one of -0.5 gives 1.5, while without a
// loop 5 stays at 2. A duration of 0 is clamped as well, since fmod by 0 gives no number.
static float WrapTime(float time, float duration, bool loop) {
  if (!loop || duration <= 0) return std::clamp(time, 0.0f, duration);
  const float rest = std::fmod(time, duration);
  return rest < 0 ? rest + duration : rest;
}

float SkeletonTrackEntry::animationTime() const { return animation ? WrapTime(trackTime, animation->duration, loop) : 0; }

Ref<SkeletonTrackEntry> SkeletonTracks::GetCurrent(int track) const {
  return track >= 0 && track < current.Count() ? current[static_cast<size_t>(track)] : nullptr;
}

void SkeletonTracks::Wipe(const Ref<SkeletonMotion>& motion) {
  if (motion && !wiped.Contains(motion)) wiped.push_back(motion);
}

Ref<SkeletonTrackEntry> SkeletonTracks::Begin(int track, Ref<SkeletonMotion> animation, float mixDuration) {
  if (track < 0 || track > 255) ThrowIndex(track, 256);
  // Tracks that are skipped over stay null.
  if (track >= current.Count()) current.resize(static_cast<size_t>(track) + 1);
  const Ref<Entry> old = current[static_cast<size_t>(track)];
  const Ref<Entry> entry = MakeRef<Entry>();
  entry->animation = std::move(animation);
  entry->track = track;
  entry->mixDuration = mixDuration;
  if (old) {
    // An entry remembers only one animation it fades from, so what the old one was still fading
    // from is wiped.
    Wipe(old->former);
    if (mixDuration > 0) {
      entry->former = old->animation;
      // The old animation stands still at this time while it fades out.
      entry->formerTime = old->animationTime();
    } else if (!entry->animation) {
      Wipe(old->animation);
    }
  }
  current[static_cast<size_t>(track)] = entry;
  if (old) {
    // Listeners get the old entry before End, after which it reads as null.
    ended.Raise(old);
    old->End();
  }
  started.Raise(entry);
  return entry;
}

Ref<SkeletonTrackEntry> SkeletonTracks::SetAnimation(int track, Ref<SkeletonMotion> animation, bool loop) {
  if (!animation) ThrowNullReference();
  // Only a track that already has an entry, even an empty one, fades; otherwise the animation
  // shows in full at once.
  const Ref<Entry> entry = Begin(track, std::move(animation), GetCurrent(track) ? data->defaultMix : 0);
  entry->loop = loop;
  return entry;
}

Ref<SkeletonTrackEntry> SkeletonTracks::SetEmptyAnimation(int track, float mixDuration) {
  return Begin(track, nullptr, mixDuration);
}

void SkeletonTracks::ClearTrack(int track) {
  const Ref<Entry> old = GetCurrent(track);
  if (!old) return;
  Wipe(old->former);
  Wipe(old->animation);
  // Emptied before the event, so that an animation a listener starts on this track isn't lost.
  current[static_cast<size_t>(track)] = nullptr;
  ended.Raise(old);
  old->End();
}

void SkeletonTracks::ClearTracks() {
  for (int track = 0; track < current.Count(); ++track) ClearTrack(track);
}

void SkeletonTracks::Advance(float seconds, bool tellsEvents) {
  for (size_t i = 0; i < current.size(); ++i) {
    const Ref<Entry> entry = current[i];
    if (!entry) continue;
    // At the start -1 lies before everything, so that an event at time 0 counts as passed in the
    // first step.
    const double since = entry->trackTime > 0 ? static_cast<double>(entry->trackTime) : -1;
    const float step = seconds * entry->timeScale;
    // The fade runs in the time given to Advance, whatever the entry's own timeScale is.
    entry->mixTime += seconds;
    entry->trackTime += step;
    if (step > 0) TellPassed(entry, since, tellsEvents);
  }
}

// A listener may change all tracks.
void SkeletonTracks::TellPassed(const Ref<Entry>& entry, double since, bool tellsEvents) {
  const Ref<SkeletonMotion> motion = entry->animation;
  if (!motion) return;
  const double now = static_cast<double>(entry->trackTime);
  const double round = entry->loop ? static_cast<double>(motion->duration) : 0;
  // The end is handled like an event at the animation's duration, so it follows the same rules for
  // loops.
  const auto ends = PassedEvents(List<SkeletonEvent>{{.time = motion->duration}}, round, since, now);
  bool hasEnd = !ends.empty();
  const auto tellEnd = [&] {
    if (std::exchange(hasEnd, false) && entry) completed.Raise(entry);
  };
  for (const auto& [moment, event] : PassedEvents(motion->events, round, since, now)) {
    // The moment less the event's own time is the start of its round. With a duration of 2, an
    // event at 0.5 that passes at 2.5 belongs to the round from 2, so the end at 2 is told first.
    const bool isOfNextRound = hasEnd && moment - static_cast<double>(event.time) >= ends[0].moment;
    if (isOfNextRound) tellEnd();
    if (tellsEvents && entry) eventPassed.Raise(entry, event);
  }
  tellEnd();
}

void SkeletonTracks::Apply(Skeleton& skeleton) {
  using MixFrom = Skeleton::MixFrom;
  // Applied with a share of 0 over the setup pose, which puts back what the animation had moved.
  // This comes before the tracks, which may move the same things again.
  for (const Ref<SkeletonMotion>& motion : wiped) skeleton.Apply(*motion, 0, 0, MixFrom::Setup);
  wiped.clear();
  for (size_t i = 0; i < current.size(); ++i) {
    const Ref<Entry> entry = current[i];
    if (!entry) continue;
    const MixFrom below = i == 0 ? MixFrom::Setup : MixFrom::Present;
    // After 0.1 of a mixDuration of 0.4 the share is 0.25, and the former animation gets 0.75.
    const float share = entry->mixDuration > 0 ? std::min(entry->mixTime / entry->mixDuration, 1.0f) : 1;
    const bool isFading = static_cast<bool>(entry->former);
    if (isFading) skeleton.Apply(*entry->former, entry->formerTime, 1 - share, below, entry->animation.Get());
    // Dropped only after it was applied once more with a share of 0, so nothing of it remains in
    // the pose.
    if (share >= 1) entry->former = nullptr;
    if (entry->animation) {
      // During a fade the former animation has already been laid over what is below, so this one
      // mixes with the present values.
      skeleton.Apply(*entry->animation, entry->animationTime(), share, isFading ? MixFrom::Present : below);
    }
  }
}

}  // namespace zarn
