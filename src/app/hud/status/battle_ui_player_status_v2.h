#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/scene/vectors.h"
#include "fixed/fp.h"
#include "framework/core/delegated_behaviour.h"

namespace zarn {

class BattleUIPlayerBuffIconList;
class BattleUIPlayerStatusV2_HpBar;
class Image;
class Label;
class MeshText;
class RectTransform;
namespace Moxa::UI {
class Prompter;
}
namespace Moxa::VFX {
class VFXEffectPlayer;
}

// The status of the player's hero. The bar of hit points grows with their maximum.
class BattleUIPlayerStatusV2 : public Moxa::Core::DelegatedBehaviour {
 public:
  enum class RebornShowMode : int32_t { Hide = 0, Show = 1, ShowAboveZero = 2 };

  // Sprites that scripts choose among
  static constexpr const char *HpBarAtlas = "Fight", *HpBarSprite_Normal = "HpProgress0",
                              *HpLockSprite_Normal = "HpProgressLock";
  static constexpr const char *HpBarSprite_NoSep = "HpProgress01", *HpLockSprite_NoSep = "HpProgressLock2";

  Ptr<BattleUIPlayerStatusV2_HpBar> HpBar;
  Ptr<RectTransform> Content;  // as wide as the bar
  Ptr<Image> ImageHPBGTiled, ImageHPTiled, ImageHealableHp, ImageLockedHp, ImageLockedHpForShop;
  Ptr<Label> TextHP;
  std::string TextHPFormat = "{0}/{1} {2}%";  // hit points, their maximum, and how far it has grown
  Ptr<Transform> HPRControlScale;
  Ptr<Moxa::VFX::VFXEffectPlayer> HpbarFXSafe, HpbarFXDanger;
  float m_SafeHpr = 0.4f;
  Ptr<GameObject> PanelMP;  // for scripts, as the next ones of shield and warning
  Ptr<Image> ImageMP;
  Ptr<Label> TextMP;
  Ptr<GameObject> PanelShield;
  Ptr<Image> ImageShield;
  Ptr<GameObject> PanelWarning;
  Ptr<Image> ImageWarning;
  Ptr<BattleUIPlayerBuffIconList> BuffIconList;
  Ptr<GameObject> PanelReborn;
  Ptr<Label> TextRebornCount;
  bool RebornShowXBeforeText = true;
  Ptr<Moxa::UI::Prompter> RebornPlPrompt;
  Ptr<GameObject> PanelHealthFlask;
  Ptr<Label> TextHealthFlaskCount;
  bool HealthFlaskShowXBeforeText = true;
  Ptr<Moxa::UI::Prompter> HealthFlaskPlPrompt;
  Ptr<Moxa::VFX::VFXEffectPlayer> HealthFlaskDecFx;

  virtual void ShowPlayer(Ptr<PlayerObj> player);
  void SetOBMode(bool on);
  SAVED PROPERTY RebornShowMode ShowReborn() const { return m_ShowReborn; }
  void SetShowReborn(RebornShowMode mode);
  SAVED PROPERTY RebornShowMode ShowHealthFlask() const { return m_ShowHealthFlask; }
  void SetShowHealthFlask(RebornShowMode mode);
  virtual void SetTempHpFillRateForShow(float ratio);  // previews what a shop offers
  virtual void ForceRefreshContentSize(float maximum, float beforeBattle);
  Vector3 GetHpBarRightPoint() const;
  PROPERTY Ptr<BattleUIPlayerStatusV2_HpBar> CurrentHpBar() const { return HpBar; }

  HIDDEN void Awake() override;

 protected:
  struct HpComponents {
    float hp = 0, maximum = 0, baseMaximum = 0, healable = 0, locked = 0;
    float real = 0;  // the maximum with what is locked of it
  };

  virtual HpComponents GetHpComponents() const;
  virtual float WidthBasis(const HpComponents& hp) const { return hp.maximum; }  // what the bar's width and filling go by
  virtual void refreshHPFill(const HpComponents& hp, float ratio);
  virtual void RefreshFrame();
  virtual void RefreshMp();
  virtual void RefreshReborn();
  virtual void RefreshHealthFlask();
  const ActorAttrMgr* Attr() const;  // null while there is no player
  void ShowMp(Fp mp, Fp maximum);
  static bool IsShown(RebornShowMode mode, int32_t count);
  std::string FlaskText(int32_t count) const;

  Ptr<PlayerObj> m_playerSelfCached;
  float m_HPBarOriWidth = 200, m_HPBarCurWidth = 200,
        m_HPBarCurWidthIncludeLocked = 200;  // before the battle, now, the larger one
  float m_OriMaxHpCached = 1000;
  int32_t m_lastRebornCount = -1, m_lastHealthFlaskCount = -1;

 private:
  void Update() override;
  void RefreshHp();

  RebornShowMode m_ShowReborn = RebornShowMode::ShowAboveZero, m_ShowHealthFlask = RebornShowMode::ShowAboveZero;
  int32_t m_lastHPMax = -1, m_lastHP = -1, m_lastHealabeHp = -1;
  float m_lastLockedHpr = -1;
  Fp m_lastMp = -1;
};

}  // namespace zarn
