/*
 * Looks things up in the input data and checks the bindings once it is loaded. The searches go
 * through the lists from the front and give a pointer into them, or null. Actions are found by
 * their other names too, so bindings may use those.
 */
#include "engine/input/input_config.h"

#include <algorithm>

#include "engine/input/data_text.h"

namespace zarn::Plexin {
namespace {

template <class L, class V, class M> auto FindBy(const L& list, const V& value, M member) {
  const auto found = std::ranges::find(list, value, member);
  return found == list.end() ? nullptr : &*found;
}

}  // namespace

std::string InputBehavior::ToText() const { return WriteText(*this); }

bool InputBehavior::ImportText(const std::string& text) { return ReadText(text, *this); }

const InputAction* InputConfig::FindAction(int id) const { return FindBy(actions, id, &InputAction::id); }

const InputAction* InputConfig::FindAction(const std::string& name) const {
  const std::string* meant = otherNames.Find(name);
  return FindBy(actions, meant != nullptr ? *meant : name, &InputAction::name);
}

const HardwareMap* InputConfig::FindJoystick(const Guid& guid) const {
  return guid.IsEmpty() ? nullptr : FindBy(joysticks, guid, &HardwareMap::guid);
}

const DefaultMap* InputConfig::FindDefaultMap(const ControllerId& controller, int category, int layout) const {
  const DefaultMap* general = nullptr;
  for (const DefaultMap& map : maps) {
    if (map.controllerType != controller.controllerType || map.categoryId != category || map.layoutId != layout) continue;
    // The general map is only remembered, since one for the very model may still follow and wins
    // at once. Of several general ones the last counts.
    if (map.hardware.IsEmpty()) general = &map;
    else if (map.hardware == controller.hardwareTypeGuid) return &map;
  }
  return general;
}

void InputConfig::OnLoaded() {
  for (InputAction& action : actions) {
    if (action.descriptiveName.empty()) action.descriptiveName = action.name;
  }
  for (const DefaultMap& map : maps) {
    for (const DefaultMap::Entry& entry : map.bindings) {
      // The first unknown name throws, so the entries after it aren't looked at.
      if (FindAction(entry.action) == nullptr) throw DataError("there is no action " + entry.action);
    }
  }
}

}  // namespace zarn::Plexin
