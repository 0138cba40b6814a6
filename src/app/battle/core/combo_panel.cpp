#include "app/battle/core/combo_panel.h"

#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_combo.h"
#include "app/battle/player/player_obj.h"

namespace zarn {

void BattleUIComboPanel::Update() {
  if (!BattleBase::Cur) return;
  if (!m_playerObjCache && AutoDetectSourcePlayer) m_playerObjCache = BattleBase::Cur->PlayerSelf;
  if (!m_playerObjCache) return;
  if (const auto& combo = m_playerObjCache->Combo) Show(TextCombo.Get(), m_lastCombo, combo->ComboNum);
  if (const auto& kills = m_playerObjCache->ComboKill) Show(TextComboKill.Get(), m_lastComboKill, kills->ComboKillNum);
}

void BattleUIComboPanel::Show(Text* text, int32_t& last, int32_t count) {
  if (text == nullptr || last == count) return;
  last = count;
  text->SetText(std::to_string(count));
}

}  // namespace zarn
