#pragma once

#include "app/battle/action/items/timing.h"

namespace zarn {

// Changes to another action, as several items do it.
class ActionSwitchTo : public Object {
 public:
  ActionLogicParamString NewActionEx;
  ActionSwitchActionMode NewActionMode = ActionSwitchActionMode::Simple;
  ActionSwitchSkillCheck SkillCheck =
      ActionSwitchSkillCheck::GroundState | ActionSwitchSkillCheck::MP | ActionSwitchSkillCheck::ActiveState;
  PlayerSkillGroup SkillGroup = PlayerSkillGroup::None;
  ActionSwitchTurn NewActionWithAutoFace = ActionSwitchTurn::ToInput;
  ActionScriptCall ScriptCall;
};

// When its condition holds.
class ActionSwitchData : public ActionSwitchTo {
 public:
  Ref<ActionLogicTimeCheckRangeConfig> TimeCheck;
  Ref<ActionLogicConditionGroup> ConditionGroup;

  PROPERTY Fp TimeStart() const { return TimeCheck->Start; }
  PROPERTY Fp TimeEnd() const { return TimeCheck->End; }
  Ref<ActionSwitchData> Clone() const;
};

// When the actor runs into something.
class CollisionSwitchWithTime : public ActionSwitchTo {
 public:
  zarn::TimeRange TimeRange;
  Ref<ActionLogicConditionGroup> ConditionGroup;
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
class ActionRaycastWithTime : public ActionSwitchTo {
 public:
  zarn::TimeRange TimeRange;
  Ref<ActionLogicConditionGroup> ConditionGroup;
  Ref<ActionRaycastConf> Raycast = MakeRef<ActionRaycastConf>();
  bool EnableWhenNotHit = false, SnapToHit = false;
  Fp SnapExtraPush;

  Ref<ActionRaycastWithTime> Clone() const;
};

}  // namespace zarn
