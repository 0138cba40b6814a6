#pragma once

#include <string>
#include <unordered_map>

#include "app/battle/overhead/blessing_icons.h"
#include "engine/gfx/color.h"

namespace zarn {

class BattleUIPotentialIconOrderList;

// What the window's script wants to see in one place.
class BattleUIPotentialIconOrderParam : public Object {
 public:
  int32_t Order = 0;  // for the script
  int32_t PotentialId = 0;
  int32_t TriggerId = 0;  // of the hero's trigger that tells about it
  int32_t Num = 0;        // of marks
  int32_t IsUltra = 0;
  bool IsTestPotential = false;
  int32_t ActionId = 0;   // whose picture takes the place of its own; 0: none
};

// A potential: how long it waits, or how much of the MP that its skill costs is there.
class BattleUIPotentialIcon : public Component {
 public:
  Ptr<Image> ProgBG, BG, Prog, Gray, HiProg, Prog2A, Prog2B;  // all by their names in the template
  Ptr<Moxa::UI::Prompter> Prompt;
  Ptr<GameObject> Detail, MpTextPanel, MpTextPanel2;
  Ptr<GameObject> PlProg1, PlProg2;  // with one bar, and with two
  Ptr<Label> Text, TextCount, TextMpHead, TextMp;
  Ptr<Transform> GroupNum;
  static inline Color MpNegativeColor{154 / 255.0f, 56 / 255.0f, 56 / 255.0f, 1};

  UNSAVED Ptr<BattleUIPotentialIconOrderList> Parent;
  UNSAVED int32_t BuffId = 0;  // the potential
  UNSAVED bool IsUltraSkill = false, IsTestPotential = false;

  void ShowTotalRefresh(const ActorBuffUIShowStatus& status);
  void RefreshByFrame(const ActorBuffUIShowStatus& status);
  void SetMpTextFormat(bool isShown, const std::string& head);
  void Hide() { transform().SetLocalScale({}); }
  void SetEmpty();
  void OnClick();

  HIDDEN void Awake() override;

 private:
  struct Cost {
    int32_t slot = 0;  // 0: none
    float amount = 100;
  };

  void ShowMarks(int32_t count);
  void autoGetCostMpData(const ActorBuffUIShowStatus& status);
  void TakeCostOfTrigger(int32_t blessId);
  void TakeCostOfSkill(int32_t blessId);
  float MpOf(const Cost& cost) const;
  void ShowOneBar(const ActorBuffUIShowStatus& status);
  void ShowTwoBars();
  void ShowTint(bool isCovered);
  static void ShowBar(const Ptr<Image>& bar, float ratio);

  Cost first, second;
  bool m_mpShowPanel = false;
  Color iconColor{1, 1, 1, 1};
};

// The potentials of a hero, in the order of the script.
class BattleUIPotentialIconOrderList : public Component {
 public:
  bool StaticalUI = false;  // changes only when it is told to
  UNSAVED zarn::List<Ref<BattleUIPotentialIconOrderParam>> ListParams;
  Ptr<Moxa::UI::UIList> List;  // the first one below it
  Event<int32_t> OnIconClick;

  PROPERTY const zarn::List<Ptr<BattleUIPotentialIcon>>& Children() const { return icons; }
  PROPERTY Ptr<PlayerObj> Player() const { return hero; }
  void SetPlayer(Ptr<PlayerObj> player) { SetPlayerAndRefresh(player); }
  void SetPlayerAndRefresh(Ptr<PlayerObj> player);
  void Refresh(bool full);
  Ref<Sprite> GetSprite(const std::string& sprite);
  void OnClick(int32_t id) { OnIconClick.Raise(id); }
  int32_t FindIndexByBlessId(int32_t id) const;  // -1: no icon shows it
  PROPERTY int32_t ActorBaseId() const;

  HIDDEN void Awake() override;

 private:
  struct Entry {
    ActorBuffUIShowStatus status;
    Ref<BattleUIPotentialIconOrderParam> param;
  };

  void Update() override;
  void CollectEntries();
  const std::string& ActionIcon(uint32_t iconId);
  int32_t FindNew() const;
  void ShowAll();

  zarn::List<Ptr<BattleUIPotentialIcon>> icons;
  Ptr<PlayerObj> hero;
  zarn::List<Entry> m_BuffStatus;
  IconSprites m_spriteCache;
  int32_t m_lastCount = -1;
  float m_lastTotalUpdateTime = -1;  // of the hero's triggers
  std::string m_AtlasNameCached;
  HIDDEN std::unordered_map<uint32_t, std::string> actionIconCache;
};

}  // namespace zarn
