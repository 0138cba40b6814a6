/*
 * Five motions that differ in how they spread a displacement over time: at once, to a place
 * evaluated anew, evenly, eased or shaking. InitWithParams fills the fields from the data, and
 * TickFrame reads them to write the move of one frame.
 */
#pragma once

#include "app/battle/actor/motion/actor_motion.h"

namespace zarn {

class ActorMotion_Immediate : public ActorMotion {
 public:
  static constexpr const char* RequiredPropNames = "DeltaX,DeltaY,Tag";

  void InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  Fp2 m_delta;
  // Set by the frame that moves, so that the next one ends the motion.
  bool m_moved = false;
};

class ActorMotion_SetPos : public PlacedMotion {
 public:
  static constexpr const char* RequiredPropNames =
      "DurationEx,DeltaX,DeltaY,CurveOrigin,TrackTargetBindPos,CurveDir,"
      "InheriteRemainingSpeedWhenMotionEnds,Tag";

  void InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  Fp m_TrackDurEx;
  // The goal of the frame before, not where the actor really is; it holds the actor's position
  // only at the start.
  Fp2 m_LastPos;
  ActionLogicParamFloat m_PosX, m_PosY;  // evaluated in each frame
};

class ActorMotion_Linear : public ActorMotion {
 public:
  static constexpr const char* RequiredPropNames =
      "DurationEx,DeltaX,DeltaY,InheriteRemainingSpeedWhenMotionEnds,CanInterrupt,Tag";

  void InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  Fp2 m_delta;
  // Zero or less makes the whole move happen in one frame.
  Fp m_durationSec = 1;
};

class ActorMotion_Ease : public ActorMotion {
 public:
  static constexpr const char* RequiredPropNames = "DurationEx,DeltaX,DeltaY,EaseMode,CanInterrupt,Tag";

  void InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  Fp2 m_delta;
  // Here, zero or less ends the motion without a move.
  Fp m_durationSec = 1;
  MotionEaseMode m_Mode = MotionEaseMode::EaseOut;
};

class ActorMotion_Shake : public ActorMotion {
 public:
  static constexpr const char* RequiredPropNames = "DurationEx,DeltaX,DeltaY,Tag";

  void InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  // The distance to either side of the middle, so a change of side moves twice as far.
  Fp2 m_delta;
  Fp m_durationSec = 1;
};

}  // namespace zarn
