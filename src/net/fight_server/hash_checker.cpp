/*
 * Compares the checksums that fighters report for the same frame. Each fighter has a fixed slot,
 * and a frame is forgotten once all slots are filled and equal.
 */
#include "net/fight_server/hash_checker.h"

#include <algorithm>

namespace zarn::FightServer {

void HashChecker::AddToCheck(const std::string& fighterId) {
  // The size before the insertion is the slot: 0, 1, 2 and so on. A repeated id keeps its slot.
  if (NeedCheck()) UserId2Idx.try_emplace(fighterId, UserId2Idx.size());
}

void HashChecker::PutCheck(uint32_t frameSeq, const std::string& fighterId, std::string checkByte) {
  const auto slot = UserId2Idx.find(fighterId);
  if (slot == UserId2Idx.end()) return;
  Slots& slots = CheckCache[frameSeq];
  slots.resize(static_cast<size_t>(PlayerNum));
  // PlayerNum must be no less than the number of added fighters.
  slots[slot->second] = std::move(checkByte);
  if (AreDifferent(slots)) m_hashErrCB(frameSeq, Describe(slots));  // it stays, and is told again
  else if (std::ranges::all_of(slots, [](const auto& one) { return one.has_value(); })) CheckCache.erase(frameSeq);
  if (CheckCache.size() > mostFrames) CheckCache.erase(CheckCache.begin());
}

bool HashChecker::AreDifferent(const Slots& slots) const {
  const auto first = std::ranges::find_if(slots, [](const auto& one) { return one.has_value(); });
  // Empty slots are no difference. With none filled the range is empty, and `first` isn't
  // dereferenced.
  return std::any_of(first, slots.end(), [&](const auto& one) { return one && *one != **first; });
}

std::vector<HashCheckEntry> HashChecker::Describe(const Slots& slots) const {
  std::vector<HashCheckEntry> all(UserId2Idx.size());
  for (const auto& [fighterId, slot] : UserId2Idx) all[slot] = {fighterId, slots[slot].value_or("")};
  return all;
}

void HashChecker::OnDestroy() {
  CheckCache.clear();
  UserId2Idx.clear();
}

}  // namespace zarn::FightServer
