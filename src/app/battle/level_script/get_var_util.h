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
  static Any GetParamObject(const BLLInstruction& line, const std::string& key) { return line.GetParamObject(key); }
  static std::string GetParamString(const BLLInstruction& line, const std::string& key) { return line.GetParamString(key); }
  static int32_t GetParamInt(const BLLInstruction& line, const std::string& key, int32_t nullReturn) {
    return line.GetParamInt(key, nullReturn);
  }
  static float GetParamFloat(const BLLInstruction& line, const std::string& key, float nullReturn) {
    return line.GetParamFloat(key, nullReturn);
  }
  static Fp GetParamFp(const BLLInstruction& line, const std::string& key, Fp nullReturn) {
    return line.GetParamFp(key, nullReturn);
  }

  static List<Ptr<ActorBase>> GetPlayersByParam(const std::string& param, Ptr<BLLInstruction> line);
  static int32_t GetUnSpawnedMonsterCountByParam(const std::string& param, Ptr<BLLInstruction> line);  // still to come
  static Fp2 GetPosByPosParam(const std::string& posParam, Ptr<BLLInstruction> line);
  static Ptr<MapElement> GetMapElementByNameParam(const std::string& nameParam, Ptr<BLLInstruction> line);
  static List<Ptr<MapElement>> GetMapElementsByNameParam(const std::string& nameParam, Ptr<BLLInstruction> line);
  HIDDEN static Ptr<StageMapModel> StageOf(Ptr<BLLInstruction> line);  // without a line, the battle's
};

}  // namespace zarn
