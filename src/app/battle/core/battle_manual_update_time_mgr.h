/*
 * Declares the interface for things that move on the battle's clock and the manager that drives
 * them. An item registers itself or is registered, then gets its updates until it is taken out.
 */
#pragma once

#include "app/battle/values.h"
#include "engine/core/list.h"
#include "fixed/delta_time_and_scale.h"

namespace zarn {

// A part of a stage that moves on the battle's clock.
class IUpdateByBattleTime {
 public:
  virtual ~IUpdateByBattleTime() = default;
  // ManualUpdate asks for this anew in each pass, so an item may change its category between
  // passes.
  PROPERTY virtual ManualUpdateCategory Category() const = 0;
  virtual void ManualUpdate(DeltaTimeAndScale time) = 0;
  virtual void RenderUpdate(float deltaTime) = 0;
};

class BattleManualUpdateTimeMgr : public Object {
 public:
  List<Ptr<IUpdateByBattleTime>> Items;

  void Register(Ptr<IUpdateByBattleTime> item);
  void UnRegister(Ptr<IUpdateByBattleTime> item);
  void RemoveAll();
  void ManualUpdate(DeltaTimeAndScale time, ManualUpdateCategory cate);
  void RenderUpdate(float deltaTime);
};

}  // namespace zarn
