/*
 * Keeps enabled components sorted by order number, then instance id, and gives each its turn in
 * AnimateAll.
 */
#include "engine/anim/clip/animated_component.h"

#include <algorithm>

namespace zarn {

namespace {

std::vector<AnimatedComponent*> turns;  // in the order of their turns

bool IsBefore(const AnimatedComponent* a, const AnimatedComponent* b) {
  return std::pair(a->Order(), a->InstanceId()) < std::pair(b->Order(), b->InstanceId());
}

}  // namespace

void AnimatedComponent::OnEnable() { turns.insert(std::upper_bound(turns.begin(), turns.end(), this, &IsBefore), this); }

void AnimatedComponent::OnDisable() { std::erase(turns, this); }

void AnimatedComponent::AnimateAll() {
  // A turn may enable, disable or destroy components, so the loop walks a copy and checks each one
  // again.
  const std::vector<Ptr<AnimatedComponent>> due(turns.begin(), turns.end());
  for (const Ptr<AnimatedComponent>& component : due) {
    if (component && component->isActiveAndEnabled()) component->Guarded([&] { component->Animate(); });
  }
}

}  // namespace zarn
