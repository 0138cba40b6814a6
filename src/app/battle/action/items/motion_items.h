#pragma once

#include <optional>

#include "app/battle/action/items/timing.h"
#include "engine/anim/curve/animation_curve.h"
#include "engine/core/list.h"

namespace zarn {

// The speed that an action starts with, and what it leaves of the old one.
class ActionStartSpeed : public Object {
 public:
  Fp Time;
  Fp2 Speed, Accelerate, InheritSpeed;
  ActionLogicInheritSpeedFrom InheritFrom = ActionLogicInheritSpeedFrom::GravitySpeed;

  PROPERTY Fp TimeTrigger() const { return Time; }
  Ref<ActionStartSpeed> Clone() const { return CopyItem(*this); }
};

class SpeedChangeData : public Object {
 public:
  Fp Time;
  Fp2 SpeedAdd;
  SpeedChangeAddSpeedDirType SpeedAddType = SpeedChangeAddSpeedDirType::absolute;
  Fp2 SpeedMultiply{1, 1};

  PROPERTY Fp TimeTrigger() const { return Time; }
  Ref<SpeedChangeData> Clone() const { return CopyItem(*this); }
};

class ActionOverridePhysics : public Object {
 public:
  zarn::TimeRange TimeRange;
  Fp OverrideGravityValue;  // 0: the usual one
  Fp OverrideGroundFriction = -1;  // below 0: the usual one
  Fp2 OverrideAirDrag;
  Fp OverrideAirFriction = -1;

  Ref<ActionOverridePhysics> Clone() const { return CopyItem(*this); }
};

class ActionTimeScaleRange : public Object {
 public:
  zarn::TimeRange TimeRange;
  Fp TimeScale = 1;
  std::string Tag;

  Ref<ActionTimeScaleRange> Clone() const { return CopyItem(*this); }
};

// A scripted motion. Which of the fields count depends on its kind.
class AddMotionData : public Object {
 public:
  AddMotionType MotionType = AddMotionType::None;
  ActionLogicParamFloat DeltaX, DeltaY;
  bool IsGlobalDelta = false, CanInterrupt = true;
  ActionLogicParamFloat DurationEx = 1;
  ActionLogicParamFloat MidOffsetX, MidOffsetY;
  MotionEaseMode EaseMode = MotionEaseMode::EaseOut;
  bool UseTargetGroundOffset = false;
  Fp TargetGroundOffset;
  CollisionFilter TargetGroundCollisionFilter =
      CollisionFilter::Solid | CollisionFilter::Platform | CollisionFilter::AirWall;
  Fp Gravity, Damp;
  ActionLogicParamFloat StartSpeedX, StartSpeedY;
  ActionLogicParamFloat NoTargetDistEx = 2, NoTargetDistYEx;
  ActionLogicParamFloat MinDistEx = Fp::Point1, MaxDistEx = 999;
  ActionLogicParamFloat FollowPositionDampEx = Fp::Point3;
  ActionLogicParamFloat TrackCasterOffsetX, TrackCasterOffsetY;
  std::string TargetKey;
  ActorBindPos TrackTargetBindPos = ActorBindPos::Origin;
  ActionLogicParamFloat TrackTargetOffsetX, TrackTargetOffsetY;
  ActionLogicParamFloat TrackInitSpeedEx = 1, MaxSpeedEx = 100, TrackAccelerateEx = 1, TrackDurEx = 1;
  bool NoTargetEndAction = false, EndMotionOnTrackArrived = true;
  ActionLogicParamFloat TrackArriveDistanceEx;
  MotionCurveOrigin CurveOrigin = MotionCurveOrigin::StartPosition;
  MotionCurveDirection CurveDir = MotionCurveDirection::FaceDir;
  AnimationCurve CurveX, CurveY;  // as they are drawn; battles use these two:
  std::optional<AnimationCurveFp> CurveXFp = AnimationCurveFp(), CurveYFp = AnimationCurveFp();
  ActionLogicParamFloat CurveLoopEx = 1, TimePerLoopEx = 2, StartTimeOffsetEx;
  bool InheriteRemainingSpeedWhenMotionEnds = false;
  MotionEnableAxis TrackAxis = MotionEnableAxis::X | MotionEnableAxis::Y;
  std::string Tag;
  UNSAVED bool IsActiveAction = true;  // the actor's own movement, not one that befalls it

  PROPERTY bool RequiresTarget() const;
  HIDDEN void ConvertCurves();  // once they are read
  Ref<AddMotionData> Clone() const { return CopyItem(*this); }
};

class AddMotionDataWithId : public Object {
 public:
  std::string Id;
  Ref<AddMotionData> Data;
};

class AddMotionDataWithTime : public Object {
 public:
  Fp Time;
  Ref<ActionLogicConditionGroup> ConditionGroup;
  Ref<AddMotionData> Motion;

  PROPERTY Fp TimeTrigger() const { return Time; }
  Ref<AddMotionDataWithTime> Clone() const;
};

class StopMotionByTag : public Object {
 public:
  Ref<ActionLogicTimeConfig> TimeConfig;
  Ref<ActionLogicConditionGroup> ConditionGroup;
  std::string MotionTag;

  PROPERTY Fp TimeStart() const { return TimeConfig->Start; }
  PROPERTY Fp TimeEnd() const { return TimeConfig->Interval > Fp::Zero ? TimeConfig->End : TimeConfig->Start; }
  Ref<StopMotionByTag> Clone() const;
};

class FreeMoveData : public Object {
 public:
  zarn::TimeRange TimeRange;
  Ref<ActionLogicConditionGroup> ConditionGroup;
  Fp2 Scale;  // of the actor's move speed
  bool AutoFace = false, Invert = false;
  ActorFreeMoveLimitType MoveLimit = ActorFreeMoveLimitType::AllOK;
  bool UseFaceIfNoInput = false;

  Ref<FreeMoveData> Clone() const;
};

class ActionTurn : public Object {
 public:
  Fp Time;
  Ref<ActionLogicConditionGroup> ConditionGroup;
  bool Invert = false;
  ActionTurnType TurnType = ActionTurnType::CurFace;

  PROPERTY Fp TimeTrigger() const { return Time; }
  Ref<ActionTurn> Clone() const;
};

class ActionPlatformMoveLimitConf : public Object {
 public:
  zarn::TimeRange TimeRange;
  ActionPlatformMoveLimitType LimitType = ActionPlatformMoveLimitType::Forward;

  Ref<ActionPlatformMoveLimitConf> Clone() const { return CopyItem(*this); }
};

class ActorDisableMoveInputDir : public Object {
 public:
  zarn::TimeRange TimeRange;

  Ref<ActorDisableMoveInputDir> Clone() const { return CopyItem(*this); }
};

class ActionBlockMove : public Object {
 public:
  zarn::TimeRange TimeRange;
  ActorTargetFactionFilter Faction = ActorTargetFactionFilter::allExceptSelf;
  ActionMoveBlockDir BlockDir = ActionMoveBlockDir::NearestX;

  Ref<ActionBlockMove> Clone() const { return CopyItem(*this); }
};

}  // namespace zarn
