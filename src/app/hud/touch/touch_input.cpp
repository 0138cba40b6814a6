/*
 * Gives the input manager a direction and a list of presses from the controls on the screen, and
 * fits these controls to the hero. OnSetup collects the buttons and records the authored layout
 * before OnInit applies the saved one. Binding a hero first releases and resets the buttons, then
 * hands them the player and the entries that suit the hero's potentials. The direction comes from
 * either the stick or the d-pad, and ChooseProvider must run again whenever a layout or an action
 * may have switched them.
 */
#include "app/hud/touch/touch_input.h"

#include <algorithm>

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/player/player_obj.h"
#include "app/hud/touch/button_styles.h"
#include "app/hud/touch/direction_controls.h"
#include "app/hud/touch/special_buttons.h"
#include "app/hud/touch/touch_dispatcher.h"
#include "app/input/game_input_manager.h"
#include "app/render/pipeline/render_manager.h"
#include "app/ui/binding/optional_parts.h"
#include "app/ui/window/ui_manager.h"
#include "app/ui/window/ui_style_sheet.h"
#include "framework/native/criteria.h"
#include "host/settings/settings_manager.h"

namespace zarn {
namespace {

Ref<TouchSettings> SavedSettings() {
  const auto manager = SettingsManager::Instance();
  return manager ? manager->GameSettings->touchSettings : nullptr;
}

Ref<InputSettings> SettingsOfInput() {
  const auto manager = SettingsManager::Instance();
  return manager ? manager->GameSettings->inputSettings : nullptr;
}

bool AppliesTo(const ActorVirtualButtonConfig::PotentialEntry& entry, const List<uint32_t>& potentialIds) {
  // An entry that names no potentials applies to everyone. One that names 3 and 7 applies with 3,
  // 5 and 7, but not with 3 and 5.
  return std::ranges::all_of(entry.potentials(), [&](uint32_t id) { return potentialIds.Contains(id); });
}

}  // namespace

void TouchInput::SetMobileUI(bool isOn) {
  Moxa::Criteria::UseMobileUI = isOn;
  const auto windows = Moxa::UI::UIManager::Instance();
  if (windows && windows->StyleSheet()) windows->StyleSheet()->LoadStyleSettings();
  const auto input = GameInputManager::Instance();
  if (!input) return;
  // Mouse maps and key instructions go the opposite way to the touch controls: they are on just
  // when these are off.
  for (const Ref<Plexin::Player>& player : input->PlayerList) player->SetMapsEnabled(Plexin::ControllerType::Mouse, !isOn);
  input->SetInstructionsVisible(!isOn);
}

// ---- The window

void TouchInput::OnSetup() {
  JsUIWindow::OnSetup();
  // This must come before the binding below, which works on the collected lists.
  CollectButtons();
  if (stick) stick->OnPositionChanged.Add({this, &TouchInput::OnStickPositionChanged});
  // Binding nobody puts the buttons into their empty state: the dynamic one and those for
  // teachers' skills are hidden.
  BindPlayerAndActor({}, 0, 0, {}, {});
  // OnInit has not yet applied a saved layout, so what is read here is still the authored one.
  CacheDefaultSettings();
}

void TouchInput::CollectButtons() {
  if (!dispatcher) return;
  const auto collect = [this]<class T>(List<Ptr<T>>& buttons) {
    buttons.clear();
    // Inactive buttons are collected too, since a hidden one may be shown for a later hero.
    for (const auto& button : dispatcher->GetComponentsInChildren<T>(true)) buttons.push_back(button);
  };
  collect(VirtualButtonCommandList);
  collect(VirtualButtonOmniList);
  collect(VirtualButtonInheritList);
  VirtualButtonDynamic = dispatcher->GetComponentInChildren<zarn::VirtualButtonDynamic>(true);
  VirtualButtonOmniMap.clear();
  for (const auto& button : VirtualButtonOmniList) VirtualButtonOmniMap.Add(button->Command(), button);
}

// Once for each start of the program: what "restore" goes back to.
void TouchInput::CacheDefaultSettings() {
  const auto manager = SettingsManager::Instance();
  const Ref<TouchSettings> saved = SavedSettings();
  // Once defaults exist they are kept. By a later opening, they must not be replaced by whatever
  // the window holds then.
  if (!manager || (saved && saved->GetDefault())) return;
  if (stick) {
    settings->SetFixedStick(stick->FixedOrigin());
    settings->SetStickDeadZone(stick->DeadZone());
  }
  if (dPad) settings->SetDPadDeadZone(dPad->DeadZone());
  for (const Ptr<RectTransform>& control : controls) {
    if (control) settings->defaultControlGroup.controlConfigDict[control->name()] = TouchControls::Read(*control);
  }
  manager->GameSettings->SetTouchSettings(settings);
}

void TouchInput::OnInit() {
  JsUIWindow::OnInit();
  // The first load is done by hand, since the events below only tell of later changes.
  LoadConfig();
  if (const Ref<TouchSettings> saved = SavedSettings()) saved->OnSettingsChanged.Add({this, &TouchInput::LoadConfig});
  if (const auto input = SettingsOfInput())
    input->OnActorSpecializedDeadZoneChanged.Add({this, &TouchInput::UpdateVirtualStickConfig});
  if (const auto render = RenderManager::Instance())
    render->OnScreenResolutionChange.Add({this, &TouchInput::OnResolutionChanged});
}

void TouchInput::OnUninit() {
  JsUIWindow::OnUninit();
  // These removals mirror the additions in OnInit one by one; a handler left behind would still be
  // called after the window has closed.
  if (const Ref<TouchSettings> saved = SavedSettings()) saved->OnSettingsChanged.Remove({this, &TouchInput::LoadConfig});
  if (const auto input = SettingsOfInput())
    input->OnActorSpecializedDeadZoneChanged.Remove({this, &TouchInput::UpdateVirtualStickConfig});
  if (const auto render = RenderManager::Instance())
    render->OnScreenResolutionChange.Remove({this, &TouchInput::OnResolutionChanged});
}

void TouchInput::LoadConfig() {
  const Ref<TouchSettings> saved = SavedSettings();
  if (!saved) return;
  if (stick) {
    stick->SetFixedOrigin(saved->FixedStick());
    stick->SetDeadZone(saved->StickDeadZone());
  }
  if (dPad) dPad->SetDeadZone(saved->DPadDeadZone());
  const ControlGroup& group = TouchControls::GroupFor(*saved);
  for (const Ptr<RectTransform>& control : controls) {
    const ControlConfig* config = control ? TouchControls::Find(group, control->name()) : nullptr;
    // A control without an entry keeps the look that it has.
    if (config == nullptr) continue;
    TouchControls::Apply(*config, *control);
    // The player's choice is remembered here, so that ShowDPad can return to it after an action
    // that needed the d-pad.
    if (control->name() == TouchControls::direction) directionStyle = config->style;
  }
  // Both calls come after the loop: the d-pad takes the stick's new position, and the provider
  // depends on whether the stick is active after its style was applied.
  SyncDPadPositionWithStick();
  ChooseProvider();
}

void TouchInput::ChooseProvider() {
  // An active stick goes first. Otherwise it is the d-pad, and if that is missing too, Direction
  // gives zero.
  if (stick && stick->gameObject().activeSelf()) directionProvider = Ptr<IDirectionProvider>(stick);
  else directionProvider = Ptr<IDirectionProvider>(dPad);
  // A finger that is already down would otherwise stay with the control that has just been
  // replaced.
  if (dispatcher) dispatcher->TakeFingers();
}

void TouchInput::SyncDPadPositionWithStick() {
  if (stick && dPad) dPad->transform().SetPosition(stick->transform().position());
}

void TouchInput::OnStickPositionChanged() {
  // No check of the stick is needed, because OnSetup adds this handler only where there is one.
  if (dPadFollowStick && stick->gameObject().activeSelf()) SyncDPadPositionWithStick();
}

// ---- What the input manager asks

Vector2 TouchInput::Direction() const { return directionProvider ? directionProvider->Value() : Vector2(); }

bool TouchInput::TrySyncDirection(Vector2 direction) {
  return directionProvider && directionProvider->TrySyncDirection(direction);
}

ITouchInput::Presses TouchInput::TakePresses() {
  // The buttons get the direction of this very frame before their actions are collected.
  for (const auto& button : VirtualButtonOmniList) button->SetStickDirection(Direction());
  CollectPresses();
  const bool isAnyHeld =
      std::ranges::any_of(VirtualButtonCommandList, [](const auto& button) { return button->IsPressed(); });
  // Moving the list out empties it, so that no press is given twice. The flag is separate because
  // a button held for many frames adds no new press, yet is still held.
  return {std::exchange(presses, {}), isAnyHeld};
}

void TouchInput::CollectPresses() {
  for (const auto& button : VirtualButtonCommandList) {
    // The actions are taken away from the button as they are read. A quick tap within one frame
    // yields both its press and its release, in that order.
    for (const auto& action : std::exchange(button->ActionList(), {}))
      presses.push_back({button->Command(), action.isPressed});
  }
  if (!VirtualButtonDynamic) return;
  for (const auto& action : std::exchange(VirtualButtonDynamic->ComboActionList(), {})) {
    // Each action becomes one press per command. With two commands, a press and a release give
    // four entries: both down, then both up.
    for (const InputCmd command : VirtualButtonDynamic->ComboCommands()) presses.push_back({command, action.isPressed});
  }
}

// ---- The hero

void TouchInput::BindPlayerAndActor(Ptr<PlayerObj> player, uint32_t newActorId, uint32_t style,
                                    std::optional<List<uint32_t>> potentialIds,
                                    std::optional<List<uint32_t>> inheritSkillIds) {
  // The id is set first, because the lookups for stick, d-pad and buttons below go by it.
  actorId = newActorId;
  ResetVirtualButtons();
  BindPlayer(player);
  // An empty list is not the same as none: it still lets in the entries that ask for no potential.
  if (potentialIds) {
    UpdateVirtualButtons(style, *potentialIds);
    UpdateUnblocked(*potentialIds);
  }
  BindInherits(inheritSkillIds.value_or(List<uint32_t>()));
}

// What is held is released as what it was pressed.
void TouchInput::ResetVirtualButtons() {
  // The order matters: releasing makes the actions, CollectPresses queues them while the buttons
  // still have their old commands, and only then are the buttons reset. The queue goes out with
  // the next TakePresses.
  for (const auto& button : VirtualButtonCommandList) button->Release();
  CollectPresses();
  for (const auto& button : VirtualButtonOmniList) button->Reset();
  Parts::Show(VirtualButtonDynamic, false);
}

void TouchInput::BindPlayer(const Ptr<PlayerObj>& player) {
  for (const auto& button : VirtualButtonCommandList) button->SetPlayer(player);
  // The former player is left before the pointer is replaced, or its actions would go on switching
  // the d-pad.
  if (boundPlayer) boundPlayer->ActionChangeEvent.Remove({this, &TouchInput::OnActionChanged});
  boundPlayer = player;
  // The event is followed only for heroes whose configuration has d-pad entries.
  const bool mayNeedDPad = player && actorVirtualDPadConfig && actorVirtualDPadConfig->GetDPadEntries(actorId);
  if (mayNeedDPad) player->ActionChangeEvent.Add({this, &TouchInput::OnActionChanged});
  // It may be in the midst of an action, and so may have been the last one.
  if (mayNeedDPad || isDPadNeeded) OnActionChanged({}, player ? player->ActionMgr->CurrentAction : nullptr);
  const auto input = SettingsOfInput();
  // Each hero may have a stick entry of its own, so this is done at every binding and not only
  // when the setting changes.
  UpdateVirtualStickConfig(input && input->ActorSpecializedDeadZone());
}

void TouchInput::UpdateVirtualStickConfig(bool isSpecialized) {
  if (!stick) return;
  if (!isSpecialized) stick->configEntry.reset();
  else if (actorVirtualStickConfig) stick->configEntry = actorVirtualStickConfig->GetStickEntry(actorId);
}

void TouchInput::BindInherits(const List<uint32_t>& skillIds) {
  for (int32_t i = 0; i < VirtualButtonInheritList.Count(); ++i) {
    // Buttons beyond the list are cleared as well. With three buttons and two skills, the third
    // gets 0 and is hidden, so nothing of the former hero remains.
    const uint32_t id = i < skillIds.Count() ? skillIds[i] : 0;
    VirtualButtonInheritList[i]->SetInheritSkillId(id);
    Parts::Show(VirtualButtonInheritList[i], id != 0);
  }
}

// Several commands belong to the button that presses them together.
Ptr<VirtualButtonOmni> TouchInput::ButtonFor(const VirtualButtonEntry& entry) const {
  if (entry.commands.Count() >= 2) return VirtualButtonDynamic;
  const auto* button = entry.commands.empty() ? nullptr : VirtualButtonOmniMap.Find(entry.commands[0]);
  return button != nullptr ? *button : nullptr;
}

void TouchInput::UpdateVirtualButtons(uint32_t style, const List<uint32_t>& potentialIds) {
  const auto entries =
      actorVirtualButtonConfig ? actorVirtualButtonConfig->GetVirtualButtonEntries(actorId, style) : std::nullopt;
  if (!entries) return;
  for (const VirtualButtonEntry& entry : *entries) {
    const Ptr<VirtualButtonOmni> button = ButtonFor(entry);
    for (const PotentialEntry& potential : entry.potentialEntries) {
      // An entry whose button is missing from this window is passed over.
      if (!button || !AppliesTo(potential, potentialIds)) continue;
      // The commands are handed over only once a potential applies, so an entry that does not suit
      // the hero leaves the combination alone.
      if (entry.commands.Count() >= 2) VirtualButtonDynamic->SetComboCommands(entry.commands);
      button->AddPotentialEntry(potential);
    }
  }
  // ResetVirtualButtons has hidden this button; it comes back only if an entry was really added to
  // it.
  Parts::Show(VirtualButtonDynamic, VirtualButtonDynamic && VirtualButtonDynamic->HasPotential());
}

void TouchInput::UpdateUnblocked(const List<uint32_t>& potentialIds) {
  const auto entries =
      actorVirtualButtonConfig ? actorVirtualButtonConfig->GetUnblockedVirtualButtonEntries(actorId) : std::nullopt;
  if (!entries) return;
  for (const VirtualButtonEntry& entry : *entries) {
    const Ptr<VirtualButtonOmni> button = ButtonFor(entry);
    for (const PotentialEntry& potential : entry.potentialEntries) {
      // The match is the same as for the entries above, but the style plays no part and the
      // combined commands stay as they are.
      if (button && AppliesTo(potential, potentialIds)) button->AddUnblockedEntry(potential);
    }
  }
}

// Some actions of some heroes need the d-pad.
void TouchInput::OnActionChanged(Ptr<GameActionLogic>, Ptr<GameActionLogic> current) {
  if (!directionStyleController || !dPad) return;
  const auto entries = actorVirtualDPadConfig ? actorVirtualDPadConfig->GetDPadEntries(actorId) : std::nullopt;
  std::optional<ActorVirtualDPadConfig::DPadEntry> needed;
  // The first entry that names the action wins. With no current action the loop does not run, and
  // the player's own choice comes back.
  for (int32_t i = 0; entries && current && !needed && i < entries->Count(); ++i) {
    if ((*entries)[i].ContainsAction(current->Name)) needed = (*entries)[i];
  }
  // The pointer leads into a local copy, so ShowDPad must use it at once and not keep it.
  ShowDPad(needed && SkillRequireDPad(*needed) ? &needed->dPadConfig : nullptr);
}

// Null: what the player wants
void TouchInput::ShowDPad(const ActorVirtualDPadConfig::DPadConfig* needed) {
  constexpr int32_t dPadStyle = 1;
  isDPadNeeded = needed != nullptr;
  directionStyleController->SetStyleIndex(isDPadNeeded ? dPadStyle : directionStyle);
  dPad->SetSkin(isDPadNeeded ? needed->skin : "");
  dPad->SetMode(isDPadNeeded ? needed->mode : VirtualDPad::OutputMode::EightWay);
  // The style set above may have switched stick and d-pad, so the provider is chosen last.
  ChooseProvider();
}

bool TouchInput::SkillRequireDPad(const ActorVirtualDPadConfig::DPadEntry& entry) {
  // An entry without a command needs the d-pad as soon as its action runs. Otherwise the command
  // must have been held at least as long as asked: 0.3 against 0.3 is enough. This is tested when
  // the action changes or a hero is bound, not during the action.
  if (entry.commandHold.cmd == InputCmd::None) return true;
  const auto input = GameInputManager::Instance();
  return input && input->GetCommandHoldTime(entry.commandHold.cmd) >= entry.commandHold.time;
}

}  // namespace zarn
