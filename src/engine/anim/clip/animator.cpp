/*
 * Walks through the states of a controller, with `current` playing and `next` set only while a
 * fade is under way. Advance moves their clocks, sends the events, ends a finished fade, follows
 * at most one transition when no fade runs, and shows the result through a Pose. Both hold indices
 * into the states of the controller, so they must be cleared when it is replaced.
 */
#include "engine/anim/clip/animator.h"

#include <algorithm>

#include "engine/anim/clip/pose.h"
#include "engine/core/frame_time.h"

namespace zarn {

List<Ref<AnimationClip>> AnimatorController::animationClips() const {
  List<Ref<AnimationClip>> clips;
  for (const AnimatorState& state : states) {
    if (state.clip && !clips.Contains(state.clip)) clips.push_back(state.clip);
  }
  return clips;
}

int AnimatorController::FindState(std::string_view name) const {
  const auto found = std::ranges::find_if(states, [&](const AnimatorState& state) { return state.name == name; });
  return found != states.end() ? static_cast<int>(found - states.begin()) : -1;
}

Animator::Animator() = default;
Animator::~Animator() = default;

void Animator::SetController(Ref<AnimatorController> controller) {
  ownController = std::move(controller);
  current = next = {};
  values = {};
  if (!ownController) return;
  // SetFloat only writes to names that are here, so each parameter needs its entry from the start.
  for (const auto& [name, type] : ownController->parameters) values[name] = 0;
}

const AnimatorState& Animator::StateOf(const Playing& playing) const {
  return ownController->states[static_cast<size_t>(playing.state)];
}

void Animator::Play(std::string_view name, float normalizedTime) {
  if (!HasState(name)) return;
  current = {ownController->FindState(name)};
  // stateLength() reads `current`, so the state has to be set first: 0.5 of 2 seconds starts at 1.
  current.time = static_cast<double>(normalizedTime * stateLength());
  next = {};
}

void Animator::SetFloat(std::string_view parameter, float value) {
  if (float* place = values.Find(parameter)) *place = value;
}

float Animator::GetFloat(std::string_view parameter) const {
  const float* place = values.Find(parameter);
  return place != nullptr ? *place : 0;
}

std::string Animator::stateName() const { return current ? StateOf(current).name : std::string(); }
float Animator::stateLength() const { return current ? StateOf(current).length() : 0; }
float Animator::normalizedTime() const { return stateLength() > 0 ? static_cast<float>(current.time) / stateLength() : 0; }

void Animator::Animate() { Advance(ignoresTimeScale ? FrameTime::unscaledDeltaTime : FrameTime::deltaTime); }

void Animator::Advance(float seconds) {
  if (!current && ownController && !ownController->states.empty()) current.state = 0;
  if (!current) return;
  seconds *= speed;
  // An event of a clip may play another state or set another controller.
  AdvanceState(current, seconds);
  if (next) {
    AdvanceState(next, seconds);
    fadeTime += seconds;
    // `next` is asked again because its own events may have cleared it. The state keeps the time
    // it reached while fading in, and its transitions can be followed in this same step.
    if (next && fadeTime >= fadeDuration) current = std::exchange(next, {});
  }
  if (current && !next) FollowTransitions();
  Show();
}

void Animator::AdvanceState(Playing& playing, float seconds) {
  // The first step looks from just before the start, so an event exactly there is sent. Later
  // steps begin where the last one ended, which sends none twice.
  const double before = playing.hasBegun ? playing.time : playing.time - 1e-6;
  playing.hasBegun = true;
  playing.time += static_cast<double>(seconds * StateOf(playing).speed);
  // Events come last and the clip is held here, as one may replace the controller and with it the
  // state.
  if (const Ref<AnimationClip> clip = StateOf(playing).clip) clip->SendEvents(gameObject(), before, playing.time);
}

void Animator::FollowTransitions() {
  if (!Follow(ownController->anyTransitions, true)) Follow(StateOf(current).transitions, false);
}

bool Animator::Follow(const List<AnimatorTransition>& transitions, bool isFromAnywhere) {
  for (const AnimatorTransition& transition : transitions) {
    const int to = ownController->FindState(transition.to);
    // Without the check for the same state, a condition that goes on holding could start that
    // state anew again and again.
    if (to < 0 || (isFromAnywhere && to == current.state) || !Holds(transition)) continue;
    // Triggers go out only here, once the transition is taken, so one that is set waits until it
    // is used.
    for (const AnimatorCondition& condition : transition.conditions) {
      const AnimatorParameterType* type = ownController->parameters.Find(condition.parameter);
      if (type != nullptr && *type == AnimatorParameterType::Trigger) ResetTrigger(condition.parameter);
    }
    fadeTime = 0;
    fadeDuration = transition.duration;
    (fadeDuration > 0 ? next : current) = {to};
    return true;
  }
  return false;
}

bool Animator::Holds(const AnimatorTransition& transition) const {
  if (normalizedTime() < transition.exitTime) return false;
  return std::ranges::all_of(transition.conditions, [&](const AnimatorCondition& condition) {
    const float value = GetFloat(condition.parameter);
    switch (condition.mode) {
      case AnimatorConditionMode::If: return value != 0;
      case AnimatorConditionMode::IfNot: return value == 0;
      case AnimatorConditionMode::Greater: return value > condition.value;
      case AnimatorConditionMode::Less: return value < condition.value;
      case AnimatorConditionMode::Equals: return value == condition.value;
      case AnimatorConditionMode::NotEqual: return value != condition.value;
    }
    return false;
  });
}

void Animator::Show() {
  if (!pose) pose = std::make_unique<Pose>(&gameObject());
  // `next` is only set with a fadeDuration above 0, so this never divides by 0.
  const float fade = next ? std::clamp(fadeTime / fadeDuration, 0.0f, 1.0f) : 0;
  const auto add = [&](const Playing& playing, float weight) {
    // A state without a clip adds nothing, and Pose fills its share with the values from the
    // beginning.
    const Ref<AnimationClip> clip = playing ? StateOf(playing).clip : nullptr;
    if (clip) pose->Add(clip, clip->TimeAt(playing.time), weight);
  };
  add(current, 1 - fade);
  add(next, fade);
  pose->Apply();
}

}  // namespace zarn
