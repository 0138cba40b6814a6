/*
 * Looks up how the touch controls of a hero are set up, in lists searched from the front by actor
 * id and, for buttons, by style as well. FindBy gives a pointer to the entry or null, and Of turns
 * that into an optional copy of one member, so callers hold no pointers into the asset.
 */
#include "app/input/virtual_control_configs.h"

#include <algorithm>

#include "engine/core/text.h"

namespace zarn {
namespace {

template <class T, class K, class F> const T* FindBy(const List<T>& entries, const K& wanted, F key) {
  const auto found = std::ranges::find(entries, wanted, key);
  return found == entries.end() ? nullptr : &*found;
}

// A member of what was found.
template <class T, class V> std::optional<V> Of(const T* found, V T::*member) {
  // Copies the member. Null becomes nullopt, which lets the lookups be chained without tests in
  // between.
  return found != nullptr ? std::optional(found->*member) : std::nullopt;
}

}  // namespace

List<uint32_t> ActorVirtualButtonConfig::PotentialEntry::potentials() const {
  // The first id decides for all: with 0 there, the others are ignored. Later gaps are just left
  // out, so 7, 0, 9, 0, 0 gives 7 and 9.
  if (_1 == 0) return {};
  List<uint32_t> ids{_1};
  for (const uint32_t id : {_2, _3, _4, _5}) {
    if (id != 0) ids.push_back(id);
  }
  return ids;
}

std::optional<List<ActorVirtualButtonConfig::VirtualButtonEntry>> ActorVirtualButtonConfig::GetVirtualButtonEntries(
    uint32_t actorId, uint32_t style) const {
  const ActorEntry* actor = FindBy(actorEntries, actorId, &ActorEntry::actorId);
  // An unknown actor and an unknown style both end in nullopt. A style that exists but has no
  // buttons gives an empty list instead, so callers can tell the two apart.
  return Of(actor ? FindBy(actor->styleEntries, style, &StyleEntry::style) : nullptr, &StyleEntry::virtualButtonEntries);
}

std::optional<List<ActorVirtualButtonConfig::VirtualButtonEntry>> ActorVirtualButtonConfig::GetUnblockedVirtualButtonEntries(
    uint32_t actorId) const {
  return Of(FindBy(UnblockedEntries, actorId, &UnblockEntry::actorId), &UnblockEntry::virtualButtonEntries);
}

bool ActorVirtualDPadConfig::DPadEntry::ContainsAction(const std::string& action) const {
  // Compares whole names rather than searching the text: "Jump|Dash" contains "Dash" but not
  // "Das".
  const auto names = Split(actions, "|");
  return std::ranges::find(names, action) != names.end();
}

std::optional<List<ActorVirtualDPadConfig::DPadEntry>> ActorVirtualDPadConfig::GetDPadEntries(uint32_t actorId) const {
  return Of(FindBy(actorEntries, actorId, &ActorEntry::actorId), &ActorEntry::dPadEntries);
}

std::optional<ActorVirtualStickConfig::ConfigEntry> ActorVirtualStickConfig::GetStickEntry(uint32_t actorId) const {
  return Of(FindBy(actorEntries, actorId, &ActorEntry::actorId), &ActorEntry::configEntry);
}

}  // namespace zarn
