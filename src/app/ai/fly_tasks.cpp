/*
 * Flies an actor to a place by pointing its input there at each update, after OnExecute has chosen
 * the place or the offset from the target. A start that fails, or is given up by chance, ends
 * before the move action is set. Arriving ends in success; running out of time, or losing the
 * actor or the target, in failure.
 */
#include "app/ai/fly_tasks.h"

#include "app/ai/ai_utils.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/player_obj.h"
#include "math/trace/fsp_debuger.h"

namespace zarn::GamePlay::AINodes {
namespace {

// Not higher above the ground than that; 0: anywhere.
Fp2 LimitHeight(Fp2 place, Fp most) {
  if (most <= Fp::Zero) return place;
  const Fp height = BattleUtils::GroundHeight(place);
  // With a limit of 3.5, a place 5 above the ground is lowered by 1.5.
  return height > most ? Fp2{place.x, place.y - (height - most)} : place;
}

}  // namespace

void MoveFlyingToTarget::OnExecute() {
  FSP_TRACK(511);
  if (!BeginWithTarget() || AIUtils::Probability(StopProb.Get())) return EndAction(false);
  Fp x = AIUtils::RandomRange(DistanceX.Get().Min, DistanceX.Get().Max);
  const Fp y = AIUtils::RandomRange(DistanceY.Get().Min, DistanceY.Get().Max);
  // A positive x lies to the right of the target. With the actor at 0, the target at 10 and a draw
  // of 4, DeltaX mirrors it to -4, and the place is 6, on the actor's side; moving back then makes
  // it 14, beyond the target.
  const bool isMirrored = OffsetRef.Get() == AIMoveOffsetRef::TargetFace
                              ? m_TargetCached->DirFp() < Fp::Zero
                              : m_TargetCached->PositionFp().x > m_ActorCached->PositionFp().x;
  if (isMirrored) x = -x;
  if (AIUtils::Probability(MoveBackProb.Get())) x = -x;
  m_TargetOffset = {x, y};
  SetMoveAction(MoveAction.Get());
}

void MoveFlyingToTarget::OnUpdate() {
  FSP_TRACK(512);
  if (!m_ActorCached || IsTargetGone() || elapsedTime >= TimeOut.Get()) return EndAction(false);
  // The offset stays, but the target's position is read again, so the place moves along with the
  // target.
  const Fp2 place = AIUtils::ClampInsideMoveBounds(m_ActorCached, m_TargetCached->PositionFp() + m_TargetOffset);
  if (!FlyTowards(LimitHeight(place, GroundHeightLimit.Get()))) EndAction();
}

void MoveFlyingRandom::OnExecute() {
  FSP_TRACK(513);
  if (!Begin() || AIUtils::Probability(StopProb.Get())) return EndAction(false);
  const Fp x = AIUtils::RandomRange(DistanceX.Get().Min, DistanceX.Get().Max);
  const Fp y = AIUtils::RandomRange(DistanceY.Get().Min, DistanceY.Get().Max);
  // Both signs turn together: with ranges above 0 it goes up to the right or down to the left.
  const Fp2 way = AIUtils::Probability(Fp::Point5) ? Fp2{-x, -y} : Fp2{x, y};
  const Fp2 place = AIUtils::ClampInsideMoveBounds(m_ActorCached, m_ActorCached->PositionFp() + way);
  m_TargetPos = LimitHeight(place, GroundHeightLimit.Get());
  // Needs m_TargetPos as it is after all limits: 2 across and 0.5 up give 3 seconds.
  patience =
      1 + MathFp::maxabscomponent(m_TargetPos - m_ActorCached->PositionFp());  // who flies flies more than that in a second
  SetMoveAction(MoveAction.Get());
}

void MoveFlyingRandom::OnUpdate() {
  FSP_TRACK(514);
  if (!m_ActorCached || elapsedTime >= patience) return EndAction(false);
  if (!FlyTowards(m_TargetPos)) EndAction();
}

void MoveFlyingDirect::OnExecute() {
  FSP_TRACK(515);
  if (!Begin() || IsBusy() || AIUtils::Probability(StopProb.Get())) return EndAction(false);
  const Fp2 delta = Delta.Get();
  const Fp side = IsGlobalDelta.Get() ? Fp(1) : m_ActorCached->DirFp();
  // Fixed from here on and not fitted into the bounds; if the actor can't get there, TimeOut ends
  // the task.
  m_TargetPos = m_ActorCached->PositionFp() + Fp2{delta.x * side, delta.y};
  SetMoveAction(MoveAction.Get());
}

void MoveFlyingDirect::OnUpdate() {
  FSP_TRACK(516);
  if (!m_ActorCached || elapsedTime >= TimeOut.Get()) return EndAction(false);
  if (!FlyTowards(m_TargetPos)) EndAction();
}

}  // namespace zarn::GamePlay::AINodes
