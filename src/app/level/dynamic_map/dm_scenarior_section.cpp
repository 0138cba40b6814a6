/*
 * Puts groups of level objects into the state that the player's items call for. A section
 * registers with the current map when enabled and is refreshed at the manager's next DoUpdate, or
 * at once through RefreshAll. A refresh looks for the first step whose items hold and applies its
 * state to animators, regions, objects and triggers, in that order. Where one object is in several
 * lists, the later list has the last word on whether it is active.
 */
#include "app/level/dynamic_map/dm_scenarior_section.h"

#include "app/battle/core/battle_base.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/level_script/bll_instruction_comp.h"
#include "app/battle/level_script/bll_trigger.h"
#include "app/battle/level_script/trigger_region.h"
#include "app/level/dynamic_map/dynamic_map_mgr.h"
#include "engine/anim/clip/animator.h"
#include "engine/core/type.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using SectionState = DMScenariorSectionState;

// Empty without a battle or a dynamic map, so callers must test it.
Ptr<DMScenariorSectionMgr> Registry() {
  const Ptr<DynamicMapMgr> map = BattleBase::Cur ? BattleBase::Cur->DynamicMapMgr() : nullptr;
  if (!map) return {};
  return map->ScenariorSectionMgr;
}

// Whatever is neither Idle nor Triggered gets the Closed settings, even None; changeState_imp
// turns None away before it comes here.
template <class Control> const auto& Of(const Control& control, SectionState state) {
  return state == SectionState::Idle ? control.Idle : state == SectionState::Triggered ? control.Triggered : control.Closed;
}

bool IsActiveIn(const Control_GameObject& control, SectionState state) {
  return state == SectionState::Idle        ? control.Active_Idle
         : state == SectionState::Triggered ? control.Active_Triggered
                                            : control.Active_Closed;
}

void Switch(TriggerRegion& region, const Control_TriggerRegionState& wanted) {
  region.gameObject().SetActive(wanted.Active);
  region.LogicActiveState = wanted.Active;
  // Running instructions are aborted before the forced entry, or those that the entry starts would
  // be aborted too.
  for (const auto& list : region.GetComponentsInChildren<BLLInstructionComp>()) list->Abort();
  if (wanted.OP == ControlTriggerRegionOP::ForceTriggerOnce) region.ForceTriggerEnterOnce(BattleBase::Cur->PlayerSelf);
}

void Switch(BLLTrigger& trigger, const Control_BLLTriggerState& wanted) {
  trigger.gameObject().SetActive(wanted.Active);
  if (wanted.ForceReplay) BLLContainer::ChangeStatus(trigger, BLLTriggerStatus::Execute);
}

}  // namespace

void DMScenariorSection::OnEnable() {
  const Ptr<DMScenariorSectionMgr> registry = Registry();
  if (!registry) return;
  registry->Register(this);
  // Only marked here; the items are checked in the next DoUpdate.
  m_ShouldRefresh = true;
}

void DMScenariorSection::OnDisable() {
  if (const Ptr<DMScenariorSectionMgr> registry = Registry()) registry->UnRegister(this);
}

void DMScenariorSection::DoUpdate() {
  if (m_ShouldRefresh) Refresh();
}

void DMScenariorSection::Refresh() {
  FSP_TRACK(622);
  m_ShouldRefresh = false;
  DebugOut.clear();
  // If no step holds, everything stays as it is. A step without items holds under AllTrue, so it
  // can serve as the fallback at the end, but under AnyTrue it is passed over.
  for (const CheckItemStep& step : CheckItemSteps) {
    if (!PackageItems::Hold(step.Items, step.Combine)) continue;
    // A step that holds with None ends the search and leaves things alone, which shields them from
    // the steps below it.
    if (step.DestState == SectionState::None) return;
    DebugOut = "当前状态 " + std::string(EnumName(step.DestState));
    return changeState_imp(step.DestState);
  }
}

// The state isn't compared with the one before, so each refresh plays the animators again and
// repeats forced entries and replays.
void DMScenariorSection::changeState_imp(SectionState state) {
  FSP_TRACK(623, static_cast<int32_t>(state));
  if (state == SectionState::None) return;
  for (const Control_Animator& control : Animators) {
    if (!control.Animator) continue;
    const Control_AnimatorState& wanted = Of(control, state);
    control.Animator->gameObject().SetActive(wanted.Active);
    control.Animator->Play(wanted.StateName);
  }
  for (const Control_TriggerRegion& control : TriggerRegions) {
    if (control.TrRegion) Switch(*control.TrRegion, Of(control, state));
  }
  for (const Control_GameObject& control : GameObjets) {
    if (control.Target) control.Target->SetActive(IsActiveIn(control, state));
  }
  for (const Control_BLLTrigger& control : BLLTriggers) {
    if (control.Target) Switch(*control.Target, Of(control, state));
  }
}

void DMScenariorSectionMgr::ForEach(void (DMScenariorSection::*step)()) {
  // Walks a copy, since a step may register or unregister sections. One that has left meanwhile is
  // skipped by the Contains test; one that has joined waits for the next pass.
  const List<Ptr<DMScenariorSection>> present = ScenariorSectionList;
  for (const Ptr<DMScenariorSection>& section : present) {
    if (section && ScenariorSectionList.Contains(section)) ((*section).*step)();
  }
}

}  // namespace zarn
