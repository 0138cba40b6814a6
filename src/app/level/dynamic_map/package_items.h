#pragma once

#include <string>

#include "engine/core/list.h"

namespace zarn {

enum class ConditionCombine : int32_t { AllTrue = 0, AnyTrue = 1 };

// Whether the player must have an item, or must not.
struct CheckItem {
  std::string ItemId;
  bool Have = false;
};

// The player's package belongs to the scripts: these ask them.
struct HIDDEN PackageItems {
  static int32_t CountOf(const std::string& itemId);
  static bool Hold(const List<CheckItem>& items, ConditionCombine combine);  // asks for each of them
};

}  // namespace zarn
