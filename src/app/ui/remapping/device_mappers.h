#pragma once

#include "app/ui/remapping/controller_mapper.h"
#include "app/ui/remapping/joystick_graph.h"
#include "app/ui/widgets/switchers.h"
#include "engine/ui/controls/slider.h"
#include "host/settings/settings_sections.h"

namespace zarn::GamePlay::Controller {

// Two columns for keys, one for the mouse.
class MouseKeyboardMapper : public ControllerMapper {
 public:
  List<Plexin::KeyCode> disabledKeyCodeList;  // keys that can't be taken

  PROPERTY Ref<Plexin::ControllerMap> KeyboardControllerMap() const { return MapOf(Inputs()->keyboard()); }
  PROPERTY Ref<Plexin::ControllerMap> MouseControllerMap() const { return MapOf(Inputs()->mouse()); }
  Ref<Plexin::Controller> GetController() const override { return Inputs()->keyboard(); }
  void RestoreDefault() override;

 protected:
  ElementDataList GetElementDataList(const ActionData& action) const override;
  std::string ElementKey(const ActionData& action, const ElementData& data) const override;
  bool IsElementAllowed(Plexin::Mapper::Candidate candidate) const override;
  void HandleActionElementRemap(const Ref<ActionData>& action, const ElementData& data) override;

 private:
  Ref<Plexin::ControllerMap> MapOf(const Ref<Plexin::Controller>& controller) const;
};

// One column, for one of the player's joysticks. In combo mode two actions can share a button: one of them counts
// while the assist button is held.
class JoystickMapper : public ControllerMapper {
 public:
  Ptr<GameObject> buttonToggleCombine, buttonToggleComboMode;
  Ptr<GameObject> nodeContent, nodeEmpty;  // with and without a joystick
  Ptr<Slider> sliderVibrationStrength;
  Ptr<Label> textVibrationStrength, textJoystick;
  Ptr<Moxa::UI::Switcher> joystickSwitcher;  // which of several
  Ptr<Transform> vibrationSwitcherList;      // what vibrates: its first child is the template of a Switcher with a Label
  Ptr<GameObject> textSummonTips;
  Ptr<GameObject> joystickGraphRoot;  // a drawing of the joystick stands there, if there is one of its model
  List<JoystickGraphEntry> joystickGraphEntryList;
  List<int32_t> reserveElementActions;     // their elements can't be taken
  List<int32_t> ComboModeDisabledActionList, DynamicModeDisabledActionList;
  UNSAVED int32_t joystickIndex = 0;
  static inline Ptr<JoystickMapper> Current;  // the last one that was shown

  Ref<Plexin::Controller> GetController() const override;
  PROPERTY Ref<Plexin::ControllerMap> JoystickControllerMap() const;
  PROPERTY bool ComboMode() const;
  void SetComboMode(bool isOn);
  PROPERTY Ref<Plexin::Extensions::VibrationSettings> VibrationSettings() const;
  void ToggleComboMode() { SetComboMode(!ComboMode()); }
  void ToggleCombine();
  void OnJoystickSwitched(int32_t index);
  void OnVibrationStrengthChanged(float value);
  void OnChannelToggled(Plexin::Extensions::VibrationChannel channel, bool isOn);
  void RestoreDefault() override;

  HIDDEN void Awake() override;

 protected:
  void Init() override;
  void Uninit() override;
  void UpdateActionDataAvailability() override;
  ElementDataList GetElementDataList(const ActionData& action) const override;
  std::string ElementKey(const ActionData& action, const ElementData& data) const override;
  bool IsElementAllowed(Plexin::Mapper::Candidate candidate) const override;
  void HandleActionElementRemap(const Ref<ActionData>& action, const ElementData& data) override;
  void HandleActionElementSelected(const Ref<ActionData>& action, const ElementData& data, int32_t column) override;
  void OnControllerConnected(Plexin::ControllerArgs args) override { Follow(args); }
  void OnControllerDisconnected(Plexin::ControllerArgs args) override { Follow(args); }
  void OnPlayerSourceChanged() override;
  void UpdateActionElementMapList() override;

 private:
  List<Ref<Plexin::Controller>> Joysticks() const;
  List<std::string> JoystickNames() const;
  void Follow(const Plexin::ControllerArgs& args);
  void Watch(Ref<Plexin::Player> player);  // whose last active joystick is marked
  void OnLastActiveChanged(Ptr<Plexin::Player>, Ptr<Plexin::Controller>) { ShowNames(); }
  void ShowNames();
  void ShowJoystick();
  void ShowCombined();
  void ShowVibration();
  void ShowChannel(Moxa::UI::Switcher& switcher, Plexin::Extensions::VibrationChannel channel);

  JoystickDrawing drawing;
  Ref<Plexin::Player> watched;
};

enum class EControllerTarget : int32_t { MouseKeyboard = 0, Joystick = 1, Player1 = 2, Player2 = 3 };

// A place for one of the two lists, which it takes when it is shown.
class ControllerMapperWrapper : public Component {
 public:
  Ptr<Transform> controllerPool;  // where lists wait
  Ptr<ControllerMapper> mouseKeyboardMapper, joystickMapper;
  EControllerTarget Target = EControllerTarget::MouseKeyboard;  // of a player: what that player has

  HIDDEN void OnEnable() override;

 private:
  Ptr<ControllerMapper> FindMapper() const;
};

}  // namespace zarn::GamePlay::Controller
