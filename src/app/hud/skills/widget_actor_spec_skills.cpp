/*
 * Drives the attack and skill buttons of one hero, whose icons and skill depend on a fighting
 * style and on the stick being neutral, up or down. InitBindPlayer must run first: it stores the
 * player, finds the widgets and loads the sprites that later refreshes index. RefreshUI then draws
 * what belongs to the style, and Update calls RefreshDirection when the stick enters another zone.
 * Both read the style anew from the player's ExtParams through Style.
 */
#include "app/hud/skills/widget_actor_spec_skills.h"

#include <algorithm>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/cutscene/cutscene.h"
#include "app/hud/skills/battle_skill_btn.h"
#include "app/ui/binding/optional_parts.h"
#include "app/ui/layout/ui_size_fitter.h"
#include "app/ui/widgets/prompter.h"
#include "engine/core/format.h"
#include "framework/locale/localization_manager.h"
#include "host/script/js_manager.h"
#include "host/utility/trans_query.h"
#include "math/support/param_set.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using Direction = ActorVirtualButtonConfig::EInputDirection;

constexpr int32_t morve = 103801;

// By style; neutral, up, down
constexpr const char* actions[][3] = {
    {"skill_N", "skill_UN", "skill_DN"}, {"skill_A", "skill_UA", "skill_DA"}, {"skill_B_start", "skill_UB", "skill_DB"}};

// Maps a direction to its column in the tables: 0 stays 0, 1 gives 1 and -1 gives 2.
constexpr size_t PlaceOf(int32_t direction) { return direction == 0 ? 0 : direction > 0 ? 1 : 2; }

// Fills a button's hint from two text keys: "MorveAtk" with number 1 reads ActorAction_MorveAtk_1
// and ActorAction_MorveAtkDesc_1.
void Explain(const Ptr<BattleSkillBtn>& button, const std::string& action, int32_t number) {
  const auto texts = Localization::LocalizationManager::Instance();
  if (!button || !button->Prompt || !texts) return;
  const std::string suffix = "_" + std::to_string(number);
  button->Prompt->InitText(texts->GetString("ActorAction_" + action + suffix),
                           texts->GetString("ActorAction_" + action + "Desc" + suffix));
}

}  // namespace

void WidgetActorSpecSkillsBase::InitBindPlayer(int32_t playerOrder, Ptr<zarn::PlayerObj> player) {
  PlayerOrder = playerOrder;
  PlayerObj = player;
}

void WidgetActorSpecSkillsBase::OnDestroy() {
  PlayerObj = nullptr;
  DelegatedBehaviour::OnDestroy();
}

void WidgetActorSpecSkills_morve::InitBindPlayer(int32_t playerOrder, Ptr<zarn::PlayerObj> player) {
  // The base call comes first because Style, used by RefreshUI below, reads the PlayerObj it
  // stores.
  WidgetActorSpecSkillsBase::InitBindPlayer(playerOrder, player);
  FindParts();
  for (int32_t style = 0; style < styleCount; ++style) {
    for (const Direction direction : {Direction::None, Direction::Up, Direction::Down}) {
      const auto sprite = [&](InputCmd command) {
        return BattleUtils::GetSpriteFromActorVirtualButtonConfig(morve, style, command, direction);
      };
      // The enum value is used as the column here but PlaceOf when reading, so None, Up and Down
      // must be 0, 1 and 2.
      attackSprites[style][static_cast<size_t>(direction)] = sprite(InputCmd::Attack);
      skillSprites[style][static_cast<size_t>(direction)] = sprite(InputCmd::Skill);
    }
  }
  DelayInvokeInScaledSeconds(0.1f, {this, &WidgetActorSpecSkills_morve::FitLater});
  for (const Ptr<BattleSkillBtn>& button : {ButtonAttack, ButtonSkill}) {
    if (button) button->Init({}, player);
  }
  RefreshUI();
}

void WidgetActorSpecSkills_morve::FindParts() {
  // The type to look for is deduced from the member, so the name must belong to a part of that
  // type.
  const auto find = [this]<class T>(Ptr<T>& part, const char* name) { part = TransQuery::Query<T>(&transform(), name); };
  find(ButtonAttack, "ButtonAttack");
  find(ButtonSkill, "ButtonSkill");
  find(ImageNumber, "ImageNumber");
  find(OverrideIconAttack, "OverrideIconAttack");
  find(OverrideIconSkill, "OverrideIconSkill");
  find(CutsceneSwitch, "CutsceneSwitch");
}

// His own button takes the place of the usual one.
void WidgetActorSpecSkills_morve::FitLater() {
  const auto scripts = JsManager::Instance();
  const std::string call =
      Format("require('GamePlay/Battle/BattleJsExternCall').GetSkillListUIByPlayerOrder({0});", PlayerOrder);
  const auto list = scripts ? scripts->Env()->Eval<Ptr<BattleSkillBtnList>>(call, "chunk") : nullptr;
  // Without scripts or a list there is no button to hide, and only the fitter below is marked for
  // a new layout.
  if (const auto usual = list ? list->FindBySkillType(PlayerSkillGroup::Skill1) : nullptr) {
    usual->ShowType = BattleSkillBtnShowType::Hide;
    usual->gameObject().SetActive(false);
  }
  if (const auto fitter = GetComponent<Moxa::UI::UISizeFitter>()) fitter->SetDirty();
}

// Gives 0 without a player or parameters and clamps the rest, so that the result can index the
// tables: 5 becomes 2.
int32_t WidgetActorSpecSkills_morve::Style() const {
  const int32_t style = PlayerObj && PlayerObj->ExtParams ? PlayerObj->ExtParams->GetI("InputButtonStyle") : 0;
  return std::clamp(style, 0, styleCount - 1);
}

void WidgetActorSpecSkills_morve::RefreshUI() {
  const int32_t style = Style();
  if (ImageNumber)
    Parts::Picture(ImageNumber, Parts::SpriteOf("Fight", "ImgBackpackID" + std::to_string(style + 1), BattleBase::Cur));
  RefreshDirection(0);
  Explain(ButtonAttack, "MorveAtk", style + 1);
  Explain(ButtonSkill, "MorveSkill", style + 1);
  // The switch plays only when the style differs from the last one played. Since m_oldStyle starts
  // at 0, a hero who begins in style 0 triggers nothing.
  if (style == m_oldStyle || !CutsceneSwitch) return;
  m_oldStyle = style;
  CutsceneSwitch->ForcePlay();
}

void WidgetActorSpecSkills_morve::Update() {
  if (!PlayerObj || !PlayerObj->Attr || !PlayerObj->Input || PlayerObj->Attr->IsHPZero()) return;
  const double stick = PvpDefine::GetFloatSafe(PlayerObj->Input->GetMoveDirSimple().y);
  // The limits are exclusive: 0.85 is up, while 0.8 and 0.5 both count as neutral.
  const int32_t direction = stick > 0.8 ? 1 : stick < -0.8 ? -1 : 0;
  if (direction == m_lastUpdateInputDir) return;
  m_lastUpdateInputDir = direction;
  RefreshDirection(direction);
}

void WidgetActorSpecSkills_morve::RefreshDirection(int32_t direction) {
  const auto style = static_cast<size_t>(Style());
  Parts::Picture(OverrideIconAttack, attackSprites[style][PlaceOf(direction)]);
  const Ptr<PlayerSkillChain> chain = ButtonSkill ? ButtonSkill->SkillChain() : nullptr;
  // Style 1 with the stick down looks for skill_DA. If the chain lacks it, the icon falls back to
  // column 0 and the skill to skill_A, so the button shows what it will use.
  Ref<PlayerSkill> skill = chain ? chain->FindByActionName(actions[style][PlaceOf(direction)]) : nullptr;
  Parts::Picture(OverrideIconSkill, skillSprites[style][skill ? PlaceOf(direction) : 0]);
  if (!skill && chain) skill = chain->FindByActionName(actions[style][0]);
  if (ButtonSkill) ButtonSkill->SetOverrideSkill(skill, true);
}

}  // namespace zarn
