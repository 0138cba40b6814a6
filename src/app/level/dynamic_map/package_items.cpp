/*
 * Answers questions about the player's package by calling the battle scripts anew each time;
 * nothing is cached.
 */
#include "app/level/dynamic_map/package_items.h"

#include "app/battle/level_script/bll_instruction.h"
#include "app/battle/level_script/bll_script_manager.h"

namespace zarn {

int32_t PackageItems::CountOf(const std::string& itemId) {
  const Json item = Json::Object({{"id", itemId}});
  return WholeNumber(BLLScriptManager::Call(nullptr, "BattleMorveGetPackageItemNum", item.Write()));
}

bool PackageItems::Hold(const List<CheckItem>& items, ConditionCombine combine) {
  int32_t met = 0;
  // Having A and B when A is wanted and B isn't meets 1 of 2: AnyTrue holds, AllTrue doesn't.
  for (const CheckItem& item : items) met += (CountOf(item.ItemId) >= 1) == item.Have ? 1 : 0;
  switch (combine) {
    case ConditionCombine::AllTrue: return met == items.Count();
    case ConditionCombine::AnyTrue: return met > 0;
    default: return false;
  }
}

}  // namespace zarn
