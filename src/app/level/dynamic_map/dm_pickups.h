#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "app/level/dynamic_map/package_items.h"
#include "engine/scene/game_object.h"

namespace zarn {

class TriggerRegion;

// Something that happens where the player comes.
class DMEnterZone : public Component {
 public:
  Ptr<TriggerRegion> TrigRegion;

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 protected:
  virtual void OnEntered() = 0;
  void SetZoneActive(bool active);

 private:
  void onTriggerChange(bool entered);
};

// Fills an item up to its limit.
class DMEnterAddItem : public DMEnterZone {
 public:
  std::string DMItemId;
  int32_t AddNum = 1, MaxItemNumLimit = 1;
  bool AutoSave = false;

  void OnLoadDone();  // gone where there is enough already

 private:
  void OnEntered() override;
};

// The player comes back here.
class DMEnterSetTempRebornPoint : public DMEnterZone {
 public:
  bool AutoClose = true;

 private:
  void OnEntered() override;
};

// Switches objects, or plays their triggers again, as the player has some items or hasn't.
class DMEnableOrPlayByItem : public Component {
 public:
  enum class ControlMethod : int32_t { None = 0, Enable = 1, Disable = 2, Play = 3 };
  struct ControlTarget {
    Ptr<GameObject> Target;
    ControlMethod HasItemMethod = ControlMethod::None, NoItemMethod = ControlMethod::None;
  };

  ConditionCombine ConditionCombineType = ConditionCombine::AllTrue;
  List<CheckItem> ItemReqs;
  List<ControlTarget> Targets;

  void NotifyPackageItemChange(const std::string& itemId, int32_t oldCount, int32_t newCount);

  HIDDEN void OnEnable() override;
  HIDDEN void Start() override { checkOnceTryChangeState(); }
  HIDDEN void OnDisable() override;

 private:
  void checkOnceTryChangeState();
};

}  // namespace zarn
