#include "engine/scene/component.h"

#include <cstdio>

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

void Component::LogError() const {
  const Type* type = TypeOf(*this);
  const std::string who = std::string(type != nullptr ? type->Name() : "Component") +
                          (owner != nullptr ? " on " + owner->Path() : " that was destroyed");
  std::fprintf(stderr, "%s: %s\n", who.c_str(), DescribeCurrentError().c_str());
}

void Component::Refresh() {
  if (state == State::Asleep && owner != nullptr && owner->isActive) {
    state = State::Waking;
    Guarded([&] { Awake(); });
    if (state == State::Waking) state = State::Awake;
  }
  const bool shouldListen = state == State::Awake && isActiveAndEnabled();
  if (shouldListen == isListening) return;
  isListening = shouldListen;
  if (shouldListen) {
    SceneFrame::Enter(*this);
    Guarded([&] { OnEnable(); });
  } else {
    SceneFrame::Leave(*this);
    Guarded([&] { OnDisable(); });
  }
}

void Component::TellDestroyed() {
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
  End();
}

void Component::DestroyNow() {
  if (owner == nullptr || state == State::Destroyed) return;
  if (owner->ownTransform == this) throw InvalidOperationError("a transform ends with its object: " + owner->Path());
  TellDestroyed();
  if (owner != nullptr) owner->Remove(*this);
}

}  // namespace zarn
