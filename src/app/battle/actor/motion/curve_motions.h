#pragma once

#include <optional>

#include "app/battle/actor/motion/actor_motion.h"
#include "fixed/curve_fp.h"
#include "math/physics/layer_helper.h"
#include "math/physics/raycast_hit2d_warp.h"

namespace zarn {

class ActorMotion_Curve : public ActorMotion {
 public:
  void InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  Fp m_durationSec = 1;
  MotionCurveOrigin m_origin = MotionCurveOrigin::StartPosition;
  MotionCurveDirection m_curveDir = MotionCurveDirection::Global;
  ActorBindPos m_TargetBindPos = ActorBindPos::Origin;
  Fp m_TrackDurEx;
  std::optional<AnimationCurveFp> m_XCurve, m_YCurve;
  Fp m_LoopTimes, m_StartTimeOffset;
  Fp2 m_originPosCached;
  Fp m_face = 1;
  Fp2 m_LastPos;

  void OnRecycle() override;
};

class ActorMotion_CircleCurve : public ActorMotion {
 public:
  void InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  Fp m_durationSec = 1;
  Fp2 m_MoveDelta{1, 1};  // the radii
  MotionCurveOrigin m_origin = MotionCurveOrigin::StartPosition;
  MotionCurveDirection m_curveDir = MotionCurveDirection::Global;
  ActorBindPos m_TargetBindPos = ActorBindPos::Origin;
  Fp2 m_TargetBindOffset;  // not used
  Fp m_TimePerLoopEx = 1, m_StartTimeOffset;
  Fp2 m_originPosCached;
  Fp m_face = 1;
  Fp2 m_LastPos;

  Fp2 deltaByTime(Fp time) const;
};

class ActorMotion_CircleCurveWithChangingRadius : public ActorMotion {
 public:
  void InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  Fp m_durationSec = 1;
  std::optional<AnimationCurveFp> m_XCurve;
  Fp2 m_XCurveRange{Fp::MaxValue, Fp::MinValue};
  Fp m_XCurveTime;
  Fp2 m_MoveDelta{1, 1}, m_RadiusScaleRange{1, 1};
  MotionCurveOrigin m_origin = MotionCurveOrigin::StartPosition;
  MotionCurveDirection m_curveDir = MotionCurveDirection::Global;
  ActorBindPos m_TargetBindPos = ActorBindPos::Origin;
  Fp2 m_TargetBindOffset;  // not used
  Fp m_TimePerLoopEx = 1, m_StartTimeOffset;
  Fp2 m_originPosCached;
  Fp m_face = 1;

  void OnRecycle() override;
  Fp2 deltaByTime(Fp time) const;
};

// Clings to walls and ceilings.
class ActorMotion_Crawl : public ActorMotion {
 public:
  void InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) override;
  void TickFrame(Fp deltaTime, Fp2& deltaMove) override;

  Fp m_speed;
  Fp m_durationSec = 1;
  Fp m_roleBoxHalfSize = 1;
  Fp2 m_dir, m_normal;
  int32_t m_layerMask =
      LayerHelper::LayerMaskEx::Solid | LayerHelper::LayerMaskEx::Passable | LayerHelper::LayerMaskEx::AirWall;
};

}  // namespace zarn
