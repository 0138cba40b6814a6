/*
 * Turns the state of a player's controllers into action values and keeps the maps that say how. In
 * each frame Update clears the actions and sums up the bindings of the enabled maps through Read;
 * the button queries compare that sum, and the one before it, with a threshold. UpdateLastActive
 * and RaiseButtons follow as separate passes, called by the package. Maps come with a controller
 * in Take and go with it in Drop, while ApplyLayouts exchanges them according to the layout rules,
 * using the store if there is one.
 */
#include "engine/input/player.h"

#include <algorithm>
#include <cmath>

#include "engine/input/package.h"

namespace zarn::Plexin {
namespace {

constexpr float buttonFrom = 0.5f;

// Clears a bit for each modifier that is down, so the left or the right key will do. Control with
// Shift is 5: LeftControl leaves 4, RightShift then 0. The loop relies on the modifier keys lying
// together, from 303 to 310.
bool AreHeld(ModifierKeys modifiers, const Controller& keyboard) {
  int missing = static_cast<int>(modifiers);
  if (missing == 0) return true;
  for (auto key = static_cast<int>(KeyCode::RightShift); key <= static_cast<int>(KeyCode::LeftCommand); ++key) {
    if (keyboard.GetButton(key)) missing &= ~static_cast<int>(ModifierOf(static_cast<KeyCode>(key)));
  }
  return missing == 0;
}

// What an element does for its action, from -1 to 1.
float Contribution(const Binding& binding, const Controller& controller) {
  float value = controller.GetAxis(binding.elementId);
  if (binding.elementType == ElementType::Axis) {
    // A full axis keeps its own sign, so invert counts here and axisContribution doesn't.
    if (binding.axisRange == AxisRange::Full) return binding.invert ? -value : value;
    // A half axis yields its distance from zero, and nothing on the other side: -0.7 gives 0.7 for
    // Negative and 0 for Positive. The pole below then decides the sign.
    value = std::max(binding.axisRange == AxisRange::Positive ? value : -value, 0.0f);
  } else if (value != 0 && !AreHeld(binding.modifierKeys, controller)) {
    return 0;
  }
  return binding.axisContribution == Pole::Positive ? value : -value;
}

}  // namespace

Player::Player(const PlayerSetup& setup, Package& package)
    : id(setup.id),
      name(setup.name),
      isPlaying(setup.isPlaying),
      ruleSets(package.config->ruleSets),
      behaviors(package.config->behaviors),
      package(&package),
      categories(setup.categories) {}

// An action that no binding has moved yet has no entry and reads as 0.
float Player::GetAxis(int action) const {
  const auto found = actions.find(action);
  return found == actions.end() ? 0 : found->second.value;
}

bool Player::GetButton(int action) const { return std::abs(GetAxis(action)) >= buttonFrom; }

bool Player::GetButtonDown(int action) const {
  // True in the frame in which the amount crosses the threshold: 0.3 to 0.6 counts, 0.6 to 0.8
  // doesn't. Going from -1 to 1 doesn't either, as the sign is ignored. The entry exists here,
  // because GetButton is false without one.
  return GetButton(action) && std::abs(actions.at(action).before) < buttonFrom;
}

int Player::IdOf(const std::string& action) const {
  const InputAction* found = package->config->FindAction(action);
  if (found == nullptr) throw KeyNotFoundError("There is no action " + action);
  return found->id;
}

bool Player::HoldsAny(ControllerType type) const {
  return std::ranges::any_of(ownControllers, [&](const Ref<Controller>& one) { return one->type() == type; });
}

// The defaults are in place before the store is asked, so what it loads can build on them. Callers
// check Holds or drop the controller first, as nothing here prevents a duplicate.
void Player::Take(const Ref<Controller>& controller) {
  ownControllers.push_back(controller);
  LoadDefaultMaps(*controller);
  if (package->store) package->store->LoadControllerData(id, controller->type(), controller->id());
}

// Returns whether the player held it, which Unassign uses to leave strangers alone.
bool Player::Drop(const Ref<Controller>& controller) {
  if (!ownControllers.Remove(controller)) return false;
  std::erase_if(maps, [&](const Ref<ControllerMap>& map) { return map->controller == controller->identity; });
  if (lastActive == controller) lastActive = nullptr;
  if (lastJoystick == controller) lastJoystick = nullptr;
  return true;
}

Ref<ControllerMap> Player::GetMap(const Ref<Controller>& controller, int category, int layout) const {
  for (const Ref<ControllerMap>& map : maps) {
    if (controller && map->controller == controller->identity && map->categoryId == category && map->layoutId == layout)
      return map;
  }
  return nullptr;
}

// Keeps at most one map for a controller, category and layout. A newcomer replaces the present one
// and takes over its enabled state, so loading a map doesn't switch on what was switched off.
void Player::AddMap(const Ref<ControllerMap>& map) {
  map->playerId = id;
  for (Ref<ControllerMap>& present : maps) {
    const bool isSamePlace = present->controller == map->controller && present->categoryId == map->categoryId &&
                             present->layoutId == map->layoutId;
    if (!isSamePlace) continue;
    map->enabled = present->enabled;
    present = map;
    return;
  }
  maps.push_back(map);
}

// A reset to the defaults: the present maps of these controllers are thrown away, and the store
// gets the defaults too.
void Player::LoadDefaultMaps(ControllerType type) {
  for (const Ref<Controller>& controller : ownControllers) {
    if (controller->type() != type) continue;
    LoadDefaultMaps(*controller);
    StoreDefaultMaps(*controller);
  }
}

// Otherwise the layouts that aren't in force would come back as they were.
void Player::StoreDefaultMaps(const Controller& controller) const {
  if (!package->store) return;
  for (const LayoutRuleSet& set : ruleSets) {
    // Rules of disabled sets are included, since their layouts may come into force later.
    for (const LayoutRule& rule : set.rules) {
      if (rule.controllerType != controller.type()) continue;
      for (int category : rule.categories) {
        if (const auto map = MakeDefaultMap(controller, category, rule.layoutId)) package->store->SaveControllerMap(id, map);
      }
    }
  }
}

void Player::LoadDefaultMaps(const Controller& controller) {
  // All maps of the controller go, in whatever layout. Their enabled state goes with them, as
  // AddMap finds nothing to take it from.
  std::erase_if(maps, [&](const Ref<ControllerMap>& map) { return map->controller == controller.identity; });
  for (int category : categories) {
    if (auto map = MakeDefaultMap(controller, category, LayoutFor(controller.type(), category))) AddMap(map);
  }
}

void Player::SetMapsEnabled(bool enabled) {
  for (const Ref<ControllerMap>& map : maps) map->enabled = enabled;
}

void Player::SetMapsEnabled(ControllerType type, bool enabled) {
  for (const Ref<ControllerMap>& map : maps) {
    if (map->controllerType == type) map->enabled = enabled;
  }
}

// The first matching rule of an enabled set wins, so the order of sets and rules matters. Without
// a match it is layout 0.
int Player::LayoutFor(ControllerType type, int category) const {
  for (const LayoutRuleSet& set : ruleSets) {
    for (const LayoutRule& rule : set.rules) {
      if (set.enabled && rule.controllerType == type && rule.categories.Contains(category)) return rule.layoutId;
    }
  }
  return 0;
}

void Player::ApplyLayouts() {
  for (const Ref<Controller>& controller : List<Ref<Controller>>(ownControllers)) {
    for (const LayoutRuleSet& set : ruleSets) {
      for (const LayoutRule& rule : set.rules) {
        if (set.enabled && rule.controllerType == controller->type()) ApplyRule(rule, controller);
      }
    }
  }
}

// Brings the controller's maps into the rule's layout, category by category. Maps in other layouts
// are saved and removed; then the wanted one comes from the store or, failing that, from the
// defaults. Nothing is added if neither has it.
void Player::ApplyRule(const LayoutRule& rule, const Ref<Controller>& controller) {
  for (int category : rule.categories) {
    // A rule that loses to an earlier one is passed over here; otherwise the two would exchange
    // the maps in turn.
    if (!categories.Contains(category) || LayoutFor(controller->type(), category) != rule.layoutId) continue;
    bool isEnabled = true;
    // Runs backwards, so that removing an entry doesn't shift those still to be visited.
    for (size_t i = maps.size(); i-- > 0;) {
      const Ref<ControllerMap> map = maps[i];
      if (!(map->controller == controller->identity) || map->categoryId != category || map->layoutId == rule.layoutId)
        continue;
      isEnabled = map->enabled;
      // Saved before it is removed, so the player's changes are there when this layout returns.
      if (package->store) package->store->SaveControllerMap(id, map);
      maps.RemoveAt(i);
    }
    // A map that is there already stays untouched, which makes applying the same layouts again
    // harmless.
    if (GetMap(controller, category, rule.layoutId)) continue;
    Ref<ControllerMap> map =
        package->store ? package->store->LoadControllerMap(id, controller->identity, category, rule.layoutId) : nullptr;
    if (!map) map = MakeDefaultMap(*controller, category, rule.layoutId);
    if (!map) continue;
    map->controller = controller->identity;
    // The new map is as enabled as the one it replaces, or enabled if there was none.
    map->enabled = isEnabled;
    AddMap(map);
  }
}

Ref<ControllerMap> Player::MakeDefaultMap(const Controller& controller, int category, int layout) const {
  return package->MakeDefaultMap(controller, category, layout);
}

void Player::Update() {
  for (auto& [action, state] : actions) {
    // The old value has to be kept before the reset, as GetButtonDown compares the two. Entries
    // stay, so a released action reads 0.
    state.before = state.value;
    state.value = 0;
    state.sources.clear();
  }
  for (const Ref<ControllerMap>& map : maps) {
    if (!map->enabled) continue;
    // Maps are matched to controllers by identity; one without a holder among the player's
    // controllers adds nothing.
    const auto holder =
        std::ranges::find(ownControllers, map->controller, [](const Ref<Controller>& one) { return one->identity; });
    if (holder != ownControllers.end()) Read(*map, *holder);
  }
}

void Player::Read(const ControllerMap& map, const Ref<Controller>& controller) {
  for (const Binding& binding : map.bindings) {
    float value = Contribution(binding, *controller);
    if (value == 0) continue;
    const InputAction* action = package->config->FindAction(binding.actionId);
    if (action == nullptr) continue;
    ActionState& state = actions[binding.actionId];
    const Element* element = controller->FindElement(binding.elementId);
    const bool isRelative = element != nullptr && element->isRelative;
    if (binding.elementType == ElementType::Axis) {
      const auto behavior = std::ranges::find(behaviors, action->behaviorId, &InputBehavior::id);
      // Sensitivity applies to axes alone; a button keeps its full value.
      if (behavior != behaviors.end()) value *= behavior->sensitivity;
    }
    // Bindings of one action add up within -1 and 1: 0.8 and 0.6 give 1. Relative elements report
    // a movement instead of a position, so their sum isn't cut off.
    state.value = isRelative ? state.value + value : std::clamp(state.value + value, -1.0f, 1.0f);
    // A source has to reach the threshold by itself. Two bindings of 0.3 press the button together
    // with 0.6, yet leave the list empty.
    if (std::abs(value) >= buttonFrom && !state.sources.Contains(controller)) state.sources.push_back(controller);
  }
}

void Player::UpdateLastActive(double now) {
  const auto isActive = [&](const Ref<Controller>& one) { return one && one->lastActive == now; };
  // The present controller keeps its place while it is active, so two used at once don't alternate
  // and raise the event in each frame.
  if (isActive(lastActive)) return;
  const auto active = std::ranges::find_if(ownControllers, isActive);
  if (active == ownControllers.end()) return;
  lastActive = *active;
  if (lastActive->type() == ControllerType::Joystick) lastJoystick = lastActive;
  LastActiveControllerChanged.Raise(this, lastActive);
}

void Player::RaiseButtons() {
  for (auto& [action, event] : buttonDown) {
    // The action's entry exists once GetButtonDown is true, so the lookup can't throw.
    if (event && GetButtonDown(action)) event.Raise(actions.at(action).sources);
  }
}

}  // namespace zarn::Plexin
