/*
 * Calls the configured function when the engine reaches the chosen moment, with a line of its own,
 * outside any list, as the caller.
 */
#include "app/battle/level_script/bll_script_call_comp.h"

#include "app/battle/level_script/bll_container.h"
#include "app/battle/level_script/bll_script_manager.h"

namespace zarn {

Ptr<BLLContainer> BLLScriptCallComp::Root() const { return GetComponentInParent<BLLContainer>(true); }

const List<Ref<BLLInstruction>>& BLLScriptCallComp::GetInstructionList() const {
  static const List<Ref<BLLInstruction>> none;
  return none;
}

Ptr<BLLVarTable> BLLScriptCallComp::GetVarTable() {
  if (!m_VarTable) m_VarTable = BLLVarTable::Of(gameObject());
  return m_VarTable;
}

void BLLScriptCallComp::Awake() {
  // This comes first whatever the chosen moment is, since CallAt later passes the line on as the
  // caller.
  m_nullInstr->OnLoadDone(this);
  CallAt(ScriptCallType::OnAwake);
}

void BLLScriptCallComp::CallAt(ScriptCallType moment) {
  if (moment == CallType) BLLScriptManager::Call(m_nullInstr, Func, FuncParams);
}

}  // namespace zarn
