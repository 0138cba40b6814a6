#include "app/battle/not_built.h"
#include "app/battle/player/player_instruction_match.h"

namespace zarn {

void PlayerUIInstructionMatch::Awake() { NOT_BUILT("PlayerUIInstructionMatch.Awake"); }
void PlayerUIInstructionMatch::ResetUI() { NOT_BUILT("PlayerUIInstructionMatch.ResetUI"); }
void PlayerUIInstructionMatch::AddInstruciton(char, bool, int32_t) {
  NOT_BUILT("PlayerUIInstructionMatch.AddInstruciton");
}
void PlayerUIInstructionMatch::RematchInstcution(int32_t) { NOT_BUILT("PlayerUIInstructionMatch.RematchInstcution"); }
void PlayerUIInstructionMatch::DoMatchFail(char) { NOT_BUILT("PlayerUIInstructionMatch.DoMatchFail"); }
void PlayerUIInstructionMatch::SaveSuccessfulMatch(int32_t) {
  NOT_BUILT("PlayerUIInstructionMatch.SaveSuccessfulMatch");
}

}  // namespace zarn
