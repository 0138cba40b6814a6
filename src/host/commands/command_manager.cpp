/*
 * Keeps the last state of each command and raises events when ResolveInput brings a different one.
 * The new state is stored before listeners are told, so one that calls back in is compared with
 * it. The Notify methods can also be called directly; they then raise without touching the stored
 * states.
 */
#include "host/commands/command_manager.h"

namespace zarn {

void CommandManager::InitSingleton() {
  // ResolveInput throws for a command that is not listed here, such as SpecialAction1 or Dynamic.
  for (const InputCmd command :
       {InputCmd::Attack, InputCmd::Move, InputCmd::Skill, InputCmd::Dash, InputCmd::Jump, InputCmd::Ultra, InputCmd::Summon,
        InputCmd::CustomUse1, InputCmd::CustomUse2, InputCmd::PvPSummonerSkill, InputCmd::PvPSummonerWrath}) {
    m_cmdStateMap[command] = {};
  }
}

void CommandManager::UninitSingleton() {
  InputPressStateChanged.Clear();
  InputDirChanged.Clear();
  m_cmdStateMap.clear();
}

void CommandManager::Toggle(bool on) {
  // Events are raised only while m_enable is true, so switching on sets it before the reset and
  // switching off clears it after; listeners hear the releases both ways.
  if (on) m_enable = true;
  ResetInput();
  m_enable = on;
}

void CommandManager::ResetInput() {
  const OrderedMap<InputCmd, CmdState> states = m_cmdStateMap;  // listeners may stop the manager
  for (const auto& [command, state] : states) {
    if (state.IsDown) NotifyPressChange(command, false, {});
    if (state.Dir != Vector2()) NotifyDirChange(command, {});
  }
}

void CommandManager::ResolveInput(InputCmd command, bool pressed, Vector2 direction) {
  if (!m_enable) return;
  CmdState* state = m_cmdStateMap.Find(command);
  if (state == nullptr) throw KeyNotFoundError("CommandManager has no command " + std::to_string(static_cast<int>(command)));
  const CmdState old = std::exchange(*state, {pressed, direction});
  if (pressed != old.IsDown) NotifyPressChange(command, pressed, direction);
  constexpr float sameDistance = 1e-5f;
  if ((direction - old.Dir).Magnitude() >= sameDistance) NotifyDirChange(command, direction);
}

void CommandManager::NotifyPressChange(InputCmd command, bool pressed, Vector2 direction) {
  if (IsHeard()) InputPressStateChanged.Raise(command, pressed, direction);
}

void CommandManager::NotifyDirChange(InputCmd command, Vector2 direction) {
  if (IsHeard()) InputDirChanged.Raise(command, direction);
}

}  // namespace zarn
