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
  std::function<List<Ptr<Component>>(GameObject& part)> findFollowers;
  std::function<void(LogicRegion& region, DeltaTimeAndScale time)> updateTriggerRegion;
  std::function<void(Component& follower, DeltaTimeAndScale time)> updateFollower;
  std::function<void(Component& follower, Ptr<Transform> target)> followTransform;  // and nothing else
  // Lets the trigger region around it know who used it.
  std::function<void(InteractableObj& used, Ptr<PlayerObj> player)> interactInRegion;
  std::function<void(LogicRegion& region, Ptr<PlayerObj> monster)> reportSpawn;  // to the level's scripts
  // Where actors may walk, by the logic of a stage. It needn't say.
  std::function<std::optional<List<RectFp>>(GameObject& logic)> getMoveRanges;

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
  std::function<List<std::string>(GameObject& part)> findEffectNames;  // that parts of a stage play
  std::function<List<LevelInstruction>(GameObject& logic)> findInstructions;
  std::function<List<LevelMonster>(const std::string& stage)> findDynamicMonsters;

  // Effects
  std::function<Ptr<BattleFxContainer>(GameObject& root)> findEffects;
  std::function<Ptr<VFXEffectHub>(BattleFxContainer& effects, const std::string& name, Vector2 position, Vector2 scale,
                                  float rotation, float lifetime)> startEffect;
  std::function<void(Ptr<VFXEffectHub> effect, bool immediate)> stopEffect;
  std::function<void(Ptr<VFXEffectHub> effect, Vector2 position)> moveEffect;  // nothing when it has ended
  std::function<bool(Ptr<VFXEffectHub> effect)> isEffectRunning;
  std::function<void(Ptr<VFXEffectHub> effect, const std::string& text)> setEffectText;
  // False for an effect of another name, which is left alone.
  std::function<bool(Ptr<VFXEffectHub> effect, const std::string& name)> reactivateEffect;
  std::function<Ptr<VFXEffectHub>(GameObject& target, const std::string& name, LayerHelper::ESortingLayer layer)> bindEffect;
  std::function<void(const std::string& name, bool immediate)> stopEffectsByName;
  std::function<void(BattleFxContainer& effects, bool immediate)> stopAllEffects;
  std::function<void(BattleFxContainer& effects)> showSelfBehit;
  std::function<void()> forceStopRecycledEffects, releaseEffectCache;
  std::function<void(float seconds)> setHitEffectCooldown;
  std::function<void(GameObject& view, const std::string& tag)> tagParticles;  // the first ones below

  // The display
  std::function<void(ActorBase& attacker, ActorHitResult& hit)> showHitNumber;
  std::function<void(float damage, Vector2 position)> showDamageNumber;
  std::function<void(ActorBase& target, Fp hpChange, EAttrElementType element, bool isBig)> showDirectDamage;
  std::function<void(int32_t gain, Vector2 position, bool forceShow)> showMpGain;
};
inline BattleHooks battleHooks;

}  // namespace zarn
