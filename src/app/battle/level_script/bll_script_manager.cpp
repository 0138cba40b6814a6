#include "app/battle/level_script/bll_script_manager.h"

namespace zarn {

void BLLScriptManager::CallWithPlayer(const std::string&, Ptr<PlayerObj>, Ptr<GameObject>, const std::string&) {}

}  // namespace zarn
