/*
 * Lets one moment in a component's life, picked by CallType, run a function by its name. The five
 * engine callbacks hand their moment to CallAt, which compares it with CallType and passes
 * m_nullInstr, Func and FuncParams to BLLScriptManager. As a holder, the component gives that line
 * a container and a variable table, though its instruction list is empty.
 */
#pragma once

#include <string>

#include "app/battle/level_script/bll_instruction.h"
#include "engine/scene/component.h"

namespace zarn {

// Calls one function at a moment of its own life.
class BLLScriptCallComp : public Component, public IBLLInstructionHolder {
 public:
  enum class ScriptCallType : int32_t { OnAwake = 0, OnStart = 1, OnEnable = 2, OnDisable = 3, OnDestroy = 4 };

  ScriptCallType CallType = ScriptCallType::OnStart;
  UNSAVED bool m_HolderEnabled = true;
  // A function of the program gets FuncParams as plain text; for one of the scripts it becomes the
  // argument list in the source.
  std::string Func, FuncParams;

  PROPERTY Ptr<BLLContainer> Root() const override;
  PROPERTY const std::string& BLLName() const override { return name(); }
  const List<Ref<BLLInstruction>>& GetInstructionList() const override;  // empty
  Ptr<BLLVarTable> GetVarTable() override;
  PROPERTY bool HolderEnabled() const override { return m_HolderEnabled; }
  void EnableHolder() override { m_HolderEnabled = true; }
  void DisableHolder(bool) override { m_HolderEnabled = false; }

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override { CallAt(ScriptCallType::OnEnable); }
  HIDDEN void Start() override { CallAt(ScriptCallType::OnStart); }
  HIDDEN void OnDisable() override { CallAt(ScriptCallType::OnDisable); }
  HIDDEN void OnDestroy() override { CallAt(ScriptCallType::OnDestroy); }

 private:
  void CallAt(ScriptCallType moment);

  Own<BLLVarTable> m_VarTable;
  const Ref<BLLInstruction> m_nullInstr = MakeRef<BLLInstruction>();  // stands for the caller
};

}  // namespace zarn
