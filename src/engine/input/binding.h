#pragma once

#include "engine/core/pointers.h"
#include "engine/input/element.h"

namespace zarn::Plexin {

// Ties an action to an element of a controller.
struct Binding {
  UNSAVED int id = 0;        // of its own, in all maps
  int actionId = -1;
  int elementId = 0;
  std::string elementName;
  ElementType elementType = ElementType::Button;
  AxisRange axisRange = AxisRange::Full;          // the part of the element that counts
  Pole axisContribution = Pole::Positive;         // the way that a button, or half an axis, moves the action
  KeyCode keyCode = KeyCode::None;                // of keyboards
  ModifierKeys modifierKeys = ModifierKeys::None; // that must be held too
  bool invert = false;

  // Whether it belongs to this half of the action.
  bool ShowsIn(AxisRange range) const;
};

// What the elements of one controller do for one player, in one category and layout.
class ControllerMap : public Object {
 public:
  UNSAVED ControllerId controller;
  UNSAVED int playerId = 0;
  ControllerType controllerType = ControllerType::Keyboard;
  int categoryId = 0;
  int layoutId = 0;
  UNSAVED bool enabled = true;
  List<Binding> bindings;

  HIDDEN Binding& Create(Binding binding);  // with an id
  bool Erase(int bindingId);
  HIDDEN const Binding* Find(int bindingId) const;
  List<Binding> BindingsOf(int actionId) const;

  std::string ToText() const;
  static Ref<ControllerMap> FromText(ControllerType type, const std::string& text);  // null when it can't be read
  HIDDEN Ref<ControllerMap> Copy() const;  // its bindings have ids of their own
};

}  // namespace zarn::Plexin
