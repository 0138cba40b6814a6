#pragma once

#include "app/battle/fwd.h"
#include "engine/ui/graphics/label.h"

namespace zarn::Moxa::UI {
class Prompter;
}

namespace zarn {

// Shows how many hits and kills in a row a player has.
class BattleUIComboPanel : public Component {
 public:
  bool AutoDetectSourcePlayer = true;  // without a player, that of the battle
  Ptr<Text> TextCombo, TextComboKill;
  Ptr<Moxa::UI::Prompter> PromptCombo, PromptComboKill;  // tell what these numbers are

  void SetPlayer(Ptr<PlayerObj> pl) { m_playerObjCache = pl; }

 protected:
  void Start() override;
  void Update() override;
  void OnDisable() override { m_playerObjCache = nullptr; }

 private:
  static void Show(Text* text, int32_t& last, int32_t count);

  int32_t m_lastCombo = -1, m_lastComboKill = -1;
  Ptr<PlayerObj> m_playerObjCache;
};

}  // namespace zarn
