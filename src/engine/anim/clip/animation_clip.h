#pragma once

#include <string>

#include "engine/anim/curve/animation_curve.h"
#include "engine/assets/basic_assets.h"
#include "engine/scene/game_object.h"

namespace zarn {

// What one member of an object does in a clip.
struct ClipCurve {
  std::string path;                     // of the object, below the animated one: "Body/Arm"; empty: that itself
  std::string component = "Transform";  // or "GameObject", of which `active` can be animated
  std::string member;                   // "localPosition", "color.a"
  List<AnimationCurve> curves;          // one for each of its numbers
};

// Calls a method on the components of the animated object.
struct ClipEvent {
  float time = 0;
  std::string method;
  Any argument;
};

//   {$type: "AnimationClip", isLooping: true, curves: [
//     {path: "Arm", member: "localEulerAngles.z", curves: [{keys: [[0, 0], [0.5, 90], [1, 0]]}]}]}
class AnimationClip : public DataAsset {
 public:
  float duration = 0;  // 0: until the last key
  bool isLooping = false;
  List<ClipCurve> curves;
  List<ClipEvent> events;

  PROPERTY float length() const;

  // The time within the clip, for one that has gone on for so long.
  HIDDEN float TimeAt(double played) const;
  // What lies between two such times, the second included. Begin with a time below 0.
  HIDDEN void SendEvents(const GameObject& receiver, double from, double to) const;
};

}  // namespace zarn
