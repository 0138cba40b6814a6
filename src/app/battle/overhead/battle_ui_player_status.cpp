#include "app/battle/overhead/battle_ui_player_status.h"

namespace zarn {

void BattleUIPlayerStatus::ShowPlayer(Ptr<PlayerObj>) {}
void BattleUIPlayerStatus::SetPvpHpBarMode(int32_t) {}
void BattleUIPlayerStatus::SetOBMode(bool) {}
void BattleUIPlayerStatus::SetTempHpFillRateForShow(float) {}
void BattleUIPlayerStatus::RefreshColor() {}
void BattleUIPlayerStatus::SetShowReborn(bool isShown) { m_ShowReborn = isShown; }

}  // namespace zarn
