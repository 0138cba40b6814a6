/*
 * Motions that take a place from the elapsed time, along two curves or around an ellipse, and one
 * that runs along surfaces at a speed. InitWithParams sets a motion up, after which TickFrame
 * writes the displacement of one frame to deltaMove. The two ellipse motions share Read and
 * FindGoal, and deltaByTime is virtual so that one of them can put its own path in.
 */
#pragma once

#include <optional>

#include "app/battle/actor/motion/actor_motion.h"
#include "fixed/curve_fp.h"
#include "math/physics/layer_helper.h"
#include "math/physics/raycast_hit2d_warp.h"

namespace zarn {

class ActorMotion_Curve : public PlacedMotion {
 public:
  // Adjacent literals join into one string, so a piece that is followed by another has to end in a
  // comma, or two names would run together.
  static constexpr const char* RequiredPropNames =
      "DurationEx,CurveOrigin,TrackTargetBindPos,TrackDurEx,CurveX,CurveXFp,CurveY,CurveYFp,CurveLoopEx,"
      "CurveDir,InheriteRemainingSpeedWhenMotionEnds,StartTimeOffsetEx,CanInterrupt,Tag";

  void InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  Fp m_TrackDurEx;
  // Both are empty until assigned, so neither may be dereferenced before a check or an assignment.
  std::optional<AnimationCurveFp> m_XCurve, m_YCurve;
  Fp m_LoopTimes, m_StartTimeOffset;
  Fp2 m_LastPos;

  void OnRecycle() override;

 private:
  Fp2 GoalAt(Fp curveTime) const;
};

// Around an ellipse.
class CircleMotion : public PlacedMotion {
 public:
  // Equal radii give a circle, so the default is one of radius 1.
  Fp2 m_MoveDelta{1, 1};  // the radii
  Fp2 m_TargetBindOffset;  // not used
  Fp m_TimePerLoopEx = 1, m_StartTimeOffset;

  virtual Fp2 deltaByTime(Fp time) const;

 protected:
  void Read(AddMotionData& data);
  // The caller may use goal only after true.
  bool FindGoal(Fp deltaTime, Fp2& goal);  // false in a frame without a move
};

class ActorMotion_CircleCurve : public CircleMotion {
 public:
  static constexpr const char* RequiredPropNames =
      "DurationEx,DeltaX,DeltaY,TrackTargetBindPos,CurveOrigin,TrackTargetOffsetX,TrackTargetOffsetY,"
      "TimePerLoopEx,StartTimeOffsetEx,CurveDir,InheriteRemainingSpeedWhenMotionEnds,CanInterrupt,Tag";

  void InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  Fp2 m_LastPos;
};

class ActorMotion_CircleCurveWithChangingRadius : public CircleMotion {
 public:
  static constexpr const char* RequiredPropNames =
      "DurationEx,DeltaX,DeltaY,TrackTargetBindPos,CurveOrigin,TrackTargetOffsetX,TrackTargetOffsetY,"
      "TimePerLoopEx,StartTimeOffsetEx,CurveDir,InheriteRemainingSpeedWhenMotionEnds,CurveX,CurveXFp,"
      "MinDistEx,MaxDistEx,CanInterrupt,Tag";

  void InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;
  void OnRecycle() override;
  Fp2 deltaByTime(Fp time) const override;

  std::optional<AnimationCurveFp> m_XCurve;
  // Starts inverted, with the highest value in x and the lowest in y, so that the first sample
  // taken in as minimum and maximum replaces both.
  Fp2 m_XCurveRange{Fp::MaxValue, Fp::MinValue};
  Fp m_XCurveTime;
  Fp2 m_RadiusScaleRange{1, 1};
};

// Clings to walls and ceilings.
class ActorMotion_Crawl : public ActorMotion {
 public:
  static constexpr const char* RequiredPropNames = "DurationEx,StartSpeedX,StartSpeedY,CanInterrupt,Tag";

  void InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  Fp m_speed;
  Fp m_durationSec = 1;
  Fp m_roleBoxHalfSize = 1;
  Fp2 m_dir, m_normal;
  int32_t m_layerMask =  // what it clings to
      LayerHelper::LayerMaskEx::Solid | LayerHelper::LayerMaskEx::Passable | LayerHelper::LayerMaskEx::AirWall;
};

}  // namespace zarn
