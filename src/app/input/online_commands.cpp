/*
 * Collects commands for online battles in two stages. Queued ones wait in m_cacheCmd until Tick
 * passes them to AddCmdToList, which scales directions by 1000. A connected room then gets the
 * whole list at once; otherwise it stays for the logic to take.
 */
#include "app/input/online_commands.h"

#include "framework/time/clocks.h"
#include "math/support/pvp_define.h"

namespace zarn::PVP {

void InputManager::AddCmdToList(int32_t newCmd, Fp2 dir, int32_t press, int32_t type, const Bytes& bytes) {
  if (!InputEnabled) return;
  m_cmdList.push_back({newCmd, static_cast<int32_t>(dir.x * 1000), static_cast<int32_t>(dir.y * 1000), press, type, bytes});
  LockstepState* lockstep = PvpDefine::IsOnlineMode() ? LockstepState::Current.Get() : nullptr;
  if (lockstep == nullptr || !lockstep->IsConnected()) return;
  lockstep->m_lastInputTimeMs = static_cast<uint64_t>(Moxa::GameTime::utcMs());
  lockstep->m_shouldUpdateLastInputTime = true;
  lockstep->SendInputCommand(m_cmdList);
  m_cmdList.clear();
}

void InputManager::AddCacheCmd(int32_t newCmd, int32_t dirX, int32_t dirY, int32_t press) {
  m_cacheCmd.push_back({newCmd, dirX, dirY, press, 0, {}});
}

void InputManager::AddExDataCmd(int32_t type, const Bytes& bytes) {
  m_cacheCmd.push_back({static_cast<int32_t>(CustomPVPCmd::ExLogicData), 0, 0, 0, type, bytes});
}

void InputManager::LetGo() {
  AddCacheCmd(static_cast<int32_t>(CustomPVPCmd::ClearInput), 0, 0, 0);
  // Ticking now sends the clearing command, behind those already queued, without waiting for the
  // next frame.
  Tick(0);
}

void InputManager::Tick(float deltaTime) {
  m_lastInputTime += deltaTime;
  if (m_lastInputTime >= 1) m_lastInputTime = 0;
  // The queue is emptied before the loop, so commands queued meanwhile wait for the next Tick.
  for (const InputCommandData& one : std::exchange(m_cacheCmd, {})) {
    AddCmdToList(one.command, {one.dirX, one.dirY}, one.press, one.exType, one.exData);
  }
}

}  // namespace zarn::PVP
