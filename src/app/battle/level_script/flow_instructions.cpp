// Conditions and loops. Their blocks are marked by indentation:
//
//   If CheckType=HasTrue        While
//     CheckPlayersNumber …        CheckBattleRunning
//   Then                        Do
//     …                           …
//   Else                        End
//     …
#include "app/battle/level_script/bll_defines.h"
#include "app/battle/level_script/bll_instruction_comp.h"
#include "app/battle/level_script/instruction_kinds.h"
#include "engine/core/format.h"
#include "framework/debug/log_tool.h"

namespace zarn {

using Flow = BLLInstructionListFlowUtils;

namespace {

using Kind = BLLInstructionFunc;
using enum BLLInstructionStatus;

const Flow::Lines& LinesAround(const BLLInstruction& line) { return line.Parent->GetInstructionList(); }

// Callers return this result as the status of their line, so a badly built block fails with its
// place in the log.
BLLInstructionStatus Miss(const char* kind, const BLLInstruction& line) {
  Moxa::Debug::LogTool::LogError("GamePlay",
                                 Format("BLL {0} not found at {1}:#{2}", kind, line.Parent->BLLName(), line.LineNum));
  return Fail;
}

// All lines between the first of a block and `line` are its conditions, deeper ones too. The answer stays with the first.
bool Evaluate(BLLInstruction& opening, const BLLInstruction& line) {
  int32_t trueCount = 0, falseCount = 0;
  for (int32_t i = opening.LineNum + 1; i < line.LineNum; ++i)
    ++(LinesAround(line)[i]->ReturnValue > 0 ? trueCount : falseCount);
  const auto check = opening.GetParamEnum<BLLConditionCheckType>("CheckType");
  const bool isTrue = BLLDefines::ConditionCheckTypeToResult(check, trueCount, falseCount);
  // StartElse reads this later to learn whether the Then block has run.
  opening.SetReturnValue(isTrue);
  opening.ForceChangeStatus(isTrue ? Succ : Fail);
  return isTrue;
}

// The next line that isn't deeper, or the end of the list.
void JumpBehindBlock(const BLLInstruction& line) {
  const int32_t next = Flow::FindNextInstructionByIndent(LinesAround(line), line.LineNum + 1, line.Indent);
  line.Parent->SetNextJump(next < 0 ? LinesAround(line).Count() : next);
}

// Take If at 0, a condition at 1, Then at 2 with its block at 3, Else at 4 with its block at 5.
// When the condition holds, the list goes on at 3. When it doesn't, it jumps to 5, past the Else
// itself, or behind the Then block if there is no Else.
BLLInstructionStatus StartThen(BLLInstruction& line) {
  const Flow::Lines& lines = LinesAround(line);
  const int32_t opening = Flow::FindLastInstructionByFuncTypeAndIndent(lines, Kind::If, line);
  if (opening < 0) return Miss("If", line);
  if (Evaluate(*lines[opening], line)) return Running;
  const int32_t otherwise = Flow::FindNextInstructionByFuncTypeAndIndent(lines, Kind::Else, line);
  if (otherwise < 0) JumpBehindBlock(line);
  else line.Parent->SetNextJump(otherwise + 1);
  return Running;
}

BLLInstructionStatus StartElse(BLLInstruction& line) {
  const Flow::Lines& lines = LinesAround(line);
  const int32_t then = Flow::FindLastInstructionByFuncTypeAndIndent(lines, Kind::Then, line);
  const int32_t opening = then > 0 ? Flow::FindLastInstructionByFuncTypeAndIndent(lines, Kind::If, *lines[then]) : -1;
  if (opening < 0) return Miss("If", line);
  // The list has come here through the Then block, so the other block is skipped.
  if (lines[opening]->ReturnValue > 0) JumpBehindBlock(line);
  return Running;
}

// End leads back to the While, so the conditions have run anew whenever a further pass gets here.
// A missing End is reported when the loop is to be left, not while its conditions hold.
BLLInstructionStatus StartDo(BLLInstruction& line) {
  const Flow::Lines& lines = LinesAround(line);
  const int32_t opening = Flow::FindLastInstructionByFuncTypeAndIndent(lines, Kind::While, line);
  if (opening < 0) return Miss("While", line);
  if (Evaluate(*lines[opening], line)) return Running;
  const int32_t end = Flow::FindNextInstructionByFuncTypeAndIndent(lines, Kind::End, line);
  if (end < 0) return Miss("End", line);
  line.Parent->SetNextJump(end + 1);
  return Running;
}

// It runs on for the rest of the frame, so that a loop makes one pass in each. Then it is over: another loop right
// behind it passes it again on its way back.
class BLLInstruction_Flow_End : public BLLInstruction_Implement {
 public:
  BLLInstructionStatus DoStart() override {
    // The finder that the other kinds use would stop at the Do, which has the same indent as While
    // and End. FindWhile passes over it.
    const int32_t opening = Flow::FindWhile(LinesAround(*m_parent), Kind::While, *m_parent);
    if (opening < 0) return Fail;
    m_parent->Parent->SetNextJump(opening);
    isNew = true;
    return Running;
  }
  // After a start, the first update answers Running and the second Succ.
  BLLInstructionStatus DoUpdate(Fp) override { return std::exchange(isNew, false) ? Running : Succ; }

 private:
  bool isNew = false;
};

}  // namespace

void AddFlowInstructions(InstructionKinds& kinds) {
  // If and While do nothing themselves. Their conditions come after them in the list, so it is the
  // Then or the Do that evaluates.
  const auto pass = [](InstructionKinds::Line) {};
  kinds.Do(Kind::If, pass).Takes({"CheckType"});
  kinds.Do(Kind::Then, StartThen, pass);
  kinds.Do(Kind::Else, StartElse, pass);
  kinds.Do(Kind::While, pass).Takes({"CheckType"});
  kinds.Do(Kind::Do, StartDo, pass);
  kinds.Add<BLLInstruction_Flow_End>(Kind::End);
}

// ---- The finders

namespace {

int32_t FindInBlock(const Flow::Lines& list, BLLInstructionFunc kind, const BLLInstruction& line, int32_t step) {
  for (int32_t i = line.LineNum + step; i >= 0 && i < list.Count(); i += step) {
    // The kind is tested before the indent, because the line wanted has the very indent that would
    // end the search.
    if (list[i]->FuncType == kind && list[i]->Indent == line.Indent) return i;
    if (list[i]->Indent <= line.Indent) return -1;
  }
  return -1;
}

}  // namespace

int32_t Flow::FindLastInstructionByFuncTypeAndIndent(const Lines& list, BLLInstructionFunc kind,
                                                     const BLLInstruction& line) {
  return FindInBlock(list, kind, line, -1);
}
int32_t Flow::FindNextInstructionByFuncTypeAndIndent(const Lines& list, BLLInstructionFunc kind,
                                                     const BLLInstruction& line) {
  return FindInBlock(list, kind, line, 1);
}

int32_t Flow::FindWhile(const Lines& list, BLLInstructionFunc kind, const BLLInstruction& line) {
  // Lines of the same indent don't end this search, but a shallower one does, so it can't leave
  // the block that encloses the loop.
  for (int32_t i = line.LineNum - 1; i >= 0 && list[i]->Indent >= line.Indent; --i) {
    if (list[i]->FuncType == kind && list[i]->Indent == line.Indent) return i;
  }
  return -1;
}

int32_t Flow::FindNextInstructionByIndent(const Lines& list, int32_t startIndex, int32_t indentMax) {
  for (int32_t i = startIndex; i < list.Count(); ++i) {
    if (list[i]->Indent <= indentMax) return i;
  }
  return -1;
}

}  // namespace zarn
