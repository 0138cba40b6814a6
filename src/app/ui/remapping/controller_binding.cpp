/*
 * Seats players by handing input controllers from the system player to them and back. A button
 * press on a free controller makes it the candidate of the selected slot, and a confirm, or the
 * same press if takesAtOnce is set, binds it to that slot's player. Slots do the assignment and
 * show their own state; the window decides which slot is selected. After a seat is taken or given
 * up it refreshes the button groups, selects the first empty slot and updates the buttons, in this
 * order. A complete seating is remembered on closing and restored on opening.
 */
#include "app/ui/remapping/controller_binding.h"

#include <algorithm>

#include "app/audio/sonavox_audio_manager.h"
#include "app/input/game_input_manager.h"
#include "app/input/plexin_consts.h"
#include "app/input/plexin_extensions.h"
#include "app/ui/binding/ui_extensions.h"
#include "app/ui/text/text_resolver_action.h"
#include "app/ui/widgets/ui_children_switcher.h"
#include "engine/ui/graphics/image.h"
#include "framework/locale/localization_manager.h"

namespace zarn::GamePlay::Controller {

using Moxa::UI::UIExtensions;
using Plexin::ControllerType;

namespace {

Ptr<Plexin::Package> InputPackage() { return Plexin::Package::Instance(); }

// The mouse isn't chosen on its own; Bind adds it to the keyboard.
bool CanBePlayedWith(const Plexin::Controller& controller) {
  return controller.type() == ControllerType::Keyboard || controller.type() == ControllerType::Joystick;
}

void ShowNode(const Ptr<GameObject>& node, bool on) {
  if (node) node->SetActive(on);
}

void PlayCue(const char* cue) {
  if (const auto sounds = Moxa::Sonavox::SonavoxAudioManager::Instance()) sounds->PlaySoundUI(cue);
}

}  // namespace

// ---- One player

Ref<Plexin::Player> WidgetControllerBindingSlot::Player() const {
  return InputPackage() ? InputPackage()->GetPlayer(playerId) : nullptr;
}

// The keyboard takes precedence if the player holds a joystick as well.
Ref<Plexin::Controller> WidgetControllerBindingSlot::Controller() const {
  const Ref<Plexin::Player> player = Player();
  if (!player) return nullptr;
  return player->hasKeyboard() ? InputPackage()->keyboard() : PlexinExtensions::GetValidJoystick(player->controllers(), 0);
}

// Doesn't redraw, so that Bind and Unbind can clear the candidate midway and refresh once at the
// end.
void WidgetControllerBindingSlot::SetCandidateController(Ref<Plexin::Controller> controller) {
  candidateController = controller;
  if (textContextProvider) textContextProvider->SetController(controller);
}

void WidgetControllerBindingSlot::SetCandidate(Ref<Plexin::Controller> controller) {
  SetCandidateController(controller);
  UpdateController();
}

bool WidgetControllerBindingSlot::Bind(Ref<Plexin::Controller> controller) {
  const Ref<Plexin::Player> player = Player();
  // Only the current candidate is accepted, so SetCandidate has to come first. The null test
  // matters because an empty slot's candidate is null too and would compare equal.
  if (!controller || controller != candidateController || !player) return false;
  const Ptr<Plexin::Package> package = InputPackage();
  package->Assign(player, controller);
  if (controller->type() == ControllerType::Keyboard) package->Assign(player, package->mouse());
  // Cleared before the refresh, since UpdateController prefers a candidate to the controller that
  // is assigned.
  SetCandidateController(nullptr);
  if (const auto store = package->GetStore()) store->LoadPlayerData(playerId);
  if (const auto input = GameInputManager::Instance()) input->UpdateLayout(player, controller);
  UpdateController();
  return true;
}

void WidgetControllerBindingSlot::Unbind() {
  const Ptr<Plexin::Package> package = InputPackage();
  const Ref<Plexin::Player> player = Player();
  const auto input = GameInputManager::Instance();
  if (player) {
    // Walks a copy, as Assign takes controllers out of the player's own list. All of them go back
    // to the system player, a mouse included, where Update can find them again.
    for (const Ref<Plexin::Controller>& controller : List<Ref<Plexin::Controller>>(player->controllers())) {
      package->Assign(package->system(), controller);
      if (input) input->UpdateLayoutForSystemPlayer(controller);
    }
  }
  SetCandidateController(nullptr);
  OnControllerDetached.Raise();
  UpdateController();
}

void WidgetControllerBindingSlot::OnControllerDisconnected(Ref<Plexin::Controller> controller) {
  // A candidate was never assigned, so forgetting it is enough. Losing the assigned controller
  // frees everything the player holds, such as the mouse along with the keyboard.
  if (controller == candidateController) {
    SetCandidateController(nullptr);
  } else if (controller == Controller()) {
    const Ref<Plexin::Player> player = Player();
    for (const auto& held : List<Ref<Plexin::Controller>>(player->controllers()))
      InputPackage()->Assign(InputPackage()->system(), held);
  }
  OnControllerDetached.Raise();
  UpdateController();
}

void WidgetControllerBindingSlot::SetSelected(bool selected) {
  // A slot with a controller shows as normal even while it is selected.
  if (uiSwitcher) uiSwitcher->SetState(selected && !HasControllerAssigned() ? "Selected" : "Normal");
}

// Joysticks are matched by their hardware type, and the first entry wins. What isn't listed gets
// the general picture.
Ptr<Image> WidgetControllerBindingSlot::DiagramOf(const Plexin::Controller& controller) const {
  if (controller.type() == ControllerType::Keyboard) return keyboardDiagram;
  for (const JoystickDiagram& entry : joystickDiagramList) {
    if (controller.type() == ControllerType::Joystick && entry.joystick == controller.identity.hardwareTypeGuid)
      return entry.diagram;
  }
  return generalControllerDiagram;
}

void WidgetControllerBindingSlot::UpdateController() {
  const Ref<Plexin::Controller> shown = candidateController ? candidateController : Controller();
  ShowNode(nodeEmpty, !shown);
  ShowNode(nodeController, static_cast<bool>(shown));
  if (!shown) return;
  const auto texts = Localization::LocalizationManager::Instance();
  const bool isKeyboard = shown->type() == ControllerType::Keyboard;
  UIExtensions::TextAuto(textControllerName,
                         isKeyboard && texts ? texts->GetString("ControllerType_Keyboard") : shown->name);
  if (const Ptr<Image> diagram = DiagramOf(*shown)) {
    // The pictures are expected under one parent, where exactly the chosen one is left visible.
    const Ptr<Transform> all = diagram->transform().parent();
    for (int i = 0; all && i < all->childCount(); ++i)
      all->GetChild(i)->gameObject().SetActive(all->GetChild(i) == &diagram->transform());
  }
  UpdateBindStatus();
}

void WidgetControllerBindingSlot::UpdateBindStatus() {
  ShowNode(nodeUnbound, !HasControllerAssigned());
  ShowNode(nodeBound, HasControllerAssigned());
}

// ---- The window

bool ControllerBinding::AllPlayersHaveControllerAssigned() const {
  // Also true if there are no slots at all.
  return std::ranges::all_of(bindingSlots, [](const auto& slot) { return slot->HasControllerAssigned(); });
}

void ControllerBinding::OnSetup() {
  JsUIWindow::OnSetup();
  for (const Ptr<GameObject>& button : {buttonCancel1P, buttonCancel2P}) {
    // Both buttons share one handler, and either of them frees the seats of all players.
    if (button) UIExtensions::BindButtonEvent(&button->transform(), {this, &ControllerBinding::OnCancelBinding});
  }
}

void ControllerBinding::OnInit() {
  // Comes before the search for an empty slot, so that restored seats are passed over.
  RestoreBindings();
  JsUIWindow::OnInit();
  // Emptied so that the loop can pick the first slot without a controller. The old selection is
  // kept for the case that all are taken; then the first slot is the last resort.
  const Ptr<WidgetControllerBindingSlot> before = std::exchange(selectSlot, nullptr);
  for (const Ptr<WidgetControllerBindingSlot>& slot : bindingSlots) {
    if (!selectSlot && !slot->HasControllerAssigned()) selectSlot = slot;
    slot->SetSelected(slot == selectSlot);
  }
  if (!selectSlot) selectSlot = before ? before : bindingSlots.empty() ? nullptr : bindingSlots[0];
  ShowButtonGroups();
  UpdateButtons();
  const Ptr<Plexin::Package> package = InputPackage();
  if (!package) return;
  package->ControllerPreDisconnect.Add({this, &ControllerBinding::OnControllerPreDisconnected});
  package->system()->AddButtonDownListener(PlexinConsts::Action::Confirm, {this, &ControllerBinding::OnSystemConfirm});
}

void ControllerBinding::OnUninit() {
  JsUIWindow::OnUninit();
  const Ptr<Plexin::Package> package = InputPackage();
  if (!package) return;
  package->ControllerPreDisconnect.Remove({this, &ControllerBinding::OnControllerPreDisconnected});
  package->system()->RemoveButtonDownListener(PlexinConsts::Action::Confirm, {this, &ControllerBinding::OnSystemConfirm});
  // Needs the package, which was tested above. Without the input manager the earlier memory stays
  // as it is.
  if (GameInputManager::Instance()) Remember();
}

void ControllerBinding::RestoreBindings() {
  const Ptr<Plexin::Package> package = InputPackage();
  for (const auto& [playerId, data] : playerControllerBindingMap) {
    const Ref<Plexin::Controller> controller =
        package ? package->GetController(data.ControllerType, data.ControllerId) : nullptr;
    // Only controllers that the system player holds are restored, so one that already has a seat
    // isn't moved. The player's id serves as the index here, so the slots must be in the order of
    // the ids.
    if (!controller || !package->system()->Holds(controller) || playerId >= bindingSlots.Count()) continue;
    bindingSlots[playerId]->SetCandidate(controller);
    bindingSlots[playerId]->Bind(controller);
  }
}

void ControllerBinding::Remember() const {
  // Cleared before the test, so that an incomplete seating also removes the older one.
  playerControllerBindingMap.clear();
  if (!AllPlayersHaveControllerAssigned()) return;
  for (const Ref<Plexin::Player>& player : InputPackage()->players()) {
    for (const Ref<Plexin::Controller>& controller : player->controllers()) {
      // Keeps one controller per player, the last suitable one. The mouse is left out, as Bind
      // brings it back with the keyboard.
      if (CanBePlayedWith(*controller)) playerControllerBindingMap[player->id] = {controller->type(), controller->id()};
    }
  }
}

void ControllerBinding::Update() {
  JsUIWindow::Update();
  const Ptr<Plexin::Package> package = InputPackage();
  // Read and cleared before any return, so it holds back a single update only.
  const bool hasLeft = std::exchange(hasJustLeft, false);  // the press that gave a seat up takes none
  if (!Inited() || !package || hasLeft) return;
  // When any button takes a seat at once, a press of Cancel must not count as one.
  if (takesAtOnce && package->system()->GetButtonDown(PlexinConsts::Action::Cancel)) return;
  // A copy, because Take moves controllers away from the system player during the loop.
  for (const Ref<Plexin::Controller>& controller : List<Ref<Plexin::Controller>>(package->system()->controllers())) {
    // Tested again for each controller, since Take can move the selection or fill the last seat.
    // If two controllers are pressed in one frame with takesAtOnce, the second gets the next empty
    // slot; without it, the second replaces the first as candidate.
    if (!selectSlot || selectSlot->HasControllerAssigned()) return;
    if (!CanBePlayedWith(*controller) || !controller->GetAnyButtonDown()) continue;
    PlayCue("sfx_ui_03");
    selectSlot->SetCandidate(controller);
    if (takesAtOnce) Take(controller);
  }
}

void ControllerBinding::OnSystemConfirm(List<Ref<Plexin::Controller>> sources) {
  if (!selectSlot || selectSlot->HasControllerAssigned()) return;
  for (const Ref<Plexin::Controller>& controller : sources) {
    // Bind refuses any source that isn't the candidate, so a confirm on another controller takes
    // no seat.
    if (Take(controller)) return;
  }
}

// Needs a selected slot, which both callers test for. Nothing is refreshed if the binding fails.
bool ControllerBinding::Take(const Ref<Plexin::Controller>& controller) {
  if (!selectSlot->Bind(controller)) return false;
  PlayCue("sfx_ui_09");
  ShowButtonGroups();
  SelectNextEmptySlot();
  UpdateButtons();
  return true;
}

void ControllerBinding::LeaveSlot(int32_t playerId) {
  const auto slot = std::ranges::find(bindingSlots, playerId, [](const auto& one) { return one->playerId; });
  if (slot == bindingSlots.end()) return;
  hasJustLeft = true;
  (*slot)->Unbind();
  // SelectNextEmptySlot takes the highlight only from a filled slot. If slot 1 is selected and
  // empty while slot 0 is given up, the selection returns to slot 0 and slot 1 must lose its
  // highlight here.
  if (selectSlot) selectSlot->SetSelected(false);
  ShowButtonGroups();
  SelectNextEmptySlot();
  UpdateButtons();
}

void ControllerBinding::SelectNextEmptySlot() {
  if (selectSlot && selectSlot->HasControllerAssigned()) selectSlot->SetSelected(false);
  // Searches from the start, not from the current slot. If all are filled, selectSlot stays on a
  // filled one, which Update and OnSystemConfirm recognize and ignore.
  const auto next = std::ranges::find_if(bindingSlots, [](const auto& slot) { return !slot->HasControllerAssigned(); });
  if (next == bindingSlots.end()) return;
  selectSlot = *next;
  selectSlot->SetSelected(true);
}

void ControllerBinding::OnCancelBinding() {
  for (const Ptr<WidgetControllerBindingSlot>& slot : bindingSlots) {
    slot->Unbind();
    slot->SetSelected(false);
  }
  ShowButtonGroups();
  SelectNextEmptySlot();
  UpdateButtons();
}

void ControllerBinding::OnControllerPreDisconnected(Plexin::ControllerArgs args) {
  // The event carries only type and id, so the controller is looked up for the slots to compare
  // with their own.
  const Ref<Plexin::Controller> controller = InputPackage()->GetController(args.controllerType, args.controllerId);
  for (const Ptr<WidgetControllerBindingSlot>& slot : bindingSlots) slot->OnControllerDisconnected(controller);
  ShowButtonGroups();
  SelectNextEmptySlot();
  UpdateButtons();
}

void ControllerBinding::ShowButtonGroups() {
  for (const Ptr<WidgetControllerBindingSlot>& slot : bindingSlots) {
    // The player's id is the index of the group; ids outside the list have no group to show.
    if (slot->playerId >= 0 && slot->playerId < buttonGroups.Count())
      ShowNode(buttonGroups[slot->playerId], slot->HasControllerAssigned());
  }
}

void ControllerBinding::UpdateButtons() {
  // Settings are offered only once every slot has a controller. The close buttons then change
  // their tag for both press and hold, from closing to finishing the binding.
  const bool isDone = AllPlayersHaveControllerAssigned();
  ShowNode(buttonSettings1P, isDone);
  ShowNode(buttonSettings2P, isDone);
  const std::string tag = isDone ? "Input_FinishControlBinding" : "HoldClose";
  for (const Ptr<ButtonAction>& button : {buttonClose1P, buttonClose2P}) {
    if (!button) continue;
    button->SetInputTag(tag);
    button->SetHoldInputTag(tag);
  }
}

}  // namespace zarn::GamePlay::Controller
