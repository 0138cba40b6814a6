/*
 * Polls the first player's axes and buttons and passes changes to the CommandManager above. Both
 * steps compare with what the previous call saw, so a held key is reported once. They use the
 * Notify methods, which leave the manager's stored states as they are.
 */
#include "host/commands/pc_keyboard_input.h"

#include "engine/core/frame_time.h"
#include "engine/input/package.h"

namespace zarn {

namespace {

Plexin::Player& FirstPlayer() { return *Plexin::Package::Instance()->GetPlayer(0); }

// The limits are exclusive: 0.5 still gives 0, while 0.51 gives 1.
float Snap(float value) { return value < -0.5f ? -1.0f : value > 0.5f ? 1.0f : 0.0f; }

}  // namespace

void PCKeyboardInput::Awake() {
  m_owner = GetComponentInParent<CommandManager>(true);
  m_keyPressing.assign(CmdMapList.size(), false);
}

void PCKeyboardInput::doMove() {
  m_LastMovePressEllaps += FrameTime::deltaTime;
  const Plexin::Player& player = FirstPlayer();
  const Vector2 direction = Vector2(Snap(player.GetAxis("Horizontal")), Snap(player.GetAxis("Vertical"))).Normalized();
  if (std::exchange(m_moveDir, direction) == direction) return;
  m_owner->NotifyDirChange(InputCmd::Move, direction);
  // Vertical movement forgets the last sideways press, so right, up, right is no double press.
  if (direction.y != 0) m_LastMovePressDirX = m_LastMovePressEllaps = 0;
  else if (direction.x != 0) NoteSideways(direction.x);
}

void PCKeyboardInput::NoteSideways(float direction) {
  // Letting go of the key changes neither field, so right, release and right again after 0.2
  // seconds dashes at the default interval of 0.3.
  if (EnableDoubleMoveToDash && direction == m_LastMovePressDirX && m_LastMovePressEllaps < DoubleMoveToDashInterval) {
    m_owner->NotifyPressChange(InputCmd::Dash, true, {direction, 0});
  }
  m_LastMovePressDirX = direction;
  m_LastMovePressEllaps = 0;
}

void PCKeyboardInput::doSkills() {
  const Plexin::Player& player = FirstPlayer();
  // Entries added to CmdMapList after Awake have no pressed flag and are skipped.
  for (size_t i = 0; i < CmdMapList.size() && i < m_keyPressing.size(); ++i) {
    const bool isHeld = player.GetButton(CmdMapList[i].Name);
    if (m_keyPressing[i] == isHeld) continue;
    m_keyPressing[i] = isHeld;
    m_owner->NotifyPressChange(CmdMapList[i].Cmd, isHeld, {});
  }
}

}  // namespace zarn
