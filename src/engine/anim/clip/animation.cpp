/*
 * Runs clips as states in the list `known`, which is filled from the clip fields at the first call
 * that lists, looks up, adds or removes a state. In a frame Animate first moves the clocks of the
 * enabled states on, which may send events, then mixes their clips through one Pose, and last
 * switches off what has ended. Play and Stop only change the states; the object follows at the
 * next Sample.
 */
#include "engine/anim/clip/animation.h"

#include <algorithm>

#include "engine/anim/clip/pose.h"
#include "engine/core/frame_time.h"

namespace zarn {

Animation::Animation() = default;
Animation::~Animation() = default;

void Animation::TakeClips() {
  // Set before anything is added, since AddClip calls this again and would otherwise never return.
  if (std::exchange(hasTakenClips, true)) return;
  if (clip) AddClip(clip, clip->name());
  for (const Ref<AnimationClip>& other : clips) {
    if (other && other != clip) AddClip(other, other->name());
  }
}

void Animation::AddClip(Ref<AnimationClip> added, std::string name) {
  TakeClips();
  RemoveClip(name);
  Ref<AnimationState> state = MakeRef<AnimationState>();
  state->name = std::move(name);
  state->clip = std::move(added);
  known.push_back(std::move(state));
}

void Animation::RemoveClip(std::string_view name) {
  TakeClips();
  std::erase_if(known, [&](const Ref<AnimationState>& state) { return state->name == name; });
}

List<Ref<AnimationState>> Animation::states() {
  TakeClips();
  return known;
}

Ref<AnimationState> Animation::GetState(std::string_view name) {
  TakeClips();
  const auto found = std::ranges::find_if(known, [&](const auto& state) { return state->name == name; });
  return found != known.end() ? *found : nullptr;
}

bool Animation::isPlaying() const {
  return std::ranges::any_of(known, [](const auto& state) { return state->enabled; });
}

bool Animation::Play(std::string_view name) {
  const Ref<AnimationState> state = GetState(name.empty() && clip ? std::string_view(clip->name()) : name);
  if (!state) return false;
  // Only after the lookup, so an unknown name leaves what plays alone. It also sets the found
  // state back to 0.
  Stop();
  state->enabled = true;
  return true;
}

void Animation::Stop() {
  for (const Ref<AnimationState>& state : known) {
    state->enabled = false;
    state->time = 0;
  }
}

void Animation::Sample() {
  if (!pose) pose = std::make_unique<Pose>(&gameObject());
  for (const Ref<AnimationState>& state : known) {
    if (!state->enabled || !state->clip) continue;
    pose->Add(state->clip, state->clip->TimeAt(static_cast<double>(state->time)), state->weight);
  }
  pose->Apply();
}

void Animation::OnEnable() {
  AnimatedComponent::OnEnable();
  if (playAutomatically && !isPlaying()) Play();
}

void Animation::Advance(AnimationState& state, float seconds) {
  // Events count when they lie after the first time, so a start at 0 looks from -1 to catch one at
  // 0.
  const double before = state.time > 0 ? static_cast<double>(state.time) : -1;
  const float step = seconds * state.speed;
  state.time += step;
  if (state.clip && step > 0) state.clip->SendEvents(gameObject(), before, static_cast<double>(state.time));
}

void Animation::Animate() {
  const List<Ref<AnimationState>> playing = known;  // events may change them
  for (const Ref<AnimationState>& state : playing) {
    if (state->enabled) Advance(*state, FrameTime::deltaTime);
  }
  if (!isPlaying()) return;
  Sample();
  for (const Ref<AnimationState>& state : playing) {
    // Checked after Sample so that the end is shown: at 1.2 of a clip of 1 second TimeAt gives 1.
    // A state without a clip has length 0 and ends at once.
    const bool isOver = state->enabled && !(state->clip && state->clip->isLooping) && state->time >= state->length();
    if (!isOver) continue;
    state->enabled = false;
    state->time = 0;
  }
}

}  // namespace zarn
