/*
 * Sets or clears bits and tells listeners the whole result. Requests aren't counted, so one clear
 * undoes several sets.
 */
#include "framework/input/input_manager.h"

namespace zarn::Moxa::Input {

void InputManager::SetLockFlag(LockFlag flag, bool on) {
  flags = on ? flags | flag : flags & ~flag;
  OnLockFlagsChanged.Raise(flags);
}

}  // namespace zarn::Moxa::Input
