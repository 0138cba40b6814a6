#pragma once

#include <string>
#include <unordered_map>

#include "app/battle/values/actor_values.h"
#include "engine/core/event.h"
#include "engine/core/list.h"
#include "engine/gfx/sprite.h"
#include "engine/scene/component.h"

namespace zarn {

class BattleUIPlayerBuffIconList;
class Image;
class Label;
namespace Moxa::UI {
class Prompter;
class UIList;
}
namespace Moxa::VFX {
class VFXEffectPlayer;
}

// Sprites by name, which stay loaded as long as their list lives. What is missing is looked for once.
class IconSprites {
 public:
  Ref<Sprite> Get(const std::string& atlasPath, const std::string& sprite, const Ptr<Object>& list);

 private:
  std::unordered_map<std::string, Ref<Sprite>> sprites;
};

// One blessing, or those of a trigger group together.
class BattleUIPlayerBuffIcon : public Component {
 public:
  Ptr<Image> BG, Prog, ProgBG, HiProg, TriggerGroup, GradationImg, Gray, DisabledImg;  // by these names in the template
  Ptr<Moxa::UI::Prompter> Prompt;
  Ptr<Label> TextCount;
  Ptr<Moxa::VFX::VFXEffectPlayer> FXReady;
  std::string QualityAtlas = "Fight", QualitySprite = "TacticBG_{0}";
  std::string GradationAtlas = "PDA2", GradationSprite = "ImgTacticsrRank{0}";
  bool PresetSpriteSize = false;  // pictures keep the template's sizes
  UNSAVED Ptr<BattleUIPlayerBuffIconList> Parent;
  UNSAVED int32_t BuffId = 0;     // the blessing; 0: none
  UNSAVED List<ActorBuffUIShowStatus> Buffs;

  HIDDEN void ShowTotalRefresh(const ActorBuffUIShowStatus* status, const List<ActorBuffUIShowStatus>& buffs);
  void RefreshByFrame(const ActorBuffUIShowStatus& status);
  void SetTriggerGroup(EPlayerTriggerGroup group) { m_triggerGroup = group; }
  void Hide() { transform().SetLocalScale({}); }

  HIDDEN void Awake() override;

 private:
  void ShowBlessing(const ActorBuffUIShowStatus& status);
  void ShowEmptyGroup();
  void SetPicture(const Ptr<Image>& image, const Ref<Sprite>& sprite) const;
  void PlayReady();

  EPlayerTriggerGroup m_triggerGroup = EPlayerTriggerGroup::None;
  int32_t m_lastInActive = -1;
  bool m_lastFrameReady = true;
};

// The blessings of a hero: one icon for each trigger group, then those that belong to none.
class BattleUIPlayerBuffIconList : public Component {
 public:
  bool StaticalUI = false;              // changes only when it is told to
  bool PosControlByLayoutGroup = false;
  bool ReverseBaseGroupPos = false;     // of the groups
  bool HideEmptyGroups = false;         // each appears with its first blessing
  Ptr<Moxa::UI::UIList> List;           // without one, that below "IconList"
  Ptr<Label> TextCount;
  Event<int32_t> OnIconClick;
  int32_t IconPerLine = 15;
  float GridX = -68, GridY = 74;        // from icon to icon, and from line to line
  float AdvanceX = -34, AdvanceXEvenLine = -34;

  PROPERTY const zarn::List<Ptr<BattleUIPlayerBuffIcon>>& Children() const { return icons; }
  PROPERTY Ptr<PlayerObj> Player() const { return hero; }
  void SetPlayer(Ptr<PlayerObj> player);
  void SetPlayerAndRefresh(Ptr<PlayerObj> player);
  Ref<Sprite> GetSprite(const std::string& atlasPath, const std::string& sprite) {
    return m_spriteCache.Get(atlasPath, sprite, this);
  }
  static std::string GetAtlasByBlessId(int32_t blessId);
  int32_t FindIndexById(int32_t triggerId) const;  // -1: no icon holds it
  int32_t GetBlessCount() const;
  void Reposition();

  HIDDEN void Awake() override;

 private:
  void Update() override;
  void CollectBlessings();
  void totalRefresh();
  void ShowGroup(BattleUIPlayerBuffIcon& icon, EPlayerTriggerGroup group);
  void ShowExtras();
  void expandIconCount(int32_t count);
  void PlayAdded(int32_t triggerId);
  void RefreshBars();
  EPlayerTriggerGroup GroupAt(int32_t slot) const;

  zarn::List<Ptr<BattleUIPlayerBuffIcon>> icons;
  Ptr<PlayerObj> hero;
  zarn::List<ActorBuffUIShowStatus> m_BuffStatus;
  IconSprites m_spriteCache;
  float m_lastTotalUpdateTime = -1;  // of the hero's triggers
};

}  // namespace zarn
