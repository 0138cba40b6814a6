/*
 * Holds the settings of an action's items that move its actor, turn it or change the physics it
 * moves by. They are plain data: the runner asks an item whether it is due or in range, then asks
 * its conditions if it has them, and hands the values to the actor's position, motions or facing.
 * Items with a moment act when it comes, while those with a range count in every step that falls
 * inside it.
 */
#pragma once

#include <optional>

#include "app/battle/action/items/timing.h"
#include "engine/anim/curve/animation_curve.h"
#include "engine/core/list.h"

namespace zarn {

// The speed that an action starts with, and what it leaves of the old one.
class ActionStartSpeed : public ActionItemAtTime {
 public:
  // InheritSpeed is a factor per axis on the velocity that InheritFrom picks, and the result
  // replaces the current velocity instead of adding to it. With a current velocity of 10 and a
  // factor of 0.3, 3 is left; a factor of 0 stops the actor before Speed comes on top.
  Fp2 Speed, Accelerate, InheritSpeed;
  ActionLogicInheritSpeedFrom InheritFrom = ActionLogicInheritSpeedFrom::GravitySpeed;

  Ref<ActionStartSpeed> Clone() const { return CopyItem(*this); }
};

class SpeedChangeData : public ActionItemAtTime {
 public:
  // Added after SpeedMultiply has been applied: a velocity of 10 with a factor of 0.5 and an
  // addition of 3 ends at 8. SpeedAddType yields a further factor for x alone; y is added as it
  // stands.
  Fp2 SpeedAdd;
  SpeedChangeAddSpeedDirType SpeedAddType = SpeedChangeAddSpeedDirType::absolute;
  Fp2 SpeedMultiply{1, 1};

  Ref<SpeedChangeData> Clone() const { return CopyItem(*this); }
};

// Where ranges overlap, the first item of the list that is in range holds and the others are
// passed over.
class ActionOverridePhysics : public ActionItemInRange {
 public:
  Fp OverrideGravityValue;  // 0: the usual one
  Fp OverrideGroundFriction = -1;  // below 0: the usual one
  Fp2 OverrideAirDrag;
  Fp OverrideAirFriction = -1;

  Ref<ActionOverridePhysics> Clone() const { return CopyItem(*this); }
};

class ActionTimeScaleRange : public ActionItemInRange {
 public:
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
  // Both start out holding a default curve, not empty, so has_value() is true even before anything
  // was converted.
  std::optional<AnimationCurveFp> CurveXFp = AnimationCurveFp(), CurveYFp = AnimationCurveFp();
  ActionLogicParamFloat CurveLoopEx = 1, TimePerLoopEx = 2, StartTimeOffsetEx;
  bool InheriteRemainingSpeedWhenMotionEnds = false;
  MotionEnableAxis TrackAxis = MotionEnableAxis::X | MotionEnableAxis::Y;
  std::string Tag;
  UNSAVED bool IsActiveAction = true;  // the actor's own movement, not one that befalls it

  PROPERTY bool RequiresTarget() const;
  HIDDEN void ConvertCurves();  // once they are read
  Ref<AddMotionData> Clone() const;
};

class AddMotionDataWithId : public Object {
 public:
  std::string Id;
  Ref<AddMotionData> Data;
};

class AddMotionDataWithTime : public ActionItemAtTime {
 public:
  Ref<ActionLogicConditionGroup> ConditionGroup;
  Ref<AddMotionData> Motion;

  Ref<AddMotionDataWithTime> Clone() const;
};

class StopMotionByTag : public ActionItemRepeated {
 public:
  Ref<ActionLogicConditionGroup> ConditionGroup;
  std::string MotionTag;

  Ref<StopMotionByTag> Clone() const;
};

class FreeMoveData : public ActionItemInRange {
 public:
  Ref<ActionLogicConditionGroup> ConditionGroup;
  // With 0 on both axes the item can still turn the actor through AutoFace, but it doesn't move
  // it.
  Fp2 Scale;  // of the actor's move speed
  // Invert turns the face away from the input and leaves the direction of the movement alone.
  bool AutoFace = false, Invert = false;
  ActorFreeMoveLimitType MoveLimit = ActorFreeMoveLimitType::AllOK;
  bool UseFaceIfNoInput = false;

  Ref<FreeMoveData> Clone() const;
};

class ActionTurn : public ActionItemAtTime {
 public:
  Ref<ActionLogicConditionGroup> ConditionGroup;
  // Applied after TurnType has picked a side, so CurFace with Invert is a plain turn about.
  bool Invert = false;
  ActionTurnType TurnType = ActionTurnType::CurFace;

  Ref<ActionTurn> Clone() const;
};

class ActionPlatformMoveLimitConf : public ActionItemInRange {
 public:
  ActionPlatformMoveLimitType LimitType = ActionPlatformMoveLimitType::Forward;

  Ref<ActionPlatformMoveLimitConf> Clone() const { return CopyItem(*this); }
};

// Has no settings of its own: being in range is all it says.
class ActorDisableMoveInputDir : public ActionItemInRange {
 public:
  Ref<ActorDisableMoveInputDir> Clone() const { return CopyItem(*this); }
};

class ActionBlockMove : public ActionItemInRange {
 public:
  ActorTargetFactionFilter Faction = ActorTargetFactionFilter::allExceptSelf;
  ActionMoveBlockDir BlockDir = ActionMoveBlockDir::NearestX;

  Ref<ActionBlockMove> Clone() const { return CopyItem(*this); }
};

}  // namespace zarn
