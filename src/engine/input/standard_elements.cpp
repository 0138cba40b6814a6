/*
 * Builds the lists of elements for keyboards, mice and gamepads. A keyboard's ids are the key
 * codes themselves; those of a mouse or gamepad equal the position in the list, axes first, so the
 * order of the entries is part of the numbering.
 */
#include "engine/input/standard_elements.h"

#include "engine/core/type.h"

namespace zarn::Plexin {
namespace {

Element Axis(int id, std::string name, std::string positive, std::string negative) {
  return {id, std::move(name), ElementType::Axis, std::move(positive), std::move(negative), false};
}

}  // namespace

List<Element> KeyboardElements() {
  List<Element> elements;
  for (const Enumerator& key : TypeOf<KeyCode>().enumerators) {
    // The enumerator with value 0 gets no element.
    if (key.value != 0) elements.push_back({static_cast<int>(key.value), KeyName(static_cast<KeyCode>(key.value))});
  }
  return elements;
}

List<Element> MouseElements() {
  List<Element> elements{
      Axis(0, "Mouse Horizontal", "Mouse Right", "Mouse Left"),
      Axis(1, "Mouse Vertical", "Mouse Up", "Mouse Down"),
      Axis(2, "Mouse Wheel", "Mouse Wheel Up", "Mouse Wheel Down"),
  };
  // Runs before the buttons are added, so that it marks the three axes alone.
  for (Element& axis : elements) axis.isRelative = true;
  for (const char* name :
       {"Left Mouse Button", "Right Mouse Button", "Middle Mouse Button", "Mouse Button 4", "Mouse Button 5"}) {
    // Count is taken before the push, so the buttons get 3 to 7, as MouseElement numbers them from
    // Left to Forward.
    elements.push_back({elements.Count(), name});
  }
  return elements;
}

List<Element> GamepadElements() {
  List<Element> elements{
      Axis(0, "Left Stick X", "Left Stick Right", "Left Stick Left"),
      Axis(1, "Left Stick Y", "Left Stick Up", "Left Stick Down"),
      Axis(2, "Right Stick X", "Right Stick Right", "Right Stick Left"),
      Axis(3, "Right Stick Y", "Right Stick Up", "Right Stick Down"),
      Axis(4, "Left Trigger", "Left Trigger", ""),
      Axis(5, "Right Trigger", "Right Trigger", ""),
  };
  for (const char* name : {"A",
                           "B",
                           "X",
                           "Y",
                           "Back",
                           "Guide",
                           "Start",
                           "Left Stick Button",
                           "Right Stick Button",
                           "Left Shoulder",
                           "Right Shoulder",
                           "D-Pad Up",
                           "D-Pad Down",
                           "D-Pad Left",
                           "D-Pad Right",
                           "Misc",
                           "Paddle 1",
                           "Paddle 2",
                           "Paddle 3",
                           "Paddle 4",
                           "Touchpad"}) {
    // The buttons start at 6, which is gamepadAxes, so SDL's button n has the id n + 6: D-Pad Up,
    // button 11, gets 17.
    elements.push_back({elements.Count(), name});
  }
  return elements;
}

// Their ids are no element's.
List<Stick2D> GamepadSticks() { return {{30, "Left Stick", 0, 1}, {31, "Right Stick", 2, 3}}; }

}  // namespace zarn::Plexin
