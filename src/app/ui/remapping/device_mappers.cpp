/*
 * Lets a player rebind keyboard and mouse or a joystick, on top of the shared ControllerMapper.
 * The subclasses supply the elements of each action row, a key that identifies a binding, and a
 * test of which inputs may be taken. JoystickMapper also follows the connected joysticks, switches
 * combo mode and edits vibration; joystickIndex selects the joystick that its maps, extension and
 * drawing refer to, so a change of index goes through Init(). ControllerMapperWrapper moves a
 * fitting mapper from a shared pool into its own place when enabled.
 */
#include "app/ui/remapping/device_mappers.h"

#include <algorithm>

#include "app/input/controller_extension_store.h"
#include "app/input/game_input_manager.h"
#include "app/input/plexin_consts.h"
#include "app/input/plexin_extensions.h"
#include "app/ui/binding/ui_extensions.h"
#include "engine/core/format.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "framework/native/criteria.h"
#include "host/script/js_manager.h"
#include "host/settings/settings_manager.h"

namespace zarn::GamePlay::Controller {

using Plexin::ControllerMap;
using Plexin::ControllerType;
using Plexin::Extensions::VibrationChannel;

namespace {

constexpr float tipSeconds = 2;

// Whatever has none of its own always vibrates.
constexpr VibrationChannel channels[] = {VibrationChannel::Hit, VibrationChannel::Attack, VibrationChannel::BeHit,
                                         VibrationChannel::Interact, VibrationChannel::Cinema};

// The same way of the same element.
std::string KeyOf(const Plexin::Binding& binding, bool isCombined) {
  // Two bindings get the same text only if element, pole and combined flag all agree, so a button
  // used alone and the same button in a combination have different keys.
  return Format("{0} {1} {2}", binding.elementId, static_cast<int>(binding.axisContribution), isCombined);
}

void RestoreExtension(const Ref<Plexin::Player>& player, const Ref<Plexin::Controller>& controller) {
  const auto input = GameInputManager::Instance();
  // Without the manager or its store nothing is restored; player and controller must not be null.
  if (input && input->ControllerExtensionStore)
    input->ControllerExtensionStore->LoadDefaultControllerExtension(player->id, controller->identity);
}

}  // namespace

Ref<ControllerMap> MouseKeyboardMapper::MapOf(const Ref<Plexin::Controller>& controller) const {
  const auto player = Player();
  return player ? player->GetMap(controller, PlexinConsts::Category::Default, PlexinConsts::Layout::Keyboard::Default)
                : nullptr;
}

ElementDataList MouseKeyboardMapper::GetElementDataList(const ActionData& action) const {
  ElementDataList elements;
  // Keyboard elements are added before mouse elements, which fixes the order of the columns.
  AddElementData(action, KeyboardControllerMap(), 2, elements);
  AddElementData(action, MouseControllerMap(), 1, elements);
  return elements;
}

// Keyboard bindings are identified by key code alone, without the combined flag. The "key " prefix
// keeps them apart from mouse bindings, whose text begins with the element id. An unbound element
// gives an empty string.
std::string MouseKeyboardMapper::ElementKey(const ActionData& action, const ElementData& data) const {
  const Plexin::Binding* binding = data.Binding();
  if (binding == nullptr) return "";
  if (data.controllerMap->controllerType == ControllerType::Keyboard)
    return "key " + std::to_string(static_cast<int>(binding->keyCode));
  return KeyOf(*binding, action.combined);
}

bool MouseKeyboardMapper::IsElementAllowed(Plexin::Mapper::Candidate candidate) const {
  // A candidate without a key code passes, whatever the list holds; only real key codes are looked
  // up.
  return candidate.keyCode == Plexin::KeyCode::None || !disabledKeyCodeList.Contains(candidate.keyCode);
}

void MouseKeyboardMapper::RestoreDefault() {
  const auto player = Player();
  if (!player) return;
  player->LoadDefaultMaps(ControllerType::Mouse);
  player->LoadDefaultMaps(ControllerType::Keyboard);
  // Under the mobile UI the mouse maps are switched off, after their defaults have been loaded.
  player->SetMapsEnabled(ControllerType::Mouse, !Moxa::Criteria::UseMobileUI);
  RestoreExtension(player, Inputs()->keyboard());
  // The lists are refreshed last, when maps and extension are back at their defaults.
  UpdateActionDataList();
  UpdateActionElementMapList();
  ShowTips("SettingsRestored", {}, tipSeconds);
}

void MouseKeyboardMapper::HandleActionElementRemap(const Ref<ActionData>& action, const ElementData& data) {
  JsManager::Broadcast("ControllerMapper", "KeyboardMouseMapped");
  Listen(action, data);
}

// Joysticks

List<Ref<Plexin::Controller>> JoystickMapper::Joysticks() const {
  // Without a player the list is empty, so callers can treat that case like having no joystick.
  const auto player = Player();
  return player ? PlexinExtensions::ValidJoysticks(player->controllers()) : List<Ref<Plexin::Controller>>();
}

Ref<Plexin::Controller> JoystickMapper::GetController() const {
  const auto player = Player();
  return player ? PlexinExtensions::GetValidJoystick(player->controllers(), joystickIndex) : nullptr;
}

Ref<ControllerMap> JoystickMapper::JoystickControllerMap() const {
  const auto player = Player();
  return player ? PlexinExtensions::GetControllerMap(player, GetController()) : nullptr;
}

void JoystickMapper::Awake() {
  ControllerMapper::Awake();
  // An object may carry a Button, a ButtonAction or both; the handler goes to whichever is found,
  // and an unset object is skipped.
  const auto bind = [this](const Ptr<GameObject>& object, void (JoystickMapper::*handler)()) {
    if (!object) return;
    if (const auto button = object->GetComponent<Button>()) button->onClick.Add({this, handler});
    if (const auto action = object->GetComponent<ButtonAction>()) action->OnClick.Add({this, handler});
  };
  bind(buttonToggleCombine, &JoystickMapper::ToggleCombine);
  bind(buttonToggleComboMode, &JoystickMapper::ToggleComboMode);
  if (sliderVibrationStrength)
    sliderVibrationStrength->onValueChanged.Add({this, &JoystickMapper::OnVibrationStrengthChanged});
  if (joystickSwitcher) joystickSwitcher->onValueChanged.Add({this, &JoystickMapper::OnJoystickSwitched});
}

// Runs when the list is shown and again after a joystick comes or goes, another one is chosen or
// the defaults are restored. Without a joystick it swaps the content for the empty node, updates
// the names and stops there.
void JoystickMapper::Init() {
  Current = this;
  const bool hasAny = !Joysticks().empty();
  if (nodeContent) nodeContent->SetActive(hasAny);
  if (nodeEmpty) nodeEmpty->SetActive(!hasAny);
  ShowNames();
  if (!hasAny) return;
  // The early return above ensures at least one joystick, so the upper bound is not below zero.
  // With two left, an old index of 2 becomes 1. This comes before the steps below, as
  // GetController() picks by joystickIndex.
  joystickIndex = std::clamp(joystickIndex, 0, Joysticks().Count() - 1);
  ControllerMapper::Init();
  Watch(Player());
  ShowJoystick();
  ShowVibration();
}

void JoystickMapper::Uninit() {
  // Drops the subscription to the player, so a hidden list no longer reacts to a change of
  // joystick.
  Watch(nullptr);
  if (const auto settings = SettingsManager::Instance()) settings->GameSettings->Save();
}

// Holds at most one subscription: the old player's handler is removed before the new one is added.
// The same player again changes nothing, which makes repeated Init() calls harmless here, and null
// just unsubscribes.
void JoystickMapper::Watch(Ref<Plexin::Player> player) {
  if (player == watched) return;
  if (watched) watched->LastActiveControllerChanged.Remove({this, &JoystickMapper::OnLastActiveChanged});
  watched = std::move(player);
  if (watched) watched->LastActiveControllerChanged.Add({this, &JoystickMapper::OnLastActiveChanged});
}

void JoystickMapper::Follow(const Plexin::ControllerArgs& args) {
  // Keyboard and mouse events don't affect this list, so they cause no rebuild.
  if (args.controllerType == ControllerType::Joystick) Init();
}

void JoystickMapper::OnPlayerSourceChanged() {
  // The old index belongs to the previous player's list, so the selection starts again at 0. An
  // inactive list is left alone.
  if (isActiveAndEnabled()) OnJoystickSwitched(0);
}

void JoystickMapper::OnJoystickSwitched(int32_t index) {
  // With no joystick, Count() - 1 is -1; raising it to 0 keeps the clamp's bounds in order. With
  // three joysticks, an index of 5 becomes 2.
  joystickIndex = std::clamp(index, 0, std::max(Joysticks().Count() - 1, 0));
  Init();
}

void JoystickMapper::UpdateActionElementMapList() {
  ControllerMapper::UpdateActionElementMapList();
  // The drawing uses the same rows as the list, so it is refreshed with each update of the
  // bindings.
  drawing.Show(JoystickControllerMap(), actionDataList, joystickGraphEntryList, joystickGraphRoot);
}

// The names keep the order of Joysticks(), because the switcher's value is used as joystickIndex.
// The configured model name wins over the device's own name. The list is never empty: without
// joysticks it holds one text that says so.
List<std::string> JoystickMapper::JoystickNames() const {
  List<std::string> names;
  const List<Ref<Plexin::Controller>> joysticks = Joysticks();
  for (const Ref<Plexin::Controller>& joystick : joysticks) {
    const Plexin::HardwareMap* model = Inputs()->config->FindJoystick(joystick->identity.hardwareTypeGuid);
    const std::string name = Replace(model ? model->name : joystick->name, " Controller", "");
    // The mark for the last active joystick appears only if there are several to tell apart.
    const bool isMarked = joysticks.Count() > 1 && joystick == Player()->lastActiveJoystick();
    names.push_back(isMarked ? Translate("ControllerActive") + " " + name : name);
  }
  if (names.empty()) names.push_back(Translate("NoJoystickAttached"));
  return names;
}

void JoystickMapper::ShowNames() {
  if (!joystickSwitcher) return;
  joystickSwitcher->SetOptions(JoystickNames());
  // A change of value leads through OnJoystickSwitched() and Init() back to this method, so the
  // index is set through the call that skips the callback.
  joystickSwitcher->SetValueNoSeedCallBack(joystickIndex);
}

void JoystickMapper::ShowJoystick() {
  const auto joystick = GetController();
  if (textJoystick && joystick) textJoystick->SetText(Replace(joystick->name, " Controller", ""));
  if (textSummonTips) textSummonTips->SetActive(ComboMode());
  const auto combine = buttonToggleCombine ? buttonToggleCombine->GetComponent<ButtonAction>() : nullptr;
  if (combine) combine->SetVisualize(ComboMode());
  const auto mode = buttonToggleComboMode ? buttonToggleComboMode->GetComponent<ButtonAction>() : nullptr;
  // The tag names what a press will do, not the present state: while combo mode is on it is the
  // one for disabling.
  if (mode && joystick) mode->SetInputTag(ComboMode() ? "DisableJoystickComboMode" : "EnableJoystickComboMode");
}

void JoystickMapper::UpdateActionDataAvailability() {
  const List<int32_t>& hidden = ComboMode() ? ComboModeDisabledActionList : DynamicModeDisabledActionList;
  // Each mode hides its own set of actions. The drawing skips inactive rows, so this has to run
  // before it is refreshed.
  for (const Ref<ActionData>& action : actionDataList) action->active = !hidden.Contains(action->action.id);
}

ElementDataList JoystickMapper::GetElementDataList(const ActionData& action) const {
  ElementDataList elements;
  AddElementData(action, JoystickControllerMap(), 1, elements);
  return elements;
}

std::string JoystickMapper::ElementKey(const ActionData& action, const ElementData& data) const {
  const Plexin::Binding* binding = data.Binding();
  return binding == nullptr ? "" : KeyOf(*binding, action.combined);
}

// Refuses an element that currently carries a reserved action on the selected joystick. If action
// 7 is reserved and bound to element 4, element 4 can't be taken; once action 7 sits elsewhere, it
// can. Candidates from other device types pass.
bool JoystickMapper::IsElementAllowed(Plexin::Mapper::Candidate candidate) const {
  const auto map = JoystickControllerMap();
  if (!map || candidate.controller->type() != ControllerType::Joystick) return true;
  return std::ranges::none_of(map->bindings, [&](const Plexin::Binding& binding) {
    return binding.elementId == candidate.elementId && reserveElementActions.Contains(binding.actionId);
  });
}

void JoystickMapper::HandleActionElementRemap(const Ref<ActionData>& action, const ElementData& data) {
  // Without a joystick there is nothing to listen to, so the player gets a message instead.
  if (!GetController()) return ShowMessage(Translate("NoJoystickAttached"), tipSeconds);
  JsManager::Broadcast("ControllerMapper", "JoystickMapped");
  Listen(action, data);
}

void JoystickMapper::HandleActionElementSelected(const Ref<ActionData>& action, const ElementData& data, int32_t column) {
  // The base call comes first, because ShowCombined() reads the selected row from curActionData.
  ControllerMapper::HandleActionElementSelected(action, data, column);
  ShowCombined();
}

// curActionData must be set when this runs, as it is read unchecked. The tag again names the
// result of a press, so a combined action gets "CombineMode_Off".
void JoystickMapper::ShowCombined() {
  const auto combine = buttonToggleCombine ? buttonToggleCombine->GetComponent<ButtonAction>() : nullptr;
  if (!combine) return;
  combine->SetInteractable(curActionData->combinable);
  combine->SetInputTag(curActionData->combined ? "CombineMode_Off" : "CombineMode_On");
}

bool JoystickMapper::ComboMode() const {
  const auto extension = Extension();
  return extension && extension->comboMode;
}

// The order matters: the store is saved while the old mode is still set, then the flag changes,
// and only then is the layout updated for it. Row availability follows before the element update,
// since the drawing leaves out inactive rows.
void JoystickMapper::SetComboMode(bool isOn) {
  const auto extension = Extension();
  const auto input = GameInputManager::Instance();
  if (!extension || !input) return;
  if (const auto store = Inputs()->GetStore()) store->Save();  // the bindings of the mode that ends
  extension->comboMode = isOn;
  input->UpdateLayout(Player(), GetController());
  UpdateActionDataAvailability();
  UpdateActionElementMapList();
  ShowJoystick();
  ShowTips(isOn ? "JoystickComboModeEnabledTips" : "JoystickComboModeDisabledTips", {}, 3);
}

void JoystickMapper::ToggleCombine() {
  const auto extension = Extension();
  // Combining has a meaning only in combo mode, and only for a selected action that allows it.
  if (!extension || !extension->comboMode || !curActionData || !curActionData->combinable) return;
  curActionData->combined = !curActionData->combined;
  // The flag is kept twice: the row's copy serves the display, the extension's copy belongs to the
  // player's settings for this joystick. Both have to change together.
  extension->SetCombined(curActionData->action.id, curActionData->combined);
  ShowCombined();
  UpdateActionElementMapList();
}

void JoystickMapper::RestoreDefault() {
  const auto player = Player();
  const auto joystick = GetController();
  const auto input = GameInputManager::Instance();
  if (!player || !joystick || !input) return;
  player->LoadDefaultMaps(ControllerType::Joystick);
  player->SetMapsEnabled(ControllerType::Joystick, true);
  RestoreExtension(player, joystick);
  // The extension holds the combo mode flag, so it is restored before the layout is updated.
  input->UpdateLayout(player, joystick);
  if (input->JoystickVibrationRunner) input->JoystickVibrationRunner->RestoreSettings(player->id);
  // A full Init() also brings the names, the combo mode button and the vibration controls up to
  // date.
  Init();
  ShowTips("SettingsRestored", {}, tipSeconds);
}

// Vibration

Ref<Plexin::Extensions::VibrationSettings> JoystickMapper::VibrationSettings() const {
  const auto input = GameInputManager::Instance();
  const auto player = Player();
  const auto runner = input ? input->JoystickVibrationRunner : nullptr;
  if (!runner || !player) return nullptr;
  // Anyone other than Player2 gets the settings of the first player.
  return player->id == PlexinConsts::Player::Player2 ? runner->vibrationSettings2P : runner->vibrationSettings1P;
}

void JoystickMapper::ShowVibration() {
  const auto settings = VibrationSettings();
  if (!settings || !sliderVibrationStrength) return;
  // Set without notification, or merely showing the stored level would run
  // OnVibrationStrengthChanged() and make the joystick vibrate.
  sliderVibrationStrength->SetValueWithoutNotify(static_cast<float>(settings->level));
  if (textVibrationStrength) textVibrationStrength->SetText(std::to_string(settings->level));
  // The child's position is the index into channels, so there is one switcher for each entry, in
  // that order.
  const auto show = [this](Ptr<Transform> child, int32_t i) {
    if (const auto switcher = child->GetComponent<Moxa::UI::Switcher>()) ShowChannel(*switcher, channels[i]);
  };
  Moxa::UI::UIExtensions::ReserveChildren(vibrationSwitcherList, nullptr, std::size(channels), show);
}

void JoystickMapper::ShowChannel(Moxa::UI::Switcher& switcher, VibrationChannel channel) {
  if (const auto label = switcher.GetComponentInChildren<Label>())
    label->SetText(Translate("VibrationChannel_" + EnumName(channel)));
  // Channels are bits of one number: with channels at 5, a channel of value 4 is on and one of
  // value 2 is off. The settings are read unchecked because ShowVibration() has already tested
  // them.
  const bool isOn = (VibrationSettings()->channels & static_cast<int32_t>(channel)) != 0;
  switcher.SetOptions({Translate("OFF"), Translate("ON")});
  switcher.SetValueNoSeedCallBack(isOn);
  // The switchers are set up again on each Init(), so the old handler is cleared first; otherwise
  // handlers would pile up.
  switcher.onValueChanged.Clear();
  switcher.onValueChanged.Add({this, [this, channel](int32_t value) { OnChannelToggled(channel, value == 1); }});
}

void JoystickMapper::OnChannelToggled(VibrationChannel channel, bool isOn) {
  const auto settings = VibrationSettings();
  const auto bit = static_cast<int32_t>(channel);
  // Only the given bit changes: from 5, switching off the channel of value 4 leaves 1, and
  // switching it on again gives 5.
  if (settings) settings->channels = isOn ? settings->channels | bit : settings->channels & ~bit;
}

void JoystickMapper::OnVibrationStrengthChanged(float value) {
  const auto settings = VibrationSettings();
  if (!settings) return;
  // The level is a whole number, and halves go to the even neighbour: 2.5 becomes 2 and 3.5
  // becomes 4.
  settings->level = RoundHalfEven(value);
  if (textVibrationStrength) textVibrationStrength->SetText(std::to_string(settings->level));
  // Lets the player feel the new strength at once. Settings that aren't null imply a manager, a
  // runner and a player, so these are used unchecked.
  GameInputManager::Instance()->JoystickVibrationRunner->Execute(Player()->id, VibrationChannel::Default,
                                                                 Plexin::Extensions::MotorUnit::RightMotor, 1, 1);
}

// Places for lists

Ptr<ControllerMapper> ControllerMapperWrapper::FindMapper() const {
  if (Target == EControllerTarget::MouseKeyboard) return mouseKeyboardMapper;
  if (Target == EControllerTarget::Joystick) return joystickMapper;
  using Player = PlexinConsts::Player;
  const int32_t id = Target == EControllerTarget::Player1 ? Player::Player1 : Player::Player2;
  const auto player = Plexin::Package::Instance()->GetPlayer(id);
  if (!player) return nullptr;
  if (player->hasKeyboard()) return mouseKeyboardMapper;
  return PlexinExtensions::ValidJoysticks(player->controllers()).empty() ? nullptr : joystickMapper;
}

// Whatever stands here goes back to the pool first, even if no mapper is found afterwards. The
// player source is set before the list is moved in, so it already has its player when it appears.
// Targets other than Player2 use Player1.
void ControllerMapperWrapper::OnEnable() {
  while (transform().childCount() > 0) transform().GetChild(transform().childCount() - 1)->SetParent(controllerPool, false);
  const Ptr<ControllerMapper> mapper = FindMapper();
  if (!mapper) return;
  mapper->SetPlayerSource(Target == EControllerTarget::Player2 ? PlayerSource::Player2 : PlayerSource::Player1);
  mapper->transform().SetParent(&transform(), false);
}

}  // namespace zarn::GamePlay::Controller
