#pragma once

#include "app/battle/level_script/bll_instruction.h"

namespace zarn {

// Whom and what the parameters of level scripts mean. With a line, "$" names one of its variables; without one it is a
// name like any other.
//
//   players     "0" or nothing: the player, online all of them; "id:900001"; "tag:boss"; "$Player"
//   positions   "1.5,2"; "Region:Gate"; "MapElement:Door"; "Player:" and whom; "$Target"
//   elements    a name; "$Door"
struct BLLInstruction_GetVarUtil {
  static List<Ptr<ActorBase>> GetPlayersByParam(const std::string& param, Ptr<BLLInstruction> line);
  static int32_t GetUnSpawnedMonsterCountByParam(const std::string& param, Ptr<BLLInstruction> line);  // still to come
  static Fp2 GetPosByPosParam(const std::string& posParam, Ptr<BLLInstruction> line);
  static Ptr<MapElement> GetMapElementByNameParam(const std::string& nameParam, Ptr<BLLInstruction> line);
  static List<Ptr<MapElement>> GetMapElementsByNameParam(const std::string& nameParam, Ptr<BLLInstruction> line);
  HIDDEN static Ptr<StageMapModel> StageOf(Ptr<BLLInstruction> line);  // without a line, the battle's
};

}  // namespace zarn
