#include "framework/input/input_manager.h"

#include "net/rest/rest_manager.h"

namespace zarn::Moxa::Input {

void InputManager::InitSingleton() {
  if (const auto services = Network::Rest::RestManager::Instance()) services->OnRestLoading.Add({this, &InputManager::OnRestLoading});
}

void InputManager::SetLockFlag(LockFlag flag, bool on) {
  flags = on ? flags | flag : flags & ~flag;
  OnLockFlagsChanged.Raise(flags);
}

}  // namespace zarn::Moxa::Input
