/*
 * Draws a resource that may fall below 0, either as one continuous bar or as a row of cells.
 * StatusBarMobile is set up by Init; RefreshNum then compares old and new values to pick a burst
 * for a large expense or a tail effect for other changes, and Update ends the tail when its time
 * is over. SpBarViewerMobile splits a percentage into cell fills, and each SpBarSingle remembers
 * its last fill to decide about its own effect.
 */
#include "app/ui/gauges/status_bar_mobile.h"

#include <algorithm>
#include <cstdlib>

#include "app/ui/binding/optional_parts.h"
#include "app/ui/widgets/ui_children_switcher.h"
#include "framework/extension/rect_ui_extension.h"
#include "framework/time/clocks.h"
#include "math/support/pvp_define.h"

namespace zarn {

using Moxa::GameTime;
using Moxa::VFX::VFXEffectPlayer;

void StatusBarMobile::Awake() { tailEffectWidthCached = Parts::WidthOf(TailEffectRoot); }

void StatusBarMobile::OnEnable() {
  DisableAllTailEffect();
  lastTailRefreshTime = 0;
}

void StatusBarMobile::Init(Fp current, Fp maximum) {
  Init(PvpDefine::GetFloatSafe(current), PvpDefine::GetFloatSafe(maximum));
}
void StatusBarMobile::RefreshNum(Fp current, Fp maximum, Fp previous) {
  RefreshNum(PvpDefine::GetFloatSafe(current), PvpDefine::GetFloatSafe(maximum), PvpDefine::GetFloatSafe(previous));
}

void StatusBarMobile::Init(float current, float maximum) {
  // The full width must be known before SetFillAmount narrows this same root, or later portions
  // would be taken of a narrowed width.
  if (tailEffectWidthCached == 0) tailEffectWidthCached = Parts::WidthOf(TailEffectRoot);
  Parts::Show(StatusBar, current >= 0);
  Parts::Show(StatusBarOverdraft, current < 0);
  SetFillAmount(current, maximum);
  Parts::Show(FullEffect, current >= maximum);
}

void StatusBarMobile::RefreshNum(float current, float maximum, float previous) {
  if ((previous < 0) != (current < 0)) {
    Parts::Show(StatusBar, current >= 0);
    Parts::Show(StatusBarOverdraft, current < 0);
  }
  const float spent = previous - current;
  // The last test keeps gains and unchanged values out when the threshold is 0 or less.
  if (spent >= ShowInstantEffectWhen && previous >= ShowInstantEffectWhen && spent > 0) {
    DisableAllTailEffect();
    // Only what was there above 0 counts as used: from 30 to -20 of 100, 50 is spent but the
    // effect covers 0.3.
    if (maximum > 0) SetUsePortionAndPlay(InstantUseEffect, std::min(spent, previous) / maximum, previous / maximum);
  } else if (spent != 0) {
    // A current value of exactly 0 belongs to the negative side. There, spending makes the
    // overdraft grow, so it maps to the upward state.
    if (current > 0) ActivateTailEffect(spent > 0 ? TailEffectStatus::PositiveDown : TailEffectStatus::PositiveUp);
    else ActivateTailEffect(spent > 0 ? TailEffectStatus::NegetiveUp : TailEffectStatus::NegetiveDowm);
    lastTailRefreshTime = GameTime::time();
  }
  Parts::Show(FullEffect, current >= maximum);
  SetFillAmount(current, maximum);
}

void StatusBarMobile::SetFillAmount(float current, float maximum) {
  constexpr float allOverdrawn = -100;
  const bool isOverdrawn = current < 0;
  // Overdraft is measured against a fixed 100, not the maximum, so -25 fills a quarter. A maximum
  // of 0 gives an empty bar instead of a division by zero.
  const float portion = isOverdrawn ? current / allOverdrawn : maximum > 0 ? current / maximum : 0;
  const float shown = std::clamp(portion, 0.0f, 1.0f);
  Parts::Fill(StatusBar, isOverdrawn ? 0 : GetMpBarFillAmount(shown));
  Parts::Fill(StatusBarOverdraft, isOverdrawn ? shown : 0);
  Parts::SetWidth(TailEffectRoot, shown * tailEffectWidthCached);
}

float StatusBarMobile::GetMpBarFillAmount(float portion) const {
  const float width = Parts::WidthOf(StatusBar);
  if (portion <= 0 || width <= 0) return 0;
  if (portion >= 1) return 1;
  // Maps the portion onto the part between the offsets: with width 200, offsets 10 and 30 and
  // portion 0.5, this is (10 + 80) / 200 = 0.45.
  return (StatusBarLeftOffset + (width - StatusBarLeftOffset - StatusBarRightOffset) * portion) / width;
}

void StatusBarMobile::SetUsePortionAndPlay(Ptr<VFXEffectPlayer> effect, float portion, float startPortion) {
  if (!effect) return;
  // Offset from the middle to the lower end of the used part: a start of 0.8 and a portion of 0.2
  // give 0.1 of the width.
  effect->m_param->localPosition.x = (startPortion - 0.5f - portion) * Parts::WidthOf(RectOf(*effect));
  effect->m_param->localScale.x = portion;
  effect->RestartEffect();
}

void StatusBarMobile::ActivateTailEffect(TailEffectStatus status) {
  if (TailEffectSwitcher) TailEffectSwitcher->SetState(static_cast<int32_t>(status));
  effectPlaying = true;
}

void StatusBarMobile::DisableAllTailEffect() {
  ActivateTailEffect(TailEffectStatus::Off);
  // Must follow the call above, which sets the flag to true even for Off.
  effectPlaying = false;
}

void StatusBarMobile::Update() {
  if (effectPlaying && GameTime::time() - lastTailRefreshTime > EffectLastTime) DisableAllTailEffect();
}

// ---- Cells

void SpBarSingle::Awake() {
  Parts::Paint(m_barImg, m_normalColor);
  Parts::Fill(m_barImg, 0);
}

void SpBarSingle::SetFillAmount(bool isOverDraft, float fillAmount) {
  Parts::Fill(m_barImg, fillAmount);
  if (fillAmount >= 1 || isOverDraft) SetAlpha(1);
  else if (fillAmount > 0) SetAlpha(0.5f);
  // On entering overdraft the whole previous fill counts as spent. The negative value stored below
  // then keeps further overdrawn calls from playing the effect again.
  const float spent = isOverDraft ? m_prevFillAmount : m_prevFillAmount - fillAmount;
  if (spent > 0 && spent >= showUseEffectWhen) PlayUseEffect(m_prevFillAmount, spent);
  m_prevFillAmount = isOverDraft ? -fillAmount : fillAmount;
}

void SpBarSingle::SetOverdraft(bool on) {
  Parts::Paint(m_barImg, on ? m_overdraftColor : m_normalColor);
  if (on) SetAlpha(1);
}

void SpBarSingle::SetAlpha(float alpha) {
  if (m_barImg) Moxa::RectUIExtension::SetAlpha(*m_barImg, alpha);
}

void SpBarSingle::PlayUseEffect(float originAmount, float playAmount) {
  if (!useEffect) return;
  useEffect->m_param->localPosition.x = (originAmount - 0.5f) * Parts::WidthOf(m_barImg) * 1.1f;
  useEffect->m_param->localScale.x = playAmount;
  useEffect->PlayEffectOnce();
}

void SpBarViewerMobile::Awake() {
  Parts::Paint(m_spBgFilled, m_normalColor);
  // Called directly, because SetPercentage(0) sees no change of sign and would leave the colours
  // unset.
  SetOverdraft(false);
  SetPercentage(0);
}

void SpBarViewerMobile::SetPercentage(int32_t percentage) {
  Parts::Show(m_spBgFilled, percentage == 100);
  Parts::Show(m_spBgUnfilled, percentage != 100);
  const int32_t count = m_bars.Count();
  if (count < 1) return;
  const bool isOverdrawn = percentage < 0;
  if (isOverdrawn != (m_lastPercentage < 0)) {
    SetOverdraft(isOverdrawn);
    // Only the sign of this is used, so storing it at a change of sign is enough.
    m_lastPercentage = percentage;
  }
  // Counted in cells: 60 percent of 4 cells is 2.4, which fills them with 1, 1, 0.4 and 0.
  const float filled = static_cast<float>(count * std::min(std::abs(percentage), 100)) / 100;
  for (int32_t i = 0; i < count; ++i) {
    if (m_bars[i]) m_bars[i]->SetFillAmount(isOverdrawn, std::clamp(filled - static_cast<float>(i), 0.0f, 1.0f));
  }
}

void SpBarViewerMobile::SetOverdraft(bool on) {
  Parts::Paint(m_spBgUnfilled, on ? m_overdraftColor.WithAlpha(1) : m_normalColor);
  for (const Ptr<SpBarSingle>& bar : m_bars) {
    if (bar) bar->SetOverdraft(on);
  }
}

}  // namespace zarn
