/*
 * Animates a bar towards the ratio it is fed. Feed compares the new ratio with the last one, lets
 * Change set up a gain or a loss, and then Advance moves the shown values by one frame's time. The
 * base class holds this state and works in ratios; the derived bars turn them into fill amounts or
 * widths through ShowHp, ShowShadow and TipOf. Begin sets the state without any effect.
 */
#include "app/ui/gauges/hp_bar.h"

#include "app/render/animation/comparer.h"
#include "app/ui/binding/optional_parts.h"
#include "engine/anim/curve/smooth_damp.h"
#include "engine/anim/tween/tween_animation.h"
#include "framework/native/criteria.h"
#include "framework/time/clocks.h"

namespace zarn {

using Moxa::VFXInterpolator::Comparer;
using Moxa::GameTime;
using Moxa::VFX::VFXEffectPlayer;

void HpBarBase::Feed(float ratio) {
  const float old = std::exchange(m_Ratio, ratio);
  if (!Comparer::Approximately(old, ratio)) Change(old);
  Advance();
}

void HpBarBase::Begin(float ratio) {
  m_Status = Status::None;
  ShowHp(shownHp = m_Ratio = ratio);
  ShowShadow(shownShadow = 0);
}

// A gain from 0.4 to 0.7 starts drawing at 0.4 and grows. A loss from 0.8 to 0.5 draws 0.5 at once
// and lets the shadow drain from 0.8.
void HpBarBase::Change(float old) {
  const bool isGain = m_Ratio > old;
  m_Status = isGain ? Status::Inc : Status::Dec;
  ShowHp(shownHp = isGain ? old : m_Ratio);
  if (!isGain) {
    m_shadowSpeed = 0;
    ShowShadow(shownShadow = old);
    if (HpAnimation) HpAnimation->NeedTween()->Restart();
  }
  const Ptr<VFXEffectPlayer>& effect = isGain ? HealthBarGrowFX : HealthBarDecFX;
  if (!effect) return;
  PlaceAtTip(effect, old);
  if (MayPlay(isGain)) effect->RestartEffect();
}

void HpBarBase::Advance() {
  const float seconds = GameTime::deltaTime();
  if (m_Status == Status::Inc) {
    shownHp = std::min(m_Ratio, shownHp + HealthBarGrowSpeed * seconds);
    // Within 0.01 of the goal the bar snaps to it, which ends the growth. At speed 2, a frame of
    // 0.02 seconds adds 0.04.
    if (m_Ratio <= shownHp + 0.01f) {
      shownHp = m_Ratio;
      m_Status = Status::None;
    }
    ShowHp(shownHp);
    PlaceAtTip(HealthBarGrowFX, shownHp);
    ShowShadow(shownShadow = 0);
  } else if (m_Status == Status::Dec) {
    constexpr float fastest = 30;
    ShowShadow(shownShadow = SmoothDamp(shownShadow, m_Ratio, m_shadowSpeed, 0, fastest, seconds));
    PlaceAtTip(HealthBarDecFX, shownHp);
    if (shownShadow == m_Ratio) m_Status = Status::None;
  }
}

void HpBarBase::Redraw() {
  ShowHp(shownHp);
  ShowShadow(shownShadow);
}

void HpBarBase::PlaceAtTip(const Ptr<VFXEffectPlayer>& effect, float ratio) const {
  if (effect) effect->transform().SetLocalPosition({TipOf(ratio), 0, 0});
}

void HpBarBase::SetPvpDisplayMode(int32_t mode, bool force) {
  // An unchanged mode is skipped unless forced. SetOBMode has to force it, because it changes what
  // the same mode shows.
  if (!force && mode == m_pvpMode) return;
  m_pvpMode = mode;
  const bool isBar = m_isOBMode || mode < 0;
  Parts::Show(Hp, isBar);
  Parts::Show(Shadow, isBar);
  if (isBar || mode == 1) return Parts::Show(PvpMark, false);
  if (!PvpMark || (mode != 0 && mode != 2)) return;
  const Ref<Sprite> mark = Parts::SpriteOf("PvPBattle", MarkOf(mode), this);
  // Without a sprite the mark stays as it was.
  if (!mark) return;
  PvpMark->SetSprite(mark);
  Parts::Show(PvpMark, true);
}

void HpBarBase::SetOBMode(bool on) {
  m_isOBMode = on;
  SetPvpDisplayMode(m_pvpMode, true);
}

void HpBarBase::SetIsElite(bool elite) { transform().SetLocalScale({elite ? 1.5f : 1.0f, 1, 1}); }

// ---- Filled

void HpBar::Awake() {
  HealthBarIncFXCD = HealthBarDecFXCD = Moxa::Criteria::UseMobileUI ? 0.2f : 0.05f;
  ShowShadow(0);
}

void HpBar::DoUpdate(float ratio) {
  m_FXCDRemain -= GameTime::deltaTime();
  Feed(ratio);
}

void HpBar::ShowHp(float ratio) { Parts::Fill(Hp, previewed + ratio); }
void HpBar::ShowShadow(float ratio) { Parts::Fill(Shadow, ratio); }

float HpBar::TipOf(float ratio) const {
  const float place = ratio * Parts::WidthOf(Hp);
  // A bar filled from the right has its tip on the negative side: 0.25 of a width of 200 gives -50
  // instead of 50.
  return Hp && Hp->fillOrigin() == Alignment::MiddleRight ? -place : place;
}

// Gains and losses share one countdown, and the effect that starts sets its length. DoUpdate
// lowers it before Feed can ask.
bool HpBar::MayPlay(bool isGain) {
  if (m_FXCDRemain > 0) return false;
  m_FXCDRemain = isGain ? HealthBarIncFXCD : HealthBarDecFXCD;
  return true;
}

// ---- By width

void BattleUIPlayerStatusV2_HpBar::Awake() {
  if (const auto place = RectOf(*this)) m_ImageHPTiledCurWidth = place->rect().width;
  ShowShadow(0);
}

void BattleUIPlayerStatusV2_HpBar::DoUpdate(float totalWidth, float ratio) {
  // The new width is stored before Feed, so that whatever Feed draws uses it. Feed draws nothing
  // while the bar rests, hence the Redraw after a resize.
  const bool isResized = std::exchange(m_ImageHPTiledCurWidth, totalWidth) != totalWidth;
  Feed(ratio);
  if (isResized) Redraw();
}

void BattleUIPlayerStatusV2_HpBar::ShowHp(float ratio) { Parts::SetWidth(Hp, ratio * m_ImageHPTiledCurWidth); }
void BattleUIPlayerStatusV2_HpBar::ShowShadow(float ratio) { Parts::SetWidth(Shadow, ratio * m_ImageHPTiledCurWidth); }

float BattleUIPlayerStatusV2_HpBar::TipOf(float ratio) const {
  if (!Hp) return 0;
  const float place = ratio * m_ImageHPTiledCurWidth;
  return Hp->rectTransform().pivot().x > 0.5f ? -place : place;
}

}  // namespace zarn
