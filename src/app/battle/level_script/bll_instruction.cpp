#include "app/battle/level_script/bll_instruction.h"

#include "engine/scene/game_object.h"

namespace zarn {

void BLLInstruction_Factory::Register(BLLInstructionFunc, Maker) {}
Ref<BLLInstruction_Implement> BLLInstruction_Factory::Create(Ptr<BLLInstruction>) { return {}; }
void BLLInstruction_Factory::Recycle(Ref<BLLInstruction_Implement>) {}
void BLLInstruction_Factory::ClearPools() {}

bool BLLInstructionComp::SetNextJump(int32_t) { return true; }
Ptr<BLLVarTable> BLLInstructionComp::GetVarTable() {
  if (!m_VarTable) {
    m_VarTable = MakeOwn<BLLVarTable>();
    m_VarTable->Name = name();
  }
  return m_VarTable;
}
void BLLInstructionComp::EnableHolder() { gameObject().SetActive(true); }
void BLLInstructionComp::DisableHolder(bool) { gameObject().SetActive(false); }
void BLLInstructionComp::DoStart() {}
void BLLInstructionComp::DoUpdate(Fp) {}
void BLLInstructionComp::Abort() { m_Executing = false; }
bool BLLInstructionComp::ForceExecuteImmediately(Ptr<BLLContainer>) { return true; }
bool BLLInstructionComp::IsEnded() const { return InstructionList.empty(); }

}  // namespace zarn
