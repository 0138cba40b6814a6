#pragma once

#include "engine/anim/tween/tweens.h"
#include "engine/ui/controls/wired_call.h"

namespace zarn {

// A tween that stands in a template.
//
//   {$type: "TweenAnimation", id: "in", component: "CanvasGroup", member: "alpha", from: [0], to: [1], duration: 0.2}
class TweenAnimation : public Component {
 public:
  std::string id;  // by which groups of them are played
  Ptr<GameObject> target;               // null: this object
  std::string component = "Transform";  // of the target
  std::string member = "localPosition";
  List<float> from;  // empty: as it is when the tween begins
  List<float> to;
  bool isRelative = false;  // `to` is added to where it begins

  float delay = 0;
  float duration = 1;
  int loops = 1;  // below 0: for ever
  LoopType loopType = LoopType::Restart;
  Ease ease = Tween::defaultEase;
  AnimationCurve easeCurve;  // for Ease::Custom
  bool ignoresTimeScale = false;
  bool autoPlay = true;

  Event<> onComplete;
  List<WiredCall> wiredComplete;

  // Null until it is made: when the object wakes, if it plays by itself. It can be played again and ends with this.
  PROPERTY Ref<Tween> tween() const { return made; }
  Ref<Tween> CreateTween();  // in place of the one before
  Ref<Tween> NeedTween() { return made ? made : CreateTween(); }

  HIDDEN void Awake() override;
  HIDDEN void OnDestroy() override;

 private:
  Ref<Tween> made;
};

}  // namespace zarn
