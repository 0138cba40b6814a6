#pragma once

#include "engine/scene/vectors.h"
#include "framework/core/delegated_behaviour.h"

namespace zarn::Moxa::UI {

// For an interface that stands in a scene instead of a window: what a window's configuration tells.
class SceneUI : public Core::DelegatedBehaviour {
 public:
  bool usePointer = false;
  Vector2 m_instructionOffset;
  Vector2 m_instructionDock{0.5f, 0};

  PROPERTY bool UsePointer() const { return usePointer; }
  PROPERTY Vector2 InstructionOffset() const { return m_instructionOffset; }
  PROPERTY Vector2 InstructionDock() const { return m_instructionDock; }
};

}  // namespace zarn::Moxa::UI
