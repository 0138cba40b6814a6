#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/scene/component.h"

namespace zarn {

class BLLInstructionComp;
class TriggerRegion;

// A door has a list of the level's script for when it opens, and one for when it closes.
class DMDoor : public Component {
 public:
  Ptr<BLLInstructionComp> PassBLL, BlockBLL;

 protected:
  void changeState(bool open);
  virtual void OnClosed() {}
};

// Is open while the player has an item.
class DMDataDoor : public DMDoor {
 public:
  std::string DMItemId;
  bool AutoCreateFixedMonsterAtDoor = false;  // each time it closes
  UNSAVED Ptr<PlayerObj> m_monster;           // the last one

  void OnLoadDone();
  void NotifyPackageItemChange(const std::string& itemId, int32_t oldCount, int32_t newCount);

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  void OnClosed() override;

  int32_t m_monsterId = 0;  // its object may have become somebody else
};

// Closes when somebody comes near who hasn't the item.
class DMRegionLockDoor : public DMDoor {
 public:
  std::string DMPlayerId;  // the item
  Ptr<TriggerRegion> TrigRegion;

  void OnLoadDone() { changeState(true); }
  void NotifyPackageItemChange(const std::string& itemId, int32_t oldCount, int32_t newCount);

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  void onTriggerChange(bool entered);
};

}  // namespace zarn
