/*
 * Motions along parabolas and motions that depend on a target, built on three shared bases.
 * ParabolaMotion runs a path that its subclasses set at the start, FollowMotion finds a goal
 * beside the target for its subclasses to move to, and TrackingMotion keeps a point that its
 * subclasses approach by steps or by velocity. InitWithParams fills the state, TickFrame advances
 * it, and OnRecycle drops the cached target where there is one.
 */
#pragma once

#include "app/battle/actor/motion/actor_motion.h"

namespace zarn {

// A parabola through three points, as A·r² + B·r + C over the part r of the duration.
class ParabolaMotion : public ActorMotion {
 public:
  // m_mid is the point at half the duration, and m_lastPos the last point handed out, from which
  // the next move is measured.
  Fp2 m_start, m_mid, m_end, m_lastPos;
  // Worked out once by SetPath, so a later change to m_start, m_mid or m_end does not bend the
  // path.
  Fp2 m_formuA, m_formuB, m_formuC;
  Fp m_durationSec = 1;

  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;
  // Gives m_start for 0 and m_end for 1, and accepts parts beyond 1.
  Fp2 getPosByTimeR(Fp tr) const;

 protected:
  // To be called before the first TickFrame, with all three in global axes; midOffset counts from
  // halfway between the ends.
  void SetPath(Fp2 start, Fp2 end, Fp2 midOffset);
};

// Its end comes from the data, relative to the actor, and not from a target.
class ActorMotion_ParabFix : public ParabolaMotion {
 public:
  static constexpr const char* RequiredPropNames =
      "DurationEx,DeltaX,DeltaY,MidOffsetX,MidOffsetY,UseTargetGroundOffset,TargetGroundOffset,"
      "TargetGroundCollisionFilter,InheriteRemainingSpeedWhenMotionEnds,CanInterrupt,Tag";

  void InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) override;
};

// Its end comes from the target at the start, or from a point relative to the actor if there is
// none.
class ActorMotion_ParabTarget : public ParabolaMotion {
 public:
  static constexpr const char* RequiredPropNames =
      "DurationEx,NoTargetDistEx,NoTargetDistYEx,MinDistEx,MaxDistEx,MidOffsetX,MidOffsetY,"
      "UseTargetGroundOffset,TargetGroundOffset,TargetGroundCollisionFilter,TrackCasterOffsetX,"
      "TrackCasterOffsetY,TrackTargetOffsetX,TrackTargetOffsetY,TrackTargetBindPos,"
      "InheriteRemainingSpeedWhenMotionEnds,CanInterrupt,Tag";

  void InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) override;
};

class ActorMotion_ParabFree : public ActorMotion {
 public:
  static constexpr const char* RequiredPropNames =
      "DurationEx,StartSpeedX,StartSpeedY,Gravity,Damp,InheriteRemainingSpeedWhenMotionEnds,CanInterrupt,"
      "Tag";

  void InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  // m_damp is the share of the speed lost per unit of time, and 0 turns damping off.
  Fp m_gravity, m_damp;
  Fp m_durationSec = 1;
  Fp2 m_speed;

  // Called after the move of a frame, so that a change of speed shows from the next frame on.
  void _UpdateSpeed(Fp dT);
};

class ActorMotion_TeleportToTarget : public ActorMotion {
 public:
  static constexpr const char* RequiredPropNames =
      "DurationEx,NoTargetDistEx,NoTargetDistYEx,DeltaX,DeltaY,UseTargetGroundOffset,TargetGroundOffset,"
      "TargetGroundCollisionFilter,CanInterrupt,Tag";

  void InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  // How long the motion goes on after the jump, which is made at the start.
  Fp m_durationSec = 1;
};

// Keeps to a point beside its target.
class FollowMotion : public ActorMotion {
 public:
  Fp m_durationSec = 1;
  Fp2 m_CasterOffset;
  ActorBindPos m_TrackTargetBindPos = ActorBindPos::Origin;
  Fp2 m_TargetOffset;
  // Kept from the first frame that finds a target until the motion is read anew or recycled.
  Ptr<ActorBase> m_targetCached;
  MotionEnableAxis m_trackAxis = MotionEnableAxis::X | MotionEnableAxis::Y;

  void OnRecycle() override;

 protected:
  void Read(AddMotionData& data);
  // Also advances Time and may set Ended, so it is to be called once per frame.
  bool FindGoal(Fp deltaTime, Fp2& goal);  // false without a target
};

class ActorMotion_FollowTarget : public FollowMotion {
 public:
  static constexpr const char* RequiredPropNames =
      "DurationEx,FollowPositionDampEx,TrackCasterOffsetX,TrackCasterOffsetY,TrackTargetOffsetX,"
      "TrackTargetOffsetY,TrackTargetBindPos,MaxSpeedEx,InheriteRemainingSpeedWhenMotionEnds,TrackAxis,"
      "CanInterrupt,Tag";

  void InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  void OnRecycle() override;

  Fp m_PositionDamp, m_maxSpeed;
  // Carried from frame to frame by the damping, and set to zero at each start.
  Fp2 m_lastVelocity;
};

class ActorMotion_FollowTargetSimple : public FollowMotion {
 public:
  static constexpr const char* RequiredPropNames =
      "DurationEx,TrackCasterOffsetX,TrackCasterOffsetY,TrackTargetOffsetX,TrackTargetOffsetY,"
      "TrackTargetBindPos,InheriteRemainingSpeedWhenMotionEnds,TrackAxis,CanInterrupt,Tag";

  void InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;
  void OnRecycle() override;
};

// Heads for a point of its target, which it only looks for during a part of its time.
class TrackingMotion : public ActorMotion {
 public:
  static constexpr const char* RequiredPropNames =
      "DurationEx,TrackTargetBindPos,TrackTargetOffsetX,TrackTargetOffsetY,TrackInitSpeedEx,MaxSpeedEx,"
      "TrackAccelerateEx,TrackDurEx,NoTargetEndAction,EndMotionOnTrackArrived,TrackArriveDistanceEx,"
      "InheriteRemainingSpeedWhenMotionEnds,TrackAxis,CanInterrupt,Tag";

  Fp m_durationSec = 1;
  Fp m_maxSpeed, m_accelerate;
  ActorBindPos m_TargetBindPos = ActorBindPos::Origin;
  Fp2 m_TargetOffset;
  // The target is looked up while Time is at most this; then IsPointKept decides.
  Fp m_TrackDurEx;
  Fp m_arriveDist;  // 0: it never arrives
  Ptr<ActorBase> m_targetCached;
  // Stays as it was when the target is lost, so the motion can still head for the last point.
  Fp2 m_targetPosCached;
  // Without m_EndOnArrive, HasArrived returns false whatever the distance.
  bool m_NoTargetEndAction = false, m_EndOnArrive = true;
  MotionEnableAxis m_trackAxis = MotionEnableAxis::X | MotionEnableAxis::Y;

  void OnRecycle() override;
  bool refreshTargPos();

 protected:
  // The answer of refreshTargPos after m_TrackDurEx; false lets m_NoTargetEndAction end the
  // motion.
  virtual bool IsPointKept() const = 0;  // once its time to look for the target is over
  // startSpeed is an output, filled from the data.
  void StartTracking(Ptr<ActorMotionMgr> owner, AddMotionData& data, Fp& startSpeed);
  Fp2 Way() const;  // to the point
  bool HasArrived(Fp2 way) const;
};

// Moves the actor by steps through deltaMove, at a speed that changes by m_accelerate up to
// m_maxSpeed.
class ActorMotion_TrackTarget : public TrackingMotion {
 public:
  void InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  // Changes as the motion runs, unlike m_startSpeed in the motion with momentum.
  Fp m_speed;

 protected:
  // It goes on to the last known point, so the end of the tracking time alone does not end it.
  bool IsPointKept() const override { return true; }
};

// Pulls on the velocity of the actor, so it can swing past the point, and it leaves deltaMove
// alone.
class ActorMotion_TrackWithMomentum : public TrackingMotion {
 public:
  void InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  Fp m_startSpeed;

 protected:
  // With m_NoTargetEndAction the motion ends after m_TrackDurEx; otherwise the pull towards the
  // last point goes on.
  bool IsPointKept() const override { return false; }
};

}  // namespace zarn
