/*
 * Keeps the bindings of a controller map and finds them by id or action. FromText and Copy fill
 * the new map through Create, so its bindings get fresh ids from one counter.
 */
#include "engine/input/binding.h"

#include <algorithm>

#include "engine/input/data_text.h"

namespace zarn::Plexin {

// A full axis belongs to both halves, and a Full range takes everything. Otherwise the
// contribution decides: a button with Pole::Positive shows in the Positive range and not in the
// Negative one.
bool Binding::ShowsIn(AxisRange range) const {
  const bool isWhole = elementType == ElementType::Axis && axisRange == AxisRange::Full;
  if (isWhole || range == AxisRange::Full) return true;
  return (range == AxisRange::Positive) == (axisContribution == Pole::Positive);
}

Binding& ControllerMap::Create(Binding binding) {
  // Shared by all maps, with 1 as the first id given; an id that comes in with the binding is
  // overwritten.
  static int lastId = 0;
  binding.id = ++lastId;
  bindings.push_back(std::move(binding));
  return bindings.back();
}

bool ControllerMap::Erase(int bindingId) {
  return std::erase_if(bindings, [&](const Binding& binding) { return binding.id == bindingId; }) > 0;
}

const Binding* ControllerMap::Find(int bindingId) const {
  const auto found = std::ranges::find(bindings, bindingId, &Binding::id);
  return found == bindings.end() ? nullptr : &*found;
}

List<Binding> ControllerMap::BindingsOf(int actionId) const {
  List<Binding> found;
  std::ranges::copy_if(bindings, std::back_inserter(found), [&](const Binding& b) { return b.actionId == actionId; });
  return found;
}

std::string ControllerMap::ToText() const { return WriteText(*this); }

Ref<ControllerMap> ControllerMap::FromText(ControllerType type, const std::string& text) {
  ControllerMap read;
  // Text of another controller type is refused as well. Ids aren't saved, so Copy has to give
  // them.
  if (!ReadText(text, read) || read.controllerType != type) return nullptr;
  return read.Copy();
}

Ref<ControllerMap> ControllerMap::Copy() const {
  const Ref<ControllerMap> copy = MakeRef<ControllerMap>(*this);
  copy->bindings.clear();
  for (const Binding& binding : bindings) copy->Create(binding);
  return copy;
}

}  // namespace zarn::Plexin
