/*
 * Collects the triggers and instruction lists of a stage, wakes them, drives them and finds them
 * by name or id. InitFresh either starts over or merges: a merge gathers again, but wakes only
 * what the container did not hold before. Parts registered during the battle join the same two
 * lists and survive a merge. The lookups can set off such a merge themselves, so a search may
 * change both lists and wake parts.
 */
#include "app/battle/level_script/bll_container.h"

#include <algorithm>

#include "app/battle/level_script/bll_instruction_comp.h"
#include "app/battle/level_script/bll_trigger.h"
#include "app/battle/map/stage_map_model.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// What is seen of the stage first, then its logic; each in the order of its objects.
template <class T> List<Ptr<T>> Gather(const Ref<StageMapModel>& stage) {
  List<Ptr<T>> all;
  if (!stage) return all;
  for (const Ptr<GameObject>& part : {stage->Model, stage->Logic}) {
    if (!part) continue;
    const auto found = part->GetComponentsInChildren<T>(true);
    all.insert(all.end(), found.begin(), found.end());
  }
  return all;
}

// The sort is stable: triggers with the same sibling index stay in the order in which Gather found
// them. Indices 2, 0, 2 become 0, 2, 2, with the first 2 still ahead of the other.
List<Ptr<BLLTrigger>> GatherTriggers(const Ref<StageMapModel>& stage) {
  List<Ptr<BLLTrigger>> triggers = Gather<BLLTrigger>(stage);
  std::ranges::stable_sort(triggers, {}, [](const Ptr<BLLTrigger>& trigger) { return trigger->transform().siblingIndex(); });
  return triggers;
}

// What was registered while the battle runs belongs to no stage.
template <class L> void Keep(const L& known, L& found) {
  // Empty entries are dropped here, and what the stage has yielded already is not added twice. The
  // rest goes to the end, behind everything that was gathered.
  std::ranges::copy_if(known, std::back_inserter(found), [&](const auto& one) { return one && !found.Contains(one); });
}

// With several matches the first in list order wins; with none the result is an empty pointer.
template <class L, class F> auto FindIn(const L& list, F&& isMeant) {
  const auto found = std::ranges::find_if(list, [&](const auto& one) { return one && isMeant(*one); });
  return found == list.end() ? typename L::value_type() : *found;
}

template <class L> bool HasGaps(const L& list) {
  return std::ranges::any_of(list, [](const auto& one) { return !one; });
}

}  // namespace

void BLLContainer::InitFresh(Ptr<zarn::StageMapModel> stageMapModel, bool force) {
  FSP_TRACK(541, force);
  if (force || stageMapModel != StageMapModel) InitComponents(stageMapModel);
  else UpdateComponents();
}

// The container's own stage without force always leads to UpdateComponents, so nothing that is
// already known gets woken or reset.
void BLLContainer::ForceRefresh() { InitFresh(StageMapModel, false); }

void BLLContainer::InitComponents(Ptr<zarn::StageMapModel> stageMapModel) {
  StageMapModel = Ref(stageMapModel);
  // The table must be there before the lists wake, because loading a list takes the GlobalVars of
  // the container above it as the parent of its own variables.
  GlobalVars = MakeRef<BLLVarTable>("Global");
  InstruCompList = Gather<BLLInstructionComp>(StageMapModel);
  TriggerList = GatherTriggers(StageMapModel);
  // Counted by index, here and in the loops below: a part that registers another one while it runs
  // makes the list grow, which could invalidate an iterator.
  for (int i = 0; i < InstruCompList.Count(); ++i) InstruCompList[i]->DoAwake(this);
  for (int i = 0; i < TriggerList.Count(); ++i) TriggerList[i]->DoAwakeInit(this);
}

void BLLContainer::UpdateComponents() {
  // The old list is kept aside for the comparison below. DoAwake aborts a list, so calling it on a
  // known one would stop a script in the middle.
  const auto knownLists = std::exchange(InstruCompList, Gather<BLLInstructionComp>(StageMapModel));
  Keep(knownLists, InstruCompList);
  for (int i = 0; i < InstruCompList.Count(); ++i) {
    if (!knownLists.Contains(InstruCompList[i])) InstruCompList[i]->DoAwake(this);
  }
  const auto knownTriggers = std::exchange(TriggerList, GatherTriggers(StageMapModel));
  Keep(knownTriggers, TriggerList);
  for (int i = 0; i < TriggerList.Count(); ++i) {
    if (!knownTriggers.Contains(TriggerList[i])) TriggerList[i]->DoAwakeInit(this);
  }
}

void BLLContainer::DoUpdate(Fp time) {
  FSP_TRACK(542, time);
  // Cur points to this container for the whole update and is set back on every way out, so updates
  // of containers can be nested.
  const Running running(this);
  for (int i = 0; i < TriggerList.Count(); ++i) {
    // The Ref keeps the trigger alive to the end of its own update, even if that update removes it
    // from the list.
    if (const Ref<BLLTrigger> trigger{TriggerList[i]}) trigger->DoUpdate(time);
  }
  for (int i = 0; i < InstruCompList.Count(); ++i) {
    if (const Ref<BLLInstructionComp> list{InstruCompList[i]}) list->DoUpdate(time);
  }
}

void BLLContainer::DisableAll() {
  FSP_TRACK(543);
  for (const Ptr<BLLTrigger>& trigger : TriggerList) {
    if (trigger) trigger->ChangeStatus(BLLTriggerStatus::Ended);
  }
  for (const Ptr<BLLInstructionComp>& list : InstruCompList) {
    // Abort only clears the flags of the list; its lines keep their status and get no DoEnd from
    // it.
    if (list) list->Abort();
  }
}

void BLLContainer::EnsureListValid() {
  // Only a gap leads to a merge. While all entries are alive the lists stay as they are, and a
  // part newly added to the stage is not noticed by a lookup.
  if (HasGaps(TriggerList) || HasGaps(InstruCompList)) ForceRefresh();
}

// ---- By name

Ptr<BLLTrigger> BLLContainer::FindTrigger(const std::string& trName) {
  EnsureListValid();
  return FindIn(TriggerList, [&](const BLLTrigger& trigger) { return trigger.name() == trName; });
}
Ptr<BLLTrigger> BLLContainer::FindTriggerByUniqueId(int32_t uid) {
  EnsureListValid();
  return FindIn(TriggerList, [&](const BLLTrigger& trigger) { return trigger.UniqueId == uid; });
}
Ptr<BLLInstructionComp> BLLContainer::FindInstructionCompByName(const std::string& trName) {
  EnsureListValid();
  return FindIn(InstruCompList, [&](const BLLInstructionComp& list) { return list.name() == trName; });
}
Ptr<BLLInstructionComp> BLLContainer::FindInstructionCompByUniqueId(int32_t uid) {
  EnsureListValid();
  return FindIn(InstruCompList, [&](const BLLInstructionComp& list) { return list.UniqueId == uid; });
}

void BLLContainer::EnableTrigger(const std::string& trName) {
  if (const Ptr<BLLTrigger> trigger = FindTrigger(trName)) trigger->EnableTrigger();
}
void BLLContainer::DisableTrigger(const std::string& trName) {
  if (const Ptr<BLLTrigger> trigger = FindTrigger(trName)) trigger->DisableTrigger();
}
void BLLContainer::TriggerChangeStatus(const std::string& trName, BLLTriggerStatus status) {
  if (const Ptr<BLLTrigger> trigger = FindTrigger(trName)) ChangeStatus(*trigger, status);
}
void BLLContainer::ChangeStatus(BLLTrigger& trigger, BLLTriggerStatus status) {
  if (trigger.Executer) trigger.Executer->Abort();
  trigger.ChangeStatus(status);
}
void BLLContainer::TriggerSetRepeat(const std::string& trName, bool enable, Fp interval) {
  // Changes only the settings for repeating; the status of the trigger stays as it is. An unknown
  // name has no effect.
  const Ptr<BLLTrigger> trigger = FindTrigger(trName);
  if (!trigger) return;
  trigger->EnableRepeatTrigger = enable;
  trigger->TriggerRepeatReactivateSecondsFp = interval;
}

// ---- While the battle runs

void BLLContainer::DynamicRegisterInstructionComp(Ptr<BLLInstructionComp> list) {
  // A second registration must not get as far as DoAwake, which would abort the list if it is
  // running.
  if (!list || InstruCompList.Contains(list)) return;
  InstruCompList.push_back(list);
  list->DoAwake(this);
}
void BLLContainer::DynamicUnRegisterInstructionComp(Ptr<BLLInstructionComp> list) {
  // The list is not aborted by this; it merely gets no more updates from this container.
  if (list) InstruCompList.Remove(list);
}
void BLLContainer::DynamicRegisterTrigger(Ptr<BLLTrigger> trigger) {
  if (!trigger || TriggerList.Contains(trigger)) return;
  // Goes to the end whatever its sibling index, as the sorting happens only when triggers are
  // gathered.
  TriggerList.push_back(trigger);
  trigger->DoAwakeInit(this);
}
void BLLContainer::DynamicUnRegisterTrigger(Ptr<BLLTrigger> trigger) {
  if (trigger) TriggerList.Remove(trigger);
}

}  // namespace zarn
