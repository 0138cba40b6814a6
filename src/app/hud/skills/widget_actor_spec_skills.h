#pragma once

#include <array>
#include <string>

#include "app/battle/fwd.h"
#include "engine/gfx/sprite.h"
#include "framework/core/delegated_behaviour.h"

namespace zarn {

class BattleSkillBtn;
class Image;
namespace Vantor {
class Cutscene;
}

// What single heroes have of their own among the skill buttons.
class WidgetActorSpecSkillsBase : public Moxa::Core::DelegatedBehaviour {
 public:
  int32_t PlayerOrder = 0;
  UNSAVED Ptr<zarn::PlayerObj> PlayerObj;

  virtual void InitBindPlayer(int32_t playerOrder, Ptr<zarn::PlayerObj> player);
  virtual void RefreshUI() {}

  HIDDEN void OnDestroy() override;
};

// His attack and skill follow the stick, and the style in which he fights.
class WidgetActorSpecSkills_morve : public WidgetActorSpecSkillsBase {
 public:
  Ptr<BattleSkillBtn> ButtonAttack, ButtonSkill;  // by these names in the template
  Ptr<Image> ImageNumber, OverrideIconAttack, OverrideIconSkill;
  Ptr<Vantor::Cutscene> CutsceneSwitch;

  void InitBindPlayer(int32_t playerOrder, Ptr<zarn::PlayerObj> player) override;
  void RefreshUI() override;

 private:
  static constexpr int32_t styleCount = 3;
  using Sprites = std::array<std::array<Ref<Sprite>, 3>, styleCount>;  // by style; neutral, up, down

  void Update() override;
  void FindParts();
  void FitLater();
  int32_t Style() const;
  void RefreshDirection(int32_t direction);

  Sprites attackSprites, skillSprites;
  int32_t m_lastUpdateInputDir = 0;  // -1: down, 1: up
  int32_t m_oldStyle = 0;
};

}  // namespace zarn
