/*
 * Starts and ends the input manager, and decides which player holds which controller.
 * InitSingleton fetches the players, builds an input cache for each, hands out the devices and
 * only then listens for new ones. When a joystick arrives or is used, UpdateLayout picks the Combo
 * or the Dynamic rule sets of its player. InitControllerBinding and OnControllerConnected take the
 * first player unchecked, so they need PlayerList filled, as it is between InitSingleton and
 * UninitSingleton.
 */
#include "app/input/game_input_manager.h"

#include <algorithm>

#include "app/input/input_hooks.h"
#include "app/input/plexin_consts.h"
#include "framework/native/criteria.h"
#include "host/settings/settings_manager.h"

// The manager's start and end, and the controllers of the players.
namespace zarn {

using Moxa::Criteria;
using Plexin::Controller;
using Plexin::ControllerType;
using Plexin::Player;

namespace {

constexpr const char* touchWindow = "TouchInput";

void ChooseLayout(Player& player, std::string_view tag) {
  // A set with any other tag is switched off here, too. ApplyLayouts follows the loop so that it
  // works with the finished choice.
  for (Plexin::LayoutRuleSet& set : player.ruleSets) set.enabled = set.tag == tag;
  player.ApplyLayouts();
}

}  // namespace

Ptr<Plexin::Package> GameInputManager::Package() { return Plexin::Package::Instance(); }

void GameInputManager::InitSingleton() {
  if (const auto lock = Moxa::Input::InputManager::Instance()) {
    lock->OnLockFlagsChanged.Add({this, &GameInputManager::OnBaseInputLockChanged});
  }
  const Ptr<Plexin::Package> package = Package();
  PlayerList = package->players();
  SetLastActivePlayer(PlayerList[0]);
  if (const auto settings = SettingsManager::Instance()) settings->GameSettings->SetInputSettings(InputSettings);

  // Anything that is not an axis counts as a button. Both lists must be complete before the next
  // loop, which builds the caches from them.
  for (const Plexin::InputAction& action : package->config->actions) {
    (action.type == Plexin::ElementType::Axis ? m_axisActionIds : m_buttonActionIds).push_back(action.id);
  }
  for (const Ref<Player>& player : PlayerList) {
    player->LastActiveControllerChanged.Add({this, &GameInputManager::OnLastActiveControllerChanged});
    // The first id is the key, the rest goes to the constructor of the cache.
    m_playerInputCacheMap.try_emplace(player->id, player->id, m_buttonActionIds, m_axisActionIds);
  }
  OnCursorVisibleChange.Raise(m_cursorVisible);

  // Three steps settle who holds what: everything goes to the first player, the store may then
  // change that, and whatever nobody holds afterwards returns to the first player. If the store
  // leaves one of three devices without a holder, only that one is assigned again.
  InitControllerBinding();
  if (const auto store = package->GetStore()) store->Load();
  // What was stored while devices were being handed out may leave some to nobody.
  for (const Ref<Controller>& controller : package->controllers()) {
    const auto holds = [&](const Ref<Player>& player) { return player->Holds(controller); };
    if (std::ranges::none_of(PlayerList, holds)) package->Assign(PlayerList[0], controller);
  }
  for (const Ref<Player>& player : PlayerList) {
    // The loop walks its own copy of the list, so changes to the player's controllers on the way
    // cannot disturb it.
    for (const Ref<Controller>& controller : List<Ref<Controller>>(player->controllers())) UpdateLayout(player, controller);
  }
  package->ControllerConnected.Add({this, &GameInputManager::OnControllerConnected});
  package->ControllerDisconnected.Add({this, &GameInputManager::OnControllerDisconnected});
  for (const Ref<Player>& player : PlayerList) player->SetMapsEnabled(ControllerType::Mouse, !Criteria::UseMobileUI);
}

void GameInputManager::UninitSingleton() {
  if (touchInput && inputHooks.closeWindow) inputHooks.closeWindow(touchWindow);
  // Handlers are taken off through PlayerList, which is why it is emptied last.
  for (const Ref<Player>& player : PlayerList) {
    player->LastActiveControllerChanged.Remove({this, &GameInputManager::OnLastActiveControllerChanged});
  }
  EventActorCmdChanged.Clear();
  EventActorDirChanged.Clear();
  for (auto& [id, cache] : m_playerInputCacheMap) cache.CmdStateMap.clear();
  if (const Ptr<Plexin::Package> package = Package()) {
    package->ControllerConnected.Remove({this, &GameInputManager::OnControllerConnected});
    package->ControllerDisconnected.Remove({this, &GameInputManager::OnControllerDisconnected});
  }
  PlayerList.clear();
}

void GameInputManager::InitControllerBinding() {
  const Ptr<Plexin::Package> package = Package();
  for (const Ref<Controller>& controller : package->controllers()) package->Assign(PlayerList[0], controller);
}

bool GameInputManager::IsInComboMode(int32_t playerId, const Plexin::ControllerId& controller) const {
  // Without a store, or without an entry for this controller, the answer is false and UpdateLayout
  // chooses Dynamic.
  const auto extension =
      ControllerExtensionStore ? ControllerExtensionStore->GetControllerExtension(playerId, controller) : nullptr;
  return extension && extension->comboMode;
}

void GameInputManager::UpdateLayout(Ref<Player> player, Ref<Controller> controller) {
  if (!controller || controller->type() != ControllerType::Joystick) return;
  // Rule sets belong to the player and not to the joystick, so for a player with several joysticks
  // the latest call decides.
  ChooseLayout(*player, IsInComboMode(player->id, controller->identity) ? "Combo" : "Dynamic");
}

void GameInputManager::UpdateLayoutForSystemPlayer(Ref<Controller> controller) {
  if (!controller || controller->type() != ControllerType::Joystick) return;
  ChooseLayout(*Package()->system(), "Combo");
}

void GameInputManager::OnControllerConnected(Plexin::ControllerArgs args) {
  const Ptr<Plexin::Package> package = Package();
  const Ref<Controller> controller = package->GetController(args.controllerType, args.controllerId);
  const Ref<Player> player = PlayerList[0];
  package->Assign(player, controller);
  // Only the first player's data is loaded, since the new device went to that player. The layout
  // is chosen after loading, so that it has the last word.
  if (const auto store = package->GetStore()) store->LoadPlayerData(player->id);
  UpdateLayout(player, controller);
  OnControllerConnectedEvent.Raise(args.controllerType);
}

void GameInputManager::RestoreAllControllerSettings() {
  for (const Ref<Player>& player : PlayerList) {
    for (const ControllerType type : {ControllerType::Mouse, ControllerType::Keyboard, ControllerType::Joystick}) {
      player->LoadDefaultMaps(type);
    }
  }
  // Saving at once keeps the next Load from bringing the old maps back.
  if (const auto store = Package()->GetStore()) store->Save();
}

bool GameInputManager::IsSettingsIncompatible() const {
  const auto store = Package()->GetStore();
  return store && store->AreSettingsIncompatible();
}

void GameInputManager::SetupTouchInput() {
  if (!Criteria::UseMobileUI || !inputHooks.openWindow) return;
  const Ptr<Component> window = inputHooks.openWindow(touchWindow);
  // Null when the window did not open or has no such component. UninitSingleton closes the window
  // only if this was found.
  touchInput = window ? window->GetComponent<ITouchInput>() : nullptr;
}

void GameInputManager::SetExclusivePlayer(int32_t playerId) {
  // An id that belongs to no player disables the maps of everybody.
  for (const Ref<Player>& player : PlayerList) player->SetMapsEnabled(player->id == playerId);
  if (m_instruction) m_instruction->SetExclusivePlayer(playerId);
}

void GameInputManager::ResetExclusivePlayer() {
  for (const Ref<Player>& player : PlayerList) player->SetMapsEnabled(true);
  if (m_instruction) m_instruction->ResetExclusivePlayer();
}

}  // namespace zarn
