/*
 * Finds a player's passives by family and reads their numbers. Bonus, HasAll and HasAny go through
 * Trigger, so they share its range search and its answer for a missing player or manager: an empty
 * reference, which counts as no.
 */
#include "app/scripts/runtime/triggers.h"

#include <algorithm>

#include "app/battle/player/trigger/player_trigger_mgr.h"

namespace zarn {
namespace {

// Indexed straight by i in v and n, so i must be 0 to 9.
constexpr const char* valueNames[] = {"v0", "v1", "v2", "v3", "v4", "v5", "v6", "v7", "v8", "v9"};

}  // namespace

Fp TriggerRef::v(int i) const { return (*this)->ParamSet->GetFp(valueNames[i]); }
int TriggerRef::n(int i, int missing) const {
  return static_cast<int32_t>((*this)->ParamSet->GetFp(valueNames[i], missing));
}

TriggerRef Trigger(const Ptr<PlayerObj>& player, int family) {
  if (!player || !player->TriggerMgr) return {};
  // Family 3250 searches the ids 32501 to 32505.
  return player->TriggerMgr->FindTriggerByIdxRange(family * 10 + 1, family * 10 + 5, true, false);
}

Fp Bonus(const Ptr<PlayerObj>& player, int family, int value) {
  const TriggerRef trigger = Trigger(player, family);
  return trigger ? trigger.v(value) : Fp::Zero;
}

// An empty list gives true here and false in HasAny.
bool HasAll(const Ptr<PlayerObj>& player, std::span<const int> families) {
  return std::ranges::all_of(families, [&](int family) { return static_cast<bool>(Trigger(player, family)); });
}
bool HasAny(const Ptr<PlayerObj>& player, std::span<const int> families) {
  return std::ranges::any_of(families, [&](int family) { return static_cast<bool>(Trigger(player, family)); });
}

TriggerRef AddTrigger(const Ptr<PlayerObj>& player, int id, int level) {
  // Without a player the node stays null, so the next line returns before it reaches TriggerMgr.
  const Ref<PlayerTriggerNode> node = player ? PlayerTriggerMgr::NewTriggerNode(id, level) : nullptr;
  if (!node || !player->TriggerMgr->AddTriggerNode(node)) return {};
  return node;
}

}  // namespace zarn
