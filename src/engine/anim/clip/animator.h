#pragma once

#include <memory>

#include "engine/anim/clip/animated_component.h"
#include "engine/anim/clip/animator_controller.h"

namespace zarn {

class Pose;

// Plays the states of a controller. A disabled one stands still, but may be advanced by hand.
class Animator : public AnimatedComponent {
 public:
  Animator();
  ~Animator() override;

  SAVED PROPERTY Ref<AnimatorController> controller() const { return ownController; }
  void SetController(Ref<AnimatorController> controller);
  float speed = 1;
  bool ignoresTimeScale = false;  // of the game

  // Nothing happens for states and parameters that the controller doesn't have.
  void Play(std::string_view state, float normalizedTime = 0);
  bool HasState(std::string_view state) const { return ownController && ownController->FindState(state) >= 0; }
  // By 0: what was changed shows at once.
  void Advance(float seconds);

  void SetFloat(std::string_view parameter, float value);
  void SetInteger(std::string_view parameter, int value) { SetFloat(parameter, static_cast<float>(value)); }
  void SetBool(std::string_view parameter, bool value) { SetFloat(parameter, value ? 1 : 0); }
  void SetTrigger(std::string_view parameter) { SetFloat(parameter, 1); }
  void ResetTrigger(std::string_view parameter) { SetFloat(parameter, 0); }
  float GetFloat(std::string_view parameter) const;
  int GetInteger(std::string_view parameter) const { return static_cast<int>(GetFloat(parameter)); }
  bool GetBool(std::string_view parameter) const { return GetFloat(parameter) != 0; }

  // Of the present state; while it fades into another, that is still the former one.
  PROPERTY std::string stateName() const;
  PROPERTY float stateLength() const;     // in seconds
  PROPERTY float normalizedTime() const;  // 1 at the end of the state, 1.5 half a round later
  PROPERTY bool isInTransition() const { return static_cast<bool>(next); }

 protected:
  void Animate() override;

 private:
  struct Playing {
    int state = -1;  // of the controller
    double time = 0;
    bool hasBegun = false;
    explicit operator bool() const { return state >= 0; }
  };
  const AnimatorState& StateOf(const Playing& playing) const;

  void AdvanceState(Playing& playing, float seconds);
  void FollowTransitions();
  bool Follow(const List<AnimatorTransition>& transitions, bool isFromAnywhere);
  bool Holds(const AnimatorTransition& transition) const;
  void Show();

  Ref<AnimatorController> ownController;
  OrderedMap<std::string, float> values;
  Playing current, next;
  float fadeTime = 0, fadeDuration = 0;
  std::unique_ptr<Pose> pose;
};

}  // namespace zarn
