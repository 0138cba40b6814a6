/*
 * Reads and writes a script line as text and takes it through its life. Loading gets an
 * implementation for the line's kind from the factory; starting and updating pass through Run,
 * which stores the outcome in Status for the holder to read. A line has to be loaded before it is
 * started, since one without an implementation fails at its first update. ReturnValue is separate
 * from Status and carries the answer of a condition.
 */
#include "app/battle/level_script/bll_instruction.h"

#include <algorithm>

#include "app/battle/core/guarded.h"
#include "app/battle/level_script/instruction_kinds.h"
#include "engine/core/format.h"
#include "engine/core/text.h"
#include "framework/debug/reasons.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

using Moxa::Debug::LogTool;
using Moxa::Debug::Reasons;
using Status = BLLInstructionStatus;

// ---- As a text

Ref<BLLInstruction> BLLInstruction::Parse(std::string_view text) {
  // For "  Wait Sec=1.5" begin is 2 and end is 6, which gives the kind "Wait", Indent 1 and the
  // parameters "Sec=1.5". The min turns "not found" into the end of the text.
  const size_t begin = std::min(text.find_first_not_of(' '), text.size());
  const size_t end = std::min(text.find(' ', begin), text.size());
  const std::string_view kind = text.substr(begin, end - begin);
  const auto line = MakeRef<BLLInstruction>();
  const auto named = ParseEnum<BLLInstructionFunc>(kind);
  const auto number = ParseInt(kind);
  if (!named && !number) throw FormatError("no line of a level script does " + std::string(kind));
  if (begin % 2 != 0) throw FormatError("lines are set in by two blanks for each step");
  line->FuncType = named.value_or(static_cast<BLLInstructionFunc>(number.value_or(0)));
  line->Indent = static_cast<int32_t>(begin / 2);
  // Skips the blank after the kind. A line without parameters ends at the kind, and end + 1 would
  // then lie outside the text and make substr throw.
  line->ParamSet.FromString(text.substr(std::min(end + 1, text.size())));
  return line;
}

std::string BLLInstruction::ToString() const {
  const std::string parameters = ParamSet.ToString();
  return std::string(static_cast<size_t>(Indent) * 2, ' ') + EnumName(FuncType) + (parameters.empty() ? "" : " ") +
         parameters;
}

std::string BLLInstruction::Place() const {
  return Format("{0}:#{1} {2}", Parent ? Parent->BLLName() : "", LineNum, FuncType);
}

// ---- Its life

Ref<BLLInstruction> BLLInstruction::Clone() const {
  // The copy has no implementation and needs its own OnLoadDone before it can run.
  const auto copy = MakeRef<BLLInstruction>();
  copy->FuncType = FuncType;
  copy->ParamSet = ParamSet;
  copy->Parent = Parent;
  return copy;
}

void BLLInstruction::OnLoadDone(Ptr<IBLLInstructionHolder> holder) {
  // A line can be loaded again; its former implementation goes back to the factory first.
  OnDestroy();
  Parent = holder;
  m_imp = BLLInstruction_Factory::Create(this);
  Status = Status::Idle;
  ReturnValue = 0;
  const Ref<BLLInstruction_Implement> implementation = m_imp;
  if (!implementation) return;
  // Returning Idle leaves a loaded line ready to start, while an error during loading leaves it at
  // Fail.
  Run([&] {
    implementation->OnLoadDone(this);
    return Status::Idle;
  });
}

void BLLInstruction::Reset(int32_t order) {
  Status = Status::Idle;
  ReturnValue = 0;
  LineNum = order;
}

// Running a line can load it again, or destroy it: its result then belongs to nobody.
template <class F> void BLLInstruction::Run(F&& step) {
  // Both references last until the comparison below: the step may destroy the line, and a new
  // implementation must not turn up at the address of the old one.
  const Ref<BLLInstruction> self(this);
  const Ref<BLLInstruction_Implement> implementation = m_imp;
  // Stays in place when the step throws, which is how an error becomes a failed line.
  BLLInstructionStatus result = Status::Fail;
  try {
    result = step();
  } catch (...) {
    LogTool::LogError("GamePlay", Place() + ": " + DescribeCurrentError());
  }
  if (m_imp != implementation) return;
  Status = result;
  if (result == Status::Fail && Reasons::AreTold)
    Reasons::Tell("Level", "{0} has failed: {1}", Place(), ParamSet.ToString());
}

void BLLInstruction::DoStart() {
  FSP_TRACK(544, static_cast<int32_t>(FuncType), LineNum);
  Status = Status::Running;
  // Without an implementation the line stays Running until the next DoUpdate fails it.
  if (const Ref<BLLInstruction_Implement> implementation = m_imp) Run([&] { return implementation->DoStart(); });
}

void BLLInstruction::DoUpdate(Fp dt) {
  if (Status != Status::Running) return;
  FSP_TRACK(545, static_cast<int32_t>(FuncType), LineNum, dt);
  const Ref<BLLInstruction_Implement> implementation = m_imp;
  if (implementation) Run([&] { return implementation->DoUpdate(dt); });
  else Status = Status::Fail;
  // Lines that finish in DoStart don't come this far and get no DoEnd. Neither does a line that
  // was loaded again during its update, as its status is Idle then.
  if (Status == Status::Succ || Status == Status::Fail) DoEnd();
}

void BLLInstruction::DoEnd() {
  if (const Ref<BLLInstruction_Implement> implementation = m_imp) Guarded([&] { implementation->DoEnd(); });
}

void BLLInstruction::OnDisable() {
  // Has to look at the status before it is set to Idle, or a running line would miss its DoEnd.
  if (Status == Status::Running) DoEnd();
  Status = Status::Idle;
  if (const Ref<BLLInstruction_Implement> implementation = m_imp) Guarded([&] { implementation->OnDisable(); });
}

void BLLInstruction::OnDestroy() {
  // m_imp is emptied before the factory gets the implementation, so a Run still under way sees
  // that its result no longer counts.
  if (m_imp) BLLInstruction_Factory::Recycle(std::exchange(m_imp, nullptr));
}

// ---- Its result

int32_t WholeNumber(const Any& answer) {
  switch (answer.GetKind()) {
    case Any::Kind::None: return 0;
    case Any::Kind::Bool: return answer.ToBool() ? 1 : 0;
    case Any::Kind::Text:
      // A text that is a whole number is taken exactly, without the detour over a double.
      if (const auto number = ParseInt(answer.ToText())) return *number;
      break;
    default: break;
  }
  // 2.5 becomes 2 and 3.5 becomes 4.
  return RoundHalfEven(answer.ToDouble());
}

void BLLInstruction::SetReturnValue(Fp value) { ReturnValue = static_cast<int32_t>(value); }

void BLLInstruction::SetReturnValue(const Any& value) {
  try {
    ReturnValue = WholeNumber(value);
  } catch (...) {
    LogTool::LogError("GamePlay", "Cant convert result: " + value.Describe() + ":" + DescribeCurrentError());
  }
}

}  // namespace zarn
