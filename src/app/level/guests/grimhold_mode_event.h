#pragma once

#include <string>

#include "engine/core/event.h"

namespace zarn::GamePlay::BattleGrimhold {

// The scripts tell here when the player has more or less of an item.
struct BattleGrimholdModeEvent {
  static inline Event<const std::string&, int32_t, int32_t> OnGrimholdPackageItemChange;  // item, old and new count

  static void GrimholdPackageItemChange(const std::string& itemId, int32_t oldCount, int32_t newCount) {
    OnGrimholdPackageItemChange.Raise(itemId, oldCount, newCount);
  }
};

}  // namespace zarn::GamePlay::BattleGrimhold
