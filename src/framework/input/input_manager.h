#pragma once

#include "engine/core/event.h"
#include "engine/core/flags.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn::Moxa::Input {

// Why what the player does on his devices is ignored at the moment.
enum class LockFlag : int32_t {
  None = 0,
  AsyncLoading = 1,
  ScriptRequire = 2,
  NetworkLoading = 4,
  GameLoading = 8,
  ScriptRequireHide = 16,
  SpecialLogic = 32,
  Cinema = 64,
  Dialog = 128,
  LogView = 512,
  Treelet = 1024,
};
FLAGS(LockFlag)

// Collects the reasons. Whoever has one sets its bit and clears it again; whoever reads devices listens.
class InputManager : public Core::SingletonBehaviour<InputManager> {
 public:
  // Raised by each request, also when nothing has changed.
  Event<LockFlag> OnLockFlagsChanged;

  PROPERTY LockFlag LockFlags() const { return flags; }
  PROPERTY bool Lock() const { return flags != LockFlag::None; }

  void SetLockFlag(LockFlag flag, bool on);
  bool GetLockFlag(LockFlag flag) const { return (flag & ~flags) == LockFlag::None; }  // all of its bits
  // When the player begins or ceases to wait for the network.
  void OnRestLoading(bool loading) { SetLockFlag(LockFlag::NetworkLoading, loading); }

 private:
  LockFlag flags = LockFlag::None;
};

}  // namespace zarn::Moxa::Input
