#pragma once

#include <cstdint>

#include "engine/core/flags.h"

// Enumerations of actors as such: their life, places, hits, views.
namespace zarn {

enum class ActorActivity : int32_t { Active = 0, Inactive = 1, WaitDestroy = 2 };
enum class ActorFaction : int32_t { None = 0, Player = 1, Monster = 2 };

// A point of an actor.
enum class ActorBindPos : int32_t {
  Origin = 0,
  Center = 1,
  Top = 2,
  BehitBoxCenter = 3,
  BehitBoxTop = 4,
  BehitBoxBottom = 5,
};
// Which direction counts as an actor's front.
enum class ActorGetDirectionType : int32_t { Default = 0, FaceDir = 1, StartDir = 2, MovementDir = 3 };

enum class ActorPositionSkipFunctions : int32_t {
  None = 0,
  SkipOverlapCheck = 1,
  SkipStayOnGround = 2,
  SkipGrounCheck = 4,
};
FLAGS(ActorPositionSkipFunctions)

// What of a stage stands in the way.
enum class CollisionFilter : int32_t { None = 0, Solid = 1, Platform = 2, AirWall = 4 };
FLAGS(CollisionFilter)

enum class PlayerValueType : int32_t {
  HP = 0,
  HPR = 1,
  Armor = 2,
  Dir = 3,
  Mp = 4,
  TargetDistX = 11,
  TargetDistY = 12,
  TargetGroundDistY = 13,
  CamBoundsOutDistance = 14,
  IsPassive = 15,
  IsFlying = 16,
  BeHitTimes = 21,
  Faction = 31,
  AttrType = 32,
};
enum class AIChangeFaceMode : int32_t {
  None = 0,
  Target = 1,
  LastAttacker = 2,
  Random = 3,
  GlobalRight = 4,
  GlobalLeft = 5,
  BoundsCenter = 6,
};

// What a damage modifier asks for, of the attacker (Self) or the target
enum class ActorDamageModifyCondition : int32_t {
  None = 0,
  SelfHpr = 1,
  TargHpr = 2,
  TargDis = 3,
  SelfBuff = 4,
  TargBuff = 5,
  SelfBuffTag = 6,
  TargBuffTag = 7,
  Back = 8,
  Front = 9,
  Boss = 10,
  ComboNum = 11,
  KillNum = 12,
  SameTimeHitNum = 13,
  TargArrowNum = 14,
  HealableHp = 15,
};
enum class ActorDamageModifyMethod : int32_t { None = 0, Mul_Critical = 1 };
FLAGS(ActorDamageModifyMethod)

// By which facts a hit counts as the same one again.
enum class PreventHitBoxHitByIdType : int32_t {
  IdCasterCasterAction = 0,
  IdCaster = 1,
  Id = 2,
  IdCasterAttackerAction = 3,
};

enum class BindSkeldaBone : int32_t { Dont = 0, BindPositionAndRotation = 1 };
enum class SegNodeSt : int32_t { Fixed = 0, Air = 1, Ground = 2 };  // a point of a chain

// How an actor is lit. The tables have a global twin with the same numbers.
enum class ActorLitType : int32_t { Role = 0, Scene = 1, Unlit = 2 };
enum class SkinBlendMode : int32_t { Normal = 0, Multiply = 1, LinearBurn = 2, LinearDodge = 3, ColorDodge = 4 };

enum class EffectKillMode : int32_t { OnActorDestroy = 0, Ignore = 1, OnActionChange = 2, OnDifferentActionChange = 3 };
enum class ActorEffectDirType : int32_t { None = 0, LockStartDir = 1, LockDirRight = 2, LockDirLeft = 3 };
enum class ActorEffectLodCheckType : int32_t { Default = 0, SkipLod = 1 };
enum class ActorHitEffectCheck : int32_t { Always = 0, Cd = 1, InGroupCount = 2, GlobalCount = 4, All = 7 };
FLAGS(ActorHitEffectCheck)

}  // namespace zarn
