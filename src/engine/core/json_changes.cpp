/*
 * Lays changes over a base value and returns the result; neither input is altered. WithChanges
 * recurses through members that both sides have, and passes a list met by an object to ChangeList,
 * which recurses for the elements it finds. In other cases the change replaces the base.
 */
#include "engine/core/json_changes.h"

#include <algorithm>
#include <iterator>

namespace zarn {

namespace {

constexpr std::string_view more = "$more";

bool IsCalled(const Json& element, size_t place, std::string_view name) {
  if (!element.IsObject()) return std::to_string(place) == name;
  for (const char* key : {"Name", "name"}) {
    if (const Json* called = element.Find(key)) return called->ToText() == name;
  }
  return std::to_string(place) == name;
}

Json ChangeList(const Json& base, const Json& changes) {
  Json::Elements list = base.Items();
  // Changes apply in turn, so a removal shifts later places: [5, 6, 7] with {"0": null, "1": 9}
  // becomes [6, 9].
  for (const auto& [name, change] : changes.Members()) {
    if (name == more) continue;
    size_t place = 0;
    while (place < list.size() && !IsCalled(list[place], place, name)) ++place;
    if (place == list.size()) throw JsonError("there is no " + name + " to change", change.KeyPosition());
    if (change.IsNull()) list.erase(list.begin() + static_cast<std::ptrdiff_t>(place));
    else list[place] = WithChanges(list[place], change);
  }
  // Comes last, so the names above can't match added elements; without "$more" this is null, which
  // has no items.
  std::ranges::copy(changes[more].Items(), std::back_inserter(list));
  return Json::List(std::move(list));
}

}  // namespace

Json WithChanges(const Json& base, const Json& changes) {
  if (!changes.IsObject()) return changes;
  if (base.IsList()) return ChangeList(base, changes);
  if (!base.IsObject()) return changes;
  Json changed = base;
  for (const auto& [name, change] : changes.Members()) {
    const Json* before = base.Find(name);
    if (change.IsNull()) changed.Remove(name);
    else changed.Set(name, before != nullptr ? WithChanges(*before, change) : change);
  }
  return changed;
}

}  // namespace zarn
