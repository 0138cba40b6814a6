#include "app/battle/not_built.h"
#include "app/battle/player/player_grab.h"

namespace zarn {

PlayerGrab::PlayerGrab(Ptr<PlayerObj> owner) : Owner(owner) {}
void PlayerGrab::TryGrabStart(Ptr<ActionGrabStart>) { NOT_BUILT("PlayerGrab.TryGrabStart"); }
void PlayerGrab::UpdateGrab(Ptr<ActionGrabTimeRange>, Ptr<GameActionLogic>, Fp, Fp, bool, bool) {
  NOT_BUILT("PlayerGrab.UpdateGrab");
}
void PlayerGrab::Clear() { NOT_BUILT("PlayerGrab.Clear"); }

Fp2 PlayerGrabUtil::CalcGrabTargetOffset(Ptr<PlayerObj>, Ptr<PlayerObj>, Ptr<ActionGrabControlFrame>) {
  NOT_BUILT("PlayerGrabUtil.CalcGrabTargetOffset");
  return {};
}
Fp2 PlayerGrabUtil::InverseCalcGrabOffset(Ptr<PlayerObj>, Ptr<PlayerObj>, ActionGrabXOffsetMode,
                                          ActionGrabYOffsetMode) {
  NOT_BUILT("PlayerGrabUtil.InverseCalcGrabOffset");
  return {};
}

}  // namespace zarn
