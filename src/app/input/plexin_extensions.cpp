/*
 * Filters joysticks, finds the map that a player uses on a controller, and finds the controller
 * used last. The three joystick functions share one test, so counts, lists and indexes agree with
 * each other. A map lookup first settles the category by player and then the layout by controller
 * type and combo mode.
 */
#include "app/input/plexin_extensions.h"

#include <algorithm>

#include "app/input/game_input_manager.h"
#include "app/input/plexin_consts.h"

namespace zarn {

using Plexin::Controller;
using Plexin::ControllerMap;
using Plexin::ControllerType;
using Plexin::Player;

namespace {

// The reference is followed unchecked, so lists given to the functions below mustn't hold null.
bool IsValidJoystick(const Ref<Controller>& one) {
  return one->type() == ControllerType::Joystick && !one->hardwareName.starts_with("uinput");
}

int32_t LayoutOf(const Player& player, const Controller& controller) {
  using Layout = PlexinConsts::Layout::Joystick;
  // Joysticks of ordinary players are the one case with a choice of layouts.
  if (controller.type() != ControllerType::Joystick || player.id == PlexinConsts::Player::System) return Layout::Default;
  const auto input = GameInputManager::Instance();
  // Without an input manager this is false, and the joystick gets the Dynamic layout.
  const bool isCombo = input && input->IsInComboMode(player.id, controller.identity);
  return isCombo ? Layout::Default : Layout::Dynamic;
}

}  // namespace

int32_t PlexinExtensions::ValidJoystickCount(const Controllers& controllers) {
  return static_cast<int32_t>(std::ranges::count_if(controllers, IsValidJoystick));
}

PlexinExtensions::Controllers PlexinExtensions::ValidJoystickList(const Controllers& controllers) {
  Controllers valid;
  std::ranges::copy_if(controllers, std::back_inserter(valid), IsValidJoystick);
  return valid;
}

Ref<Controller> PlexinExtensions::GetValidJoystick(const Controllers& controllers, int32_t index) {
  const Controllers valid = ValidJoystickList(controllers);
  // The index counts after filtering: with a uinput device, pad A and pad B in the list, index 1
  // gives pad B.
  return index >= 0 && index < valid.Count() ? valid[static_cast<size_t>(index)] : nullptr;
}

Ref<ControllerMap> PlexinExtensions::GetControllerMap(const Ref<Player>& player, const Ref<Controller>& controller) {
  if (!controller) return nullptr;
  using Category = PlexinConsts::Category;
  const int32_t category = player->id == PlexinConsts::Player::System ? Category::Distribute : Category::Default;
  return player->GetMap(controller, category, LayoutOf(*player, *controller));
}

Ref<Controller> PlexinExtensions::GetLastActiveController(const Ref<Player>& player) {
  if (const Ref<Controller> last = player->lastActiveController()) return last;
  Ref<Controller> latest;
  // Starting below zero lets a controller whose lastActive is 0 be picked when there is nothing
  // better.
  double time = -1;
  for (const Ref<Controller>& one : player->controllers()) {
    // On a tie the earlier one stays: times of 0, 4.5 and 4.5 give the second controller.
    if (one->lastActive <= time) continue;
    time = one->lastActive;
    latest = one;
  }
  return latest;
}

}  // namespace zarn
