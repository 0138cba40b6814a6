/*
 * Moves an actor by giving its input a direction at each update, until it has arrived, its time is
 * over or something it needs is gone. OnExecute caches the actor and picks a goal, OnUpdate
 * compares the goal with the present position, and OnStop takes the direction back. Begin must
 * have succeeded before the steering helpers run, since they use the cached actor without a test;
 * the clearing ones test it themselves. Arriving ends in success unless the stop type keeps the
 * task going, and running out of time in failure.
 */
#include "app/ai/move_tasks.h"

#include "app/ai/ai_utils.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_level_move_checker.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/monster_input.h"
#include "app/battle/player/player_obj.h"
#include "math/trace/fsp_debuger.h"

namespace zarn::GamePlay::AINodes {

// ---- What all of them share

bool AIMove::Begin() {
  m_ActorCached = Owner();
  return static_cast<bool>(m_ActorCached);
}

bool AIMove::IsBusy() const {
  const ActionType type = m_ActorCached->ActionMgr->CurrentActionType();
  return ActorDefine::IsPassiveState(type) || ActorDefine::IsAttackState(type);
}

void AIMove::Steer(Fp2 direction) const {
  if (m_ActorCached->Input) m_ActorCached->Input->ForceSetMoveDir(direction);
}

void AIMove::WalkTowards(Fp delta) const { Steer({MathFp::sign(delta), 0}); }

bool AIMove::FlyTowards(Fp2 place) const {
  const Fp2 way = place - m_ActorCached->PositionFp();
  // The larger component counts, so the area of arrival is a square: 0.4 off both ways is there.
  // Returning here also keeps a way of zero length from being normalized.
  if (MathFp::maxabscomponent(way) <= Fp::Point5) return false;
  Steer(MathFp::normalize(way));
  return true;
}

void AIMove::SetMoveAction(const std::string& action) const {
  if (!action.empty()) m_ActorCached->ActionMgr->DefaultRunAction = action;
}

void AIMove::ClearInput() const {
  if (m_ActorCached && m_ActorCached->Input) m_ActorCached->Input->Clear();
}

void AIMove::ClearMonsterInput() const {
  // Any other kind of input is left as it is.
  if (m_ActorCached && Cast<MonsterInput>(m_ActorCached->Input)) m_ActorCached->Input->Clear();
}

void AIMove::StandStill() const {
  // Sets the direction to zero and, unlike the two above, leaves the rest of the input alone.
  if (m_ActorCached) Steer({});
}

Fp AIMove::WithinReach(Fp x, AICheckOnCurrentPlatform limit) const {
  if (limit == AICheckOnCurrentPlatform::Dont) return x;
  return BattleBase::Cur->BattleLevelMoveChecker->QueryOneSideMove(m_ActorCached->PositionFp(),
                                                                   m_ActorCached->SceneCollideSize.x, x);
}

bool AIMoveToTarget::BeginWithTarget() {
  if (!Begin() || !m_ActorCached->TargetMgr) return false;
  m_TargetCached = m_ActorCached->TargetMgr->GetDefaultTarget();
  // IsBusy reads the cached actor, so it has to come after Begin.
  if (!m_TargetCached || IsBusy()) return false;
  targetId = m_TargetCached->UniqueId;
  return true;
}

bool AIMoveToTarget::IsTargetGone() const {
  // The same object with another id is a different target: if 7 was noted and it now says 12, the
  // old one is gone.
  return !m_TargetCached || m_TargetCached->UniqueId != targetId || m_TargetCached->ActiveState != ActorActivity::Active;
}

// ---- To the target

void MoveToTargetSimple::OnExecute() {
  FSP_TRACK(517);
  // The first update takes the direction anew. A 1 left from the last run would make a way to the
  // left look as if the actor had run past.
  m_MoveDirCached = 0;
  if (!BeginWithTarget()) return EndAction(false);
  m_TargetOffset = randTargetOffset();
}

Fp MoveToTargetSimple::randTargetOffset() {
  const ValueRange& distance = Distance2.Get();
  Fp offset = AIUtils::RandomRange(distance.Min, distance.Max);
  // Puts the place on the actor's side: from 0 to a target at 10, a draw of 4 becomes -4 and leads
  // to 6. Moving back turns it round, to 14.
  if (m_TargetCached->PositionFp().x > m_ActorCached->PositionFp().x) offset = -offset;
  return AIUtils::Probability(MoveBackProb.Get()) ? -offset : offset;
}

Fp MoveToTargetSimple::getCurMoveDestX() const {
  // Read from the target at each call, so the goal follows it while the offset stays.
  const Fp x = AIUtils::ClampXInsideMoveBounds(m_ActorCached, m_TargetCached->PositionFp().x + m_TargetOffset);
  return WithinReach(x, LimitToCurPlatform.Get());
}

// Also when it has run past.
bool MoveToTargetSimple::HasArrived(Fp delta) const {
  // The product is negative once the goal lies behind: walking right (1) with a delta of -0.8
  // gives -0.8. While no direction is set it is 0 and decides nothing.
  if (MathFp::abs(delta) <= ArriveDistance || delta * Fp(m_MoveDirCached) < Fp::Zero) return true;
  const Fp enough = StopDistToTarget.Get();
  return enough > Fp::Zero && MathFp::maxabscomponent(m_TargetCached->PositionFp() - m_ActorCached->PositionFp()) < enough;
}

void MoveToTargetSimple::OnUpdate() {
  FSP_TRACK(518);
  if (!m_ActorCached || IsTargetGone() || elapsedTime >= TimeOut.Get()) return EndAction(false);
  const Fp interval = CheckInterval.Get();
  // Chance is asked once per interval and not at each update, or even a small StopProb would soon
  // end the walk. With an interval of 2 the first draw comes after 2 seconds.
  if (interval > Fp::Zero && elapsedTime >= m_LastCheckTime + interval) {
    m_LastCheckTime = elapsedTime;
    if (AIUtils::Probability(StopProb.Get())) return EndAction(false);
  }
  Fp delta = getCurMoveDestX() - m_ActorCached->PositionFp().x;
  if (m_MoveDirCached == 0) m_MoveDirCached = delta > Fp::Zero ? 1 : delta < Fp::Zero ? -1 : 0;
  if (HasArrived(delta)) {
    switch (StopType.Get()) {
      case MoveRandomStopType::Stop: return EndAction();
      // Returns without ending the task, so from here on it ends by TimeOut or a lost target,
      // which is a failure.
      case MoveRandomStopType::WaitTimeout: return ClearInput();
      case MoveRandomStopType::MoveAndWaitTimeout:
        m_TargetOffset = randTargetOffset();
        // Needed again for the new offset, or this update would still walk to the old place.
        delta = getCurMoveDestX() - m_ActorCached->PositionFp().x;
        break;
    }
  }
  WalkTowards(delta);
}

void MoveToTargetSimple::OnStop() {
  ClearInput();
  // Left at 8, it would hold back the first draw of the next run until 8 seconds plus the
  // interval.
  m_LastCheckTime = {};
}

// ---- By chance

void MoveRandom::OnExecute() {
  FSP_TRACK(519);
  if (!Begin() || AIUtils::Probability(StopProb.Get())) return EndAction(false);
  m_TargetPosX = randTargetPosX();
}

Fp MoveRandom::randTargetPosX() {
  const ValueRange& distance = Distance2.Get();
  // Counted from where the actor is now: at 4, a draw of 2 leads to 6 or 2 before the limits. A
  // draw up to 0.5 is within ArriveDistance from the start.
  Fp way = AIUtils::RandomRange(distance.Min, distance.Max);
  if (AIUtils::Probability(Fp::Point5)) way = -way;
  return WithinReach(AIUtils::ClampXInsideMoveBounds(m_ActorCached, m_ActorCached->PositionFp().x + way),
                     LimitToCurPlatform.Get());
}

void MoveRandom::OnUpdate() {
  FSP_TRACK(520);
  if (!m_ActorCached || elapsedTime >= TimeOut.Get()) return EndAction(false);
  if (MathFp::abs(m_TargetPosX - m_ActorCached->PositionFp().x) <= ArriveDistance) {
    switch (StopType.Get()) {
      case MoveRandomStopType::Stop: return EndAction();
      case MoveRandomStopType::WaitTimeout: return ClearInput();
      case MoveRandomStopType::MoveAndWaitTimeout: m_TargetPosX = randTargetPosX(); break;
    }
  }
  // Worked out afresh, as the goal may just have changed.
  WalkTowards(m_TargetPosX - m_ActorCached->PositionFp().x);
}

void MoveRandomOnCurPlatform::OnExecute() {
  FSP_TRACK(521);
  if (!Begin()) return EndAction(false);
  // Kept over later runs until the task is detached, so that RadiusFromBorn is always counted from
  // the same place.
  if (!m_hasStartingPos) m_StartingPos = m_ActorCached->PositionFp();
  m_hasStartingPos = true;
  m_LastCheckTime = {};
  m_TargetPosX = randTargetPosX();
}

Fp MoveRandomOnCurPlatform::randTargetPosX() {
  const Fp way = AIUtils::Probability(Fp::Point5) ? -Radius.Get() : Radius.Get();
  Fp x = m_ActorCached->PositionFp().x + way;
  // The order decides which limit wins: the range around the start yields to the battle's bounds,
  // and those to XMin and XMax, with XMin last. With a start at 0, a RadiusFromBorn of 8 and a
  // Radius of 5, an actor at 6 going right gets 8 and not 11.
  x = MathFp::min(x, m_StartingPos.x + RadiusFromBorn.Get());
  x = MathFp::max(x, m_StartingPos.x - RadiusFromBorn.Get());
  x = AIUtils::ClampXInsideMoveBounds(m_ActorCached, x);
  x = MathFp::max(MathFp::min(x, XMax.Get()), XMin.Get());
  return WithinReach(x, LimitToCurPlatform.Get());
}

bool MoveRandomOnCurPlatform::SeesEnemy() {
  const Fp interval = ScanInterval.Get();
  // An interval of 0 turns scanning off; otherwise the first scan comes after one full interval.
  if (interval <= Fp::Zero || elapsedTime < m_LastCheckTime + interval) return false;
  m_LastCheckTime = elapsedTime;
  // The parameters are a member used for each scan, so they are emptied before the filter is set.
  m_scanParamEx.SetZero();
  m_scanParamEx.CollisionCheck = ScanCollision.Get();
  return static_cast<bool>(
      m_ActorCached->TargetMgr->ScanTarget(ScanRange.Get(), true, ActorTargetSort::Default, &m_scanParamEx));
}

void MoveRandomOnCurPlatform::OnUpdate() {
  FSP_TRACK(522);
  if (!m_ActorCached || elapsedTime >= TimeOut.Get()) return EndAction(false);
  const Fp delta = m_TargetPosX - m_ActorCached->PositionFp().x;
  // Half the body's width is added: a width of 1 gives 0.25 + 0.5 = 0.75.
  if (MathFp::abs(delta) <= ArriveDistance + m_ActorCached->SceneCollideSize.x * Fp::Point5) {
    switch (StopType.Get()) {
      case MoveRandomStopType::Stop: return EndAction();
      case MoveRandomStopType::WaitTimeout: return ClearInput();
      case MoveRandomStopType::MoveAndWaitTimeout: m_TargetPosX = randTargetPosX(); break;  // it turns at the next update
    }
  }
  // Seeing an enemy counts as success, just as arriving does.
  if (SeesEnemy()) return EndAction();
  WalkTowards(delta);
}

// ---- To a point

void MoveDeltaXSimple::OnExecute() {
  FSP_TRACK(523);
  if (!Begin() || AIUtils::Probability(StopProb.Get())) return EndAction(false);
  // With DirFp at -1, a DeltaX of 3 that isn't global leads 3 to the left.
  const Fp way = IsGlobalDelta.Get() ? DeltaX.Get() : DeltaX.Get() * m_ActorCached->DirFp();
  m_TargetPosX = m_ActorCached->PositionFp().x + way;
}

void MoveDeltaXSimple::OnUpdate() {
  FSP_TRACK(524);
  if (!m_ActorCached || elapsedTime >= TimeOut.Get()) return EndAction(false);
  // The sign is taken anew each time, so an actor that has run past by more than ArriveDistance
  // turns back.
  const Fp delta = m_TargetPosX - m_ActorCached->PositionFp().x;
  if (MathFp::abs(delta) <= ArriveDistance) return EndAction();
  WalkTowards(delta);
}

void MoveToPointSimple::OnExecute() {
  FSP_TRACK(525);
  if (!Begin()) return EndAction(false);
  m_StartPosX = m_ActorCached->PositionFp().x;
  m_TargetPosX = AIUtils::ClampXInsideMoveBounds(m_ActorCached, DestX.Get());
}

void MoveToPointSimple::OnUpdate() {
  FSP_TRACK(526);
  const Fp most = TimeOut.Get();
  if (!m_ActorCached || (most > Fp::Zero && elapsedTime >= most)) return EndAction(false);
  const Fp delta = m_TargetPosX - m_ActorCached->PositionFp().x;
  // Without force it is enough to reach or pass the goal. From 0 to 10, at 9 the product is 1 * 10
  // and it walks on; at 10.2 it is -0.2 * 10, and it is there. If it starts on the goal the
  // product is 0, and it ends at once.
  const bool isThere =
      ForceArriveAtPoint.Get() ? MathFp::abs(delta) <= ArriveDistance : delta * (m_TargetPosX - m_StartPosX) <= Fp::Zero;
  if (isThere) return EndAction();
  WalkTowards(delta);
}

}  // namespace zarn::GamePlay::AINodes
