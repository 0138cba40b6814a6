/*
 * Turns finger contacts into one press and one release action per hold, and refreshes the button's
 * look in every update. A contact passes through the set of fingers first, so further fingers on a
 * held button add nothing. The readiness found by the last refresh decides whether a new press is
 * accepted.
 */
#include "app/hud/touch/virtual_button_command.h"

#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_utility.h"
#include "app/cutscene/cutscene.h"
#include "app/hud/touch/button_styles.h"
#include "math/trace/trace_pause.h"

namespace zarn {

// Emptiness is read before the insertion changes it. From an empty set, adding 3 gives true and
// adding 5 gives false; removing 3 then gives false and removing 5 gives true.
bool Fingers::Add(int32_t id) {
  const bool isFirst = ids.empty();
  return ids.insert(id).second && isFirst;
}
// An unknown id erases nothing and gives false, so a finger whose press was refused causes no
// release.
bool Fingers::Remove(int32_t id) { return ids.erase(id) > 0 && ids.empty(); }
bool Fingers::Clear() { return !std::exchange(ids, {}).empty(); }

void VirtualButtonCommand::Awake() {
  if (!styleController) return;
  styleController->SetAllHighlight(false);
  styleController->SetStyleIndex(0);
}

void VirtualButtonCommand::SetPlayer(Ptr<PlayerObj> bound) {
  player = bound;
  OnPlayerChanged();
}

void VirtualButtonCommand::OnPointerDown(PointerEvent& event) {
  if (!Interactable() || !fingers.Add(event.id)) return;
  const auto look = styleController ? styleController->CurrentStyle() : nullptr;
  if (look) look->SetHighlight(true);
  if (cutscenePress) cutscenePress->ForcePlay();
  OnPointerDownImpl();
}

// Readiness isn't asked here: a press that was accepted must get its release even if the button
// has become unready meanwhile.
void VirtualButtonCommand::OnPointerUp(PointerEvent& event) {
  if (fingers.Remove(event.id)) ShowRelease();
}

void VirtualButtonCommand::Release() {
  if (fingers.Clear()) ShowRelease();
}

void VirtualButtonCommand::ShowRelease() {
  // All looks are cleared, since the current one may have changed since the press.
  if (styleController) styleController->SetAllHighlight(false);
  if (cutsceneRelease) cutsceneRelease->ForcePlay();
  OnPointerUpImpl();
}

void VirtualButtonCommand::Update() {
  if (player && !player->SkillMgr) SetPlayer({});  // he has left the battle
  const TracePause pause;
  RefreshFrame();
}

// The status comes first because the other two steps show the readiness and skill that it finds.
void VirtualButtonCommand::RefreshFrame() {
  UpdateStatus();
  UpdateProgress();
  UpdateAppearance();
}

void VirtualButtonCommand::UpdateProgress() {
  const auto look = styleController ? styleController->CurrentStyle() : nullptr;
  if (look) look->UpdateProgress(progressList);
}

void VirtualButtonCommand::UpdateAppearance() {
  const auto look = styleController ? styleController->CurrentStyle() : nullptr;
  if (look) look->UpdateIcon(isReady);
}

void VirtualButtonCommand::TakePrediction(const Ref<PlayerSkill>& skill, bool readyWithout) {
  // Both are compared before the members are overwritten. The effect needs the same skill to go
  // from unready to ready; a change to another ready skill plays nothing.
  const bool wasReady = isReady, isSame = predictSkill == skill;
  predictSkill = skill;
  isReady = skill ? PlayerSkillUtility::IsSkillReady(skill, player) : readyWithout;
  const auto look = styleController ? styleController->CurrentStyle() : nullptr;
  if (skill && isSame && isReady && !wasReady && look) look->PlayReadyEffect();
}

}  // namespace zarn
