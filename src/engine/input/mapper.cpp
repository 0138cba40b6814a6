/*
 * Listens to one controller until an element is pressed and turns that into a binding in the map
 * it was started with. Start registers the mapper with the package, whose update then calls
 * Update. The first press that Take accepts is built by MakeBinding, put to the conflict callback
 * by Ask and stored. The context doubles as the state: while it has a map, the mapper listens. A
 * binding, a cancel, a time-out and the loss of the controller all end in Stop.
 */
#include "engine/input/mapper.h"

#include <algorithm>

#include "engine/input/package.h"
#include "engine/input/standard_elements.h"

namespace zarn::Plexin {

bool Mapper::Start(const Context& newContext) {
  Stop();
  const Ptr<Package> package = Package::Instance();
  if (!package || !newContext.controllerMap) return false;
  const Ref<Controller> controller = package->FindController(newContext.controllerMap->controller);
  if (!controller) return false;
  context = newContext;
  timeLeft = options.timeout;
  last = package->time();
  held.clear();
  for (const Element& element : controller->elements) {
    // What is down already counts as held, so a key that is still pressed from before isn't bound
    // at once.
    if (controller->GetButton(element.id)) held.insert(element.id);
  }
  package->mappers.push_back(this);
  return true;
}

void Mapper::Stop() {
  if (status() == Status::Idle) return;
  // The empty context makes the status Idle, so a Stop from a listener of Stopped returns at the
  // top instead of raising it again.
  context = {};
  timeLeft = 0;
  if (const Ptr<Package> package = Package::Instance()) {
    std::erase_if(package->mappers, [this](const Ptr<Mapper>& one) { return !one || one == this; });
  }
  Stopped.Raise();
}

void Mapper::Update(double now) {
  const Ref<Controller> controller = Package::Instance()->FindController(context.controllerMap->controller);
  timeLeft -= static_cast<float>(now - std::exchange(last, now));
  if (!controller || (options.timeout > 0 && timeLeft <= 0)) return Stop();
  for (const Element& element : controller->elements) {
    if (!controller->GetButton(element.id)) held.erase(element.id);
    else if (!held.contains(element.id) && Take(controller, element)) return;
  }
}

bool Mapper::Take(const Ref<Controller>& controller, const Element& element) {
  held.insert(element.id);  // it isn't asked for again until it is released
  const bool isKey = controller->type() == ControllerType::Keyboard;
  const KeyCode key = isKey ? static_cast<KeyCode>(element.id) : KeyCode::None;
  if (controller->type() == ControllerType::Mouse) {
    if (options.ignoreMouseXAxis && element.id == static_cast<int>(MouseElement::X)) return false;
    if (options.ignoreMouseYAxis && element.id == static_cast<int>(MouseElement::Y)) return false;
  }
  // A refused modifier stays in held, so MakeBinding can still add it to the next key: Control,
  // then K, becomes K with Control if allowKeysWithModifiers is on.
  if (isKey && !options.allowModifierAlone && ModifierOf(key) != ModifierKeys::None) return false;
  if (isElementAllowed && !isElementAllowed({controller, element.id, key, element.type})) return false;

  Binding binding = MakeBinding(*controller, element);
  // A copy, as a callback that calls Stop empties the context while the map and the replaced id
  // are still needed.
  const Context wanted = context;
  List<Binding> conflicts;
  // The binding that is to be replaced is no conflict. Opposite halves of an axis don't clash
  // either: Positive can stay beside Negative.
  std::ranges::copy_if(wanted.controllerMap->bindings, std::back_inserter(conflicts), [&](const Binding& other) {
    return other.elementId == binding.elementId && other.id != wanted.replacedBinding &&
           (other.elementType == ElementType::Button || other.axisRange == AxisRange::Full ||
            other.axisRange == binding.axisRange);
  });
  switch (Ask(binding, conflicts)) {
    case ConflictAnswer::Ignore: return false;
    case ConflictAnswer::Cancel: Stop(); return true;
    case ConflictAnswer::Replace:
      for (const Binding& other : conflicts) wanted.controllerMap->Erase(other.id);
      break;
    case ConflictAnswer::Add: break;
  }
  wanted.controllerMap->Erase(wanted.replacedBinding);
  binding = wanted.controllerMap->Create(std::move(binding));
  InputMapped.Raise(binding);
  Stop();
  return true;
}

ConflictAnswer Mapper::Ask(const Binding& binding, const List<Binding>& conflicts) const {
  if (!options.checkForConflicts || conflicts.empty() || !ConflictFound) return ConflictAnswer::Add;
  return ConflictFound(binding, conflicts);
}

Binding Mapper::MakeBinding(const Controller& controller, const Element& element) const {
  Binding binding;
  binding.actionId = context.actionId;
  binding.elementId = element.id;
  binding.elementType = element.type;
  binding.axisContribution = context.actionRange == AxisRange::Negative ? Pole::Negative : Pole::Positive;
  if (element.type == ElementType::Axis) {
    // The sign at the moment of the press picks the half: -0.8 gives Negative.
    binding.axisRange = controller.GetAxis(element.id) > 0 ? AxisRange::Positive : AxisRange::Negative;
    // An axis for a whole axis.
    if (context.actionRange == AxisRange::Full) binding.axisRange = AxisRange::Full;
  }
  binding.elementName = element.NameOf(binding.axisRange);
  if (controller.type() != ControllerType::Keyboard) return binding;
  binding.keyCode = static_cast<KeyCode>(element.id);
  if (options.allowKeysWithModifiers && ModifierOf(binding.keyCode) == ModifierKeys::None) {
    // The new key is in held too, but adds nothing, being no modifier.
    for (int other : held) binding.modifierKeys = binding.modifierKeys | ModifierOf(static_cast<KeyCode>(other));
  }
  return binding;
}

}  // namespace zarn::Plexin
