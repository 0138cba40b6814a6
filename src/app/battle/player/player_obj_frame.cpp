#include "app/battle/not_built.h"
#include "app/battle/player/player_obj.h"

namespace zarn {

void PlayerObj::UpdateLogic(DeltaTimeAndScale) { NOT_BUILT("PlayerObj.UpdateLogic"); }
void PlayerObj::UpdateVisual(DeltaTimeAndScale) { NOT_BUILT("PlayerObj.UpdateVisual"); }
void PlayerObj::OnActionExit(Ptr<GameActionLogic>) { NOT_BUILT("PlayerObj.OnActionExit"); }
void PlayerObj::OnActionChanged(Ptr<GameActionLogic>, Ptr<GameActionLogic>) {
  NOT_BUILT("PlayerObj.OnActionChanged");
}
Ptr<PlayerUIInfoBoard> PlayerObj::RecheckInfoBoard(bool) {
  NOT_BUILT("PlayerObj.RecheckInfoBoard");
  return {};
}
void PlayerObj::BuffChangedPostRefresh() { NOT_BUILT("PlayerObj.BuffChangedPostRefresh"); }
void PlayerObj::SetVisibleGrass(bool) { NOT_BUILT("PlayerObj.SetVisibleGrass"); }
void PlayerObj::SetVisibleHide(bool) { NOT_BUILT("PlayerObj.SetVisibleHide"); }
bool PlayerObj::SetRenderActive(bool) {
  NOT_BUILT("PlayerObj.SetRenderActive");
  return false;
}
void PlayerObj::UpdatePickBox() { NOT_BUILT("PlayerObj.UpdatePickBox"); }

}  // namespace zarn
