/*
 * Moves a component through its life, from sleep to destruction. Refresh compares what it should
 * be with what it is and makes the callbacks that are due, whether the component or its object was
 * switched. An end has two parts: TellDestroyed makes the last callbacks while the owner is still
 * known, then Unlink cuts the ties. Flags change before the callbacks, so one that comes back in
 * here sees the new state.
 */
#include "engine/scene/component.h"

#include "engine/core/log.h"
#include "engine/core/type.h"
#include "engine/scene/game_object.h"
#include "engine/scene/scene_frame.h"

namespace zarn {

const std::string& Component::name() const { return gameObject().name(); }
void Component::SetName(std::string name) { gameObject().SetName(std::move(name)); }

bool Component::isActiveAndEnabled() const { return isEnabled && owner != nullptr && owner->isActive; }

void Component::SetEnabled(bool enabled) {
  isEnabled = enabled;
  Refresh();
}

Ref<RunningRoutine> Component::StartCoroutine(Routine steps) {
  if (!gameObject().isActive) {
    Log(LogLevel::Error, "Scene", "no routine starts on an inactive object: " + owner->Path());
    return nullptr;
  }
  return routines.Start(std::move(steps));
}

void Component::LogError() const {
  const Type* type = TypeOf(*this);
  const std::string who = std::string(type != nullptr ? type->Name() : "Component") +
                          (owner != nullptr ? " on " + owner->Path() : " that was destroyed");
  Log(LogLevel::Error, "Scene", who + ": " + DescribeCurrentError());
}

void Component::Refresh() {
  if (state == State::Asleep && owner != nullptr && owner->isActive) {
    // An Awake that switches its own component gets back here, but neither wakes twice nor listens
    // yet.
    state = State::Waking;
    Guarded([&] { Awake(); });
    // Awake may have destroyed the component, and that state must stay.
    if (state == State::Waking) state = State::Awake;
  }
  const bool shouldListen = state == State::Awake && isActiveAndEnabled();
  if (shouldListen && !isListening) {
    isListening = true;
    SceneFrame::Enter(*this);
    Guarded([&] { OnEnable(); });
  } else if (isListening && !shouldListen) {
    isListening = false;
    SceneFrame::Leave(*this);
    Guarded([&] { OnDisable(); });
  }
  if (owner != nullptr && !owner->isActive) routines.StopAll();
}

void Component::TellDestroyed() {
  // Waking counts: one destroyed inside its own Awake still gets OnDestroy.
  const bool everWoke = state != State::Asleep && state != State::Destroyed;
  state = State::Destroyed;
  if (isListening) {
    isListening = false;
    SceneFrame::Leave(*this);
    Guarded([&] { OnDisable(); });
  }
  if (everWoke) Guarded([&] { OnDestroy(); });
}

void Component::Unlink() {
  owner = nullptr;
  routines.StopAll();
  End();
}

void Component::DestroyNow() {
  if (owner == nullptr || state == State::Destroyed) return;
  if (owner->ownTransform == this) throw InvalidOperationError("a transform ends with its object: " + owner->Path());
  TellDestroyed();
  // Callbacks may have ended the object too, which leaves nothing to remove from.
  if (owner != nullptr) owner->Remove(*this);
}

}  // namespace zarn
