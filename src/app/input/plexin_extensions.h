#pragma once

#include "engine/input/package.h"

namespace zarn {

// What the game wants to know of players and their devices. Devices that programs make up count as none.
struct PlexinExtensions {
  using Controllers = List<Ref<Plexin::Controller>>;

  static int32_t ValidJoystickCount(const Controllers& controllers);
  static Controllers ValidJoysticks(const Controllers& controllers) { return ValidJoystickList(controllers); }
  static Controllers ValidJoystickList(const Controllers& controllers);
  static Ref<Plexin::Controller> GetValidJoystick(const Controllers& controllers, int32_t index);  // null: there are fewer

  // That of the layout in force; null when there is none.
  static Ref<Plexin::ControllerMap> GetControllerMap(const Ref<Plexin::Player>& player,
                                                     const Ref<Plexin::Controller>& controller);
  static Ref<Plexin::Controller> GetLastActiveController(const Ref<Plexin::Player>& player);  // null when none was used
};

}  // namespace zarn
