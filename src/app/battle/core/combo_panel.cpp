/*
 * Keeps two numbers on screen in step with a player's combo and kill combo. Start fills the
 * prompts once with localized texts; Update settles which player to read and passes each count to
 * Show, which rewrites a text only when its number has changed.
 */
#include "app/battle/core/combo_panel.h"

#include "app/battle/actor/actor_define.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_combo.h"
#include "app/battle/player/player_obj.h"
#include "app/ui/widgets/prompter.h"
#include "engine/core/number.h"
#include "framework/locale/localization_manager.h"

namespace zarn {
namespace {

using Localization::LocalizationManager;

void Prompt(const Ptr<Moxa::UI::Prompter>& prompter, const std::string& name, const std::string& desc) {
  if (prompter) prompter->InitText(name, desc);
}

}  // namespace

void BattleUIComboPanel::Start() {
  const Ref<LocalizationManager> texts = LocalizationManager::Instance();
  if (!texts) return;
  // Halves go to the even neighbour: 2.5 seconds are shown as 2, and 3.5 as 4.
  const int32_t seconds = RoundHalfEven(static_cast<float>(ActorDefine::ActorComboClearTime));
  Prompt(PromptCombo, texts->GetString("PromptCombo"), texts->GetStringFormat("PromptComboDesc", {seconds}));
  Prompt(PromptComboKill, texts->GetString("PromptComboKill"), texts->GetString("PromptComboKillDesc"));
}

void BattleUIComboPanel::Update() {
  if (!BattleBase::Cur) return;
  // A player given through SetPlayer is kept, as the battle's own is taken only while none is
  // cached.
  if (!m_playerObjCache && AutoDetectSourcePlayer) m_playerObjCache = BattleBase::Cur->PlayerSelf;
  if (!m_playerObjCache) return;
  if (const auto& combo = m_playerObjCache->Combo) Show(TextCombo.Get(), m_lastCombo, combo->ComboNum);
  if (const auto& kills = m_playerObjCache->ComboKill) Show(TextComboKill.Get(), m_lastComboKill, kills->ComboKillNum);
}

void BattleUIComboPanel::Show(Text* text, int32_t& last, int32_t count) {
  // The last counts begin at -1, so a first count of 0 is written too.
  if (text == nullptr || last == count) return;
  last = count;
  text->SetText(std::to_string(count));
}

}  // namespace zarn
