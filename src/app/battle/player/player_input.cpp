/*
 * Turns the device events of one player into state that can be asked for at any time: the latest
 * state of each command, a limited history and the move direction. The two event handlers drop
 * what belongs to other players or is blocked, tell their listeners and store the rest. Blocks are
 * kept as a set of sources per command. All stamps and ages use the owner's Time.
 */
#include "app/battle/player/player_input.h"

#include "app/battle/core/battle_base.h"
#include "app/battle/player/command_refusal.h"
#include "app/battle/player/player_obj.h"
#include "app/input/game_input_manager.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// Those that are blocked together.
constexpr InputCmd blockable[] = {
    InputCmd::Attack,
    InputCmd::Skill,
    InputCmd::Ultra,
    InputCmd::Summon,
    InputCmd::Move,
    InputCmd::Dash,
    InputCmd::Jump,
    InputCmd::CustomUse1,
    InputCmd::CustomUse2,
    InputCmd::PvPSummonerSkill,
    InputCmd::PvPSummonerWrath,
};

bool IsMovementHeld() { return BattleBase::Cur && BattleBase::Cur->HoldLogic >= BattleHoldLogicLevel::HoldLogic; }

}  // namespace

PlayerInput::PlayerInput(Ptr<PlayerObj> owner, int32_t playerId) : m_Owner(owner), m_PlayerId(playerId) {}

void PlayerInput::Init() {
  const auto devices = GameInputManager::Instance();
  if (!devices) return;
  if (!PvpDefine::IsOnlineMode()) devices->ResetActorInput();  // so that a direction that is held comes to this hero, too
  devices->EventActorCmdChanged.Add({this, &PlayerInput::OnInputCmdChange});
  devices->EventActorDirChanged.Add({this, &PlayerInput::OnInputDirChange});
}

// Must name the same object and methods as Init for the listeners to be found. The destructor
// calls it too, so that no event reaches a destroyed object.
void PlayerInput::Release() {
  const auto devices = GameInputManager::Instance();
  if (!devices) return;
  devices->EventActorCmdChanged.Remove({this, &PlayerInput::OnInputCmdChange});
  devices->EventActorDirChanged.Remove({this, &PlayerInput::OnInputDirChange});
}

// ---- Events

void PlayerInput::OnInputCmdChange(int32_t playerId, InputCmd cmd, bool pressed, Fp2 dir) {
  FSP_TRACK(402, playerId, static_cast<int32_t>(cmd), pressed, dir);
  if (playerId != m_PlayerId) return;
  // Only a press can be blocked. A release gets through, or a key held when the block began would
  // count as pressed for good.
  const bool isBlocked = pressed && IsInputCmdBlock(cmd);
  if (pressed) TellRefusedCommand(m_Owner, cmd, isBlocked);
  if (isBlocked) return;
  // Listeners are told before the state changes and still find the old one; process runs at the
  // end and finds the new one.
  InputPressStateChanged.Raise(cmd, pressed, dir);

  const Fp now = m_Owner->Time;
  InputCmdState& state = StateOf(cmd);
  state.Pressing = pressed;
  state.CurDir = dir;
  if (pressed) state.LastStartPressingDir = dir;
  (pressed ? state.LastPressTimeStamp : state.LastUnpressTimeStamp) = now;

  m_histList.push_back({cmd, pressed, dir, now});
  // Drops the older half at once instead of one entry per event: with a limit of 64, the 65th
  // event removes 32 and leaves 33.
  if (m_histList.Count() > m_maxHist) m_histList.erase(m_histList.begin(), m_histList.begin() + m_histList.Count() / 2);
  if (process) process(cmd, dir, pressed);
}

void PlayerInput::OnInputDirChange(int32_t playerId, InputCmd cmd, Fp2 dir) {
  FSP_TRACK(403, playerId, static_cast<int32_t>(cmd), dir);
  if (playerId != m_PlayerId) return;
  // Stored before the block is checked, so that lifting the block can bring in the newest
  // direction.
  m_MoveDirCachedWhenBlocked = dir;
  if (IsInputCmdBlock(InputCmd::Move)) return;
  InputDirChanged.Raise(cmd, dir);
  StateOf(cmd).CurDir = dir;
}

void PlayerInput::Clear() {
  if (!PvpDefine::IsOnlineMode()) ClearSafe();
}

// Blocks go as well, so a source that still wants one has to add it again. SpecialKeyReplaces
// stay.
void PlayerInput::ClearSafe() {
  FSP_TRACK(404);
  m_MoveDirForced = m_MoveDirCachedWhenBlocked = {};
  m_histList.clear();
  m_cmdState.clear();
  m_BlockCmdMap.clear();
}

// ---- Directions

bool PlayerInput::GetMoveDir(Fp2& dir) const {
  dir = m_MoveDirForced;
  // A forced direction wins even while movement is held; the hold only hides the player's own
  // direction.
  if (IsAny(dir) || IsMovementHeld()) return IsAny(dir);
  dir = GetMoveDirFromPureInputCache();
  return IsAny(dir);
}

Fp2 PlayerInput::GetMoveDirSimple() const {
  Fp2 dir;
  GetMoveDir(dir);
  return dir;
}

Fp2 PlayerInput::GetMoveDirFromPureInputCache() const {
  const Ptr<InputCmdState> move = (*this)[InputCmd::Move];
  return move ? move->CurDir : Fp2();
}

// ---- States

Ptr<InputCmdState> PlayerInput::operator[](InputCmd cmd) const {
  for (const Ref<InputCmdState>& state : m_cmdState) {
    if (state->Cmd == cmd) return state;
  }
  return {};
}

InputCmdState& PlayerInput::StateOf(InputCmd cmd) {
  if (const Ptr<InputCmdState> state = (*this)[cmd]) return *state;
  m_cmdState.push_back(MakeRef<InputCmdState>());
  m_cmdState.back()->Cmd = cmd;
  return *m_cmdState.back();
}

Fp PlayerInput::GetTimeEllaps(Fp stamp) const { return m_Owner->Time - stamp; }

Ptr<InputCmdState> PlayerInput::GetCmdStatus(InputCmd cmd) {
  const Ptr<InputCmdState> own = (*this)[cmd];
  if (SpecialKeyReplaces.empty()) return own;
  // Merged answers share this one buffer, so a caller has to read its answer before asking for
  // another command. The command's own state goes in first and is not altered itself.
  m_TempMergeCmdState.Clear();
  if (own) m_TempMergeCmdState = *own;
  return MergeReplacements(cmd) ? Ptr<InputCmdState>(&m_TempMergeCmdState) : own;
}

// A special key stands for each of its commands once the delay is over, as if it had been pressed just then.
bool PlayerInput::MergeReplacements(InputCmd cmd) {
  int32_t count = 0;
  for (const Ref<PlayerInputSpecialKeyReplace>& replace : SpecialKeyReplaces) {
    const Ptr<InputCmdState> special = (*this)[replace->SpecialCmd];
    if (!special) continue;
    const Fp age = GetTimeEllaps(special->LastPressTimeStamp);
    for (const auto& [destination, delay] : replace->DestCmds) {
      // With a delay of 0.25, a timeout of 1 and a press at 10, the command counts after 10.25,
      // with 10.25 as its press time, and stops counting at 11.
      const bool isDue = delay <= Fp::Zero || age > delay;
      if (destination != cmd || age >= replace->Timeout || !isDue) continue;
      // Further matches are left out, and the answer keeps the first ones merged.
      if (count == MaxReplacements) return true;
      ++count;
      InputCmdState& merged = m_TempMergeCmdState;
      const Fp pressed = special->LastPressTimeStamp + MathFp::max(delay, Fp::Zero);
      merged.Pressing |= special->Pressing;
      merged.LastPressTimeStamp = MathFp::max(merged.LastPressTimeStamp, pressed);
      merged.LastUnpressTimeStamp = MathFp::max(merged.LastUnpressTimeStamp, special->LastUnpressTimeStamp);
    }
  }
  return count > 0;
}

Ptr<InputCmdState> PlayerInput::GetCmdStatusBySkillSlotStatus(PlayerSkillGroup group, ESkillPotentialSlot slot) {
  for (const Ref<InputCmdState>& state : m_cmdState) {
    if (state->SlotSkillGroup == group && state->Slot == slot) return state;
  }
  return {};
}

// ---- History

int32_t PlayerInput::GetCmdHistory(Fp stickyTime, std::span<InputCmdHistory> history) const {
  size_t count = 0;
  for (size_t i = m_histList.size(); i-- > 0 && count < history.size();) {
    // Entries are in order of time, so the first one that is too old ends the search. The result
    // runs from newest to oldest. An age of exactly stickyTime still counts here, but not in
    // GetLastestCmdHistory.
    if (GetTimeEllaps(m_histList[i].LastPressTimeStamp) > stickyTime) break;
    history[count++] = m_histList[i];
  }
  return static_cast<int32_t>(count);
}

InputCmdHistory PlayerInput::GetLastestCmdHistory(bool pressed, Fp stickyTime) const {
  for (size_t i = m_histList.size(); i-- > 0;) {
    const InputCmdHistory& event = m_histList[i];
    if (event.Pressing == pressed && GetTimeEllaps(event.LastPressTimeStamp) < stickyTime) return event;
  }
  return {};
}

// ---- Blocks

void PlayerInput::AddInputCmdBlock(InputCmd cmd, InputCmdBlockSource source) {
  FSP_TRACK(405, static_cast<int32_t>(cmd), static_cast<int32_t>(source));
  for (auto& [blocked, sources] : m_BlockCmdMap) {
    if (blocked == cmd) {
      // Sources are flags: adding the same one twice needs only one removal, while different
      // sources must each be removed.
      sources |= source;
      return;
    }
  }
  m_BlockCmdMap.emplace_back(cmd, source);
}

void PlayerInput::RemoveInputCmdBlock(InputCmd cmd, InputCmdBlockSource source) {
  FSP_TRACK(406, static_cast<int32_t>(cmd), static_cast<int32_t>(source));
  for (auto& [blocked, sources] : m_BlockCmdMap) {
    if (blocked != cmd) continue;
    const bool wasBlocked = sources != InputCmdBlockSource::None;
    sources &= ~source;
    // The stick may have moved during the block and may send nothing new now, so the cached
    // direction is put into the state. InputDirChanged is not raised for it.
    if (cmd == InputCmd::Move && wasBlocked) UseCachedMoveDir();
  }
}

bool PlayerInput::IsInputCmdBlock(InputCmd cmd) const {
  for (const auto& [blocked, sources] : m_BlockCmdMap) {
    if (blocked == cmd) return sources != InputCmdBlockSource::None;
  }
  return false;
}

void PlayerInput::AddEveryInputCmdBlock(InputCmdBlockSource source) {
  for (const InputCmd cmd : blockable) AddInputCmdBlock(cmd, source);
}

void PlayerInput::RemoveAllInputCmdBlock(InputCmdBlockSource source) {
  for (const InputCmd cmd : blockable) RemoveInputCmdBlock(cmd, source);
}

// It may be the first direction of all.
void PlayerInput::UseCachedMoveDir() { StateOf(InputCmd::Move).CurDir = m_MoveDirCachedWhenBlocked; }

}  // namespace zarn
