#pragma once

#include "engine/core/list.h"
#include "engine/gfx/color.h"
#include "engine/scene/component.h"
#include "fixed/fp.h"

namespace zarn {

class Image;
class RectTransform;
namespace Moxa::UI {
class UIChildrenSwitcher;
}
namespace Moxa::VFX {
class VFXEffectPlayer;
}

// Shows a resource against its maximum. Below 0 it is overdrawn, which another bar shows.
class StatusBarMobile : public Component {
 public:
  enum class TailEffectStatus : int32_t { Off = 0, PositiveDown = 1, PositiveUp = 2, NegetiveDowm = 3, NegetiveUp = 4 };

  Ptr<Image> StatusBar, StatusBarOverdraft;
  Ptr<RectTransform> TailEffectRoot;  // as wide as what is shown
  float EffectLastTime = 0;           // seconds after the last change
  Ptr<Moxa::UI::UIChildrenSwitcher> TailEffectSwitcher;
  Ptr<Moxa::VFX::VFXEffectPlayer> InstantUseEffect, FullEffect;
  float ShowInstantEffectWhen = 0;    // as much is spent at once
  float StatusBarLeftOffset = 0, StatusBarRightOffset = 0;  // ends of the picture that show no value

  void Init(Fp current, Fp maximum);
  void Init(float current, float maximum);  // without effects
  void RefreshNum(Fp current, Fp maximum, Fp previous);
  void RefreshNum(float current, float maximum, float previous);
  void SetFillAmount(float current, float maximum);
  float GetMpBarFillAmount(float portion) const;
  void ActivateTailEffect(TailEffectStatus status);
  void DisableAllTailEffect();
  void SetUsePortionAndPlay(Ptr<Moxa::VFX::VFXEffectPlayer> effect, float portion, float startPortion);

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;

 private:
  void Update() override;

  float tailEffectWidthCached = 0, lastTailRefreshTime = 0;
  bool effectPlaying = false;
};

// A cell of the next one.
class SpBarSingle : public Component {
 public:
  Color m_normalColor{1, 1, 1, 1}, m_overdraftColor{1, 1, 1, 1};
  Ptr<Image> m_barImg;
  Ptr<Moxa::VFX::VFXEffectPlayer> useEffect;
  float showUseEffectWhen = 0;  // such a part is spent

  void SetFillAmount(bool isOverDraft, float fillAmount);
  void SetOverdraft(bool on);
  void PlayUseEffect(float originAmount, float playAmount);

  HIDDEN void Awake() override;

 private:
  void SetAlpha(float alpha);

  float m_prevFillAmount = 0;  // negative when overdrawn
};

// Spreads a percentage over cells.
class SpBarViewerMobile : public Component {
 public:
  Ptr<Image> m_spBgFilled, m_spBgUnfilled;  // at exactly 100, and otherwise
  Color m_normalColor{1, 1, 1, 1}, m_overdraftColor{1, 1, 1, 1};
  List<Ptr<SpBarSingle>> m_bars;

  void SetPercentage(int32_t percentage);  // from -100, which is all overdrawn, to 100

  HIDDEN void Awake() override;

 private:
  void SetOverdraft(bool on);

  int32_t m_lastPercentage = 0;
};

}  // namespace zarn
