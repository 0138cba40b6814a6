#pragma once

#include <string>

#include "engine/assets/basic_assets.h"
#include "engine/core/ordered_map.h"
#include "engine/input/binding.h"

namespace zarn::Plexin {

// Something that a player can do, whatever he does it with.
struct InputAction {
  int id = 0;
  std::string name;
  ElementType type = ElementType::Button;
  int categoryId = 0;
  int behaviorId = 0;
  std::string descriptiveName;  // key of a text for people; the name, when it isn't given
  std::string positiveDescriptiveName, negativeDescriptiveName;  // of the halves of an axis; may be empty
};

struct MapCategory {
  int id = 0;
  std::string name;
  bool userAssignable = true;
};

struct MapLayout {
  ControllerType controllerType = ControllerType::Keyboard;
  int id = 0;
  std::string name;
};

// How a player's devices feel for some actions.
struct InputBehavior {
  int id = 0;
  std::string name;
  float sensitivity = 1;  // of axes

  std::string ToText() const;
  bool ImportText(const std::string& text);  // false, and nothing changes, when it can't be read
};

// A model of joysticks.
struct HardwareMap {
  Guid guid;
  std::string name;
};

// The bindings that a player begins with. They name actions and elements; keys by their KeyCode.
struct DefaultMap {
  struct Entry {
    std::string action, element;
    AxisRange range = AxisRange::Full;
    Pole contribution = Pole::Positive;
    ModifierKeys modifiers = ModifierKeys::None;
    bool invert = false;
  };

  ControllerType controllerType = ControllerType::Keyboard;
  Guid hardware;  // of the only model that it is for; empty: for all others
  int categoryId = 0;
  int layoutId = 0;
  List<Entry> bindings;
};

// While it is enabled, maps of these categories have this layout.
struct LayoutRule {
  ControllerType controllerType = ControllerType::Joystick;
  List<int> categories{0};
  int layoutId = 0;
};
struct LayoutRuleSet {
  int id = 0;
  std::string tag;
  bool enabled = false;
  List<LayoutRule> rules;
};

struct PlayerSetup {
  int id = 0;
  std::string name;
  bool isPlaying = false;
  List<int> categories{0};  // of the maps that it gets
};

// Everything that the input of a game begins with.
class InputConfig : public DataAsset {
 public:
  static constexpr int systemPlayer = 9999999;

  List<InputAction> actions;
  OrderedMap<std::string, std::string> otherNames{{"Horizontal", "MoveX"}, {"Vertical", "MoveY"}};  // of actions
  List<MapCategory> categories{{0, "Default"}, {1, "Distribute"}};
  List<MapLayout> layouts;
  List<InputBehavior> behaviors{{0, "Default"}};
  List<HardwareMap> joysticks;
  List<DefaultMap> maps;
  List<LayoutRuleSet> ruleSets;
  List<PlayerSetup> players;            // without the system's
  PlayerSetup system{systemPlayer, "System", true, {1}};
  bool autoAssignJoysticks = true;

  HIDDEN const InputAction* FindAction(int id) const;
  HIDDEN const InputAction* FindAction(const std::string& name) const;  // also by its other names
  HIDDEN const HardwareMap* FindJoystick(const Guid& guid) const;
  // That of the controller's model, or the general one; null when there is none.
  HIDDEN const DefaultMap* FindDefaultMap(const ControllerId& controller, int category, int layout) const;

  HIDDEN void OnLoaded() override;  // DataError when a binding names an action that isn't there
};

}  // namespace zarn::Plexin
