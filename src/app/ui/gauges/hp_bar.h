#pragma once

#include "engine/gfx/color.h"
#include "engine/scene/component.h"
#include "engine/scene/vectors.h"

namespace zarn {

class Image;
class TweenAnimation;
namespace Moxa::VFX {
class VFXEffectPlayer;
}

// A bar of hit points. A loss shows at once and leaves a shadow behind that drains; a gain grows. Whoever has it
// tells it the ratio once in each frame.
class HpBarBase : public Component {
 public:
  enum class Status : int32_t { None = 0, Dec = 1, Inc = 2 };

  Ptr<Image> Hp, Shadow, PvpMark;
  Ptr<TweenAnimation> HpAnimation;  // of each loss
  float HealthBarGrowSpeed = 2;     // bars a second
  Ptr<Moxa::VFX::VFXEffectPlayer> HealthBarGrowFX, HealthBarDecFX;  // at the bar's tip

  HIDDEN void Begin(float ratio);        // of somebody new: nothing has been gained or lost yet
  virtual void ForceUpdateHpFill() = 0;  // without growing
  // 0: the local player's, 1: an opponent's, 2: a team mate's. These show a mark, or nothing, in the bar's place.
  void SetPvpDisplayMode(int32_t mode, bool force);
  void SetOBMode(bool on);  // for observers: always the bar
  void SetIsElite(bool elite);

 protected:
  void Feed(float ratio);
  void Redraw();  // as it stands
  virtual void ShowHp(float ratio) = 0;
  virtual void ShowShadow(float ratio) = 0;
  virtual float TipOf(float ratio) const = 0;  // along the bar
  virtual bool MayPlay(bool /*isGain*/) { return true; }
  virtual const char* MarkOf(int32_t mode) const = 0;

  float m_Ratio = 0;

 private:
  void Change(float old);
  void Advance();
  void PlaceAtTip(const Ptr<Moxa::VFX::VFXEffectPlayer>& effect, float ratio) const;

  Status m_Status = Status::None;
  float m_shadowSpeed = 0;
  float shownHp = 0, shownShadow = 0;
  int32_t m_pvpMode = -1;
  bool m_isOBMode = false;
};

// Made of images that are filled.
class HpBar : public HpBarBase {
 public:
  float HealthBarIncFXCD = 0.2f, HealthBarDecFXCD = 0.2f;  // least seconds between two effects

  void DoUpdate(float ratio);
  void ForceUpdateHpFill() override { ShowHp(m_Ratio); }
  // Previews a change: added to what is filled.
  PROPERTY float TempHpFillDeltaForShow() const { return previewed; }
  void SetTempHpFillDeltaForShow(float ratio) { previewed = ratio; }

  HIDDEN void Awake() override;

 private:
  void ShowHp(float ratio) override;
  void ShowShadow(float ratio) override;
  float TipOf(float ratio) const override;
  bool MayPlay(bool isGain) override;
  const char* MarkOf(int32_t mode) const override { return mode == 0 ? "ImgPlayerMark" : "ImgPlayerMark2"; }

  float previewed = 0;
  float m_FXCDRemain = 0;
};

// Made of images that change their width.
class BattleUIPlayerStatusV2_HpBar : public HpBarBase {
 public:
  void DoUpdate(float totalWidth, float ratio);
  void ForceUpdateHpFill() override { ShowHp(m_Ratio); }

  HIDDEN void Awake() override;

 private:
  void ShowHp(float ratio) override;
  void ShowShadow(float ratio) override;
  float TipOf(float ratio) const override;
  const char* MarkOf(int32_t mode) const override { return mode == 0 ? "ImgPlayerMark2" : "ImgPlayerMark"; }

  float m_ImageHPTiledCurWidth = 200;  // of a full bar
};

}  // namespace zarn
