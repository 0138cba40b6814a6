#pragma once

#include "app/battle/fwd.h"
#include "engine/core/list.h"
#include "engine/gfx/color.h"
#include "engine/ui/events/event_handlers.h"
#include "framework/core/delegated_behaviour.h"
#include "host/commands/input_cmd.h"

namespace zarn {

class BattleSkillBtnList;
class Image;
class Label;
namespace Moxa::UI {
class Prompter;
class UIChildrenSwitcher;
}
namespace Moxa::VFX {
class VFXEffectPlayer;
}

enum class BattleSkillBtnShowType : int32_t { Hide = 0, ShowIfValid = 1 };

struct IconAndIndex {
  Ptr<Image> Icon;
  int32_t Index = 0;  // among the icons of the skill
};

// Shows MP.
struct FilledImageAndRange {
  Ptr<Image> MPIcon;
  float RemapMin = 0, RemapMax = 1;  // what is filled without MP, and with all
  Color PositiveColor{1, 1, 1, 1}, NegetiveColor{1, 0, 0, 1};
};

// What one group of skills would do next, and whether it can.
class BattleSkillBtn : public Moxa::Core::DelegatedBehaviour,
                       public IPointerDownHandler,
                       public IPointerUpHandler,
                       public IBeginDragHandler,
                       public IDragHandler,
                       public IEndDragHandler {
 public:
  zarn::InputCmd InputCmd = zarn::InputCmd::None;  // the button hides while this is blocked
  PlayerSkillGroup SkType = PlayerSkillGroup::None;
  int32_t CalcMpMaxWithPotentialOrderId = 0;  // above 0: the MP needed is that of this potential's skill
  List<IconAndIndex> Icon;
  Ptr<Image> Quality;
  Ptr<GameObject> GoMP;
  List<FilledImageAndRange> ImageMP;
  Ptr<Label> TextMp;
  Ptr<Moxa::UI::UIChildrenSwitcher> SwitchState;  // full of MP, pressed, usual, can't be used, without a skill
  Ptr<Moxa::UI::Prompter> Prompt;
  bool ShowMP = false;
  bool EnableDragControl = false;  // for scripts
  Ptr<Moxa::VFX::VFXEffectPlayer> FXMpReady, FXMpGrow, FXAutoCast;
  float FxMpGrowDeltaThreshold = 1;
  bool AutoCallUpdate = false;  // without a list
  bool AutoRefreshPrompt = true;
  BattleSkillBtnShowType ShowType = BattleSkillBtnShowType::ShowIfValid;

  void Init(Ptr<BattleSkillBtnList> list, Ptr<PlayerObj> player);
  // In place of what the chain would do next; none: the chain again.
  void SetOverrideSkill(Ref<PlayerSkill> skill, bool refreshMpMax);
  void UpdateCtrls();
  void UpdateLogic(float) {}
  PROPERTY bool IsPressing() const { return m_pressHoldTime > 0; }
  PROPERTY bool IsPressable() const { return isPressable; }
  PROPERTY Ptr<PlayerSkillChain> SkillChain() const { return m_skillChain; }

  void OnPointerDown(PointerEvent&) override { m_pressHoldTime = 0.0001f; }
  void OnPointerUp(PointerEvent&) override { m_pressHoldTime = 0; }
  void OnBeginDrag(PointerEvent&) override { m_dragAccumulated = {}; }
  void OnDrag(PointerEvent& event) override { m_dragAccumulated = m_dragAccumulated + event.delta; }
  void OnEndDrag(PointerEvent&) override { m_pressHoldTime = 0; }

 private:
  // What the battle says in this frame
  struct Mp {
    float now = 0, before = 0;
    bool isLimited = false, isReady = false, isNegative = false;
  };

  void LateUpdate() override;
  Ref<PlayerSkill> ShownSkill() const;
  float FindMpMax() const;
  bool TryFindPotentialMp(float& mp) const;
  void ShowSkill(const Ref<PlayerSkill>& skill);
  void showIcon(const PlayerSkill& skill, int32_t quality);
  bool IsCooling() const;
  void ShowState(const Mp& mp) const;
  void PlayMpEffects(const Mp& mp);
  void ShowMpValues(const Mp& mp);

  Ptr<PlayerObj> m_player;
  Ptr<PlayerSkillChain> m_skillChain;
  Ref<PlayerSkill> m_LastSkill, m_OverrideSkillFromExtern;
  float m_pressHoldTime = 0;
  Vector2 m_dragAccumulated;
  float m_lastMp = 999, m_mpMaxCached = 100;
  bool m_lastFrameMpReady = true, isPressable = false;
};

// All skill buttons of a player: those below it, by their group.
class BattleSkillBtnList : public Component {
 public:
  List<Ptr<BattleSkillBtn>> SkillBtns;
  bool AutoActiveByInputBlockState = true;

  void Init(Ptr<PlayerObj> player);
  void RefreshInputBlockState();
  void MarkFullRebuild() { m_ForceRebuild = true; }
  Ptr<BattleSkillBtn> FindBySkillType(PlayerSkillGroup group) const;
  PROPERTY int32_t Count() const { return SkillBtns.Count(); }
  Ptr<BattleSkillBtn> operator[](int32_t index) const;  // none outside
  PROPERTY Ptr<PlayerObj> PlayerCached() const { return m_player; }

 private:
  void Update() override;
  void LateUpdate() override;
  void SwitchUltra();

  Ptr<PlayerObj> m_player;
  bool m_ForceRebuild = false;
};

}  // namespace zarn
