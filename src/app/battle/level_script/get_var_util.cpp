/*
 * Resolves the texts of script parameters into actors, positions and map elements of the current
 * battle. A text that starts with "$" is looked up in the variables of the line's holder, if a
 * line is given; other texts are told apart by their prefixes or taken as names or coordinates.
 * StageOf picks the stage to search, and GetPosByPosParam relies on GetPlayersByParam for
 * positions of players. What isn't found gives an empty list, null or a default position.
 */
#include "app/battle/level_script/get_var_util.h"

#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/level_script/bll_defines.h"
#include "app/battle/map/regions.h"
#include "app/battle/map/stage_map_model.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/spawn/npc_spawn_process_mgr.h"
#include "app/battle/spawn/spawn_attempt.h"
#include "framework/debug/log_tool.h"
#include "host/utility/extension.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using Moxa::Debug::LogTool;

std::optional<std::string> After(const std::string& prefix, const std::string& text) {
  return text.starts_with(prefix) ? std::optional(text.substr(prefix.size())) : std::nullopt;
}

// Without a line there is no table to ask, so "$door" is then treated like any other text.
bool IsVariable(const std::string& text, const Ptr<BLLInstruction>& line) { return line && text.starts_with('$'); }

Any VariableOf(const BLLInstruction& line, const std::string& name) {
  const Ptr<BLLVarTable> table = line.Parent ? line.Parent->GetVarTable() : nullptr;
  return table ? table->Get(name) : Any();
}

// Variables may hold anything.
template <class T> Ptr<T> VariableAs(const BLLInstruction& line, const std::string& name) {
  const Any value = VariableOf(line, name);
  // A value of another kind, such as a text or a number, gives null without a cast.
  return value.GetKind() == Any::Kind::Object ? Cast<T>(value.ToObject()) : nullptr;
}

Ptr<MapElement> ElementOf(const Component& component) { return component.GetComponent<MapElement>(); }

Fp2 PositionOf(const Component& component) {
  // Offline the x and y of the transform are enough. Online the position has to come from a
  // MapElement in fixed point; a component without one gives the default position and a warning.
  if (!PvpDefine::IsOnlineMode()) {
    const Vector3 place = component.transform().position();
    return PvpDefine::GetFp2Safe({place.x, place.y});
  }
  if (const Ptr<MapElement> element = ElementOf(component)) return element->GetGlobalPosFp();
  LogTool::LogWarning("GamePlay", "-------------pvp GetPosByPosParam null------------------");
  return {};
}

}  // namespace

Ptr<StageMapModel> BLLInstruction_GetVarUtil::StageOf(Ptr<BLLInstruction> line) {
  // No line means the current stage of the battle. A line uses the stage of its container, and
  // without a container it gets null, not the current stage.
  if (!line) return BattleBase::Cur ? BattleBase::Cur->CurStageModel() : nullptr;
  const Ptr<BLLContainer> root = line->Root();
  return root ? Ptr<StageMapModel>(root->StageMapModel) : nullptr;
}

List<Ptr<ActorBase>> BLLInstruction_GetVarUtil::GetPlayersByParam(const std::string& param, Ptr<BLLInstruction> line) {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  if (!battle) return {};
  // Empty and "0" mean the same: offline the player's own object, online all main players.
  if (param.empty() || param == "0") {
    List<Ptr<ActorBase>> players;
    if (!PvpDefine::IsOnlineMode()) {
      if (battle->PlayerSelf) players.push_back(battle->PlayerSelf);
      return players;
    }
    for (const Ptr<PlayerObj>& player : battle->GetAllMainPlayers()) players.push_back(player);
    return players;
  }
  if (IsVariable(param, line)) {
    const Ptr<ActorBase> actor = VariableAs<ActorBase>(*line, param);
    return actor ? List<Ptr<ActorBase>>{actor} : List<Ptr<ActorBase>>();
  }
  if (const auto id = After(BLLDefines::PlayerParamIDPrefix, param)) {
    // An id that is no number is searched for as 0.
    return battle->PlayerObjMgr->FindPlayersByBaseID(ParseInt(*id).value_or(0));
  }
  if (const auto tag = After(BLLDefines::PlayerParamTagPrefix, param)) return battle->PlayerObjMgr->FindPlayersByTag(*tag);
  return {};
}

int32_t BLLInstruction_GetVarUtil::GetUnSpawnedMonsterCountByParam(const std::string& param, Ptr<BLLInstruction> line) {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  const auto id = After(BLLDefines::PlayerParamIDPrefix, param), tag = After(BLLDefines::PlayerParamTagPrefix, param);
  // Queued monsters can be matched by id or tag, so other texts count 0. Past this check tag is
  // set whenever id isn't, which the comparison in the loop relies on.
  if (!battle || IsVariable(param, line) || (!id && !tag)) return 0;
  const int32_t wanted = id ? ParseInt(*id).value_or(0) : 0;
  int32_t count = 0;
  const List<Ptr<IBattleNPCSpawnProcess>>& processes = battle->NPCSpawnProcessMgr->m_SpawnProcessRunning;
  for (int i = 0; i < processes.Count(); ++i) {  // asking makes queues
    if (!processes[i]) continue;
    for (const Ref<SpawnRegionMonsterItem>& monster : processes[i]->GetQueuedDetail()) {
      if (id ? monster->MonsterID == wanted : monster->Tag == *tag) ++count;
    }
  }
  return count;
}

Fp2 BLLInstruction_GetVarUtil::GetPosByPosParam(const std::string& posParam, Ptr<BLLInstruction> line) {
  if (IsVariable(posParam, line)) {
    const auto component = VariableAs<Component>(*line, posParam);
    return component ? PositionOf(*component) : Fp2();
  }
  const Ptr<StageMapModel> stage = StageOf(line);
  if (const auto name = After(BLLDefines::PosRegionTypeNamePrefix, posParam)) {
    const Ptr<LogicRegion> region = stage ? stage->FindLogicRegionByName(*name) : nullptr;
    return region ? region->GetGlobalPosFp() : Fp2();
  }
  if (const auto who = After(BLLDefines::PosPlayerPosTypeNamePrefix, posParam)) {
    // What follows the prefix is a player text in its own right, so "0" or a "$" variable works
    // here too. Of several players the first one counts.
    const auto players = GetPlayersByParam(*who, line);
    return players.empty() ? Fp2() : players[0]->PositionFp();
  }
  if (const auto name = After(BLLDefines::PosMapElementTypeNamePrefix, posParam)) {
    const Ptr<MapElement> element = stage ? stage->FindMapElementByName(*name) : nullptr;
    return element ? element->GetGlobalPosFp() : Fp2();
  }
  // Without one of the prefixes the text itself is read as coordinates.
  return Extension::String2Fp2(posParam);
}

Ptr<MapElement> BLLInstruction_GetVarUtil::GetMapElementByNameParam(const std::string& nameParam, Ptr<BLLInstruction> line) {
  if (IsVariable(nameParam, line)) {
    // A variable that holds a component settles the result, even as null when that has no
    // MapElement. Otherwise the stage is searched for the whole text, "$" included.
    if (const auto component = VariableAs<Component>(*line, nameParam)) return ElementOf(*component);
  }
  const Ptr<StageMapModel> stage = StageOf(line);
  return stage ? stage->FindMapElementByName(nameParam) : nullptr;
}

List<Ptr<MapElement>> BLLInstruction_GetVarUtil::GetMapElementsByNameParam(const std::string& nameParam,
                                                                           Ptr<BLLInstruction> line) {
  if (IsVariable(nameParam, line)) {
    if (const auto component = VariableAs<Component>(*line, nameParam)) {
      const Ptr<MapElement> element = ElementOf(*component);
      return element ? List<Ptr<MapElement>>{element} : List<Ptr<MapElement>>();
    }
  }
  Ptr<StageMapModel> stage = StageOf(line);
  // If the line's stage is missing or has no Logic, the battle's current stage is searched
  // instead. GetMapElementByNameParam doesn't switch like this, so the two can differ for the same
  // name.
  if (!stage || !stage->Logic) stage = StageOf(nullptr);
  return stage ? stage->FindMapElementsByName(nameParam) : List<Ptr<MapElement>>();
}

}  // namespace zarn
