/*
 * Describes how an action gives way to another: a common base says what to change to, and its
 * subclasses say when. The base leaves the time accessors open, so only subclasses can be created.
 * One keeps its span in a separate TimeCheck object, the others in a TimeRange of their own, to
 * which collisions and rays add their settings.
 */
#pragma once

#include "app/battle/action/items/timing.h"

namespace zarn {

// Changes to another action, as several items do it.
class ActionSwitchTo : public ActionTimeRangeTrigerer {
 public:
  Ref<ActionLogicConditionGroup> ConditionGroup;
  ActionLogicParamString NewActionEx;
  ActionSwitchActionMode NewActionMode = ActionSwitchActionMode::Simple;
  // Flags joined with |. A configured value replaces the whole set, so it must name again each
  // check that is to stay.
  ActionSwitchSkillCheck SkillCheck =
      ActionSwitchSkillCheck::GroundState | ActionSwitchSkillCheck::MP | ActionSwitchSkillCheck::ActiveState;
  PlayerSkillGroup SkillGroup = PlayerSkillGroup::None;
  ActionSwitchTurn NewActionWithAutoFace = ActionSwitchTurn::ToInput;
  ActionScriptCall ScriptCall;
};

// When its condition holds.
class ActionSwitchData : public ActionSwitchTo {
 public:
  // Must be set before a time is read or written, since the accessors dereference it unchecked.
  // They use Start and End whatever StartType says.
  Ref<ActionLogicTimeCheckRangeConfig> TimeCheck;

  Fp TimeStart() const override { return TimeCheck->Start; }
  void SetTimeStart(Fp time) override { TimeCheck->Start = time; }
  Fp TimeEnd() const override { return TimeCheck->End; }
  void SetTimeEnd(Fp time) override { TimeCheck->End = time; }
  Ref<ActionSwitchData> Clone() const;
};

// Repeats the accessors of ActionItemInRange, because ActionSwitchTo already derives from
// ActionTimeRangeTrigerer and a second such base would bring a second set of them.
class ActionSwitchInRange : public ActionSwitchTo {
 public:
  // The zarn:: is needed, since the member hides the type of the same name.
  zarn::TimeRange TimeRange;

  Fp TimeStart() const override { return TimeRange.Start; }
  void SetTimeStart(Fp time) override { TimeRange.Start = time; }
  Fp TimeEnd() const override { return TimeRange.Finish; }
  void SetTimeEnd(Fp time) override { TimeRange.Finish = time; }
};

// When the actor runs into something.
class CollisionSwitchWithTime : public ActionSwitchInRange {
 public:
  bool UseMoveCollideResult = false, ResetCollisionResult = false;
  Fp LengthMargin = Fp::Point1;
  zarn::CollisionFilter CollisionFilter = zarn::CollisionFilter::Solid | zarn::CollisionFilter::Platform;
  ActionHitWallSwitchType HitWallOrGround = ActionHitWallSwitchType::HitWallAndGround;
  bool SnapToHit = true;
  Fp SnapExtraPush;
  bool Bounce = false;
  ActionGetVelocityMethod BounceGetVelocity = ActionGetVelocityMethod::Physical;
  Fp BounceNormal = Fp::Point5, BounceTangent = Fp::Point5, MinBounceNormalSpeed = Fp::Point3;
  ActionBounceChangeActionType BounceChangeAction = ActionBounceChangeActionType::OnCollision;
  ActionCollisionTurnAngleType NewActionWithTurnAngleType = ActionCollisionTurnAngleType::None;
  Fp NewActionWithTurnAngleRandom;  // degrees to either side

  Ref<CollisionSwitchWithTime> Clone() const;
};

class ActionRaycastConf : public Object {
 public:
  ActorGetDirectionType DirType = ActorGetDirectionType::Default;  // not read
  ActorRaycastDistanceType DistanceType = ActorRaycastDistanceType::FixedLength;
  Fp2 Offset, Dir{1, 0};
  Fp MaxDist = 1;
  bool DoubleDirection = false;
  Fp LengthMargin;
  zarn::CollisionFilter CollisionFilter = zarn::CollisionFilter::Solid | zarn::CollisionFilter::Platform;

  Ref<ActionRaycastConf> Clone() const { return CopyItem(*this); }
};

// When a ray hits, or doesn't.
class ActionRaycastWithTime : public ActionSwitchInRange {
 public:
  // Exists from the start, unlike TimeCheck, so an item without ray settings falls back on the
  // defaults of ActionRaycastConf.
  Ref<ActionRaycastConf> Raycast = MakeRef<ActionRaycastConf>();
  bool EnableWhenNotHit = false, SnapToHit = false;
  Fp SnapExtraPush;

  Ref<ActionRaycastWithTime> Clone() const;
};

}  // namespace zarn
