/*
 * Starts what a trigger asks of a region: a script function by name, or the instruction list of
 * that name among the region's children, run in the container that stands above it.
 */
#include "app/battle/level_script/bll_container.h"
#include "app/battle/level_script/bll_instruction_comp.h"
#include "app/battle/level_script/bll_script_manager.h"
#include "app/battle/map/regions.h"
#include "app/battle/player/player_obj.h"

namespace zarn {

Ptr<BLLContainer> LogicRegion::RootBLLContainer() {
  if (!m_parentContainerCached) m_parentContainerCached = GetComponentInParent<BLLContainer>();
  return m_parentContainerCached;
}

Ptr<BLLInstructionComp> LogicRegion::findChildBLLWithName(const std::string& name) const {
  for (const auto& list : GetComponentsInChildren<BLLInstructionComp>()) {
    if (list->BLLName() == name) return list;
  }
  return {};
}

Ptr<BLLInstructionComp> LogicRegion::Call(const BLLEventCall& call, Ptr<PlayerObj> player) {
  if (call.CallType == TriggerRegionCallBackType::ScriptCall) {
    BLLScriptManager::CallWithPlayer(call.CallFunc, player, &gameObject(), call.ScriptCallParams);
  }
  if (call.CallType != TriggerRegionCallBackType::BLLInstruction) return {};
  const Ref<BLLInstructionComp> list(findChildBLLWithName(call.CallFunc));
  // A list that still runs is left alone unless the call forces a restart; the caller then gets
  // nothing, not the running list.
  if (!list || (list->Executing() && !call.ForceRestart)) return {};
  // Has to be set before the list runs, as its lines may read it at once.
  list->GetVarTable()->ParamSet.SetObj("$Player", player);
  list->ForceExecuteImmediately(RootBLLContainer());
  return list && list->Executing() ? Ptr<BLLInstructionComp>(list) : nullptr;  // a line may have destroyed it
}

}  // namespace zarn
