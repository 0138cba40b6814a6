#pragma once

#include <string>

#include "app/ai/move_tasks.h"

namespace zarn::GamePlay {

// From where the way to a place beside the target is counted.
enum class AIMoveOffsetRef : int32_t {
  DeltaX = 0,      // on the actor's side
  TargetFace = 1,  // where the target looks
};

namespace AINodes {

// To a place beside the target, wherever that goes.
class MoveFlyingToTarget : public AIMoveToTarget {
 public:
  static constexpr Fp ArriveDistance = Fp::Point5;

  BBParameter<ValueRange> DistanceX{{3, 5}}, DistanceY{{1, 3}};
  BBParameter<Fp> GroundHeightLimit{Fp::FastAdd(3, Fp::Point5)};
  BBParameter<std::string> MoveAction;  // plays while it moves; empty: its usual one
  BBParameter<AIMoveOffsetRef> OffsetRef;
  BBParameter<Fp> MoveBackProb, StopProb, TimeOut{10};
  UNSAVED Fp2 m_TargetOffset;

 protected:
  void OnExecute() override;
  void OnUpdate() override;
  void OnStop() override { ClearMonsterInput(); }
};

class MoveFlyingRandom : public AIMove {
 public:
  static constexpr Fp ArriveDistance = Fp::Point5;

  BBParameter<ValueRange> DistanceX{{0, 2}}, DistanceY{{0, Fp::Point5}};
  BBParameter<Fp> GroundHeightLimit{Fp::FastAdd(3, Fp::Point5)}, StopProb;
  BBParameter<std::string> MoveAction;
  UNSAVED Fp2 m_TargetPos;

 protected:
  void OnExecute() override;
  void OnUpdate() override;
  void OnStop() override { ClearInput(); }

 private:
  Fp patience;  // seconds, until something seems to be in the way
};

class MoveFlyingDirect : public AIMove {
 public:
  static constexpr Fp ArriveDistance = Fp::Point5;

  BBParameter<Fp2> Delta{{3, 0}};
  BBParameter<bool> IsGlobalDelta{true};  // otherwise it is ahead of the actor
  BBParameter<std::string> MoveAction;
  BBParameter<Fp> StopProb, TimeOut{10};
  UNSAVED Fp2 m_TargetPos;

 protected:
  void OnExecute() override;
  void OnUpdate() override;
  void OnStop() override { ClearMonsterInput(); }
};

}  // namespace AINodes
}  // namespace zarn::GamePlay
