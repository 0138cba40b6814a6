/*
 * Runs a list of script lines one after another. DoAwake loads the lines, DoStart resets them and
 * starts the first, and each DoUpdate goes on until a line has to wait or the list is through. A
 * line may start, reload or abort the very list it belongs to; m_IsRunning marks that case, and a
 * restart or reload is then only noted in a flag and carried out by the next DoUpdate.
 */
#include "app/battle/level_script/bll_instruction_comp.h"

#include "app/battle/core/battle_base.h"
#include "app/battle/level_script/bll_container.h"
#include "engine/scene/game_object.h"
#include "framework/debug/log_tool.h"

namespace zarn {

// ---- In data

List<Ref<BLLInstruction>> ReadLines(const Json& lines) {
  List<Ref<BLLInstruction>> list;
  for (const Json& line : lines.Items()) {
    try {
      list.push_back(BLLInstruction::Parse(line.ToText()));
    } catch (const FormatError& error) {
      line.Fail(error.what());
    }
  }
  return list;
}

Json WriteLines(const List<Ref<BLLInstruction>>& lines) {
  Json list = Json::List();
  for (const Ref<BLLInstruction>& line : lines) list.Add(line->ToString());
  return list;
}

Json BLLInstructionComp::Lines() const { return WriteLines(InstructionList); }
void BLLInstructionComp::SetLines(const Json& lines) { InstructionList = ReadLines(lines); }

// ---- As a holder of lines

bool BLLInstructionComp::SetNextJump(int32_t lineIndex) {
  CurInstruIndex = lineIndex == 0 ? 0 : lineIndex - 1;
  return true;
}

Ptr<BLLVarTable> BLLInstructionComp::GetVarTable() {
  if (!m_VarTable) m_VarTable = BLLVarTable::Of(gameObject());
  return m_VarTable;
}

bool BLLInstructionComp::HolderEnabled() const { return gameObject().activeInHierarchy(); }
void BLLInstructionComp::EnableHolder() { gameObject().SetActive(true); }
void BLLInstructionComp::DisableHolder(bool stopRemainingInstructions) {
  gameObject().SetActive(false);
  if (stopRemainingInstructions) Abort();
}

// ---- Its run

void BLLInstructionComp::DoAwake(Ptr<BLLContainer> container) {
  m_Root = container;
  Abort();
  // Without a battle the lines stay unloaded.
  if (BattleBase::Cur) Load();
}

void BLLInstructionComp::Load() {
  if (const auto above = GetComponentInParent<BLLContainer>(true)) GetVarTable()->ParentContext = above->GlobalVars;
  for (int i = 0; i < InstructionList.Count(); ++i) {
    const Ref<BLLInstruction> line = InstructionList[i];
    // Set before loading, because an error in OnLoadDone is logged with the line number.
    line->LineNum = i;
    line->OnLoadDone(this);
  }
}

// The storage lasts to the end of the step, whatever becomes of the list in it.
template <class F> void BLLInstructionComp::Run(F&& step) {
  const Ref<BLLInstructionComp> self(this);
  m_IsRunning = true;
  step();
  m_IsRunning = false;
}

void BLLInstructionComp::DoStart() {
  m_Executing = true;
  // Called from one of its own lines, the list only notes the restart: Advance leaves its loop,
  // and the next DoUpdate starts over.
  m_MustRestart = m_IsRunning;
  if (m_IsRunning) return;
  Run([&] {
    // All lines are reset, not just the first: IsEnded goes by the status of the last line, and a
    // success left from the former run would end the new one at once.
    for (int i = 0; i < InstructionList.Count(); ++i) InstructionList[i]->Reset(i);
    StartLine(0);
  });
}

Ref<BLLInstruction> BLLInstructionComp::StartLine(int32_t index) {
  // Set before the line starts, so that a jump made in its DoStart is not overwritten. An index
  // past the end stays stored as well, and IsEnded reads it as the end.
  CurInstruIndex = index;
  if (index < 0 || index >= InstructionList.Count()) return {};
  const Ref<BLLInstruction> line = InstructionList[index];
  line->DoStart();
  return line;
}

void BLLInstructionComp::DoUpdate(Fp time) {
  // The check of m_IsRunning keeps a line from updating its own list within a step.
  if (!m_Executing || m_IsRunning || !BattleBase::Cur) return;
  // Reloading comes before restarting, so that the first line starts with its new implementation.
  if (std::exchange(m_MustReload, false)) Load();
  if (m_MustRestart) DoStart();
  if (IsEnded()) m_Executing = false;
  else Run([&] { Advance(time); });
}

void BLLInstructionComp::Advance(Fp time) {
  constexpr int mostLines = 10000;  // only a script that jumps back comes to that many
  Ref<BLLInstruction> line = CurInstruIndex < 0 ? nullptr : InstructionList[CurInstruIndex];
  // Only the line that was already current gets the time that has passed. Those started below get
  // zero, so the same time is not counted for several lines.
  if (line) line->DoUpdate(time);
  // Lines that finish at once follow each other within one update. An abort or a restart asked for
  // by a line ends the loop after that line.
  for (int started = 0; m_Executing && !m_MustRestart; ++started) {
    if (line && line->Status == BLLInstructionStatus::Running) return;
    line = StartLine(CurInstruIndex + 1);
    if (line) line->DoUpdate(Fp::Zero);
    else m_Executing = m_MustRestart;
    if (line && started == mostLines) {
      Moxa::Debug::LogTool::LogError("GamePlay", line->Place() + ": the list goes round without an end and is stopped");
      Abort();
    }
  }
}

// The loop in Advance sees the cleared m_Executing and starts no further line.
void BLLInstructionComp::Abort() { m_Executing = m_MustRestart = m_MustReload = false; }

bool BLLInstructionComp::ForceExecuteImmediately(Ptr<BLLContainer> container) {
  const Ref<BLLInstructionComp> self(this);
  const BLLContainer::Running running(container);
  // From within its own run DoAwake would replace the implementation that is just working, so the
  // reload is put off. DoStart then merely notes the restart, and the DoUpdate below returns at
  // once.
  if (m_IsRunning) {
    m_MustReload = true;
  } else {
    DoAwake(container);
  }
  DoStart();
  DoUpdate(Fp::Zero);
  return true;
}

bool BLLInstructionComp::IsEnded() const {
  // A restart that is still due counts as running, although the lines show the status of the
  // former run.
  if (m_MustRestart) return false;
  if (InstructionList.empty() || CurInstruIndex >= InstructionList.Count()) return true;
  const BLLInstructionStatus last = InstructionList.back()->Status;
  return last == BLLInstructionStatus::Succ || last == BLLInstructionStatus::Fail;
}

void BLLInstructionComp::OnDisable() {
  for (int i = 0; i < InstructionList.Count(); ++i) InstructionList[i]->OnDisable();
}

void BLLInstructionComp::OnDestroy() {
  // The implementations go back to the factory before the lines are let go.
  for (int i = 0; i < InstructionList.Count(); ++i) InstructionList[i]->OnDestroy();
  InstructionList.clear();
}

}  // namespace zarn
