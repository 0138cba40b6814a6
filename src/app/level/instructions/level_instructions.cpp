/*
 * Registers what the script instructions do by handing one shared table to seven families, one
 * after the other.
 */
#include "app/level/instructions/level_instructions.h"

namespace zarn {

void AddLevelInstructions() {
  InstructionKinds& kinds = InstructionKinds::All();
  AddSpawnInstructions(kinds);
  AddActorInstructions(kinds);
  AddSceneInstructions(kinds);
  AddControlInstructions(kinds);
  AddPresentationInstructions(kinds);
  AddStoryInstructions(kinds);
  AddCheckInstructions(kinds);
}

}  // namespace zarn
