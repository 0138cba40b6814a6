/*
 * Works out the displacement of one frame at a time for five simple motions. InitWithParams
 * evaluates the data once, except for the place in ActorMotion_SetPos, and TickFrame relies on the
 * fields it filled. What goes to deltaMove is a difference between two moments, not a position, so
 * moves from elsewhere are not undone.
 */
#include "app/battle/actor/motion/simple_motions.h"

#include <utility>

#include "app/battle/actor/motion/trace_motion.h"
#include "fixed/fp_math.h"

namespace zarn {
namespace {

// Forwards is where the actor looks, unless the data says otherwise.
Fp2 OffsetOf(AddMotionData& data, ActorBase& actor) {
  const Fp2 offset{data.DeltaX.Evaluate(), data.DeltaY.Evaluate()};
  return data.IsGlobalDelta ? offset : actor.TransformDirToGlobal(offset);
}

}  // namespace

// ---- At once

void ActorMotion_Immediate::InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) {
  FSP_TRACK(2771, owner, motionData);
  ActorMotion::InitWithParams(owner, motionData);
  m_delta = OffsetOf(*motionData, Actor());
  // Without this reset a motion that is started again would end in its first frame and not move.
  m_moved = false;
}

void ActorMotion_Immediate::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  FSP_TRACK(2772, deltaTime);
  // Taken before the flag is set, so the first frame moves the whole way and the second ends the
  // motion without a move.
  Ended = m_moved;
  if (!m_moved) deltaMove = m_delta;
  m_moved = true;
}

// ---- To a place that is told anew in each frame

void ActorMotion_SetPos::InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) {
  FSP_TRACK(2773, owner, motionData);
  ActorMotion::InitWithParams(owner, motionData);
  Read(*motionData);
  m_TrackDurEx = motionData->TrackDurEx.Evaluate();
  m_PosX = motionData->DeltaX;
  m_PosY = motionData->DeltaY;
  if (Time <= m_TrackDurEx) refreshOriginPos(m_origin, m_TargetBindPos, m_originPosCached);
  // The first frame thus leads from the actor to the goal: from (2, 0) to a goal at (5, 1) it
  // moves (3, 1).
  m_LastPos = Actor().PositionFp();
}

void ActorMotion_SetPos::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  FSP_TRACK(2774, deltaTime);
  if (RunTo(m_durationSec, deltaTime)) return;
  // Once Time is past m_TrackDurEx the last origin stays, while the offset from it is still
  // evaluated anew.
  if (Time <= m_TrackDurEx) refreshOriginPos(m_origin, m_TargetBindPos, m_originPosCached);
  const Fp2 goal = PlaceAt({m_PosX.Evaluate(), m_PosY.Evaluate()});
  // The exchange stores the new goal and returns the one before, so goals at x 5 and then 7 give a
  // move of 2.
  deltaMove = goal - std::exchange(m_LastPos, goal);
}

// ---- Evenly

void ActorMotion_Linear::InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) {
  FSP_TRACK(2775, owner, motionData);
  ActorMotion::InitWithParams(owner, motionData);
  m_delta = OffsetOf(*motionData, Actor());
  m_durationSec = motionData->DurationEx.Evaluate();
}

void ActorMotion_Linear::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  FSP_TRACK(2776, deltaTime);
  // The last frame gets just the rest: with a duration of 1, going from 0.9 to 1.1 gives a part of
  // 0.1.
  const Fp from = Time;
  Time += deltaTime;
  Ended = Time >= m_durationSec;
  // In no time at all it moves the whole way at once.
  const Fp part = m_durationSec > Fp::Zero ? (MathFp::min(Time, m_durationSec) - from) / m_durationSec : Fp::One;
  deltaMove = m_delta * Fp2(part);
}

// ---- Faster and slower

void ActorMotion_Ease::InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) {
  FSP_TRACK(2777, owner, motionData);
  ActorMotion::InitWithParams(owner, motionData);
  m_delta = OffsetOf(*motionData, Actor());
  m_durationSec = motionData->DurationEx.Evaluate();
  m_Mode = motionData->EaseMode;
}

void ActorMotion_Ease::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  FSP_TRACK(2778, deltaTime);
  // Checked before Time advances, so the frame that reaches the end still moves and the next one
  // ends. A duration of zero or less ends without a move, which also keeps the divisions below
  // valid.
  Ended = m_durationSec <= Fp::Zero || Time >= m_durationSec;
  if (Ended) return;
  const Fp begin = Time / m_durationSec;
  // Held at the duration so that the last part ends at exactly 1.
  Time = MathFp::min(Time + deltaTime, m_durationSec);
  const Fp end = Time / m_durationSec;
  const auto in = [](Fp part) { return part * part; };
  const auto out = [](Fp part) { return Fp::One - (Fp::One - part) * (Fp::One - part); };
  switch (m_Mode) {
    case MotionEaseMode::EaseOut: deltaMove = m_delta * Fp2(out(end) - out(begin)); break;
    case MotionEaseMode::EaseIn: deltaMove = m_delta * Fp2(in(end)-in(begin)); break;
    // Where the frame begins decides on the half.
    case MotionEaseMode::EaseInOut:
      // Either curve covers a quarter within its half, from 0 to 0.25 or from 0.75 to 1, so
      // doubling makes each half of the time worth half of the way.
      deltaMove = m_delta * Fp2(begin < Fp::Point5 ? in(end)-in(begin) : out(end) - out(begin)) * Fp2(2);
      break;
  }
}

// ---- To and fro

void ActorMotion_Shake::InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) {
  FSP_TRACK(2779, owner, motionData);
  ActorMotion::InitWithParams(owner, motionData);
  // Used as it stands, without turning it to where the actor looks.
  m_delta = {motionData->DeltaX.Evaluate(), motionData->DeltaY.Evaluate()};
  m_durationSec = motionData->DurationEx.Evaluate();
}

// It stays on the side that it was on last.
void ActorMotion_Shake::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  FSP_TRACK(2780, deltaTime);
  const auto offset = [this](Fp time) -> Fp2 {
    if (time <= Fp::Zero || time >= m_durationSec) return {};
    // The side changes 30 times per unit of time: 0.02 gives 0 and the positive side, 0.05 gives 1
    // and the negative one, so a frame between them moves by twice -m_delta.
    const auto side = static_cast<int32_t>(MathFp::floor(time * 30));
    return side % 2 == 0 ? m_delta : -m_delta;
  };
  const Fp from = Time;
  if (!RunTo(m_durationSec, deltaTime)) deltaMove = offset(Time) - offset(from);
}

}  // namespace zarn
