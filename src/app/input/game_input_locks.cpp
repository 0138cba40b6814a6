/*
 * Keeps separate lock flags for actors, for the interface and for the framework, and raises an
 * event when the flags that count for a side change. The framework's flags are joined to both
 * sides on reading. Setters compare the joined flags before and after, so adding a flag that the
 * framework already holds raises nothing.
 */
#include "app/input/game_input_manager.h"

// Reasons to ignore what players do, for actors and for the interface apart. Those of the framework count for both.
namespace zarn {
namespace {

bool HasSwitched(LockFlag old, LockFlag now) { return (old == LockFlag::None) != (now == LockFlag::None); }

LockFlag With(LockFlag flags, LockFlag flag, bool on) { return on ? flags | flag : flags & ~flag; }

}  // namespace

void GameInputManager::SetActorActionLock(LockFlag flag, bool on) {
  const LockFlag old = ActorActionFlag();
  m_actorActionFlag = With(m_actorActionFlag, flag, on);
  // Held commands are released at the first lock and again at the last unlock, before listeners
  // hear of it. A second reason on top of a first one releases nothing.
  if (HasSwitched(old, ActorActionFlag())) ResetActorInput();
  if (ActorActionFlag() != old) OnActorLockFlagChange.Raise(ActorActionFlag());
}

void GameInputManager::SetUIActionLock(LockFlag flag, bool on) {
  const LockFlag old = UIActionFlag();
  m_uiActionFlag = With(m_uiActionFlag, flag, on);
  if (UIActionFlag() != old) OnUILockFlagChange.Raise(UIActionFlag());
}

void GameInputManager::SetAllActionLock(LockFlag flag, bool on) {
  SetActorActionLock(flag, on);
  SetUIActionLock(flag, on);
}

void GameInputManager::OnBaseInputLockChanged(LockFlag flags) {
  const LockFlag oldActor = ActorActionFlag(), oldUI = UIActionFlag();
  m_baseInputFlag = flags;
  if (UIActionFlag() != oldUI) OnUILockFlagChange.Raise(UIActionFlag());
  if (HasSwitched(oldActor, ActorActionFlag())) ResetActorInput();
  if (ActorActionFlag() != oldActor) OnActorLockFlagChange.Raise(ActorActionFlag());
}

void GameInputManager::CleanLock(bool actorInput, bool uiInput, bool baseInput) {
  const LockFlag oldActor = ActorActionFlag(), oldUI = UIActionFlag();
  if (actorInput) m_actorActionFlag = LockFlag::None;
  if (uiInput) m_uiActionFlag = LockFlag::None;
  if (baseInput) m_baseInputFlag = LockFlag::None;
  // Both events wait until all chosen sets are empty, so listeners find the final flags of both
  // sides.
  if (ActorActionFlag() != oldActor) OnActorLockFlagChange.Raise(ActorActionFlag());
  if (UIActionFlag() != oldUI) OnUILockFlagChange.Raise(UIActionFlag());
}

}  // namespace zarn
