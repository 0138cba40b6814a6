#pragma once

#include <memory>

#include "engine/anim/clip/animated_component.h"
#include "engine/anim/clip/animation_clip.h"

namespace zarn {

class Pose;

// A clip of an Animation. Its time may be written by hand.
class AnimationState : public Object {
 public:
  std::string name;
  Ref<AnimationClip> clip;
  float time = 0;
  float speed = 1;
  float weight = 1;      // beside others that play
  bool enabled = false;  // it plays

  PROPERTY float length() const { return clip ? clip->length() : 0; }
  PROPERTY float normalizedTime() const { return length() > 0 ? time / length() : 0; }
  void SetNormalizedTime(float part) { time = part * length(); }
};

// Plays clips by name. One that doesn't loop leaves its end behind.
class Animation : public AnimatedComponent {
 public:
  Animation();
  ~Animation() override;

  Ref<AnimationClip> clip;  // the default one
  List<Ref<AnimationClip>> clips;  // the others, each under its own name
  bool playAutomatically = true;

  // From its beginning, and all others stop. Without a name the default clip; false when there is no such one.
  bool Play(std::string_view name = {});
  void Stop();    // all of them, which go back to their beginnings
  void Sample();  // shows those that play as they stand, at once

  void AddClip(Ref<AnimationClip> clip, std::string name);  // in place of one of that name
  void RemoveClip(std::string_view name);
  Ref<AnimationState> GetState(std::string_view name);
  PROPERTY List<Ref<AnimationState>> states();
  PROPERTY int clipCount() { return states().Count(); }
  PROPERTY bool isPlaying() const;

  HIDDEN void OnEnable() override;

 protected:
  void Animate() override;

 private:
  void TakeClips();
  void Advance(AnimationState& state, float seconds);

  List<Ref<AnimationState>> known;
  std::unique_ptr<Pose> pose;
  bool hasTakenClips = false;
};

}  // namespace zarn
