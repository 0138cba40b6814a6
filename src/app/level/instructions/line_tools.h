#pragma once

#include "app/battle/level_script/instruction_kinds.h"
#include "app/battle/map/regions.h"

namespace zarn {

using Line = InstructionKinds::Line;

// The container whose script the line belongs to. Without one, which is an error in the log, there is none.
Ptr<BLLContainer> NeedRoot(Line line);
// In the stage of that container.
Ptr<MapElement> ElementInStage(Line line, const std::string& name);
Ptr<LogicRegion> RegionInStage(Line line, const std::string& name);
std::string RegionName(const std::string& text);  // "Gate" of "Region:Gate"
// Whom a parameter names first, if anybody.
Ptr<ActorBase> FirstOf(Line line, const char* who);
// A text as scripts write it. What authors have escaped stays.
std::string Quoted(const std::string& text);

}  // namespace zarn
