/*
 * Reads the stick as letters during a range of an action and picks the next action by the sequence
 * entered. InstructionMatchUpdate opens the matching when a range appears and closes it when the
 * range is gone. In between, direction events reach InstructionRead, and MatchLetters narrows down
 * the candidates. EndMatching changes to the success or the failed action, and Perform starts the
 * cooldown and the scripts, some of which run in later updates.
 */
#include "app/battle/player/player_instruction_match.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/items/state_items.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/player/player_input.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_ui_info_board.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "config/live_fields_impl.h"
#include "config/xlsx_fixed_point/action_instruction_match_config.h"
#include "config/xlsx_fixed_point/instruction_match_script.h"
#include "framework/debug/log_tool.h"

namespace zarn {
namespace {

// The same move for somebody who faces the other way.
std::string Mirror(std::string instruction) {
  // Only left and right change places: "sd" becomes "sa".
  for (char& letter : instruction) letter = letter == 'a' ? 'd' : letter == 'd' ? 'a' : letter;
  return instruction;
}

// Which way the stick has gone since; 0 when nowhere new.
char LetterFor(Fp2 before, Fp2 now) {
  const int beforeX = Fp::Sign(before.x), x = Fp::Sign(now.x), beforeY = Fp::Sign(before.y), y = Fp::Sign(now.y);
  // X is looked at first and a change gives one letter at most: from rest to (1, -1) gives just
  // 'd'. Going back to the centre gives none.
  if (x != beforeX && x != 0) return x < 0 ? 'a' : 'd';
  if (y != beforeY && y != 0) return y < 0 ? 's' : 'w';
  return 0;
}

}  // namespace

void PlayerInstructionMatch::Listen(bool on) {
  const Ptr<PlayerInput> input = m_owner->Input ? Cast<PlayerInput>(m_owner->Input) : nullptr;
  if (!input) return;
  const Delegate<void(InputCmd, Fp2)> listener(this, &PlayerInstructionMatch::InstructionRead);
  if (on) input->InputDirChanged.Add(listener);
  else input->InputDirChanged.Remove(listener);
}

// ---- The frame

bool PlayerInstructionMatch::InstructionMatchUpdate(Ptr<GameActionLogic>, Ptr<ActionInstructionMatch> match, Fp frameTime) {
  // Comes before the early returns, so that waiting scripts go on without a range and during a
  // cooldown.
  RunDelayedScripts(frameTime);
  // Nothing has been matched at this point, so ChangeAction takes m_failedAction, which Clear
  // leaves in place from the last matching.
  if (match && IsCoolingDown()) return EndMatching();
  const Ptr<ActionInstructionMatch> before = CurInstructionMatch;
  if (match && !before) BeginMatching(*match);
  CurInstructionMatch = match;
  if (!match && before) return EndMatching();
  if (match) m_instructionReading = true;
  return false;
}

bool PlayerInstructionMatch::IsCoolingDown() const {
  // The pointer alone is not enough: the generation noted in Perform shows whether the node is
  // still the same trigger.
  const bool isSameNode = m_countDownTrgCached && m_countDownTrgCached->Generation == m_countDownTrgGeneration;
  return isSameNode && m_countDownTrgCached->CDRemain > Fp::Zero;
}

void PlayerInstructionMatch::RunDelayedScripts(Fp frameTime) {
  for (size_t i = m_delayScriptHandles.size(); i-- > 0;) {
    // A script called below may shorten the list, so the index is checked again. For the same
    // reason the entry is copied and removed before its call.
    if (i >= m_delayScriptHandles.size()) continue;
    m_delayScriptHandles[i].Delay -= frameTime;
    if (m_delayScriptHandles[i].Delay > Fp::Zero) continue;
    const DelayScriptsHandle due = m_delayScriptHandles[i];
    m_delayScriptHandles.RemoveAt(i);
    if (m_owner && m_owner->ScriptMgr) m_owner->ScriptMgr->CallWithParams(due.Function, due.Params);
  }
}

void PlayerInstructionMatch::BeginMatching(const ActionInstructionMatch& match) {
  Listen(true);
  for (const int32_t id : match.InstructionIds) {
    const auto conf = XlsxFixedPoint::Xlsx::ActionInstructionMatchConfigFixedPoint().Get(id);
    if (!conf) {
      Moxa::Debug::LogTool::LogError("GamePlay", "StructionMatch  未配置的指令ID");
      continue;
    }
    m_id2Config[conf->Id()] = conf;
    m_instruction2Id[conf->Instruction()] = id;
    // Both spellings lead to the same id, so the way the fighter faces does not matter.
    m_instruction2Id[Mirror(conf->Instruction())] = id;
  }
  m_failedAction = match.FailedAction;
  if (m_matchUi) return;
  if (const Ptr<PlayerUIInfoBoard> board = m_owner->RecheckInfoBoard(false)) m_matchUi = board->CreateInstrcutionMatchUI();
}

// ---- Letters

void PlayerInstructionMatch::InstructionRead(InputCmd, Fp2 dir) {
  if (!m_instructionReading) return;
  const char letter = LetterFor(std::exchange(m_cacheDir, dir), dir);
  if (letter == 0) return;
  m_inputInstructions += letter;
  MatchLetters();
}

// What breaks a run begins a new one, with one letter less at the front.
void PlayerInstructionMatch::MatchLetters() {
  bool isComplete = false;
  char letter = 0;
  while (m_currentFitIndex < static_cast<int32_t>(m_inputInstructions.size())) {
    letter = m_inputInstructions[static_cast<size_t>(m_currentFitIndex)];
    const auto place = static_cast<size_t>(m_currentFitIndex - m_firstFitIndex);
    if (place == 0) {
      for (const auto& [instruction, id] : m_instruction2Id) {
        if (instruction.starts_with(letter)) m_fitInstructions.push_back(instruction);
      }
    }
    if (m_fitInstructions.empty()) {
      // For "ssd" and the input "sssd", the third 's' removes every candidate. When 'd' arrives,
      // the run starts over at the second 's', reads "ssd" and is complete.
      m_currentFitIndex = ++m_firstFitIndex;
      continue;
    }
    isComplete |= KeepFitting(letter, place);
    ++m_currentFitIndex;
  }
  if (!m_matchUi) return;
  const bool fits = !m_fitInstructions.empty();
  const int32_t length = m_currentFitIndex - m_firstFitIndex;
  m_matchUi->AddInstruciton(letter, fits, fits ? length - 1 : 0);
  if (isComplete) m_matchUi->SaveSuccessfulMatch(length);
}

// From the last one, so that the first of those that are complete wins.
bool PlayerInstructionMatch::KeepFitting(char letter, size_t place) {
  bool isComplete = false;
  for (size_t i = m_fitInstructions.size(); i-- > 0;) {
    const std::string& instruction = m_fitInstructions[i];
    if (place >= instruction.size() || instruction[place] != letter) {
      m_fitInstructions.RemoveAt(i);
    } else if (place + 1 == instruction.size()) {
      // The finished candidate stays until the next letter, and m_matchedId outlasts a broken run.
      // After "sd", a longer "sdw" can still take its place.
      m_matchedId = m_instruction2Id.at(instruction);
      isComplete = true;
    }
  }
  return isComplete;
}

// ---- The end

bool PlayerInstructionMatch::EndMatching() {
  // Has to happen before ChangeAction, since Perform queues the new delayed scripts, which must
  // survive. Clear comes last because ChangeAction still needs the matched id, the configs and the
  // letters.
  m_delayScriptHandles.clear();
  const bool hasChanged = !m_owner->Attr->IsHPZero() && ChangeAction();  // who died meanwhile stays dead
  m_instructionReading = false;
  if (m_matchUi) m_matchUi->ResetUI();
  Clear();
  return hasChanged;
}

bool PlayerInstructionMatch::ChangeAction() {
  const auto log = [this](const std::string& result) {
    if (!m_owner->Logger) return;
    m_owner->Logger->Log({}, "InstructionMatch|  Input:" + m_inputInstructions + ", Match:" + result);
  };
  if (m_matchedId == -1) {
    const bool hasChanged = m_owner->ActionMgr->ChangeAction(m_failedAction);
    log(" Fail!");
    return hasChanged;
  }
  const Ref<ActionInstructionMatchConfigFixedPointWrap> conf = m_id2Config.at(m_matchedId);
  const bool hasChanged = m_owner->ActionMgr->ChangeAction(conf->SuccessAction());
  // An action change that is refused costs no cooldown and runs no scripts.
  if (hasChanged) Perform(*conf);
  log(conf->Instruction());
  return hasChanged;
}

void PlayerInstructionMatch::Perform(ActionInstructionMatchConfigFixedPointWrap& conf) {
  constexpr int32_t variants = 5;
  const int32_t id = conf.TriggerId();
  const Ref<PlayerTriggerNode> node = m_owner->TriggerMgr->FindTriggerByIdxRange(id, id + variants, true, false);
  m_countDownTrgCached = node;
  // Without a node there is no cooldown, and IsCoolingDown answers false.
  m_countDownTrgGeneration = node ? node->Generation : 0;
  if (node) node->SetCD({}, conf.ActionCd());
  for (int i = 0; i < conf.Scripts().Count(); ++i) {
    const auto script = conf.Scripts()[i];
    // The delay list may be shorter than the script list. Three scripts with the delays 0 and 0.5
    // run the first and third at once and the second later.
    const Fp delay = i < conf.Delay().Count() ? conf.Delay()[static_cast<size_t>(i)] : Fp();
    if (!(delay == Fp::Zero)) m_delayScriptHandles.push_back({delay, script->Function(), script->Params()});
    else if (m_owner->ScriptMgr) m_owner->ScriptMgr->CallWithParams(script->Function(), script->Params());
  }
}

void PlayerInstructionMatch::Release() {
  Clear();
  m_delayScriptHandles.clear();  // they are not for whoever gets this body, or begins anew
}

// The cooldown node, the failed action and the UI are kept for the next matching.
void PlayerInstructionMatch::Clear() {
  m_cacheDir = {};
  m_id2Config.clear();
  m_instruction2Id.clear();
  CurInstructionMatch = nullptr;
  m_matchedId = -1;
  Listen(false);
  m_inputInstructions.clear();
  m_firstFitIndex = m_currentFitIndex = 0;
  m_fitInstructions.clear();
}

}  // namespace zarn
