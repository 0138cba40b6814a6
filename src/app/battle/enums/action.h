/*
 * Names the choices that make up actions, hits, motions, grabs, conditions and expressions; there
 * is no logic here. Because stored data refers to the numbers, a member's number must not change
 * or be given to another, while its name or its place in the list may change. Enumerations
 * followed by FLAGS use separate bits that can be combined; the others hold one value at a time.
 * Some have gaps or don't start at 0, so don't count through them blindly.
 */
#pragma once

#include <cstdint>

#include "engine/core/flags.h"

// Enumerations of actions and of what stands in them. Authored actions hold these numbers.
namespace zarn {

enum class ActionType : int32_t {
  None = 0,
  Attack = 1,
  Standby = 2,
  Walk = 3,
  Run = 4,
  NoLearn = 5,
  Ultimate = 6,
  Passive = 7,
  Dead = 8,
  Drop = 9,
  WinPose = 10,
  Pose = 11,
  ProtectStandby = 12,
  FallOffPassable = 13,
  ProtectPassive = 14,
  PassiveFly = 15,
  MoveAir = 16,
  PassiveLie = 17,
  Squat = 18,
  // Not a type but one past the last, so a new type takes 19 and Max becomes 20.
  Max = 19,
};
// The unclassified value is 3 and not 0, so a zeroed field reads as Role.
enum class ActionLogicGroupType : int32_t { Role = 0, RoleBullet = 1, RoleTeacher = 2, NotClassified = 3 };
enum class ActionLogicDurationAutoType : int32_t { AutoFromAnimation = 0, Manual = 1 };
// Two choices in one number, gravity and the change on landing. They aren't bits: 0 has both, 1
// neither, 2 only the landing and 3 only gravity.
enum class FlyinType : int32_t {
  None = 0,              // gravity acts, and landing may change the action
  NoGNoDropEnd = 1,      // neither
  NoGWithDropEnd = 2,
  GNoDropEnd = 3,
};
enum class ActionActorChangeFaceToMoveDirMode : int32_t { None = 0, Rotate360 = 1, ChangeDir = 2 };
enum class ActionLogicRotationType : int32_t { Dont = 0, ToDeltaPos = 1, ToDir = 2, ToFace = 3, ToTarget = 4 };
enum class ActionLogicHitEffectPosType : int32_t { ByAttacker = 0, HitBoxCenter = 1, RecalcBoxHit = 2 };
enum class ActionLogicHitEffectDirType : int32_t { BindToTarget = 0, LockToAttackDir = 1 };
enum class ActionBulletInheritMotionDirType : int32_t { Dont = 0, MotionDir = 1 };

// Whether input reaches an action that moves. The tables have a global twin with the same numbers.
enum class ActorMovementInterruptable : int32_t { None = 0, FullClip = 1 };
// One bit for each module, so several can be skipped together: HitBox and Bullet give 2 + 4 = 6.
// The next free bit is 32 * 2 = 64.
enum class ActionMgrSkipLogicModule : int32_t {
  None = 0,
  ActionSwitch = 1,
  HitBox = 2,
  Bullet = 4,
  Effect = 8,
  ScriptCall = 16,
  MiscLogics = 32,
};
FLAGS(ActionMgrSkipLogicModule)

// When an item of an action acts
enum class ActionLogicTimeType : int32_t { ByTime = 1, Other = 3 };
// Bits, so one item can name several moments: Start with Interrupt is 5.
// ActionLogicCurrentTimeType counts 0, 1, 2 instead, so the two don't convert into each other:
// Start is 1 but Starting is 0.
enum class ActionLogicStartEndType : int32_t { None = 0, Start = 1, TimeEnd = 2, Interrupt = 4 };
FLAGS(ActionLogicStartEndType)
enum class ActionLogicCurrentTimeType : int32_t { Starting = 0, Running = 1, Ending = 2 };

// Hits
enum class ActionHitboxAttackDir : int32_t { Front = 0, Expand = 1, ReverseDir = 2, SpeedDir = 3 };
// The numbers rise in the order listed but not by one: 2, 3, 4, 6 and 8 name nothing.
enum class ArmorType : int32_t { None = 0, Weak = 1, Strong = 5, Solid = 7, Metal = 9 };
// Three states, so it can't be cast from a bool: true would give ForceTrue, but false would give
// ByDamage and not ForceFalse.
enum class ActionProcessEventByHit : int32_t { ByDamage = 0, ForceTrue = 1, ForceFalse = 2 };
enum class ActorHitPushSpeedType : int32_t { AttackFace = 0, BulletDir2 = 1 };
enum class ActionHitVictimTurnType : int32_t { DontTurn = 0, FaceAttackDir = 1, BackToAttackDir = 2 };
enum class ActionHitAddBuffStage : int32_t { Default = 0, PreProc = 1, PostProc = 2 };

// Places
enum class ChangePosRefCenter : int32_t {
  Local = 0,
  Target = 1,
  LastAttacker = 2,
  Caster = 3,
  // The bounds of movement start here, apart from the references above; 5 to 10 name nothing.
  MoveBoundLeft = 11,
  MoveBoundRight = 12,
  MoveBoundFront = 13,
  MoveBoundBack = 14,
  MoveBoundXCenter = 15,
};
// Don't cast between this and ChangePosRefCenter: Target is 1 in both, but Caster is 0 here and 3
// there.
enum class ChangePosOffsetRef : int32_t { Caster = 0, Target = 1, Global = 2 };
enum class ChangePosScanMode : int32_t { None = 0, RayCast = 1, RayCastWithStepUp = 2 };

// Speeds and motions
enum class ActionLogicInheritSpeedFrom : int32_t { GravitySpeed = 0, RealSpeed = 1, CasterRealSpeed = 2 };
enum class SpeedChangeAddSpeedDirType : int32_t { absolute = 0, face = 1, inputdir = 2, speedfrommove = 3 };
// A plain list, in which 18 is the next free number.
enum class AddMotionType : int32_t {
  None = 0,
  Immediate = 1,
  Linear = 2,
  Ease = 3,
  Shake = 4,
  ParabFix = 5,
  ParabFree = 6,
  ParabTarget = 7,
  TeleportToTarget = 8,
  FollowTarget = 9,
  TrackTarget = 10,
  TrackWithMomentum = 11,
  Curve = 12,
  CircleCurve = 13,
  CircleCurveWithChangingRiadius = 14,
  SetPos = 15,
  Crawl = 16,
  FollowTargetSimple = 17,
};
enum class MotionEaseMode : int32_t { EaseOut = 0, EaseIn = 1, EaseInOut = 2 };
enum class MotionCurveOrigin : int32_t { StartPosition = 0, FollowTarget = 1, FollowCaster = 2, GlobalOrigin = 3 };
enum class MotionCurveDirection : int32_t { FaceDir = 0, Global = 1 };
// X and Y together are 3, which means both axes.
enum class MotionEnableAxis : int32_t { None = 0, X = 1, Y = 2 };
FLAGS(MotionEnableAxis)
enum class ActorFreeMoveLimitType : int32_t { AllOK = 0, OnlyFront = 1, OnlyBack = 2 };
enum class ActionTurnType : int32_t { CurFace = 0, ToTarget = 1, TargetDir = 2, ToBounds = 3, ToRight = 4 };
enum class ActionPlatformMoveLimitType : int32_t { Forward = 0, Back = 1 };
enum class ActionMoveBlockDir : int32_t { NearestX = 0, Face = 1 };
enum class AddRoleFactionChange : int32_t { Default = 0, Neutral = 1, Invert = 2 };

// Force fields
enum class ActorForceFieldForceType : int32_t { addForce = 1, addMove = 2 };
// Starts at 1, like the force type above, so a zeroed field matches no member and the value has to
// be set.
enum class ActorForceFieldDirType : int32_t { attract = 1, direction = 2, paramSet = 3 };

// Targets and tags
enum class ActionSetTargetType : int32_t {
  // Dont keeps the target as it is, while Clear removes it. A zeroed field therefore leaves the
  // target alone.
  Dont = 0,
  Clear = 1,
  SetToCaster = 2,
  SetToAttacker = 3,
  SetToHitted = 4,
  Scan = 5,
  SetToCasterTarget = 6,
  SetToRootCaster = 7,
};
// Set is 0, so a zeroed option replaces the tags instead of adding to them.
enum class ActionChangeActorTagOption : int32_t { Set = 0, Append = 1, Remove = 2 };

// Changes to another action
enum class ActionSwitchActionMode : int32_t { Simple = 0, ChangeSkill = 1 };
// Checks can be combined: CD with MP is 2 + 4 = 6.
enum class ActionSwitchSkillCheck : int32_t { None = 0, GroundState = 1, CD = 2, MP = 4, ActiveState = 8 };
FLAGS(ActionSwitchSkillCheck)
enum class ActionSwitchTurn : int32_t { None = 0, ToInput = 1, ReverseFace = 2, ReverseToInput = 3 };
// Not bits, although there is a member for both: HitWall | HitGround is 2 | 3 = 3, which is
// HitGround alone. The member for both is 1.
enum class ActionHitWallSwitchType : int32_t { None = 0, HitWallAndGround = 1, HitWall = 2, HitGround = 3 };
enum class ActionGetVelocityMethod : int32_t { Physical = 0, MovementBased = 1, LastFlyPhysicalSpeed = 2 };
enum class ActionBounceChangeActionType : int32_t { OnCollision = 0, OnBounceTooLow = 1 };
enum class ActionCollisionTurnAngleType : int32_t { None = 0, Reflect = 1, Normal = 2, Tangent = 3 };
enum class ActorRaycastDistanceType : int32_t { FixedLength = 0, SpeedRef = 1 };

// Grabs
enum class ActionGrabMatchPositionType : int32_t { ToCaster = 0, ToTarget = 1, CasterSkelda = 2 };
enum class ActionGrabYOffsetMode : int32_t {
  MatchBottom = 0,
  MatchCenter = 1,
  MatchTop = 2,
  AttackerTopToTargetBottom = 3,
};
enum class ActionGrabXOffsetMode : int32_t { PosOffsetX = 0, SpaceX = 1 };
enum class ActionGrabRenderLayer : int32_t { None = 0, InFrontAttacker = 1, BehindAttacker = 2 };
// Related options don't sit side by side: TargetIndentical is 3 and TargetReverse 7. Test for
// single members, not for ranges.
enum class ActionFaceOption : int32_t {
  None = 0,
  NoChange = 1,
  FaceTarget = 2,
  TargetIndentical = 3,
  Left = 4,
  Right = 5,
  Hero = 6,
  TargetReverse = 7,
  AITarget = 8,
  FaceMainPlayer = 9,
  FaceTargetFake = 10,
  Reverse = 11,
  MainPlayerIndentical = 12,
  MainPlayerReverse = 13,
};

// Conditions
enum class ActionLogicConditionCombine : int32_t { AllTrue = 0, AnyTrue = 1 };
// NotPressed, NotPressing and UnPressed are three separate modes, so one can't stand in for
// another.
enum class ActionSwitchInputKeyMode : int32_t {
  Pressed = 0,
  NotPressed = 1,
  Pressing = 2,
  NotPressing = 3,
  LongPressing = 4,
  UnPressed = 5,
};
enum class ActionHitSwitchCheckType : int32_t { None = 0, SameActionAsSkillDamage = 1 };
// Not bits: 3 is a condition of its own and not OffGround with OnGround.
enum class ActionOffGroundCheckType : int32_t { None = 0, OffGround = 1, OnGround = 2, OnGroundAndStop = 3 };
enum class ActionGrabCheckType : int32_t { None = 0, HaveGrab = 1, HaveNoGrab = 2, GrabResisted = 3 };
enum class ActorTriggerCDCondition : int32_t { DontCare = 0, CD0 = 1, CDing = 2 };
enum class TagMatch : int32_t { AllTags = 0, AnyTags = 1 };
// The lowest bit is unused. Both modes together are 2 + 4 = 6, and 0 means neither.
enum class BattleMode : int32_t { PVE = 2, PVP = 4 };
FLAGS(BattleMode)
enum class PerformanceOccasionLevel : int32_t { MobileLow = 1, MobileHigh = 5, PcOnline = 11, PcHigh = 15 };
// States can be combined: Attack with Move is 1 + 4 = 5.
enum class CheckCasterState : int32_t { None = 0, Attack = 1, Stand = 2, Move = 4, Passive = 8 };
FLAGS(CheckCasterState)

// Expressions
enum class ExpValueType : int32_t { Int = 0, String = 1, Fixed = 2 };
// For the three operator kinds the number equals the count of operands: -a has one, a + b two, and
// a ? b : c three.
enum class LibFuncType : int32_t {
  Call = 0,      // name(a, b)
  OP1 = 1,       // in front of its operand
  OP2 = 2,
  OP3 = 3,       // a part of a ? b : c
  Index = 4,
  GetValue = 5,  // a bare name
};
// None is 0, so an empty token isn't mistaken for an operator.
enum class TokenType : int32_t {
  None = 0,
  Operator = 1,
  Brancket = 2,
  Comma = 3,
  Stop = 4,
  Word = 5,
  Number = 6,
  StringValue = 7,
};

}  // namespace zarn
