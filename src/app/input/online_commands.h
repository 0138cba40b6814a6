#pragma once

#include "engine/core/any.h"
#include "engine/core/list.h"
#include "fixed/fp_vector.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn {

// Commands that only online battles know, beside those of the devices.
enum class CustomPVPCmd : int32_t {
  Base = 1000,
  UseHealthFlask = 1001,
  Chat = 1002,
  ExitFromDoor = 1003,
  OpenBox = 1004,
  ReviveActor = 1005,
  ClearInput = 1006,
  ChoosePotential = 1007,
  ChooseBless = 1008,
  RemovePotential = 1009,
  AddPotential = 1010,
  DropItem = 1011,
  WormHoleMove = 1012,
  ExLogicData = 1013,
  TeleportToGhost = 1014,
};

struct InputCommandData {
  int32_t command = 0;  // an InputCmd, or a CustomPVPCmd
  int32_t dirX = 0, dirY = 0;  // × 1000
  int32_t press = 0;
  int32_t exType = 0;  // of what goes along with ExLogicData
  Bytes exData;

  void ClearCmd() { command = exType = 0, exData.clear(); }
};

namespace PVP {

// Collects the player's commands in online battles. Connected to a room, it sends each at once, and the battle acts
// when it comes back; alone, the next step of the logic takes them all.
class InputManager : public Moxa::Core::SingletonBehaviour<InputManager> {
 public:
  List<InputCommandData> m_cmdList;   // of the coming step
  List<InputCommandData> m_cacheCmd;  // queued by the game since the last frame
  float m_lastInputTime = 0;          // begins anew each second
  bool InputEnabled = true;           // otherwise commands are dropped

  virtual void AddCmdToList(int32_t newCmd, Fp2 dir, int32_t press, int32_t type = 0, const Bytes& bytes = {});
  void AddCacheCmd(int32_t newCmd, int32_t dirX, int32_t dirY, int32_t press);
  void AddExDataCmd(int32_t type, const Bytes& bytes);
  void AddExDataCmd_Buffer(int32_t type, const Bytes& bytes) { AddExDataCmd(type, bytes); }  // as scripts know it
  void LetGo();  // the hero forgets what was pressed, before it hears anything more
  void Tick(float deltaTime);  // once a frame
  const List<InputCommandData>& GetCmdList() const { return m_cmdList; }
  void ClearCmdList() { m_cmdList.clear(); }
  void SetInputEnableState(bool enable) { InputEnabled = enable; }

 protected:
  void InitSingleton() override { ClearCmdList(); }
};

}  // namespace PVP
}  // namespace zarn
