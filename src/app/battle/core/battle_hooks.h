#pragma once

#include <functional>

#include "app/battle/fwd.h"
#include "engine/core/marks.h"
#include "engine/core/pointers.h"
#include "math/support/online_hooks.h"

namespace zarn {

// What the battle needs of the room `level`, which stands above it and fills these when the program starts. Call them
// by `Ask`: unfilled, they answer with nothing.
struct HIDDEN BattleHooks {
  std::function<Own<MapMgr>(Ptr<BattleBase> battle)> createDynamicMapMgr;  // for stages that are loaded piece by piece
};
inline BattleHooks battleHooks;

}  // namespace zarn
