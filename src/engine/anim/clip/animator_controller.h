#pragma once

#include "engine/anim/clip/animation_clip.h"
#include "engine/core/ordered_map.h"

namespace zarn {

enum class AnimatorParameterType : uint8_t { Float, Int, Bool, Trigger };  // a trigger goes out once it was used
enum class AnimatorConditionMode : uint8_t { If, IfNot, Greater, Less, Equals, NotEqual };

struct AnimatorCondition {
  std::string parameter;
  AnimatorConditionMode mode = AnimatorConditionMode::If;
  float value = 0;
};

struct AnimatorTransition {
  std::string to;
  List<AnimatorCondition> conditions;  // all must hold
  // Not before this part of the state has played; 1 is its end. Without conditions and without this it would
  // leave at once.
  float exitTime = 0;
  float duration = 0;  // in seconds, in which one state fades into the other
};

struct AnimatorState {
  std::string name;
  Ref<AnimationClip> clip;
  float speed = 1;
  List<AnimatorTransition> transitions;  // the first whose conditions hold is taken

  PROPERTY float length() const { return clip ? clip->length() : 1; }
};

// The states of animators and how one leads to another.
//
//   {$type: "AnimatorController", parameters: {open: "Bool"}, states: [
//     {name: "Closed", transitions: [{to: "Open", conditions: [{parameter: "open"}]}]},
//     {name: "Open", clip: "Door/Open"}]}
class AnimatorController : public DataAsset {
 public:
  OrderedMap<std::string, AnimatorParameterType> parameters;
  List<AnimatorState> states;                // the first one is where it begins
  List<AnimatorTransition> anyTransitions;   // from every state but the one that they lead to

  PROPERTY List<Ref<AnimationClip>> animationClips() const;
  int FindState(std::string_view name) const;  // its place, -1 when there is none
};

}  // namespace zarn
