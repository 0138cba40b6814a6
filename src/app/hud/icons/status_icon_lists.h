#pragma once

#include <string>

#include "app/battle/overhead/blessing_icons.h"

namespace zarn {

class RawImage;
class SimpleStatusIconList;

// One effect in a row of them: a picture, how long it waits, and what it is about.
class SimpleStatusIcon : public Component {
 public:
  Ptr<Moxa::UI::Prompter> Prompt;  // all by their names in the template
  Ptr<GameObject> Detail, Disabled;
  Ptr<Image> Prog, ProgBG, HiProg;
  Ptr<Label> Text, TextCount;
  UNSAVED Ptr<SimpleStatusIconList> Parent;

  void ShowTotalRefresh(const ActorBuffUIShowStatus& status);
  void RefreshByFrame(const ActorBuffUIShowStatus& status);
  void Hide() { transform().SetLocalScale({}); }
  void SetEmpty();
  void OnClick();

  HIDDEN void Awake() override;

 protected:
  virtual void ShowPicture(const ActorBuffUIShowStatus& status) = 0;
  virtual void Explain(const ActorBuffUIShowStatus& status) = 0;

 private:
  int32_t m_Id = 0;
  int32_t m_lastInActive = -1;
};

class BattleUITalentIcon : public SimpleStatusIcon {
 public:
  Ptr<Image> BG, Quality;
  HIDDEN void Awake() override;

 private:
  void ShowPicture(const ActorBuffUIShowStatus& status) override;
  void Explain(const ActorBuffUIShowStatus& status) override;
};

class BattleUIBoughtAttrToResIcon : public SimpleStatusIcon {
 public:
  Ptr<RawImage> BG;
  Ptr<Image> Quality;
  HIDDEN void Awake() override;

 private:
  void ShowPicture(const ActorBuffUIShowStatus& status) override;
  void Explain(const ActorBuffUIShowStatus& status) override;
};

// A row of these. The window's script says when it changes.
class SimpleStatusIconList : public Component {
 public:
  Ptr<Moxa::UI::UIList> List;  // the first one below it
  Ptr<Label> TextCount;        // by this name
  Event<int32_t> OnIconClick;  // with the number of the effect

  PROPERTY const zarn::List<Ptr<SimpleStatusIcon>>& Children() const { return icons; }
  PROPERTY Ptr<PlayerObj> Player() const { return hero; }
  void SetPlayer(Ptr<PlayerObj> player) { hero = player; }
  void Refresh();
  void OnClick(int32_t id) { OnIconClick.Raise(id); }

  HIDDEN void Awake() override;

 protected:
  virtual void Collect(zarn::List<ActorBuffUIShowStatus>& status) = 0;
  Ptr<PlayerObj> hero;

 private:
  zarn::List<Ptr<SimpleStatusIcon>> icons;
  zarn::List<ActorBuffUIShowStatus> m_BuffStatus;
  int32_t m_lastCount = -1;
};

class BattleUITalentIconList : public SimpleStatusIconList {
 public:
  Ref<Sprite> GetSprite(const std::string& atlas, const std::string& sprite);

 private:
  void Collect(zarn::List<ActorBuffUIShowStatus>& status) override;
  IconSprites m_spriteCache;
};

// Devices from the battle's shop
class BattleUIBoughtAttrToResIconList : public SimpleStatusIconList {
 private:
  void Collect(zarn::List<ActorBuffUIShowStatus>& status) override;
};

}  // namespace zarn
