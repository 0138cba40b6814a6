#include "app/battle/player/player_input.h"

#include "app/battle/not_built.h"

namespace zarn {

PlayerInput::PlayerInput(Ptr<PlayerObj>, int32_t) {}
void PlayerInput::Init() { NOT_BUILT("PlayerInput.Init"); }
void PlayerInput::Release() { NOT_BUILT("PlayerInput.Release"); }
bool PlayerInput::GetMoveDir(Fp2&) const {
  NOT_BUILT("PlayerInput.GetMoveDir");
  return {};
}
Fp2 PlayerInput::GetMoveDirSimple() const {
  NOT_BUILT("PlayerInput.GetMoveDirSimple");
  return {};
}
Ptr<InputCmdState> PlayerInput::GetCmdStatus(InputCmd) {
  NOT_BUILT("PlayerInput.GetCmdStatus");
  return {};
}
int32_t PlayerInput::GetCmdHistory(Fp, std::span<InputCmdHistory>) const {
  NOT_BUILT("PlayerInput.GetCmdHistory");
  return {};
}
InputCmdHistory PlayerInput::GetLastestCmdHistory(bool, Fp) const {
  NOT_BUILT("PlayerInput.GetLastestCmdHistory");
  return {};
}
Ptr<InputCmdState> PlayerInput::GetCmdStatusBySkillSlotStatus(PlayerSkillGroup, ESkillPotentialSlot) {
  NOT_BUILT("PlayerInput.GetCmdStatusBySkillSlotStatus");
  return {};
}
Fp PlayerInput::GetTimeEllaps(Fp) const {
  NOT_BUILT("PlayerInput.GetTimeEllaps");
  return {};
}
void PlayerInput::Clear() { NOT_BUILT("PlayerInput.Clear"); }
void PlayerInput::ClearSafe() { NOT_BUILT("PlayerInput.ClearSafe"); }
void PlayerInput::OnInputCmdChange(int32_t, InputCmd, bool, Fp2) { NOT_BUILT("PlayerInput.OnInputCmdChange"); }
void PlayerInput::OnInputDirChange(int32_t, InputCmd, Fp2) { NOT_BUILT("PlayerInput.OnInputDirChange"); }
Ptr<InputCmdState> PlayerInput::operator[](InputCmd) const {
  NOT_BUILT("PlayerInput.operator[]");
  return {};
}
Fp2 PlayerInput::GetMoveDirFromPureInputCache() const {
  NOT_BUILT("PlayerInput.GetMoveDirFromPureInputCache");
  return {};
}
void PlayerInput::AddInputCmdBlock(InputCmd, InputCmdBlockSource) { NOT_BUILT("PlayerInput.AddInputCmdBlock"); }
void PlayerInput::RemoveInputCmdBlock(InputCmd, InputCmdBlockSource) { NOT_BUILT("PlayerInput.RemoveInputCmdBlock"); }
bool PlayerInput::IsInputCmdBlock(InputCmd) const {
  NOT_BUILT("PlayerInput.IsInputCmdBlock");
  return {};
}
void PlayerInput::AddEveryInputCmdBlock(InputCmdBlockSource) { NOT_BUILT("PlayerInput.AddEveryInputCmdBlock"); }
void PlayerInput::RemoveAllInputCmdBlock(InputCmdBlockSource) { NOT_BUILT("PlayerInput.RemoveAllInputCmdBlock"); }
InputCmdState& PlayerInput::StateOf(InputCmd) { ThrowNotBuilt("PlayerInput.StateOf"); }
void PlayerInput::CollectReplacements(InputCmd) { NOT_BUILT("PlayerInput.CollectReplacements"); }
void PlayerInput::UseCachedMoveDir() { NOT_BUILT("PlayerInput.UseCachedMoveDir"); }

}  // namespace zarn
