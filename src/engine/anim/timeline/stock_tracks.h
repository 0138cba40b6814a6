#pragma once

#include "engine/anim/clip/animation_clip.h"
#include "engine/anim/timeline/timeline.h"

namespace zarn {

class AnimationTrackClip : public TimelineClip {
 public:
  Ref<AnimationClip> clip;
  HIDDEN Ref<TimelineBehaviour> CreateBehaviour() const override;
};

// Animates the object that is bound, and what stands below it.
class AnimationTrack : public TimelineTrack {
 public:
  Vector3 position;  // added to where the clips put the object; may change while it plays

  PROPERTY const Type* outputKind() const override;
  HIDDEN Ref<TimelineMixer> CreateMixer(TimelineDirector& director) override;
};

// The object that is bound is active during the clips only. After the end it stays as it is.
class ActivationTrack : public TimelineTrack {
 public:
  PROPERTY const Type* outputKind() const override;
  HIDDEN Ref<TimelineMixer> CreateMixer(TimelineDirector& director) override;
};

}  // namespace zarn
