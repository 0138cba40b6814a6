/*
 * Extends the player status with MP and SP bars and with icons for flasks and revivals, and
 * reckons the hit point bar against a maximum that includes its locked part. The base class drives
 * it: its ShowPlayer and per-frame update reach the overrides here, and RefreshFrame adds the SP
 * work after the base has done its own. The prev fields hold the values last given to the bars, so
 * a bar is touched only on a change and can be told where it came from.
 */
#include "app/hud/status/battle_ui_player_status_touch_v2.h"

#include <algorithm>
#include <cmath>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/overhead/status_values.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/ui/binding/optional_parts.h"
#include "app/ui/binding/ui_extensions.h"
#include "app/ui/gauges/hp_bar.h"
#include "app/ui/gauges/status_bar_mobile.h"
#include "engine/core/format.h"
#include "engine/core/number.h"
#include "framework/data/data_binding.h"
#include "math/trace/trace_pause.h"

namespace zarn {
namespace {

using Moxa::UI::UIExtensions;

constexpr int32_t touchMpSlot = 2, touchSpSlot = 3, flaskIcons = 6;

// An empty or negative whole gives 0 instead of a division by zero.
int32_t Percent(float part, float whole) { return whole > 0 ? RoundHalfEven(part / whole * 100) : 0; }

}  // namespace

void BattleUIPlayerStatusTouchV2::Awake() {
  BattleUIPlayerStatusV2::Awake();
  for (const auto& effect : {HpbarFXSafe, HpbarFXDanger}) {
    if (!effect) continue;
    effect->StopEffect();
    effect->autoPlay = false;
  }
}

void BattleUIPlayerStatusTouchV2::ShowPlayer(Ptr<PlayerObj> player) {
  BattleUIPlayerStatusV2::ShowPlayer(player);
  if (Attr() == nullptr) return;
  // These values replace those of the player shown before, and the bars start from them afresh.
  // InitSp runs even if skill and potential are the same, because the amounts belong to somebody
  // else.
  prevMp = Attr()->GetMP(touchMpSlot);
  prevMpMax = Attr()->GetMPMax(touchMpSlot);
  if (MpStatusBar) MpStatusBar->Init(prevMp, prevMpMax);
  ShowMp(prevMp, prevMpMax);
  InitSp(FindSpSkill(), FindSpPotential());
}

void BattleUIPlayerStatusTouchV2::SetTempHpFillRateForShow(float ratio) {
  const HpComponents hp = GetHpComponents();
  // The ratio is a share of the base maximum and is converted to the current one: 0.1 with base
  // 1000, maximum 1250 and a width of 250 gives 20.
  const float width = hp.maximum > 0 ? ratio * hp.baseMaximum / hp.maximum * m_HPBarCurWidthIncludeLocked : 0;
  Parts::SetWidth(ImageLockedHpForShop, width);
}

void BattleUIPlayerStatusTouchV2::RefreshFrame() {
  const TracePause pause;
  BattleUIPlayerStatusV2::RefreshFrame();
  const Ref<PlayerSkill> skill = FindSpSkill();
  const uint32_t potentialId = FindSpPotential();
  // The search runs each frame, since the skill or potential that brings SP may come or go, but
  // InitSp only on a change, or it would restart the bar every frame.
  if (skill != m_spSkill || potentialId != m_spPotentialId) InitSp(skill, potentialId);
  RefreshSp();
}

// ---- Hit points

BattleUIPlayerStatusV2::HpComponents BattleUIPlayerStatusTouchV2::GetHpComponents() const {
  HpComponents hp = BattleUIPlayerStatusV2::GetHpComponents();
  if (Attr() == nullptr) return hp;
  hp.locked = PvpDefine::GetFloatSafe(Attr()->FinalAttr[EAttrType::HpRateLockTotal]);
  // A maximum of 800 with 0.2 of a base of 1000 locked gives 1000. WidthBasis returns this sum, so
  // the bar has room for the locked part as well.
  hp.real = hp.maximum + hp.locked * hp.baseMaximum;
  return hp;
}

void BattleUIPlayerStatusTouchV2::refreshHPFill(const HpComponents& hp, float ratio) {
  if (hp.real <= 0) return;
  if (HpBar) {
    Vector3 scale = HpBar->transform().localScale();
    // Undoes the growth of the bar's width and keeps the sign, so a mirrored bar stays mirrored.
    // With 1000 before the battle and 1250 now, a width of 200 grows to 250 and the scale of 0.8
    // brings it back to 200.
    scale.x = std::copysign(m_OriMaxHpCached / hp.real, scale.x);
    HpBar->transform().SetLocalScale(scale);
  }
  const float locked = hp.locked * hp.baseMaximum / hp.real;
  // Reaches from the left end across the current hit points and stops where the locked part
  // begins. With real 1000, 200 of it locked, 700 left and 300 healable, the sum of 1.0 is cut to
  // 0.8. Less than one healable point shows nothing.
  const float healable = hp.healable < 1 ? 0 : std::min(Floor(hp.healable) / hp.real + ratio, 1 - locked);
  Parts::SetWidth(ImageHPBGTiled, m_HPBarCurWidthIncludeLocked);
  Parts::SetWidth(ImageHPTiled, m_HPBarCurWidth * ratio);
  Parts::SetWidth(ImageHealableHp, healable * m_HPBarCurWidth);
  Parts::SetWidth(ImageLockedHp, locked * m_HPBarCurWidthIncludeLocked);
  const int32_t shown = StatusValues::Hp(Attr()->HP());
  const int32_t left = Percent(static_cast<float>(shown), hp.baseMaximum);
  // One hit point of 1000 rounds to 0 percent but is written as 1, so a living hero isn't shown at
  // zero.
  const std::string text = Format(TextHPFormat, shown, Floor(hp.maximum), Percent(hp.maximum, hp.baseMaximum),
                                  left == 0 && shown >= 1 ? 1 : left);
  if (const auto rich = Cast<MeshText>(TextHP)) UIExtensions::TextAuto(rich, text);
  else Parts::Write(TextHP, text);
}

// ---- What is counted

void BattleUIPlayerStatusTouchV2::RefreshMp() {
  const Fp mp = Attr()->GetMP(touchMpSlot), maximum = Attr()->GetMPMax(touchMpSlot);
  if (mp == prevMp && maximum == prevMpMax) return;
  ShowMp(mp, maximum);
  // Needs the old amount, so prevMp may be overwritten only afterwards.
  if (MpStatusBar) MpStatusBar->RefreshNum(mp, maximum, prevMp);
  prevMp = mp;
  prevMpMax = maximum;
}

void BattleUIPlayerStatusTouchV2::RefreshReborn() {
  const int32_t count = Attr()->RebornRemain();
  if (std::exchange(m_lastRebornCount, count) == count) return;
  Parts::Show(PanelReborn, IsShown(ShowReborn(), count));
  // With the bound at 5, three revivals give three icons and no number, and six give one icon and
  // the number 6.
  const bool hasNumber = count > RebornShowIconListUpperBound;
  Parts::Show(RebornList, true);
  UIExtensions::ReserveChildren(RebornList, {}, hasNumber ? 1 : count);
  Parts::Show(RebornText, hasNumber);
  if (hasNumber) Parts::Write(RebornText, std::to_string(count));
}

void BattleUIPlayerStatusTouchV2::RefreshHealthFlask() {
  const int32_t count = Attr()->HealthFlaskRemainCount();
  if (std::exchange(m_lastHealthFlaskCount, count) == count) return;
  // Icons stop at six or at the number of children, while the text below still gives the full
  // count.
  const int32_t icons = HealthFlasksRoot ? std::min(HealthFlasksRoot->childCount(), flaskIcons) : 0;
  for (int32_t i = 0; i < icons; ++i) Parts::Show(HealthFlasksRoot->GetChild(i), i < count);
  Parts::Write(TextHealthFlaskCount, FlaskText(count));
  Moxa::Core::DataBinding::SetData("Battle.HealthFlaskNum", count);
}

// ---- SP

Ref<PlayerSkill> BattleUIPlayerStatusTouchV2::FindSpSkill() const {
  // Group 0 is not searched, and without a SkillMgr the loop doesn't start. The first activated
  // skill that costs SP wins.
  for (int32_t group = 1; m_playerSelfCached->SkillMgr && group < PlayerSkillMgr::ChainCount; ++group) {
    const Ptr<PlayerSkillChain> chain = (*m_playerSelfCached->SkillMgr)[group];
    if (!chain) continue;
    for (const Ref<PlayerSkill>& skill : chain->SkillList) {
      if (skill->SkillActivate && skill->IsCostSp()) return skill;
    }
  }
  return {};
}

uint32_t BattleUIPlayerStatusTouchV2::FindSpPotential() const {
  for (const uint32_t id : ShowSpPotentialIds) {
    // Each id covers ten trigger indices: 12 stands for 120 to 129. The first match in list order
    // is returned, and 0 means none.
    const auto first = static_cast<int32_t>(id * 10);
    if (m_playerSelfCached->TriggerMgr &&
        m_playerSelfCached->TriggerMgr->FindTriggerByIdxRange(first, first + 9, true, false))
      return id;
  }
  return 0;
}

void BattleUIPlayerStatusTouchV2::InitSp(const Ref<PlayerSkill>& skill, uint32_t potentialId) {
  // Both fields are set first because HasSp reads them.
  m_spSkill = skill;
  m_spPotentialId = potentialId;
  Parts::Show(SpRoot, HasSp());
  Parts::Show(HealthFlaskBgSp, HasSp());
  Parts::Show(HealthFlaskBgNoSp, !HasSp());
  if (!HasSp()) return;
  prevSp = Attr()->GetMP(touchSpSlot);
  prevSpMax = Attr()->GetMPMax(touchSpSlot);
  UIExtensions::TextAuto(SpText, std::to_string(StatusValues::Whole(prevSp)));
  if (SpStatusBar) SpStatusBar->Init(prevSp, prevSpMax);
}

void BattleUIPlayerStatusTouchV2::RefreshSp() {
  if (!HasSp()) return;
  const Fp sp = Attr()->GetMP(touchSpSlot), maximum = Attr()->GetMPMax(touchSpSlot);
  if (sp == prevSp && maximum == prevSpMax) return;
  if (SpStatusBar) SpStatusBar->RefreshNum(sp, maximum, prevSp);
  UIExtensions::TextAuto(SpText, std::to_string(StatusValues::Whole(sp)));
  prevSp = sp;
  prevSpMax = maximum;
}

}  // namespace zarn
