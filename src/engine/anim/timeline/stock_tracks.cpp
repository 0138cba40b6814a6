/*
 * Supplies two kinds of tracks: one blends animation clips into a pose, the other switches an
 * object on and off. A track creates a mixer, and an animation clip creates a behaviour that
 * carries its values for the run. In each Process the mixer gets the bound object and the weights
 * of the clips and works out the result from these alone, apart from the pose it keeps for the
 * object.
 */
#include "engine/anim/timeline/stock_tracks.h"

#include <algorithm>
#include <optional>

#include "engine/anim/clip/animator.h"
#include "engine/anim/clip/pose.h"

namespace zarn {

namespace {

// Copies what it needs when it is created, so later changes to the track's clip don't reach it.
// With clipIn 1, duration 2 and timeScale 0.5, lastTime is 2.
class ClipBehaviour : public TimelineBehaviour {
 public:
  explicit ClipBehaviour(const AnimationTrackClip& from)
      : clip(from.clip), end(from.end()), lastTime(from.ToLocalTime(from.end())), stays(from.easeOut <= 0) {}
  const Ref<AnimationClip> clip;
  const double end, lastTime;  // in the timeline, and in the clip itself
  const bool stays;            // afterwards; else it has faded
};

// Accepts a component as well as a game object; anything else gives null.
Ptr<GameObject> ObjectOf(const Ptr<Object>& bound) {
  const Ptr<SceneItem> item = Cast<SceneItem>(bound);
  return item ? Ptr<GameObject>(&item->gameObject()) : nullptr;
}

class AnimationMixer : public TimelineMixer {
 public:
  explicit AnimationMixer(Ptr<AnimationTrack> track) : track(track) {}

  void Process(const Ptr<Object>& bound, std::span<const TimelineInput> inputs) override {
    const Ptr<GameObject> object = ObjectOf(bound);
    if (!object) return;
    // A pose belongs to one object, so a new binding needs a new one.
    if (!pose || posed != object) pose.emplace(posed = object);
    pose->rootOffset = track->position;
    bool isPlaying = false;
    Ptr<ClipBehaviour> ended;  // the last one that did
    for (const TimelineInput& input : inputs) {
      const Ptr<ClipBehaviour> clip = Cast<ClipBehaviour>(input.behaviour);
      if (!clip || !clip->clip) continue;
      pose->Add(clip->clip, clip->clip->TimeAt(input.localTime), input.weight);
      isPlaying = isPlaying || input.weight > 0;
      // Of the clips that are over and don't ease out, the one with the latest end wins. With ends
      // at 2 and 5, the second is held at 6.
      if (clip->stays && input.localTime >= clip->lastTime && (!ended || clip->end > ended->end)) ended = clip;
    }
    // What it has come to stays, also for those who jump over it.
    if (!isPlaying && ended) pose->Add(ended->clip, ended->clip->TimeAt(ended->lastTime), 1);
    pose->Apply();
  }

 private:
  const Ptr<AnimationTrack> track;
  Ptr<GameObject> posed;
  std::optional<Pose> pose;
};

class ActivationMixer : public TimelineMixer {
 public:
  void Process(const Ptr<Object>& bound, std::span<const TimelineInput> inputs) override {
    const Ptr<GameObject> object = ObjectOf(bound);
    const bool isActive = std::ranges::any_of(inputs, [](const TimelineInput& input) { return input.weight > 0; });
    // SetActive is called only when the state really changes.
    if (object && object->activeSelf() != isActive) object->SetActive(isActive);
  }
};

}  // namespace

Ref<TimelineBehaviour> AnimationTrackClip::CreateBehaviour() const { return MakeRef<ClipBehaviour>(*this); }

const Type* AnimationTrack::outputKind() const { return &TypeOf<Animator>(); }
Ref<TimelineMixer> AnimationTrack::CreateMixer(TimelineDirector&) { return MakeRef<AnimationMixer>(this); }

const Type* ActivationTrack::outputKind() const { return &TypeOf<GameObject>(); }
Ref<TimelineMixer> ActivationTrack::CreateMixer(TimelineDirector&) { return MakeRef<ActivationMixer>(); }

}  // namespace zarn
