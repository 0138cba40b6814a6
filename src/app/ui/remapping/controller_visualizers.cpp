/*
 * Keeps an on-screen view of a player's bindings in step with the device in use. While enabled,
 * the base class listens for changes of the active controller and runs the virtual Init() again,
 * which rebuilds the action rows. The two subclasses call that base step first, then show or hide
 * their content by the type of the last active controller.
 */
#include "app/ui/remapping/controller_visualizers.h"

#include "app/input/game_input_manager.h"
#include "app/input/plexin_extensions.h"

namespace zarn::GamePlay::Controller {

using Plexin::ControllerType;

Ref<Plexin::Player> ControllerVisualizer::Player() const {
  const auto input = GameInputManager::Instance();
  if (!input) return nullptr;
  if (m_playerSource == zarn::PlayerSource::AnyPlayer) return input->LastActivePlayer();
  return Plexin::Package::Instance()->GetPlayer(static_cast<int32_t>(m_playerSource));
}

void ControllerVisualizer::OnEnable() {
  if (const auto input = GameInputManager::Instance())
    input->OnActiveControllerChanged.Add({this, &ControllerVisualizer::OnControllerChanged});
  Init();
}

void ControllerVisualizer::OnDisable() {
  if (const auto input = GameInputManager::Instance())
    input->OnActiveControllerChanged.Remove({this, &ControllerVisualizer::OnControllerChanged});
}

void ControllerVisualizer::OnControllerChanged(Ptr<Plexin::Player> player, Ptr<Plexin::Controller>) {
  // With a fixed source, a change that comes without a player or for another player is ignored.
  if (m_playerSource == zarn::PlayerSource::AnyPlayer || (player && player->id == static_cast<int32_t>(m_playerSource)))
    Init();
}

void ControllerVisualizer::ShowContent(bool on) const {
  if (m_content) m_content->SetActive(on);
}

void ControllerVisualizer::Init() {
  m_actionDataList.clear();
  const auto package = Plexin::Package::Instance();
  const auto input = GameInputManager::Instance();
  const Ref<Plexin::Player> player = Player();
  // A player also implies an input manager, since Player() returns null without one, so input is
  // used unchecked below.
  if (!package || !player) return;
  Ref<Plexin::Controller> controller = PlexinExtensions::GetLastActiveController(player);
  // Before any device has been used, the rows describe the keyboard.
  if (!controller) controller = package->keyboard();
  const auto extension = input->ControllerExtensionStore
                             ? input->ControllerExtensionStore->GetControllerExtension(player->id, controller->identity)
                             : nullptr;
  for (const Plexin::InputAction& action : package->config->actions) {
    if (action.categoryId != 0) continue;
    for (const Ref<ActionData>& row : ActionData::List(action, extension)) m_actionDataList.push_back(row);
  }
}

void JoystickVisualizer::Init() {
  ControllerVisualizer::Init();
  const Ref<Plexin::Player> player = Player();
  const bool usesJoystick =
      player && player->lastActiveController() && player->lastActiveController()->type() == ControllerType::Joystick;
  ShowContent(usesJoystick);
  if (!usesJoystick) return;
  // "Default" names the entry to draw when none matches the joystick's model.
  drawing.Show(PlexinExtensions::GetControllerMap(player, player->lastActiveJoystick()), m_actionDataList,
               m_joystickGraphEntryList, m_content, "Default");
}

void KeyboardVisualizer::Init() {
  ControllerVisualizer::Init();
  const Ref<Plexin::Player> player = Player();
  const Ref<Plexin::Controller> used = player ? player->lastActiveController() : nullptr;
  // No last active controller counts as keyboard use, which matches the keyboard fallback in the
  // base Init().
  ShowContent(!used || used->type() == ControllerType::Keyboard || used->type() == ControllerType::Mouse);
}

}  // namespace zarn::GamePlay::Controller
