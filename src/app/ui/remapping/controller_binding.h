#pragma once

#include "app/input/controller_glyph_store.h"
#include "app/ui/groups/input_action.h"
#include "app/ui/window/js_ui_window.h"
#include "engine/input/package.h"

namespace zarn {
class Image;
class MeshText;
}
namespace zarn::Moxa::UI {
class TextContextProvider;
class UIChildrenSwitcher;
}

namespace zarn::GamePlay::Controller {

// Where one player takes a controller: one that nobody holds becomes the candidate when something on it is pressed, and
// the player's when it confirms.
class WidgetControllerBindingSlot : public Component {
 public:
  struct JoystickDiagram {
    Plexin::Guid joystick;  // the model
    Ptr<Image> diagram;
  };
  int32_t playerId = 0;
  Ptr<Moxa::UI::UIChildrenSwitcher> uiSwitcher;  // "Normal", "Selected"
  Ptr<GameObject> nodeEmpty, nodeController;     // without and with a controller
  Ptr<Moxa::UI::TextContextProvider> textContextProvider;
  Ptr<MeshText> textControllerName;
  Ptr<GameObject> nodeUnbound, nodeBound;
  Ptr<Image> keyboardDiagram, generalControllerDiagram;
  List<JoystickDiagram> joystickDiagramList;
  Event<> OnControllerDetached;

  PROPERTY int32_t PlayerId() const { return playerId; }
  PROPERTY Ref<Plexin::Player> Player() const;
  PROPERTY Ref<Plexin::Controller> Controller() const;  // null: the player has none
  PROPERTY bool HasControllerAssigned() const { return static_cast<bool>(Controller()); }
  PROPERTY Ref<Plexin::Controller> CandidateController() const { return candidateController; }
  void SetCandidateController(Ref<Plexin::Controller> controller);
  void SetCandidate(Ref<Plexin::Controller> controller);
  bool Bind(Ref<Plexin::Controller> controller);  // only the candidate
  void Unbind();
  void OnControllerDisconnected(Ref<Plexin::Controller> controller);
  void SetSelected(bool selected);
  void UpdateController();
  void UpdateBindStatus();

  HIDDEN void OnEnable() override { UpdateController(); }

 private:
  Ptr<Image> DiagramOf(const Plexin::Controller& controller) const;

  Ref<Plexin::Controller> candidateController;
};

// Asks both players for their controllers before they play together. What they chose last is offered again.
class ControllerBinding : public JsUIWindow {
 public:
  List<Ptr<WidgetControllerBindingSlot>> bindingSlots;  // by player
  List<Ptr<GameObject>> buttonGroups;                   // seen while the player has a controller
  Ptr<GameObject> buttonCancel1P, buttonCancel2P;
  Ptr<GameObject> buttonSettings1P, buttonSettings2P;   // seen when all have one
  Ptr<ButtonAction> buttonClose1P, buttonClose2P;
  bool takesAtOnce = false;  // the first press on a controller takes the seat, without a confirmation

  PROPERTY bool AllPlayersHaveControllerAssigned() const;
  void OnCancelBinding();
  void LeaveSlot(int32_t playerId);

  void OnSetup() override;

 protected:
  void OnInit() override;
  void OnUninit() override;

 private:
  struct ControllerData {
    Plexin::ControllerType ControllerType = Plexin::ControllerType::Keyboard;
    int32_t ControllerId = 0;
  };

  void Update() override;
  void RestoreBindings();
  void Remember() const;
  void OnSystemConfirm(List<Ref<Plexin::Controller>> sources);
  void OnControllerPreDisconnected(Plexin::ControllerArgs args);
  bool Take(const Ref<Plexin::Controller>& controller);
  void SelectNextEmptySlot();
  void ShowButtonGroups();
  void UpdateButtons();

  static inline OrderedMap<int32_t, ControllerData> playerControllerBindingMap;  // since the program began

  Ptr<WidgetControllerBindingSlot> selectSlot;
  bool hasJustLeft = false;
};

}  // namespace zarn::GamePlay::Controller
