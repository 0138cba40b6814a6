#pragma once

#include <initializer_list>
#include <span>

#include "app/scripts/runtime/calls.h"

namespace zarn {

// A passive of a player. A family is known by the first four digits of its triggers' ids; the fifth is the level.
struct TriggerRef : Ref<PlayerTriggerNode> {
  using Ref::Ref;
  TriggerRef(const Ref<PlayerTriggerNode>& node) : Ref(node) {}
  // Its values "v0", "v1" …; errors without a passive.
  Fp v(int i) const;
  int n(int i, int missing = 0) const;  // without the fraction, which the trigger keeps
};

TriggerRef Trigger(const Ptr<PlayerObj>& player, int family);  // active or not
Fp Bonus(const Ptr<PlayerObj>& player, int family, int value = 0);  // its "v0", or another value; 0 without it
bool HasAll(const Ptr<PlayerObj>& player, std::span<const int> families);
bool HasAny(const Ptr<PlayerObj>& player, std::span<const int> families);
inline bool HasAll(const Ptr<PlayerObj>& player, std::initializer_list<int> families) {
  return HasAll(player, std::span(families.begin(), families.size()));
}
inline bool HasAny(const Ptr<PlayerObj>& player, std::initializer_list<int> families) {
  return HasAny(player, std::span(families.begin(), families.size()));
}
// A new one beside those it has; none for an id without a row.
TriggerRef AddTrigger(const Ptr<PlayerObj>& player, int id, int level);

}  // namespace zarn
