#pragma once

#include <string>

#include "app/battle/level_script/bll_instruction.h"
#include "engine/scene/component.h"

namespace zarn {

// Lines that run one after the other, as many in a frame as come to their end. A trigger on the same object starts them,
// or whoever calls the list by its name.
class BLLInstructionComp : public Component, public IBLLInstructionHolder {
 public:
  int32_t UniqueId = 0;
  UNSAVED List<Ref<BLLInstruction>> InstructionList;
  UNSAVED int32_t CurInstruIndex = 0;

  // The list as data has it: texts.
  SAVED PROPERTY Json Lines() const;
  void SetLines(const Json& lines);

  PROPERTY Ptr<BLLContainer> Root() const override { return m_Root; }
  PROPERTY const std::string& BLLName() const override { return name(); }
  const List<Ref<BLLInstruction>>& GetInstructionList() const override { return InstructionList; }
  bool SetNextJump(int32_t lineIndex) override;  // a jump to line 0 goes on at 1
  Ptr<BLLVarTable> GetVarTable() override;
  PROPERTY bool HolderEnabled() const override;
  void EnableHolder() override;
  void DisableHolder(bool stopRemainingInstructions) override;

  void DoAwake(Ptr<BLLContainer> container);
  // A list that one of its own lines starts again does so with its next update.
  void DoStart();
  void DoUpdate(Fp time);
  void Abort();
  bool ForceExecuteImmediately(Ptr<BLLContainer> container);  // always true
  PROPERTY bool IsEnded() const;
  PROPERTY bool Executing() const { return m_Executing; }

  HIDDEN void OnDisable() override;
  HIDDEN void OnDestroy() override;

 private:
  void Load();
  Ref<BLLInstruction> StartLine(int32_t index);
  void Advance(Fp time);
  template <class F> void Run(F&& step);

  Ptr<BLLContainer> m_Root;
  Own<BLLVarTable> m_VarTable;
  bool m_Executing = false;
  bool m_IsRunning = false;  // one of its lines is being called
  bool m_MustRestart = false, m_MustReload = false;
};

// Lines of lists and of triggers, from texts and back. A wrong one is an error with its place.
HIDDEN List<Ref<BLLInstruction>> ReadLines(const Json& lines);
HIDDEN Json WriteLines(const List<Ref<BLLInstruction>>& lines);

// Finds lines of blocks. The result is -1 when there is none.
struct BLLInstructionListFlowUtils {
  using Lines = List<Ref<BLLInstruction>>;

  // The nearest one before or after it, with only deeper lines in between.
  static int32_t FindLastInstructionByFuncTypeAndIndent(const Lines& list, BLLInstructionFunc kind,
                                                        const BLLInstruction& line);
  static int32_t FindNextInstructionByFuncTypeAndIndent(const Lines& list, BLLInstructionFunc kind,
                                                        const BLLInstruction& line);
  static int32_t FindWhile(const Lines& list, BLLInstructionFunc kind, const BLLInstruction& line);  // no shallower ones
  static int32_t FindNextInstructionByIndent(const Lines& list, int32_t startIndex, int32_t indentMax);
};

}  // namespace zarn
