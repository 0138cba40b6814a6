/*
 * Keeps an SP gauge in step with the skill found in the Skill1 chain and plays effects as SP rises
 * and falls. ShowPlayer picks the skill and seeds the cached amounts; after that RefreshFrame
 * looks for a changed skill and hands over to RefreshSp, which compares SP with the cache. A
 * change goes through CrossLimit, which swaps looks, then ShowChange if a new effect is due, then
 * FillBars. OnEnable and OnDisable work as a pair around the width of the effect root.
 */
#include "app/hud/status/battle_ui_player_status_v2_touch.h"

#include <algorithm>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/ui/binding/optional_parts.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "framework/time/clocks.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using Moxa::GameTime;

constexpr int32_t limitedSpSlot = 3;

// An effect that depends on whether there is enough SP changes its look.
void Exchange(const Ptr<Moxa::VFX::VFXEffectPlayer>& from, const Ptr<Moxa::VFX::VFXEffectPlayer>& to) {
  // Only an effect that is on screen is handed over; otherwise both stay as they are.
  if (!from || !from->gameObject().activeSelf()) return;
  Parts::Show(from, false);
  Parts::Show(to, true);
}

}  // namespace

void BattleUIPlayerStatusV2Touch::Awake() {
  BattleUIPlayerStatusV2::Awake();
  if (!SpBar) return;
  m_spBarLeftOffset = SpBar->rectTransform().offsetMin().x;
  m_spBarRightOffset = SpBar->rectTransform().offsetMax().x;
}

void BattleUIPlayerStatusV2Touch::OnEnable() {
  m_spEffectWidthCached = Parts::WidthOf(SpEffectRoot);
  HideEffects();
  Parts::Show(SpRoot, static_cast<bool>(m_spSkill));
  m_prevSpChangeTime = 0;
}

// FillBars narrows the root, so the full width is put back here; without that the next OnEnable
// would measure the narrowed one as full.
void BattleUIPlayerStatusV2Touch::OnDisable() { Parts::SetWidth(SpEffectRoot, m_spEffectWidthCached); }

void BattleUIPlayerStatusV2Touch::ShowPlayer(Ptr<PlayerObj> player) {
  BattleUIPlayerStatusV2::ShowPlayer(player);
  if (Attr() == nullptr) return;
  InitSp(FindSpSkill());
  m_spInited = true;
}

Ref<PlayerSkill> BattleUIPlayerStatusV2Touch::FindSpSkill() const {
  const auto& skills = m_playerSelfCached->SkillMgr;
  const Ptr<PlayerSkillChain> chain = skills ? (*skills)[static_cast<int32_t>(PlayerSkillGroup::Skill1)] : nullptr;
  if (!chain) return {};
  const auto found = std::ranges::find_if(chain->SkillList, [](const Ref<PlayerSkill>& skill) {
    return skill->SkillActivate && skill->Input == InputCmd::Skill && skill->SkillActivate->UiSkip() >= 1;
  });
  return found != chain->SkillList.end() ? *found : nullptr;
}

void BattleUIPlayerStatusV2Touch::RefreshFrame() {
  BattleUIPlayerStatusV2::RefreshFrame();
  if (const Ref<PlayerSkill> skill = FindSpSkill(); skill != m_spSkill) {
    // m_spInited keeps this silent for a skill the hero already had when ShowPlayer ran. It plays
    // on going from no skill to one, not when one replaces another.
    if (!m_spSkill && m_spInited) Parts::Restart(spEffectGet);
    InitSp(skill);
  }
  if (m_spSkill) RefreshSp();
}

void BattleUIPlayerStatusV2Touch::InitSp(const Ref<PlayerSkill>& skill) {
  m_spSkill = skill;
  Parts::Show(SpRoot, static_cast<bool>(skill));
  if (!skill) return;
  m_spCached = PvpDefine::GetFloatSafe(Attr()->GetMP(limitedSpSlot));
  m_maxSpCached = PvpDefine::GetFloatSafe(Attr()->GetMPMax(limitedSpSlot));
  m_spLimit = PvpDefine::GetFloatSafe(skill->MpLimitCached());
  Parts::Show(SpBar, m_spLimit <= m_spCached);
  Parts::Show(SpBarFilling, m_spCached < m_spLimit);
  FillBars(m_spCached, m_maxSpCached);
}

void BattleUIPlayerStatusV2Touch::RefreshSp() {
  const float now = PvpDefine::GetFloatSafe(Attr()->GetMP(limitedSpSlot));
  const float maximum = PvpDefine::GetFloatSafe(Attr()->GetMPMax(limitedSpSlot));
  if (now == m_spCached && maximum == m_maxSpCached) {
    // Effects end only in a frame without a change, so SP that moves every frame keeps them up
    // beyond SpEffectDelay.
    if (m_spEffectPlaying && GameTime::time() - m_prevSpChangeTime > SpEffectDelay) HideEffects();
    return;
  }
  const float before = std::exchange(m_spCached, now);
  m_maxSpCached = maximum;
  CrossLimit(before, now);
  // A running effect is not chosen anew at each step, and its start time stays too. Passing 0
  // forces a new choice, because the red effects stand for overdraft.
  if (!m_spEffectPlaying || (now < 0) != (before < 0)) ShowChange(before, now);
  FillBars(now, maximum);
}

void BattleUIPlayerStatusV2Touch::CrossLimit(float before, float now) {
  const bool isEnough = now >= m_spLimit;
  if (isEnough == (before >= m_spLimit)) return;
  Parts::Show(SpBar, isEnough);
  Parts::Show(SpBarFilling, !isEnough);
  Exchange(isEnough ? spEffectAddFilling : spEffectAdd, isEnough ? spEffectAdd : spEffectAddFilling);
  Exchange(isEnough ? spEffectDeclineFilling : spEffectDecline, isEnough ? spEffectDecline : spEffectDeclineFilling);
}

void BattleUIPlayerStatusV2Touch::ShowChange(float before, float now) {
  const bool grows = now > before, falls = now < before, isEnough = now >= m_spLimit;
  const bool isOverdrawn = now < 0, wasOverdrawn = before < 0;
  Parts::Show(spEffectAdd, grows && !isOverdrawn && isEnough);
  Parts::Show(spEffectAddFilling, grows && !isOverdrawn && !isEnough);
  Parts::Show(spEffectDecline, falls && !wasOverdrawn && !isOverdrawn && isEnough);
  Parts::Show(spEffectDeclineFilling, falls && !wasOverdrawn && !isOverdrawn && !isEnough);
  // Red follows the debt, not the SP: from 5 to -10 shows spEffectAddRed, from -20 to -10
  // spEffectDeclineRed. From -10 to 5 is ordinary growth.
  Parts::Show(spEffectAddRed, falls && (wasOverdrawn || isOverdrawn));
  Parts::Show(spEffectDeclineRed, grows && wasOverdrawn && isOverdrawn);
  m_prevSpChangeTime = GameTime::time();
  m_spEffectPlaying = true;
}

void BattleUIPlayerStatusV2Touch::HideEffects() {
  for (const auto& effect :
       {spEffectAdd, spEffectAddFilling, spEffectDecline, spEffectDeclineFilling, spEffectAddRed, spEffectDeclineRed}) {
    Parts::Show(effect, false);
  }
  m_spEffectPlaying = false;
}

void BattleUIPlayerStatusV2Touch::FillBars(float sp, float maximum) {
  const auto& attr = Attr()->FinalAttr;
  const bool isOverdrawn = sp < 0;
  // A debt is measured against MaxMp plus MaxMpAdd3, not the current maximum: if these sum to 100,
  // an SP of -25 fills a quarter.
  const float whole = isOverdrawn ? PvpDefine::GetFloatSafe(attr[EAttrType::MaxMp] + attr[EAttrType::MaxMpAdd3]) : maximum;
  const float portion = whole > 0 ? std::clamp(std::abs(sp) / whole, 0.0f, 1.0f) : 0;
  Parts::Fill(SpBar, isOverdrawn ? 0 : FillOf(portion));
  Parts::Fill(SpBarFilling, isOverdrawn ? 0 : portion);
  Parts::Fill(SpBarOverdraft, isOverdrawn && m_spLimit < 0 ? portion : 0);
  Parts::SetWidth(SpEffectRoot, portion * m_spEffectWidthCached);
}

// The picture reaches beyond both ends of the bar.
float BattleUIPlayerStatusV2Touch::FillOf(float portion) const {
  const float width = Parts::WidthOf(SpBar);
  if (portion <= 0 || width <= 0) return 0;
  if (portion >= 1) return 1;
  // With a width of 100 and offsets of -8 and -2, half gives (90 * 0.5 + 8) / 100 = 0.53. Portions
  // of 0 and 1 return earlier, as this would make them 0.08 and 0.98.
  return ((width + m_spBarLeftOffset + m_spBarRightOffset) * portion - m_spBarLeftOffset) / width;
}

}  // namespace zarn
