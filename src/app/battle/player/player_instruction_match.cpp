#include "app/battle/not_built.h"
#include "app/battle/player/player_instruction_match.h"

namespace zarn {

bool PlayerInstructionMatch::InstructionMatchUpdate(Ptr<GameActionLogic>, Ptr<ActionInstructionMatch>, Fp) {
  NOT_BUILT("PlayerInstructionMatch.InstructionMatchUpdate");
  return false;
}
void PlayerInstructionMatch::InstructionRead(InputCmd, Fp2) { NOT_BUILT("PlayerInstructionMatch.InstructionRead"); }
void PlayerInstructionMatch::Clear() { NOT_BUILT("PlayerInstructionMatch.Clear"); }

}  // namespace zarn
