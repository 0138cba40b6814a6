#pragma once

#include <cstdint>

#include "engine/core/flags.h"

// Enumerations of the battle as a whole and of its hits.
namespace zarn {

enum class BattleState : int32_t { NotStart = 0, Run = 1, End = 2 };
// How much of the actors' logic is held back.
enum class BattleHoldLogicLevel : int32_t {
  None = 0,
  HoldLogicExceptMove = 1,
  HoldLogic = 2,
  FullManualControlled = 3,
};
enum class InteractableObjCheckMode : int32_t { SinglePlayer = 0, MultiPlayer = 1 };
enum class TempListClearType : int32_t { PerTick = 0, Manual = 1 };  // who gives a list back: the frame or its user
enum class ManualUpdateCategory : int32_t { Visual = 0, LogicalAnimation = 1, Platform = 2 };
enum class BattlePreloadStageType : int32_t { Normal = 0, Dynamic = 1 };
enum class CameraControlMode : int32_t { BaseLogic = 0, ManualFull = 1 };
enum class BlendTargetType : int32_t { FocusPoint = 0, Camera = 1 };

// Hits
enum class PlayerHitResultCalcStage : int32_t { None = 0, PreCalc = 1, CalcDone = 2, PostHit = 3 };
enum class BattleActorBehitType : int32_t { NotHit = 0, NormalHit = 1, Armored = 2, Invincipal = 3, Block = 4 };
enum class ActorCriticalDamageType : int32_t { None = 0, Normal = 1, Critical = 2, ElementResisted = 3 };
enum class DamageCalcType : int32_t { ActorAtk = 0, FixedPointDamage = 1, SkillAttr = 2 };
enum class PlayerHPChangeReason : int32_t { Hit = 0, Buff = 1, Other = 3 };
enum class BattleHitPassiveTypeFilter : int32_t { None = 0, HitBack = 1, HitFly = 2, HitArmor = 4 };
FLAGS(BattleHitPassiveTypeFilter)

}  // namespace zarn
