/*
 * Gathers constants for actors and tests that sort an ActionType into groups, all static, so no
 * instance is needed. IsIdleState builds on the tests for moving and standing, and a type added to
 * either becomes idle too unless it is excluded there. Fractions in Fp are put together from ready
 * constants, while the float values are written as plain decimals.
 */
#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "fixed/fp.h"

namespace zarn {

// Numbers that all actors share, and what the kinds of actions have in common.
struct ActorDefine {
  static constexpr Fp ActorStepUpHeight = Fp::Point3, ActorStepUpHeightWhenDrop = Fp::Point05;
  static constexpr Fp ActorStepDownHeight = Fp::Point3;
  static constexpr Fp ActorGroudMargin = Fp::Point05, ActorCharactorControllerGenericMargin = Fp::Point03;
  static constexpr Fp ActorHitWallMinSpeed = 5;
  static constexpr int32_t ActorMaxBehitBox = 4;
  static constexpr int32_t HeroDefaultRenderOrder = 99;
  static constexpr Fp ActorComboClearTime = 3;
  static constexpr float ActorComboKillClearTime = 3;
  static constexpr float ActorHpBarDissapearTime = 2.5f;
  static constexpr const char* DefaultDestroyActionName = "end";
  static constexpr const char* DefaultPlayerDeadActionName = "dead";
  static constexpr float MaxActionSpeedScale = 3;
  static constexpr Fp ActionRunnerPrewarmTime = Fp::Point001;
  static constexpr float ElementResistPointConvert = 10000;
  static constexpr Fp ActorOffGroundVelocityYThreshold = 5;
  static constexpr Fp ActorMpLimitMargin = Fp::Point1;
  static constexpr Fp DefaultInputStickyTime = Fp::Point1, AllowSkillRevertTime = Fp::Point1;
  static constexpr float BuffElementDOTInterval = 0.5f;
  // The factor is the sum 1 + 0.5 = 1.5, and the 0 beside it adds nothing.
  static constexpr Fp ArmorHurtFreezeTimeMul = Fp::FastAdd(Fp::One, Fp::Point5), ArmorHurtFreezeTimeAdd = 0;
  static constexpr Fp ArmorHitBackSpeedToDistanceR = Fp::Point2, ArmorHitBackDistanceR = 0;
  // The sum is -15 + 0.5 = -14.5; the sign makes it a speed downwards.
  static constexpr Fp ActorFastDropSpeedY = Fp::FastAdd(-15, Fp::Point5);
  static constexpr Fp PlayerDropEndVelocityYThreasholdActive = -18, PlayerDropEndVelocityYThreasholdPassive = -12;
  static constexpr Fp MaxActorSanDefault = 100;

  static constexpr bool IsStandState(ActionType t) {
    return t == ActionType::Standby || t == ActionType::WinPose || t == ActionType::Pose ||
           t == ActionType::ProtectStandby || t == ActionType::Squat;
  }
  static constexpr bool IsMoveState(ActionType t) { return t == ActionType::Walk || t == ActionType::Run; }
  // ProtectStandby is the one standing type that isn't idle. Squat and Run are idle,
  // ProtectStandby and Attack aren't.
  static constexpr bool IsIdleState(ActionType t) {
    return IsMoveState(t) || (IsStandState(t) && t != ActionType::ProtectStandby);
  }
  // No type listed here appears in the tests for standing, moving or attacking, so an actor in a
  // passive action is never idle by these tests.
  static constexpr bool IsPassiveState(ActionType t) {
    return t == ActionType::Passive || t == ActionType::Dead || t == ActionType::ProtectPassive ||
           t == ActionType::PassiveFly || t == ActionType::PassiveLie;
  }
  static constexpr bool IsAttackState(ActionType t) { return t == ActionType::Attack || t == ActionType::Ultimate; }

  static int32_t CollisionFilterToLayerMask(CollisionFilter filter);

  PROPERTY static const std::string& MpText();
  PROPERTY static const std::string& HpText();
  PROPERTY static const std::string& SpText();
};

}  // namespace zarn
