/*
 * Declares a base that gathers the action rows for a player's device, and two subclasses that
 * decide whether their content fits the device last used.
 */
#pragma once

#include "app/ui/groups/input_action.h"
#include "app/ui/remapping/joystick_graph.h"

namespace zarn::GamePlay::Controller {

// Shows what the player's device does, for as long as he uses it.
class ControllerVisualizer : public Component {
 public:
  zarn::PlayerSource m_playerSource = zarn::PlayerSource::AnyPlayer;
  Ptr<GameObject> m_content;

  PROPERTY Ref<Plexin::Player> Player() const;
  // Runs on enabling and again on controller changes, so an override has to cope with repeated
  // calls.
  virtual void Init();

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 protected:
  void ShowContent(bool on) const;

  // Emptied at the start of the base Init(), so it stays empty without a player.
  List<Ref<ActionData>> m_actionDataList;

 private:
  void OnControllerChanged(Ptr<Plexin::Player> player, Ptr<Plexin::Controller>);
};

class JoystickVisualizer : public ControllerVisualizer {
 public:
  List<JoystickGraphEntry> m_joystickGraphEntryList;

  void Init() override;

 private:
  JoystickDrawing drawing;
};

class KeyboardVisualizer : public ControllerVisualizer {
 public:
  void Init() override;
};

}  // namespace zarn::GamePlay::Controller
