/*
 * Keeps one actor's hit points, MP, shield and revivals on screen by polling its attributes each
 * frame. ShowPlayer caches the actor, picks the ordinary or the arena bar and resets remembered
 * values; Update then passes the attributes to four Refresh methods, which compare them with what
 * was shown last and rewrite texts and tiled widths only after a change. Awake has to run first,
 * because those widths are scaled from the ones it measures.
 */
#include "app/battle/overhead/battle_ui_player_status.h"

#include <algorithm>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/overhead/blessing_icons.h"
#include "app/battle/overhead/status_values.h"
#include "app/battle/player/player_obj.h"
#include "app/ui/binding/optional_parts.h"
#include "app/ui/gauges/hp_bar.h"
#include "app/ui/widgets/prompter.h"
#include "engine/core/format.h"
#include "engine/core/number.h"
#include "framework/locale/localization_manager.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using Localization::LocalizationManager;

constexpr int32_t mpSlot = 2;

}  // namespace

void BattleUIPlayerStatus::Awake() {
  // Measured before a refresh has resized the images; measuring later would scale a width that is
  // already scaled.
  m_ImageHPTiledOriWidth = Parts::WidthOf(ImageHPTiled);
  m_ImageHPBGTiledOriWidth = Parts::WidthOf(ImageHPBGTiled);
  m_ImageRebornOriWidth = Parts::WidthOf(ImageReborn);
  if (m_ShowReborn) return;
  Parts::Show(PanelReborn, false);
  Parts::Write(TextRebornCount, "");
}

void BattleUIPlayerStatus::ShowPlayer(Ptr<PlayerObj> player) {
  m_playerSelfCached = player;
  m_lastHP = m_lastMp = m_lastRebornCount = -1;  // the same number may be another part of his maximum
  // Differs from a shield of 0, so the next refresh runs even for an actor without one and hides
  // the panel.
  m_lastShield = -1;
  if (BuffIconList) BuffIconList->SetPlayer(player);
  const bool isArena = PvpDefine::IsPVPGameMode();
  const bool hasArenaBar = isArena && HpPvpBar && player && !player->IsMonster();
  // In an arena without HpPvpBar neither the visibility nor m_currentHpBar changes here, so users
  // of m_currentHpBar test it for null.
  if (!isArena || HpPvpBar) {
    Parts::Show(HpPvpBar, hasArenaBar);
    Parts::Show(HpBar, !hasArenaBar);
    m_currentHpBar = hasArenaBar ? HpPvpBar : HpBar;
  }
  if (isArena && m_currentHpBar) m_currentHpBar->SetIsElite(false);
  RefreshColor();
}

void BattleUIPlayerStatus::SetPvpHpBarMode(int32_t mode) {
  if (HpPvpBar) HpPvpBar->SetPvpDisplayMode(mode, false);
}

void BattleUIPlayerStatus::SetOBMode(bool on) {
  if (m_currentHpBar) m_currentHpBar->SetOBMode(on);
}

void BattleUIPlayerStatus::SetTempHpFillRateForShow(float ratio) {
  if (!m_currentHpBar) return;
  m_currentHpBar->SetTempHpFillDeltaForShow(ratio);
  m_currentHpBar->ForceUpdateHpFill();
}

void BattleUIPlayerStatus::RefreshColor() {
  // In an arena the tint is only stored, not painted.
  if (!PvpDefine::IsPVPGameMode() && m_currentHpBar) Parts::Paint(m_currentHpBar->Hp, m_tintColor);
}

void BattleUIPlayerStatus::SetShowReborn(bool isShown) {
  m_ShowReborn = isShown;
  Parts::Show(PanelReborn, isShown);
}

void BattleUIPlayerStatus::Update() {
  if (!m_playerSelfCached || !m_playerSelfCached->Attr) return;
  const ActorAttrMgr& attr = *m_playerSelfCached->Attr;
  RefreshHp(attr);
  RefreshMp(attr);
  RefreshShield(attr);
  RefreshReborn(attr);
}

void BattleUIPlayerStatus::RefreshHp(const ActorAttrMgr& attr) {
  const Fp maximum = attr.MaxHp();
  const float ratio = StatusValues::Ratio(attr.HP(), maximum), locked = PvpDefine::GetFloatSafe(attr.LockedHpr());
  const int32_t hp = StatusValues::Hp(attr.HP()), whole = StatusValues::Whole(maximum);
  const int32_t healable = StatusValues::Whole(attr.HealableHp());
  // The locked share is compared as a float, the others as whole numbers, so a change too small to
  // alter them redraws nothing in this block.
  if (hp != m_lastHP || whole != m_lastHPMaxFullBar || healable != m_lastHealabeHp || locked != m_lastLockHpr) {
    m_lastHP = hp;
    m_lastHPMaxFullBar = whole;
    m_lastHealabeHp = healable;
    m_lastLockHpr = locked;
    const float standard = AdaptiveTiledHPRule && HPRule ? HPRule->StandardHPMaxValue : 0;
    // A smaller maximum gets a shorter bar. With a standard of 1000, a maximum of 500 and a ratio
    // of 0.8, an image 200 wide becomes 200 * 0.5 * 0.8 = 80 and its background 100. Above the
    // standard the scale stays 1, as it does without a rule or with a standard of 0, which must
    // not become a divisor.
    const float scale = standard > 0 ? std::min(PvpDefine::GetFloatSafe(maximum) / standard, 1.0f) : 1;
    Parts::SetWidth(ImageHPTiled, scale * m_ImageHPTiledOriWidth * ratio);
    Parts::SetWidth(ImageHPBGTiled, scale * m_ImageHPBGTiledOriWidth);
    // This fill starts at zero like that of the hit points, so it has to include them: 40 HP and
    // 20 healable of 100 give 0.4 + 0.2 = 0.6.
    Parts::Fill(ImageHealableHp, healable > 0 ? ratio + StatusValues::Ratio(attr.HealableHp(), maximum) : 0);
    Parts::Fill(ImageLockedHp, locked);
    Parts::Write(TextHP, Format(TextHPFormat, hp, whole));
  }
  // From here on the work is done each frame, whether or not a number changed.
  if (m_currentHpBar) m_currentHpBar->DoUpdate(ratio);
  if (HPRControlScale) HPRControlScale->SetLocalScale({ratio, 1, 1});
  // The two tests are opposites, so one effect shows at a time; a ratio equal to m_SafeHpr counts
  // as safe.
  Parts::Show(HpbarFXSafe, ratio >= m_SafeHpr);
  Parts::Show(HpbarFXDanger, ratio < m_SafeHpr);
}

void BattleUIPlayerStatus::RefreshMp(const ActorAttrMgr& attr) {
  const Fp now = attr.GetMP(mpSlot);
  const int32_t mp = RoundHalfEven(PvpDefine::GetFloatSafe(now));
  // Judged by the rounded number: going from 41.2 to 41.4 leaves both the text and the fill alone.
  if (mp == m_lastMp) return;
  m_lastMp = mp;
  if (Parts::IsSeen(ImageMP)) ImageMP->SetFillAmount(StatusValues::Ratio(now, attr.GetMPMax(mpSlot)));
  if (Parts::IsSeen(TextMP)) Parts::Write(TextMP, std::to_string(mp));
}

void BattleUIPlayerStatus::RefreshShield(const ActorAttrMgr& attr) {
  const float shield = PvpDefine::GetFloatSafe(attr.Shield());
  if (shield == m_lastShield) return;
  m_lastShield = shield;
  Parts::Show(PanelShield, shield > 0);
  Parts::Fill(ImageShield, StatusValues::Ratio(attr.Shield(), attr.MaxShield()));
}

void BattleUIPlayerStatus::RefreshReborn(const ActorAttrMgr& attr) {
  const int32_t count = attr.RebornRemain();
  // Leaves before the count is remembered, so that once SetShowReborn turns the panel on, the next
  // frame still sees a difference and writes the current count.
  if (count == m_lastRebornCount || !ImageReborn || !TextRebornCount || !m_ShowReborn) return;
  m_lastRebornCount = count;
  Parts::SetWidth(ImageReborn, m_ImageRebornOriWidth);
  Parts::Write(TextRebornCount, "x" + std::to_string(count));
  const Ref<LocalizationManager> texts = LocalizationManager::Instance();
  if (!RebornPlPrompt || !texts) return;
  RebornPlPrompt->InitText(texts->GetString("ResurrectableTimesName"),
                           texts->GetStringFormat("ResurrectableTimesDesc", {count}));
}

}  // namespace zarn
