/*
 * Holds constants for movement, camera, stage layout and damage, along with a few shared queries.
 * What the battle logic reckons with is mostly fixed-point, while the camera values are plain
 * floats.
 */
#pragma once

#include "app/battle/fwd.h"
#include "engine/core/pointers.h"
#include "fixed/fp.h"

namespace zarn {

// Numbers and names that all battles share.
struct BattleDefine {
  // Gravity is negative and so points down the y axis, while the friction values carry no
  // direction.
  static constexpr Fp FRICTION_X = 20, GRAVITY = -34, AirFrictionFactor = 1;
  static constexpr float CameraZ = -25, CameraFov = 21;
  // The paths end in a slash, so a name can be appended directly.
  static constexpr const char* PaletteAnimPath = "Actor/Animation/Role/";
  static constexpr const char* LogicDataPath = "Actor/LogicData/";
  // Counted on both sides, this makes 1 in total.
  static constexpr Fp BattleRegion2AirWallMargin = Fp::Point5;  // from each side of where a fight takes place
  static constexpr float BattleCameraRangeMaxInit = 200;
  static constexpr Fp ActorMaxMPDefault = 100;
  static constexpr Fp ValidMinSpeedToChangeDir = Fp::Point01;

  // Objects of a stage
  static constexpr const char* BornPositionName = "BornPosition";
  static constexpr const char* ExitPositionName = "ExitPosition";
  static constexpr const char* ExitPortalName = "ExitPortal";
  static constexpr Fp PlayerRunInDistanceFromBorn = 13;
  static constexpr Fp BoundsBaseLeftSpaceFromBorn = 8, BoundsBaseRightSpaceToExit = 4;

  static constexpr Fp MaxDefenceDamageReduce = Fp::Point5, PenetratePoint2Prob = Fp::Point01;
  // The fall limits are positive, unlike GRAVITY, so a downward speed has to be turned around
  // before it is compared with them.
  static constexpr Fp PlayerFallDamageVelocityYMin = 12, PlayerFallDamageVelocityYMax = 17;
  static constexpr Fp PlayerFallCeilingDamageVelocityYMin = 4, PlayerFallCeilingDamageVelocityYMax = 15;
  static constexpr Fp PlayerFallDamageRateMin = 1, PlayerFallDamageRateMax = 7;

  PROPERTY static bool MOBILE_VFX();
  static int32_t GetPerformanceOccasionLevel();  // 1 or 5
  // The caster must not be null for the filters that compare factions.
  static bool CheckTargetFactionFilter(Ptr<ActorBase> caster, Ptr<ActorBase> target, ActorTargetFactionFilter filter);
};

}  // namespace zarn
