#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/battle/values.h"
#include "engine/core/json.h"
#include "engine/core/list.h"
#include "engine/scene/game_object.h"
#include "fixed/delta_time_and_scale.h"
#include "math/physics/layer_helper.h"
#include "math/support/online_hooks.h"
#include "math/support/param_set_for_serialize.h"

namespace zarn {

class LogicRegion;
struct SkinReplaceInfo;

// What the battle asks of parts that may be missing: effects, cameras, online modes, behaviour trees. They fill
// these when the program starts; what is not filled does nothing and answers with nothing. Call them by `Ask`.
struct HIDDEN BattleHooks {
  // Stages
  std::function<Own<WorldMgr>(Ptr<BattleBase> battle)> createWorldMgr;
  std::function<Own<MapMgr>(Ptr<BattleBase> battle)> createDynamicMapMgr;
  std::function<void(GameObject& root)> addLevelScript;
  std::function<void()> clearInstructionPools;
  std::function<void(GameObject& logic)> generateStage;  // what it leaves to chance
  std::function<List<Ptr<Component>>(GameObject& logic)> findSpawnMasks;
  std::function<List<Ptr<LogicRegion>>(GameObject& part)> findTriggerRegions;  // inactive ones too
  std::function<void(LogicRegion& region, DeltaTimeAndScale time)> updateTriggerRegion;
  // Lets the trigger region around it know who used it.
  std::function<void(InteractableObj& used, Ptr<PlayerObj> player)> interactInRegion;
  std::function<void(LogicRegion& region, Ptr<PlayerObj> monster)> reportSpawn;  // to the level's scripts

  // What a battle may need
  struct LevelInstruction {
    int32_t FuncType = 0;
    GamePlay::ParamSetForSerialize ParamSet;
  };
  struct LevelMonster {
    int32_t MonsterID = 0;
    std::string AI;
  };
  std::function<bool(const std::string& module, const std::string& function)> hasScriptPreload;
  std::function<void(const std::string& module, const std::string& function, BattlePreloadBatch& batch, const Json& params,
                     const std::optional<SkinReplaceInfo>& skin)> preloadScriptCall;
  std::function<List<LevelInstruction>(GameObject& logic)> findInstructions;
  std::function<List<LevelMonster>(const std::string& stage)> findDynamicMonsters;
};
inline BattleHooks battleHooks;

}  // namespace zarn
