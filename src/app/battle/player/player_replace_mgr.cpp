#include "app/battle/player/player_replace_mgr.h"

#include "app/battle/not_built.h"

namespace zarn {

void PlayerReplaceMgr::Clear() { NOT_BUILT("PlayerReplaceMgr.Clear"); }

}  // namespace zarn
