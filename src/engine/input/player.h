#pragma once

#include <map>

#include "engine/core/event.h"
#include "engine/input/controller.h"
#include "engine/input/input_config.h"
#include "engine/input/user_data_store.h"

namespace zarn::Plexin {

class Package;

// Somebody who plays, with his controllers and what they do for him.
class Player : public Object {
 public:
  const int id;
  const std::string name;
  bool isPlaying;

  // By actions. They change in the package's update only.
  float GetAxis(int action) const;  // mostly from -1 to 1; a mouse can be quicker
  bool GetButton(int action) const;
  bool GetButtonDown(int action) const;
  // By their names, "Horizontal" and "Vertical" among them. KeyNotFoundError for one that there isn't.
  float GetAxis(const std::string& action) const { return GetAxis(IdOf(action)); }
  bool GetButton(const std::string& action) const { return GetButton(IdOf(action)); }
  bool GetButtonDown(const std::string& action) const { return GetButtonDown(IdOf(action)); }
  // Called in the update in which the action begins, with the controllers that do it.
  using ButtonListener = Delegate<void(List<Ref<Controller>>)>;
  void AddButtonDownListener(int action, ButtonListener listener) { buttonDown[action].Add(std::move(listener)); }
  void RemoveButtonDownListener(int action, const ButtonListener& listener) { buttonDown[action].Remove(listener); }

  // In the order in which they were given. The package gives and takes them.
  PROPERTY const List<Ref<Controller>>& controllers() const { return ownControllers; }
  bool Holds(const Ref<Controller>& controller) const { return ownControllers.Contains(controller); }
  PROPERTY bool hasKeyboard() const { return HoldsAny(ControllerType::Keyboard); }
  PROPERTY bool hasMouse() const { return HoldsAny(ControllerType::Mouse); }

  // The one that was used last; null when none of them was.
  PROPERTY Ref<Controller> lastActiveController() const { return lastActive; }
  PROPERTY Ref<Controller> lastActiveJoystick() const { return lastJoystick; }
  Event<Ptr<Player>, Ptr<Controller>> LastActiveControllerChanged;

  List<Ref<ControllerMap>> maps;
  Ref<ControllerMap> GetMap(const Ref<Controller>& controller, int category, int layout) const;
  void AddMap(const Ref<ControllerMap>& map);  // in the place of one with the same controller, category and layout
  void LoadDefaultMaps(ControllerType type);   // in the place of all that there are
  void SetMapsEnabled(bool enabled);
  void SetMapsEnabled(ControllerType type, bool enabled);

  // Where enabled rules say so, maps make place for those of another layout: the stored ones, or else the defaults. The
  // old ones go to the store.
  List<LayoutRuleSet> ruleSets;
  void ApplyLayouts();

  List<InputBehavior> behaviors;

 private:
  friend Package;

  struct ActionState {
    float value = 0, before = 0;
    List<Ref<Controller>> sources;
  };

  Player(const PlayerSetup& setup, Package& package);

  int IdOf(const std::string& action) const;
  bool HoldsAny(ControllerType type) const;
  void Take(const Ref<Controller>& controller);
  bool Drop(const Ref<Controller>& controller);
  void LoadDefaultMaps(const Controller& controller);
  void StoreDefaultMaps(const Controller& controller) const;
  void ApplyRule(const LayoutRule& rule, const Ref<Controller>& controller);
  int LayoutFor(ControllerType type, int category) const;
  Ref<ControllerMap> MakeDefaultMap(const Controller& controller, int category, int layout) const;
  void Update();
  void Read(const ControllerMap& map, const Ref<Controller>& controller);
  void UpdateLastActive(double now);
  void RaiseButtons();

  const Ptr<Package> package;
  const List<int> categories;
  List<Ref<Controller>> ownControllers;
  Ref<Controller> lastActive, lastJoystick;
  std::map<int, ActionState> actions;
  std::map<int, Event<List<Ref<Controller>>>> buttonDown;
};

}  // namespace zarn::Plexin
