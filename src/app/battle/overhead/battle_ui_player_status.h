/*
 * Declares the status display of one actor and the rule that sets its tile width. The public parts
 * and settings are filled in from outside, while the private fields hold the chosen bar, the actor
 * and the values last drawn, which the Refresh methods compare with the current ones. ShowPlayer
 * has to be called before anything is refreshed.
 */
#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/gfx/color.h"
#include "engine/scene/component.h"

namespace zarn {

class BattleUIPlayerBuffIconList;
class HpBar;
class Image;
class Text;
namespace Moxa::UI {
class Prompter;
}
namespace Moxa::VFX {
class VFXEffectPlayer;
}

class BattleUIHPTileRule : public Object {
 public:
  float StandardHPMaxValue = 1000;  // at which tiles have their full width
};

// Hit points, shield, MP and revivals of one player or monster. Each part may be missing.
class BattleUIPlayerStatus : public Component {
 public:
  Ptr<zarn::HpBar> HpBar, HpPvpBar;
  Ptr<Image> ImageHPTiled, ImageHPBGTiled, ImageHealableHp, ImageLockedHp;
  Ptr<Text> TextHP;
  // {0} is the current value, {1} the maximum.
  std::string TextHPFormat = "{0}/{1}";
  // Takes effect only together with HPRule; otherwise the tiles keep their full width.
  bool AdaptiveTiledHPRule = false;
  Ref<BattleUIHPTileRule> HPRule;
  // Its x scale follows the ratio of hit points, 0.5 at half.
  Ptr<Transform> HPRControlScale;
  Ptr<Moxa::VFX::VFXEffectPlayer> HpbarFXSafe, HpbarFXDanger;
  // Share of the maximum from which HpbarFXSafe shows instead of HpbarFXDanger.
  float m_SafeHpr = 0.4f;
  Ptr<GameObject> PanelMP;
  Ptr<Image> ImageMP;
  Ptr<Text> TextMP;
  Ptr<GameObject> PanelShield;
  Ptr<Image> ImageShield;
  Ptr<GameObject> PanelWarning;
  Ptr<Image> ImageWarning;
  Ptr<BattleUIPlayerBuffIconList> BuffIconList;
  bool m_ShowReborn = true;
  Ptr<GameObject> PanelReborn;
  Ptr<Image> ImageReborn;
  Ptr<Text> TextRebornCount;
  Ptr<Moxa::UI::Prompter> RebornPlPrompt;

  virtual void ShowPlayer(Ptr<PlayerObj> player);
  void SetPvpHpBarMode(int32_t mode);
  void SetOBMode(bool on);
  void SetTempHpFillRateForShow(float ratio);
  SAVED PROPERTY Color tintColor() const { return m_tintColor; }
  // The colour is stored first, since RefreshColor paints from the field.
  void SetTintColor(Color color) { m_tintColor = color, RefreshColor(); }
  void RefreshColor();
  PROPERTY bool ShowReborn() const { return m_ShowReborn; }
  void SetShowReborn(bool isShown);
  // Null until ShowPlayer has chosen a bar.
  PROPERTY Ptr<zarn::HpBar> CurrentHpBar() const { return m_currentHpBar; }

  HIDDEN void Awake() override;

 private:
  void Update() override;
  void RefreshHp(const ActorAttrMgr& attr);
  void RefreshMp(const ActorAttrMgr& attr);
  void RefreshShield(const ActorAttrMgr& attr);
  void RefreshReborn(const ActorAttrMgr& attr);

  Ptr<zarn::HpBar> m_currentHpBar;
  Color m_tintColor{1, 1, 1, 1};
  Ptr<PlayerObj> m_playerSelfCached;
  // As they were shown last
  float m_lastShield = -1, m_lastLockHpr = -1;
  // -1 stands for nothing shown yet, so a first value of 0 is still drawn.
  int32_t m_lastHPMaxFullBar = -1, m_lastHP = -1, m_lastHealabeHp = -1, m_lastRebornCount = -1, m_lastMp = -1;
  // As the template has them
  float m_ImageHPTiledOriWidth = 0, m_ImageHPBGTiledOriWidth = 0, m_ImageRebornOriWidth = 0;
};

}  // namespace zarn
