#pragma once

#include "app/battle/level_script/instruction_kinds.h"

namespace zarn {

// What lines of level scripts do, a source for each family. Once, when the program starts.
void AddLevelInstructions();

void AddSpawnInstructions(InstructionKinds& kinds);
void AddActorInstructions(InstructionKinds& kinds);
void AddSceneInstructions(InstructionKinds& kinds);
void AddControlInstructions(InstructionKinds& kinds);
void AddPresentationInstructions(InstructionKinds& kinds);
void AddStoryInstructions(InstructionKinds& kinds);
void AddCheckInstructions(InstructionKinds& kinds);

}  // namespace zarn
