/*
 * Helpers with which the instruction families resolve a line's names and build script text.
 * Lookups go from the line to its container or stage and then by name to an element or region, and
 * a missing stage gives null just as an unknown name does. Callers therefore need a single null
 * check.
 */
#include "app/level/instructions/line_tools.h"

#include "app/battle/level_script/bll_container.h"
#include "app/battle/level_script/bll_defines.h"
#include "app/battle/level_script/get_var_util.h"
#include "app/battle/map/regions.h"
#include "app/battle/map/stage_map_model.h"
#include "engine/core/format.h"
#include "framework/debug/log_tool.h"

namespace zarn {

Ptr<BLLContainer> NeedRoot(Line line) {
  const Ptr<BLLContainer> root = line.Root();
  if (!root) {
    Moxa::Debug::LogTool::LogError("GamePlay",
                                   Format("Root is null: {0} {1}", line.Parent ? line.Parent->BLLName() : "", line.LineNum));
  }
  return root;
}

Ptr<MapElement> ElementInStage(Line line, const std::string& name) {
  const Ptr<StageMapModel> stage = BLLInstruction_GetVarUtil::StageOf(&line);
  return stage ? stage->FindMapElementByName(name) : nullptr;
}

Ptr<LogicRegion> RegionInStage(Line line, const std::string& name) {
  const Ptr<StageMapModel> stage = BLLInstruction_GetVarUtil::StageOf(&line);
  return stage ? stage->FindLogicRegionByName(name) : nullptr;
}

std::string RegionName(const std::string& text) {
  const std::string& prefix = BLLDefines::PosRegionTypeNamePrefix;
  // Text without the prefix comes back unchanged, so a bare "Gate" works too.
  return text.starts_with(prefix) ? text.substr(prefix.size()) : text;
}

Ptr<ActorBase> FirstOf(Line line, const char* who) {
  const auto actors = line.GetParamPlayers(who);
  return actors.empty() ? nullptr : actors.front();
}

std::string Quoted(const std::string& text) {
  std::string quoted = "'";
  for (size_t i = 0; i < text.size(); ++i) {
    // An escaped pair is copied whole, so \' isn't escaped twice. A bare apostrophe gets a
    // backslash, as does a backslash at the very end, which would otherwise swallow the closing
    // quote: it's becomes 'it\'s'.
    if (text[i] == '\\' && i + 1 < text.size()) quoted += text[i++];
    else if (text[i] == '\'' || text[i] == '\\') quoted += '\\';
    // A raw line break would split the literal, so it is written as \n, and carriage returns are
    // dropped.
    if (text[i] == '\n') quoted += "\\n";
    else if (text[i] != '\r') quoted += text[i];
  }
  return quoted + "'";
}

}  // namespace zarn
