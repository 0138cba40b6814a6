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
  std::string TextHPFormat = "{0}/{1}";
  bool AdaptiveTiledHPRule = false;
  Ref<BattleUIHPTileRule> HPRule;
  Ptr<Transform> HPRControlScale;
  Ptr<Moxa::VFX::VFXEffectPlayer> HpbarFXSafe, HpbarFXDanger;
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

  virtual void ShowPlayer(Ptr<PlayerObj> player);
  void SetPvpHpBarMode(int32_t mode);
  void SetOBMode(bool on);
  void SetTempHpFillRateForShow(float ratio);
  PROPERTY Color tintColor() const { return m_tintColor; }
  void SetTintColor(Color color) { m_tintColor = color, RefreshColor(); }
  void RefreshColor();
  PROPERTY bool ShowReborn() const { return m_ShowReborn; }
  void SetShowReborn(bool isShown);
  PROPERTY Ptr<zarn::HpBar> CurrentHpBar() const { return m_currentHpBar; }

 private:
  Ptr<zarn::HpBar> m_currentHpBar;
  Color m_tintColor{1, 1, 1, 1};
};

}  // namespace zarn
