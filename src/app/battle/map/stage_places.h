#pragma once

#include <string>

#include "engine/scene/component.h"
#include "fixed/fp_vector.h"

namespace zarn {

// Marks in a stage, found by the names of their objects: BattleDefine has them.

enum class BattleExitPositionType : int32_t { RunRight = 0, JumpUp = 1 };

class BornPosition : public Component {
 public:
  std::string PortalFX = "Scene/portal_603", PlayerSelfFX = "Scene/portal_602";
};

class ExitPosition : public Component {
 public:
  std::string PortalFX = "Scene/portal_601", PlayerSelfFX = "Scene/portal_602";
  BattleExitPositionType ExitType = BattleExitPositionType::RunRight;

  Fp2 GetGlobalPosFp() const;
};

class ExitPortal : public Component {};
class GroundPlane : public Component {};
class ColliderSlippery : public Component {};

}  // namespace zarn
