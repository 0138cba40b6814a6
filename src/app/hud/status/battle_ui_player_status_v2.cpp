/*
 * Shows a player's hit points, MP, revivals and health flasks, with a hit point bar that widens as
 * the maximum grows. ShowPlayer takes the player, forgets the numbers of the one before and draws
 * at once, and from then on Update refreshes each frame. The refresh methods keep the last values
 * they drew and skip costlier work while these stand still. Sizes come from the virtual
 * GetHpComponents and WidthBasis, so a subclass can change what the bar is measured against.
 */
#include "app/hud/status/battle_ui_player_status_v2.h"

#include <algorithm>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/overhead/blessing_icons.h"
#include "app/battle/overhead/status_values.h"
#include "app/battle/player/player_obj.h"
#include "app/ui/binding/optional_parts.h"
#include "app/ui/gauges/hp_bar.h"
#include "app/ui/widgets/prompter.h"
#include "config/xlsx/breed_dungeon_misc.h"
#include "config/xlsx/misc.h"
#include "engine/core/format.h"
#include "engine/core/number.h"
#include "framework/data/data_binding.h"
#include "framework/locale/localization_manager.h"

namespace zarn {
namespace {

using Localization::LocalizationManager;

constexpr int32_t mpSlot = 2;

float Float(Fp value) { return PvpDefine::GetFloatSafe(value); }
// Gives 0 when the whole isn't positive, so callers may divide by a maximum not yet known.
float Part(float part, float whole) { return whole > 0 ? part / whole : 0; }

std::string Counted(int32_t count, bool hasX) { return (hasX ? "x" : "") + std::to_string(count); }

float FlaskHealRatio() {
  const auto misc = Xlsx::Misc().First().BreedDungeonMisc();
  return BattleUtils::IsPVPMode() ? misc.HealthFlaskHprPvp() : misc.HealthFlaskHpr();
}

}  // namespace

// The refresh methods use the result without testing it, so their callers must: Update,
// SetShowReborn and SetShowHealthFlask do so.
const ActorAttrMgr* BattleUIPlayerStatusV2::Attr() const {
  return m_playerSelfCached && m_playerSelfCached->Attr ? m_playerSelfCached->Attr.Get() : nullptr;
}

void BattleUIPlayerStatusV2::Awake() {
  // The width laid out for the background stands for the maximum before the battle, and all later
  // widths are scaled from it. Without that image the defaults stay.
  if (ImageHPBGTiled) m_HPBarOriWidth = m_HPBarCurWidth = m_HPBarCurWidthIncludeLocked = Parts::WidthOf(ImageHPBGTiled);
  if (m_ShowReborn == RebornShowMode::Show) return;
  Parts::Show(PanelReborn, false);
  Parts::Write(TextRebornCount, "");
}

void BattleUIPlayerStatusV2::ShowPlayer(Ptr<PlayerObj> player) {
  m_playerSelfCached = player;
  // No real count is -1, so each refresh sees a change and draws.
  m_lastHP = m_lastRebornCount = m_lastHealthFlaskCount = -1;  // of somebody else, or of another fight
  m_lastMp = -1;
  if (BuffIconList) BuffIconList->SetPlayer(player);
  // Must come before ForceRefreshContentSize, which divides by it.
  if (Attr() != nullptr) m_OriMaxHpCached = Float(Attr()->FinalAttr.HpMaxBeforeBattle);
  Parts::Show(HpBar, true);
  SetTempHpFillRateForShow(0);
  const HpComponents now = GetHpComponents();
  ForceRefreshContentSize(WidthBasis(now), m_OriMaxHpCached);
  if (HpBar) HpBar->Begin(Part(now.hp, WidthBasis(now)));  // what another had isn't gained or lost
  // Draws now instead of a frame later, and does nothing for a player without attributes.
  Update();
}

void BattleUIPlayerStatusV2::SetOBMode(bool on) {
  if (HpBar) HpBar->SetOBMode(on);
}

void BattleUIPlayerStatusV2::SetShowReborn(RebornShowMode mode) {
  m_ShowReborn = mode;
  // The count itself hasn't changed, so without this RefreshReborn would return before applying
  // the new mode.
  m_lastRebornCount = -1;
  if (Attr() != nullptr) RefreshReborn();
}

void BattleUIPlayerStatusV2::SetShowHealthFlask(RebornShowMode mode) {
  m_ShowHealthFlask = mode;
  // Needs no such reset, as RefreshHealthFlask sets the panel before it compares counts.
  if (Attr() != nullptr) RefreshHealthFlask();
}

void BattleUIPlayerStatusV2::SetTempHpFillRateForShow(float ratio) {
  Parts::SetWidth(ImageLockedHpForShop, m_HPBarOriWidth * ratio);
}

void BattleUIPlayerStatusV2::ForceRefreshContentSize(float maximum, float beforeBattle) {
  if (Attr() == nullptr || beforeBattle <= 0) return;
  // With 1000 before the battle and a width of 200, a maximum of 1500 gives 300 for both widths. A
  // maximum of 800 gives 160, but the second width stays at 200, so the background never shrinks
  // below its first size.
  m_HPBarCurWidth = maximum / beforeBattle * m_HPBarOriWidth;
  m_HPBarCurWidthIncludeLocked = std::max(m_HPBarOriWidth, m_HPBarCurWidth);
  Parts::SetWidth(Content, GetHpBarRightPoint().x);
}

Vector3 BattleUIPlayerStatusV2::GetHpBarRightPoint() const {
  // The end is in the space of the bar's parent, as the bar's local position is added to its
  // width.
  const Vector3 end{m_HPBarCurWidthIncludeLocked, 0, 0};
  return HpBar ? HpBar->transform().localPosition() + end : end;
}

void BattleUIPlayerStatusV2::Update() {
  if (Attr() != nullptr) RefreshFrame();
}

void BattleUIPlayerStatusV2::RefreshFrame() {
  RefreshHp();
  RefreshMp();
  RefreshReborn();
  RefreshHealthFlask();
}

// ---- Hit points

BattleUIPlayerStatusV2::HpComponents BattleUIPlayerStatusV2::GetHpComponents() const {
  const ActorAttrMgr* attr = Attr();
  if (attr == nullptr) return {};
  // Only a negative rate locks anything: -0.2 becomes 0.2 and a positive one 0. With a maximum of
  // 800 and a base of 1000, the real maximum below is then 1000.
  const float locked = std::max(-Float(attr->FinalAttr[EAttrType::HpRateEq]), 0.0f);
  const float maximum = Float(attr->MaxHp()), base = Float(attr->MaxHpBaseOri());
  return {Float(attr->HP()), maximum, base, Float(attr->HealableHp()), locked, maximum + locked * base};
}

void BattleUIPlayerStatusV2::RefreshHp() {
  const HpComponents now = GetHpComponents();
  const int32_t hp = StatusValues::Hp(Attr()->HP()), maximum = Floor(now.maximum), healable = Floor(now.healable);
  const float ratio = Part(now.hp, WidthBasis(now));
  // Compares whole points, so changes too small to read don't resize the images.
  if (hp != m_lastHP || maximum != m_lastHPMax || healable != m_lastHealabeHp || now.locked != m_lastLockedHpr) {
    m_lastHP = hp;
    m_lastHPMax = maximum;
    m_lastHealabeHp = healable;
    m_lastLockedHpr = now.locked;
    // Must come before refreshHPFill, which multiplies its shares by the widths set here.
    ForceRefreshContentSize(WidthBasis(now), m_OriMaxHpCached);
    refreshHPFill(now, ratio);
    const bool isSafe = ratio >= m_SafeHpr;
    Parts::Show(HpbarFXSafe, isSafe);
    Parts::Show(HpbarFXDanger, !isSafe);
    // The safe effect covers the filled part and the danger effect the whole bar. With widths of
    // 200 at first and 300 now, a ratio of 0.5 gives 150 and a scale of 0.75, while 0.3 gives 300
    // and 1.5.
    const float width = isSafe ? ratio * m_HPBarCurWidth : m_HPBarCurWidthIncludeLocked;
    if (HPRControlScale) HPRControlScale->SetLocalScale({Part(width, m_HPBarOriWidth), 1, 1});
  }
  if (!HpBar) return;
  Parts::SetWidth(RectOf(*HpBar), m_HPBarCurWidthIncludeLocked);
  // Runs each frame, even when no number has changed.
  HpBar->DoUpdate(m_HPBarCurWidth, ratio);
}

void BattleUIPlayerStatusV2::refreshHPFill(const HpComponents& hp, float ratio) {
  const float healable = Part(hp.healable, hp.maximum);
  Parts::SetWidth(ImageHPBGTiled, m_HPBarCurWidthIncludeLocked);
  Parts::SetWidth(ImageHPTiled, m_HPBarCurWidth * ratio);
  // Starts at the left end like the fill, so it must include the current hit points: 0.5 left and
  // 0.2 healable of a width of 300 give 210. With nothing healable it vanishes.
  Parts::SetWidth(ImageHealableHp, healable > 0 ? (ratio + healable) * m_HPBarCurWidth : 0);
  Parts::SetWidth(ImageLockedHp, m_HPBarOriWidth * hp.locked);
  const int32_t growth = RoundHalfEven(Part(hp.maximum, hp.baseMaximum) * 100);
  Parts::Write(TextHP, Format(TextHPFormat, StatusValues::Hp(Attr()->HP()), Floor(hp.maximum), growth));
}

// ---- What is counted

void BattleUIPlayerStatusV2::RefreshMp() {
  // Compares the amount rounded down, so a slow gain redraws once per whole point.
  const Fp mp = Attr()->GetMP(mpSlot), whole = Fp::Floor(mp);
  if (whole == m_lastMp) return;
  m_lastMp = whole;
  ShowMp(mp, Attr()->GetMPMax(mpSlot));
}

void BattleUIPlayerStatusV2::ShowMp(Fp mp, Fp maximum) {
  if (Parts::IsSeen(ImageMP)) ImageMP->SetFillAmount(StatusValues::Ratio(mp, maximum));
  if (Parts::IsSeen(TextMP)) Parts::Write(TextMP, std::to_string(StatusValues::Whole(mp)));
}

bool BattleUIPlayerStatusV2::IsShown(RebornShowMode mode, int32_t count) {
  // With a count of 0, Show still shows the panel and ShowAboveZero hides it.
  return mode == RebornShowMode::Show || (mode == RebornShowMode::ShowAboveZero && count > 0);
}

void BattleUIPlayerStatusV2::RefreshReborn() {
  const int32_t count = Attr()->RebornRemain();
  if (std::exchange(m_lastRebornCount, count) == count) return;
  const bool isShown = IsShown(m_ShowReborn, count);
  Parts::Show(PanelReborn, isShown);
  // A hidden panel keeps its old text, which is written anew when a changed count or mode shows
  // it.
  if (!isShown) return;
  Parts::Write(TextRebornCount, Counted(count, RebornShowXBeforeText));
  const Ref<LocalizationManager> texts = LocalizationManager::Instance();
  if (!RebornPlPrompt || !texts) return;
  RebornPlPrompt->InitText(texts->GetString("ResurrectableTimesName"),
                           texts->GetStringFormat("ResurrectableTimesDesc", {count}));
}

std::string BattleUIPlayerStatusV2::FlaskText(int32_t count) const { return Counted(count, HealthFlaskShowXBeforeText); }

void BattleUIPlayerStatusV2::RefreshHealthFlask() {
  // The exchange keeps the former count for the comparisons below.
  const int32_t count = Attr()->HealthFlaskRemainCount(), before = std::exchange(m_lastHealthFlaskCount, count);
  Parts::Show(PanelHealthFlask, IsShown(m_ShowHealthFlask, count));
  if (count == before) return;
  Parts::Write(TextHealthFlaskCount, FlaskText(count));
  const Ref<LocalizationManager> texts = LocalizationManager::Instance();
  if (HealthFlaskPlPrompt && texts) {
    const int32_t healed = RoundHalfEven(FlaskHealRatio() * 100);
    HealthFlaskPlPrompt->InitText(texts->GetString("HealthFlask"),
                                  texts->GetStringFormat("BattleBreed_HealthFlaskTip", {healed, count}));
  }
  // Going from 3 to 2 plays the effect. After ShowPlayer the former count is -1, so the first draw
  // doesn't look like a used flask.
  if (count < before) Parts::Restart(HealthFlaskDecFx);
  Moxa::Core::DataBinding::SetData("Battle.HealthFlaskNum", count);
}

}  // namespace zarn
