#pragma once

#include <string>
#include <vector>

#include "host/commands/command_manager.h"

namespace zarn {

// A button of the input configuration, and the command that it gives.
struct InputName2PressCmd {
  std::string Name;
  InputCmd Cmd = InputCmd::None;
};

// Gives the CommandManager above it the first player's buttons and axes as commands. Where touch and controllers
// do that already nothing happens by itself; whoever wants it calls the two steps once a frame.
class PCKeyboardInput : public Component {
 public:
  std::vector<InputName2PressCmd> CmdMapList;
  bool EnableDoubleMoveToDash = true;
  float DoubleMoveToDashInterval = 0.3f;  // seconds between two presses of one direction

  void doMove();
  void doSkills();

  HIDDEN void Awake() override;

 private:
  void NoteSideways(float direction);

  Ptr<CommandManager> m_owner;
  Vector2 m_moveDir;
  std::vector<bool> m_keyPressing;  // by the place in CmdMapList
  float m_LastMovePressDirX = 0;
  float m_LastMovePressEllaps = 999;
};

}  // namespace zarn
