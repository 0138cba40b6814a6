#pragma once

#include "app/battle/actor/motion/actor_motion.h"

namespace zarn {

// A parabola through three points, as A·r² + B·r + C over the part r of the duration.
class ParabolaMotion : public ActorMotion {
 public:
  Fp2 m_start, m_mid, m_end, m_lastPos;
  Fp2 m_formuA, m_formuB, m_formuC;
  Fp m_durationSec = 1;

  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;
  Fp2 getPosByTimeR(Fp tr) const;
};

class ActorMotion_ParabFix : public ParabolaMotion {
 public:
  void InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) override;
};

class ActorMotion_ParabTarget : public ParabolaMotion {
 public:
  void InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) override;
};

class ActorMotion_ParabFree : public ActorMotion {
 public:
  void InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  Fp m_gravity, m_damp;
  Fp m_durationSec = 1;
  Fp2 m_speed;

  void _UpdateSpeed(Fp dT);
};

class ActorMotion_TeleportToTarget : public ActorMotion {
 public:
  void InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  Fp m_durationSec = 1;
};

class ActorMotion_FollowTarget : public ActorMotion {
 public:
  void InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  Fp m_durationSec = 1;
  Fp m_PositionDamp;
  Fp2 m_CasterOffset;
  ActorBindPos m_TrackTargetBindPos = ActorBindPos::Origin;
  Fp2 m_TargetOffset, m_lastVelocity;
  Fp m_maxSpeed;
  Ptr<ActorBase> m_targetCached;
  MotionEnableAxis m_trackAxis = MotionEnableAxis::X | MotionEnableAxis::Y;

  void OnRecycle() override;
};

class ActorMotion_FollowTargetSimple : public ActorMotion {
 public:
  void InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  Fp m_durationSec = 1;
  Fp2 m_CasterOffset;
  ActorBindPos m_TrackTargetBindPos = ActorBindPos::Origin;
  Fp2 m_TargetOffset;
  Ptr<ActorBase> m_targetCached;
  MotionEnableAxis m_trackAxis = MotionEnableAxis::X | MotionEnableAxis::Y;

  void OnRecycle() override;
};

// Heads for a target, whose place it may lose after a while.
class TrackingMotion : public ActorMotion {
 public:
  Fp m_durationSec = 1;
  Fp m_maxSpeed, m_accelerate;
  ActorBindPos m_TargetBindPos = ActorBindPos::Origin;
  Fp2 m_TargetOffset;
  Fp m_TrackDurEx;
  Fp m_arriveDist;  // 0: it never arrives
  Ptr<ActorBase> m_targetCached;
  Fp2 m_targetPosCached;
  bool m_NoTargetEndAction = false, m_EndOnArrive = true;
  MotionEnableAxis m_trackAxis = MotionEnableAxis::X | MotionEnableAxis::Y;

  void OnRecycle() override;
  bool refreshTargPos();
};

class ActorMotion_TrackTarget : public TrackingMotion {
 public:
  void InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  Fp m_speed;
};

class ActorMotion_TrackWithMomentum : public TrackingMotion {
 public:
  void InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  Fp m_startSpeed;

 private:
  Fp2 velocity;
};

}  // namespace zarn
