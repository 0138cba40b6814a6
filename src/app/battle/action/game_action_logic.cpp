#include "app/battle/action/game_action_logic.h"

#include "app/battle/not_built.h"

namespace zarn {

Ptr<ActionTimeScaleRange> GameActionLogic::GetTimeScaleByTime(Fp) const {
  NOT_BUILT("GameActionLogic.GetTimeScaleByTime");
  return {};
}
void GameActionLogic::RebuildCacheConfigAtLoading(bool) {
  ThrowNotBuilt("GameActionLogic.RebuildCacheConfigAtLoading");
}
std::string GameActionLogic::ToString() const {
  NOT_BUILT("GameActionLogic.ToString");
  return {};
}

}  // namespace zarn
