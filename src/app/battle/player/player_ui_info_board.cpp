#include "app/battle/not_built.h"
#include "app/battle/player/player_ui_info_board.h"

namespace zarn {

void PlayerUIInfoBoard::Awake() { NOT_BUILT("PlayerUIInfoBoard.Awake"); }
void PlayerUIInfoBoard::SetPlayer(Ptr<PlayerObj>) { NOT_BUILT("PlayerUIInfoBoard.SetPlayer"); }
void PlayerUIInfoBoard::Reset() { NOT_BUILT("PlayerUIInfoBoard.Reset"); }
void PlayerUIInfoBoard::TotalRefresh() { NOT_BUILT("PlayerUIInfoBoard.TotalRefresh"); }
void PlayerUIInfoBoard::RefreshBattleInfo(float) { NOT_BUILT("PlayerUIInfoBoard.RefreshBattleInfo"); }
void PlayerUIInfoBoard::NotifyPvpChat(const std::string&, float) { NOT_BUILT("PlayerUIInfoBoard.NotifyPvpChat"); }
void PlayerUIInfoBoard::NotifyWaitChat(bool, int32_t) { NOT_BUILT("PlayerUIInfoBoard.NotifyWaitChat"); }
void PlayerUIInfoBoard::SetDialogBoxPosition(bool) { NOT_BUILT("PlayerUIInfoBoard.SetDialogBoxPosition"); }
void PlayerUIInfoBoard::ClearTeamInfo() { NOT_BUILT("PlayerUIInfoBoard.ClearTeamInfo"); }
void PlayerUIInfoBoard::ActiveTeamInfo(const std::string&) { NOT_BUILT("PlayerUIInfoBoard.ActiveTeamInfo"); }
void PlayerUIInfoBoard::SetTeamInfoState(bool) { NOT_BUILT("PlayerUIInfoBoard.SetTeamInfoState"); }
void PlayerUIInfoBoard::SetTeamModeInfo(int32_t, int32_t, int32_t) { NOT_BUILT("PlayerUIInfoBoard.SetTeamModeInfo"); }
void PlayerUIInfoBoard::SetPingInfo(int32_t) { NOT_BUILT("PlayerUIInfoBoard.SetPingInfo"); }
void PlayerUIInfoBoard::SetPrepareMark(int32_t) { NOT_BUILT("PlayerUIInfoBoard.SetPrepareMark"); }
void PlayerUIInfoBoard::NotifyPlayerDie() { NOT_BUILT("PlayerUIInfoBoard.NotifyPlayerDie"); }
Ptr<PlayerUIInstructionMatch> PlayerUIInfoBoard::CreateInstrcutionMatchUI() {
  NOT_BUILT("PlayerUIInfoBoard.CreateInstrcutionMatchUI");
  return {};
}

}  // namespace zarn
