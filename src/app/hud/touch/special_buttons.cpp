/*
 * Adapts the general touch buttons to particular jobs: the first skill, jumps, skills of teachers,
 * combos and script buttons. Most overrides run the base step and add their own data before or
 * after it, and that order matters where the base works with what was just set. Skill chains are
 * looked up in the player's SkillMgr and may be null. TouchButton tracks its fingers itself, so
 * each accepted press ends in one release.
 */
#include "app/hud/touch/special_buttons.h"

#include <algorithm>

#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/player_skill_utility.h"
#include "app/cutscene/cutscene.h"
#include "app/hud/touch/button_styles.h"
#include "app/ui/binding/optional_parts.h"
#include "config/xlsx/skill_activate.h"
#include "config/xlsx/skill_from_teacher.h"
#include "framework/debug/log_tool.h"

namespace zarn {
namespace {

Ptr<PlayerSkillChain> ChainOf(const Ptr<PlayerObj>& player, PlayerSkillGroup group) {
  return player && player->SkillMgr ? (*player->SkillMgr)[static_cast<int32_t>(group)] : nullptr;
}

}  // namespace

// ---- The first skill

void VirtualButtonSkill::Awake() {
  VirtualButtonOmni::Awake();
  InitSkillChain();
}

void VirtualButtonSkill::InitSkillChain() {
  // Assigning under the default criteria replaces the earlier entry, so this can run again for
  // another player.
  if (player) skillConfigMap[TouchCriteria()] = {ChainOf(player, PlayerSkillGroup::Skill1)};
}

// ---- Jumps

void VirtualButtonJump::Reset() {
  VirtualButtonOmni::Reset();
  AddIconEntry(offGround);
  // Forgetting the last result makes the next frame add onPassable again if it still applies.
  wasOnPassable = false;
}

void VirtualButtonJump::RefreshFrame() {
  // Comes before the base step so that the base already works with this frame's entries.
  UpdateIconConfigs();
  VirtualButtonOmni::RefreshFrame();
}

void VirtualButtonJump::UpdateIconConfigs() {
  if (!onPassable.icon) {
    static bool isSaid = false;
    // The flag is static, so the error is logged once for all jump buttons and not every frame.
    if (!std::exchange(isSaid, true)) Moxa::Debug::LogTool::LogError("Touch", "Jump down criteria was not configured.");
    return;
  }
  bool isOnPassable = false;
  if (player) {
    const int32_t solid = ActorDefine::CollisionFilterToLayerMask(CollisionFilter::Solid);
    // True when the probe downward meets no solid collider; it does not tell what else is below.
    isOnPassable = !player->ActorPosition->CheckCollideWithNoMove({0, -1}, 1, solid, true).collider;
  }
  // Entries change only when the result flips, so each add is matched by one removal.
  if (isOnPassable == std::exchange(wasOnPassable, isOnPassable)) return;
  if (isOnPassable) AddIconEntry(onPassable);
  else RemoveIconEntry(onPassable);
}

// ---- Skills of teachers

void VirtualButtonInherit::Awake() {
  VirtualButtonCommand::Awake();
  InitSkillChain();
}

void VirtualButtonInherit::InitSkillChain() { skillChain = ChainOf(player, skillGroup); }

void VirtualButtonInherit::SetInheritSkillId(uint32_t id) {
  inheritSkillId = id;
  UpdateInheritSkillIcon();
}

void VirtualButtonInherit::UpdateInheritSkillIcon() {
  if (!styleController) return;
  Ref<Sprite> icon;
  for (const SkillFromTeacherRow& row : Xlsx::SkillFromTeacher()) {
    // An id of 0 stands for no skill and matches no row. Without a match the icon stays null,
    // which clears it on every look.
    if (inheritSkillId == 0 || row.TeacherSkillId() != inheritSkillId) continue;
    icon = Parts::SpriteOf("IconSkillMB", row.Icon().Sprite(), this);
    break;
  }
  for (const Ptr<VirtualButtonStyleBase>& look : styleController->Styles()) {
    if (look) look->SetIcon(icon);
  }
}

void VirtualButtonInherit::UpdateStatus() {
  if (player) TakePrediction(skillChain ? skillChain->PredictNextSkillByInputDir({}, 0, false) : nullptr, false);
  else isReady = false;
}

void VirtualButtonInherit::UpdateProgress() {
  // The list is emptied even without a player or a predicted skill, so no old progress is left for
  // the base step.
  progressList.clear();
  if (player && predictSkill) PlayerSkillUtility::GetSkillMpProgress(predictSkill, player, progressList);
  VirtualButtonCommand::UpdateProgress();
}

// ---- Several commands

void VirtualButtonDynamic::SetComboCommands(const List<InputCmd>& commands) {
  // Adds to the commands already there; Reset is what empties the list.
  comboCommands.insert(comboCommands.end(), commands.begin(), commands.end());
}

void VirtualButtonDynamic::Reset() {
  VirtualButtonOmni::Reset();
  comboCommands.clear();
}

void VirtualButtonDynamic::OnPointerDownImpl() {
  if (comboCommands.empty() || !predictSkill) VirtualButtonOmni::OnPointerDownImpl();
  else comboActions.push_back({true});
}

void VirtualButtonDynamic::OnPointerUpImpl() {
  // The base gets every release, since the press may have gone to it; the queue gets one too
  // whenever there are commands.
  VirtualButtonOmni::OnPointerUpImpl();
  if (!comboCommands.empty()) comboActions.push_back({false});
}

// ---- For scripts

void TouchButton::Awake() {
  if (!styleController) return;
  styleController->SetStyleIndex(0);
  styleController->SetAllHighlight(false);
}

void TouchButton::SetInteractable(bool ready) {
  isReady = ready;
  if (styleController) styleController->SetAllReady(ready);
}

void TouchButton::OnPointerDown(PointerEvent& event) {
  // isReady is checked for presses only, so a finger already down when the button is turned off
  // still gets its release.
  if (!isReady || !fingers.Add(event.id)) return;
  if (styleController) styleController->SetAllHighlight(true);
  if (cutscenePress) cutscenePress->ForcePlay();
}

void TouchButton::OnPointerUp(PointerEvent& event) {
  if (!fingers.Remove(event.id)) return;
  ShowRelease();
  Handle(event);
}

void TouchButton::OnDisable() {
  // Shows the release but does not call Handle, so a button that disappears under a finger does
  // not act.
  if (fingers.Clear()) ShowRelease();
}

void TouchButton::ShowRelease() {
  if (styleController) styleController->SetAllHighlight(false);
  if (cutsceneRelease) cutsceneRelease->ForcePlay();
}

}  // namespace zarn
