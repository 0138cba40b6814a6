#pragma once

#include <string>

#include "app/battle/level_script/instruction_func.h"
#include "engine/core/list.h"
#include "engine/scene/component.h"
#include "fixed/fp.h"
#include "math/support/param_set.h"
#include "math/support/param_set_for_serialize.h"

namespace zarn {

class BLLContainer;
class BLLInstruction_Implement;

enum class BLLInstructionStatus : int32_t { Idle = 0, Running = 1, Succ = 2, Fail = 3 };

// Values that the lines of a list name with a "$".
class BLLVarTable : public Object {
 public:
  std::string Name;
  zarn::ParamSet ParamSet;
  Ptr<BLLVarTable> ParentContext;  // asked when this one has no value
};

// Whoever has lines: a list, a trigger with conditions, a call of a script.
class IBLLInstructionHolder {
 public:
  virtual ~IBLLInstructionHolder() = default;
  PROPERTY virtual Ptr<BLLContainer> Root() const = 0;
  PROPERTY virtual const std::string& BLLName() const = 0;
  virtual bool SetNextJump(int32_t) { return false; }
  virtual Ptr<BLLVarTable> GetVarTable() = 0;
  PROPERTY virtual bool HolderEnabled() const = 0;
  virtual void EnableHolder() = 0;
  virtual void DisableHolder(bool stopRemainingInstructions) = 0;
};

// A line of a level script.
class BLLInstruction : public Object {
 public:
  BLLInstructionFunc FuncType = BLLInstructionFunc::None;
  GamePlay::ParamSetForSerialize ParamSet;
  int32_t Indent = 0;
  UNSAVED Ptr<IBLLInstructionHolder> Parent;
  UNSAVED BLLInstructionStatus Status = BLLInstructionStatus::Idle;
  UNSAVED int32_t ReturnValue = 0;  // as a condition: above 0 is true
  UNSAVED int32_t LineNum = 0;
  UNSAVED Ref<BLLInstruction_Implement> m_imp;  // none for kinds that nobody builds
};

// What a line of some kind does. Each kind derives from it.
class BLLInstruction_Implement : public Object {
 public:
  PROPERTY virtual BLLInstructionFunc FuncType() const { return BLLInstructionFunc::None; }
  virtual void OnLoadDone(Ptr<BLLInstruction> line) { m_parent = line; }
  virtual BLLInstructionStatus DoStart() { return BLLInstructionStatus::Succ; }
  virtual BLLInstructionStatus DoUpdate(Fp) { return BLLInstructionStatus::Succ; }
  virtual void DoEnd() {}      // of a line that was running
  virtual void OnDisable() {}
  virtual void OnRecycle() {}  // it lets go of everything

 protected:
  Ptr<BLLInstruction> m_parent;
};

// All kinds of lines. The rooms that build them add theirs when the program starts.
class BLLInstruction_Factory {
 public:
  using Maker = Ref<BLLInstruction_Implement> (*)();

  HIDDEN static void Register(BLLInstructionFunc kind, Maker make);
  static Ref<BLLInstruction_Implement> Create(Ptr<BLLInstruction> line);  // null, with an error, for unknown kinds
  static void Recycle(Ref<BLLInstruction_Implement> implementation);
  static void ClearPools();
};

// Lines that run one after the other, as many in a frame as come to their end.
class BLLInstructionComp : public Component, public IBLLInstructionHolder {
 public:
  int32_t UniqueId = 0;
  List<Ref<BLLInstruction>> InstructionList;
  UNSAVED int32_t CurInstruIndex = 0;

  PROPERTY Ptr<BLLContainer> Root() const override { return root; }
  PROPERTY const std::string& BLLName() const override { return name(); }
  const List<Ref<BLLInstruction>>& GetInstructionList() const { return InstructionList; }
  bool SetNextJump(int32_t lineIndex) override;
  Ptr<BLLVarTable> GetVarTable() override;
  PROPERTY bool HolderEnabled() const override { return isActiveAndEnabled(); }
  void EnableHolder() override;
  void DisableHolder(bool stopRemainingInstructions) override;

  void DoAwake(Ptr<BLLContainer> container) { root = container; }
  void DoStart();
  void DoUpdate(Fp time);
  void Abort();
  bool ForceExecuteImmediately(Ptr<BLLContainer> container);  // always true
  PROPERTY bool IsEnded() const;
  PROPERTY bool Executing() const { return m_Executing; }

 private:
  Ptr<BLLContainer> root;
  Own<BLLVarTable> m_VarTable;
  bool m_Executing = false;
};

}  // namespace zarn
