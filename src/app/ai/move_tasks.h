#pragma once

#include <string>

#include "app/ai/ai_task.h"
#include "app/battle/player/target_scan.h"
#include "app/battle/values.h"

// These only point the actor's input somewhere; its actions do the walking and flying.

namespace zarn::GamePlay::AINodes {

enum class MoveRandomStopType : int32_t {
  Stop = 0,                // there it has succeeded
  WaitTimeout = 1,         // stands there until its time is over
  MoveAndWaitTimeout = 2,  // goes on to another place until its time is over
};

enum class AICheckOnCurrentPlatform : int32_t {
  Dont = 0,
  Check = 1,  // goes only as far as the ground below it reaches
};

class AIMove : public AIAction {
 public:
  UNSAVED Ptr<PlayerObj> m_ActorCached;

 protected:
  bool Begin();  // false when the actor is gone
  bool IsBusy() const;  // it attacks, or is thrown about
  void Steer(Fp2 direction) const;
  void WalkTowards(Fp delta) const;
  bool FlyTowards(Fp2 place) const;  // false when it is there
  void ClearInput() const;
  void ClearMonsterInput() const;
  void StandStill() const;
  void SetMoveAction(const std::string& action) const;  // empty: leaves it
  Fp WithinReach(Fp x, AICheckOnCurrentPlatform limit) const;  // of the bounds, and of the ground if it matters
};

// One that goes where the target is.
class AIMoveToTarget : public AIMove {
 public:
  UNSAVED Ptr<ActorBase> m_TargetCached;

 protected:
  bool BeginWithTarget();  // false when there is none, or the actor is busy
  bool IsTargetGone() const;

 private:
  int32_t targetId = 0;  // bodies are used again
};

// ---- On the ground

// To a place beside the target.
class MoveToTargetSimple : public AIMoveToTarget {
 public:
  static constexpr Fp ArriveDistance = Fp::Point5;

  BBParameter<ValueRange> Distance2{{3, 5}};
  BBParameter<Fp> TimeOut{10};
  BBParameter<Fp> CheckInterval;  // 0: it never gives up by chance
  BBParameter<Fp> StopProb, MoveBackProb;
  BBParameter<AICheckOnCurrentPlatform> LimitToCurPlatform{AICheckOnCurrentPlatform::Check};
  BBParameter<MoveRandomStopType> StopType;
  BBParameter<Fp> StopDistToTarget;  // so close is close enough
  UNSAVED Fp m_TargetOffset, m_LastCheckTime;
  UNSAVED int32_t m_MoveDirCached = 0;

  Fp randTargetOffset();
  Fp getCurMoveDestX() const;

 protected:
  void OnExecute() override;
  void OnUpdate() override;
  void OnStop() override;

 private:
  bool HasArrived(Fp delta) const;
};

// To a place nearby.
class MoveRandom : public AIMove {
 public:
  static constexpr Fp ArriveDistance = Fp::Point5;

  BBParameter<ValueRange> Distance2{{0, 2}};
  BBParameter<Fp> TimeOut{2}, StopProb;
  BBParameter<AICheckOnCurrentPlatform> LimitToCurPlatform{AICheckOnCurrentPlatform::Check};
  BBParameter<MoveRandomStopType> StopType;
  UNSAVED Fp m_TargetPosX;

  Fp randTargetPosX();

 protected:
  void OnExecute() override;
  void OnUpdate() override;
  void OnStop() override { ClearMonsterInput(); }
};

// To and fro, until an enemy comes close.
class MoveRandomOnCurPlatform : public AIMove {
 public:
  static constexpr Fp ArriveDistance = Fp::FastAdd(Fp::Point2, Fp::Point05);

  BBParameter<Fp> Radius{5}, RadiusFromBorn{999};
  BBParameter<Fp> XMin{-999}, XMax{999};
  BBParameter<Fp> TimeOut{2};
  BBParameter<AICheckOnCurrentPlatform> LimitToCurPlatform{AICheckOnCurrentPlatform::Check};
  BBParameter<Fp> ScanInterval{Fp::Point5};
  BBParameter<BattleTargetScanRange> ScanRange{{BattleTargetScanShape::Rect, 0, 0, 5, 3}};
  BBParameter<CollisionFilter> ScanCollision;
  BBParameter<MoveRandomStopType> StopType;
  UNSAVED Fp m_TargetPosX, m_LastCheckTime;
  UNSAVED bool m_hasStartingPos = false;
  UNSAVED Fp2 m_StartingPos;  // where its first walk began
  UNSAVED TargetScanParamRarelyUsed m_scanParamEx;

  Fp randTargetPosX();

 protected:
  void OnExecute() override;
  void OnUpdate() override;
  void OnStop() override { ClearMonsterInput(); }
  void OnDetached() override { m_hasStartingPos = false; }

 private:
  bool SeesEnemy();
};

class MoveDeltaXSimple : public AIMove {
 public:
  static constexpr Fp ArriveDistance = Fp::Point5;

  BBParameter<Fp> DeltaX;
  BBParameter<bool> IsGlobalDelta{true};  // otherwise it is ahead of the actor
  BBParameter<Fp> TimeOut{2}, StopProb;
  UNSAVED Fp m_TargetPosX;

 protected:
  void OnExecute() override;
  void OnUpdate() override;
  void OnStop() override { StandStill(); }
};

class MoveToPointSimple : public AIMove {
 public:
  static constexpr Fp ArriveDistance = Fp::Point5;

  BBParameter<Fp> DestX;
  BBParameter<Fp> TimeOut{2};             // 0: none
  BBParameter<bool> ForceArriveAtPoint;  // turns back when it has run past
  UNSAVED Fp m_TargetPosX, m_StartPosX;

 protected:
  void OnExecute() override;
  void OnUpdate() override;
  void OnStop() override { StandStill(); }
};

}  // namespace zarn::GamePlay::AINodes
