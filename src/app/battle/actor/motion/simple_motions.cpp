#include "app/battle/actor/motion/simple_motions.h"

#include "app/battle/action/items/motion_items.h"
#include "app/battle/actor/actor_base.h"
#include "fixed/fp_math.h"

namespace zarn {
namespace {

Fp Value(ActionLogicParamFloat param) { return param.Evaluate(); }

// Forwards is where the actor looks, unless told otherwise.
Fp2 DeltaOf(const AddMotionData& data, const ActorBase& actor) {
  const Fp x = Value(data.DeltaX);
  return {data.IsGlobalDelta ? x : x * actor.DirFp(), Value(data.DeltaY)};
}

Fp Eased(Fp part, MotionEaseMode mode) {
  const Fp left = Fp::One - part;
  if (mode == MotionEaseMode::EaseIn) return part * part;
  if (mode == MotionEaseMode::EaseOut) return Fp::One - left * left;
  return part < Fp::Point5 ? part * part * 2 : Fp::One - left * left * 2;
}

}  // namespace

void ActorMotion_Immediate::InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) {
  ActorMotion::InitWithParams(owner, motionData);
  m_delta = DeltaOf(motionData, *owner->Owner);
  m_moved = false;
}

void ActorMotion_Immediate::TickFrame(Fp, Fp2& deltaMove) {
  if (!m_moved) deltaMove += m_delta;
  m_moved = Ended = true;
}

void ActorMotion_SetPos::InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) {
  ActorMotion::InitWithParams(owner, motionData);
  m_durationSec = Value(motionData.DurationEx);
  m_origin = motionData.CurveOrigin;
  m_curveDir = motionData.CurveDir;
  m_TargetBindPos = motionData.TrackTargetBindPos;
  m_TrackDurEx = Value(motionData.TrackDurEx);
  m_face = m_curveDir == MotionCurveDirection::FaceDir ? owner->Owner->DirFp() : Fp::One;
  m_originPosCached = m_LastPos = owner->Owner->PositionFp();
  m_PosX = motionData.DeltaX;
  m_PosY = motionData.DeltaY;
}

void ActorMotion_SetPos::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  Advance(deltaTime, m_durationSec);
  if (Time <= m_TrackDurEx) refreshOriginPos(m_origin, m_TargetBindPos, m_originPosCached);
  m_LastPos = m_originPosCached + Fp2(m_PosX.Evaluate() * m_face, m_PosY.Evaluate());
  deltaMove += m_LastPos - Owner->Owner->PositionFp();
}

void ActorMotion_Linear::InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) {
  ActorMotion::InitWithParams(owner, motionData);
  m_delta = DeltaOf(motionData, *owner->Owner);
  m_durationSec = Value(motionData.DurationEx);
}

void ActorMotion_Linear::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  const Step step = Advance(deltaTime, m_durationSec);
  deltaMove += m_delta * Fp2(step.to - step.from);
}

void ActorMotion_Ease::InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) {
  ActorMotion::InitWithParams(owner, motionData);
  m_delta = DeltaOf(motionData, *owner->Owner);
  m_durationSec = Value(motionData.DurationEx);
  m_Mode = motionData.EaseMode;
}

void ActorMotion_Ease::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  const Step step = Advance(deltaTime, m_durationSec);
  deltaMove += m_delta * Fp2(Eased(step.to, m_Mode) - Eased(step.from, m_Mode));
}

void ActorMotion_Shake::InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) {
  ActorMotion::InitWithParams(owner, motionData);
  m_delta = DeltaOf(motionData, *owner->Owner);
  m_durationSec = Value(motionData.DurationEx);
}

// To and fro, ever weaker; it ends where it began.
void ActorMotion_Shake::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  constexpr int swings = 4;
  const Step step = Advance(deltaTime, m_durationSec);
  const auto offset = [](Fp part) { return MathFp::sin(part * Fp::Pi * 2 * swings) * (Fp::One - part); };
  deltaMove += m_delta * Fp2(offset(step.to) - offset(step.from));
}

}  // namespace zarn
