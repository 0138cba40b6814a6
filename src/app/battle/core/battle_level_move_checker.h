#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"

namespace zarn {

// How far actors can walk along the ground of the stage. What it has found out it keeps.
class BattleLevelMoveChecker : public Object {
 public:
  class MovablePlatform : public Object {
   public:
    RectFp Rect;
    bool LeftOpen = false, RightOpen = false;  // it may yet grow to that side

    std::string ToString() const;
  };

  Fp YStep = Fp::Point5;
  Ptr<BattleBase> Owner;
  List<Ref<MovablePlatform>> m_Platforms;

  explicit BattleLevelMoveChecker(Ptr<BattleBase> owner) : Owner(owner) {}
  void AddClosedRange(RectFp rect);
  // How near an actor of that width comes to the wanted x; 0 when there is no ground below it.
  Fp QueryOneSideMove(Fp2 startPos, Fp colliderWidth, Fp destX);
  void Clear();
  void Release();
  void DebugDump(std::string&) {}

 private:
  Ref<MovablePlatform> findMoveRangeByPos(Fp2 point) const;
  Ref<MovablePlatform> addNewRangeByStartGroundPos(Fp2 ground);
  void tryExpandMovePlatformRight(MovablePlatform& platform, Fp destX);
  void tryExpandMovePlatformLeft(MovablePlatform& platform, Fp destX);
};

}  // namespace zarn
