/*
 * Works out from times of last change which player, device and source are in use, and from that
 * whether the cursor and the virtual pointer are seen. The source for the whole game comes from
 * UpdateInputSource, that of each player from OnLastActiveControllerChanged. UpdateMouseStatus
 * sets the idle flag that UpdateCursorVisibility reads, so the cursor follows the mouse without
 * delay only if they run in this order. The setters stay silent when nothing changes, which lets
 * them be called every frame.
 */
#include "app/input/game_input_manager.h"
#include "app/input/plexin_extensions.h"
#include "engine/input/cursor.h"
#include "engine/input/touches.h"
#include "framework/native/criteria.h"

// Which devices the players use, and whether the cursor is seen.
namespace zarn {

using Plexin::Controller;
using Plexin::ControllerType;
using Plexin::KeyCode;
using Plexin::Player;

namespace {

// Depends on both enums keeping equal numbers; renumbering one of them breaks this silently.
GameInputManager::EInputSource SourceOf(ControllerType type) { return static_cast<GameInputManager::EInputSource>(type); }

}  // namespace

GameInputManager::EInputSource GameInputManager::GetPlayerInputSource(int32_t playerId) const {
  const bool isKnown = playerId >= 0 && playerId < m_playerInputSources.Count();
  return isKnown ? m_playerInputSources[static_cast<size_t>(playerId)] : EInputSource::Default;
}

void GameInputManager::SetPlayerInputSource(int32_t playerId, EInputSource source) {
  if (playerId < 0 || playerId >= m_playerInputSources.Count() || GetPlayerInputSource(playerId) == source) return;
  m_playerInputSources[static_cast<size_t>(playerId)] = source;
  OnPlayerInputSourceChanged.Raise(playerId, source);
}

void GameInputManager::OnLastActiveControllerChanged(Ptr<Player> player, Ptr<Controller> controller) {
  if (!controller) return;
  // Must be read before the next line overwrites the controller. From Keyboard to Mouse this is
  // true and no event follows, yet the player's source below still changes to Mouse.
  const bool wasOther = m_lastActiveController && m_lastActiveController->type() != ControllerType::Joystick;
  m_lastActiveController = Ref(controller);
  // Keyboard and mouse are used together: going from one to the other is no change.
  if (!wasOther || controller->type() == ControllerType::Joystick) OnActiveControllerChanged.Raise(player, controller);
  SetPlayerInputSource(player->id, SourceOf(controller->type()));
  UpdateLayout(Ref(player), Ref(controller));
}

void GameInputManager::ForceActiveControllerChange(Ref<Player> player) {
  OnActiveControllerChanged.Raise(player, PlexinExtensions::GetLastActiveController(player));
}

// Keyboard is the answer while no controller has been used.
ControllerType GameInputManager::GetLastActiveControllerType() const {
  const Ref<Controller> last = Package()->lastActiveController();
  return last ? last->type() : ControllerType::Keyboard;
}

void GameInputManager::UpdateLastActivePlayer() {
  Ref<Player> latest = PlayerList[0];
  double time = 0;
  for (const Ref<Player>& player : PlayerList) {
    const Ref<Controller> controller = player->lastActiveController();
    // Only a strictly later change wins. With times 3 and 5 the second player is chosen, with 5
    // and 5 the first. A time of 0 counts as unused.
    if (!controller || controller->lastChange <= time) continue;
    latest = player;
    time = controller->lastChange;
  }
  SetLastActivePlayer(latest);
}

void GameInputManager::SetLastActivePlayer(Ref<Player> player) {
  if (player.Get() == m_lastActivePlayer.Get()) return;
  m_lastActivePlayer = player;
  OnLastActivePlayerChanged.Raise(player);
}

void GameInputManager::UpdateInputSource() {
  const Ptr<Plexin::Package> package = Package();
  if (Plexin::Touches::touchCount() > 0) {
    SetInputSource(EInputSource::TouchScreen);
    m_touchLastActiveTime = package->time();
  }
  const Ref<Controller> last = package->lastActiveController();
  // A controller takes over only if it changed after the latest touch, whose time is renewed as
  // long as a finger is down. After a touch at 12, a change at 12 is ignored and one at 12.5
  // counts.
  if (!last || last->lastChange <= m_touchLastActiveTime) return;
  const EInputSource source = SourceOf(last->type());
  const bool isDesktopMouse = source == EInputSource::Mouse && !Moxa::Criteria::UseMobileUI;
  SetInputSource(isDesktopMouse ? EInputSource::Keyboard : source);
}

void GameInputManager::SetInputSource(EInputSource source) {
  if (source == m_inputSource) return;
  m_inputSource = source;
  OnInputSourceChanged.Raise(source);
  // Follows the event, so listeners run before the pointer is shown or hidden.
  if (const Ptr<IVirtualPointer> pointer = VirtualPointer()) pointer->SetVisible(IsPointerWanted());
}

bool GameInputManager::IsPointerWanted() const {
  using enum EInputSource;
  // A desktop mouse still shows the pointer, because UpdateInputSource reports it as Keyboard.
  return m_inputSource == Keyboard || m_inputSource == Joystick || m_inputSource == Custom;
}

void GameInputManager::UpdateMouseStatus() {
  const Ptr<Plexin::Package> package = Package();
  m_mouseIdle = [&] {
    if (GetLastActiveControllerType() == ControllerType::Joystick) return true;
    const double lastChange = package->mouse()->lastChange;
    // Stores the new time and compares the old one in a single step; any difference means the
    // mouse was used.
    if (std::exchange(m_mouseLastActiveTime, lastChange) != lastChange) return false;
    const bool isLongAgo = package->time() - lastChange >= static_cast<double>(m_autoHideCursorTime);
    // The old flag is still readable here, since it is assigned after the lambda returns. That
    // keeps HideCursorOnce in force before the waiting time is over.
    return isLongAgo || m_mouseIdle;
  }();
}

void GameInputManager::UpdateCursorVisibility() {
  if (InputSettings->HideCursorWhenFight() && m_isInBattle && !ActorActionLock()) {
    const Ref<Controller> keyboard = Package()->keyboard();
    const auto isHeld = [&](KeyCode key) { return keyboard->GetButton(static_cast<int>(key)); };
    // In a fight the cursor shows only while an Alt key is held, whatever the mouse does.
    return SetCursorVisible(isHeld(KeyCode::LeftAlt) || isHeld(KeyCode::RightAlt));
  }
  // Without automatic hiding an idle mouse changes nothing, so a cursor hidden by HideCursorOnce
  // stays hidden until the mouse moves.
  if (!m_autoHideCursor && m_mouseIdle) return;
  SetCursorVisible(!m_autoHideCursor || !m_mouseIdle);
}

void GameInputManager::SetCursorVisible(bool isVisible) {
  // Set on every call, even without a change, so the real cursor is brought back in line if
  // something else altered it.
  Plexin::Cursor::SetVisible(isVisible);
  if (isVisible == m_cursorVisible) return;
  m_cursorVisible = isVisible;
  OnCursorVisibleChange.Raise(isVisible);
}

void GameInputManager::HideCursorOnce() {
  m_mouseIdle = true;
  SetCursorVisible(false);
}

}  // namespace zarn
