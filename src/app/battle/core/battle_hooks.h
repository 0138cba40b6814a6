#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"
#include "engine/scene/game_object.h"
#include "fixed/delta_time_and_scale.h"
#include "math/support/online_hooks.h"

namespace zarn {

class ButtonAction;
class LogicRegion;

// What the battle asks of parts that may be missing: effects, cameras, online modes, behaviour trees. They fill
// these when the program starts; what is not filled does nothing and answers with nothing. Call them by `Ask`.
struct HIDDEN BattleHooks {
  // Online
  std::function<uint32_t()> getRoomSeed;
  std::function<Ptr<PlayerObj>()> getNetPlayerSelf;
  std::function<bool()> hasFreeTimeScale;  // the mode may slow the battle down
  std::function<void(int32_t monsterId, ActorAttrBaseSet& attr)> changeMonsterAttr;
  std::function<void(int32_t type, int32_t test)> sendExtraMessage;
  std::function<void()> clearNetInput;
  std::function<int32_t()> getLockstepFrame;
  std::function<void(int32_t seconds)> printLockstepLogs;

  // Stages
  std::function<Own<WorldMgr>(Ptr<BattleBase> battle)> createWorldMgr;
  std::function<Own<MapMgr>(Ptr<BattleBase> battle)> createDynamicMapMgr;
  std::function<void(GameObject& root)> addLevelScript;
  std::function<void(GameObject& logic)> generateStage;  // what it leaves to chance
  std::function<List<Ptr<Component>>(GameObject& logic)> findSpawnMasks;
  std::function<List<Ptr<LogicRegion>>(GameObject& part)> findTriggerRegions;  // inactive ones too
  std::function<List<Ptr<Component>>(GameObject& part)> findFollowers;
  std::function<void(LogicRegion& region, DeltaTimeAndScale time)> updateTriggerRegion;
  std::function<void(Component& follower, DeltaTimeAndScale time)> updateFollower;
  std::function<void(GameObject& stage)> showStageColors;  // behind it
  // Where actors may walk, by the logic of a stage. It needn't say.
  std::function<std::optional<List<RectFp>>(GameObject& logic)> getMoveRanges;

  std::function<void(int32_t seed)> seedBehaviourTrees;

  // Effects
  std::function<Ptr<BattleFxContainer>(GameObject& root)> findEffects;
  std::function<Ptr<VFXEffectHub>(BattleFxContainer& effects, const std::string& name, Vector2 position, Vector2 scale,
                                  float rotation, float lifetime)> startEffect;
  std::function<void(Ptr<VFXEffectHub> effect, bool immediate)> stopEffect;
  std::function<void(const std::string& name, bool immediate)> stopEffectsByName;
  std::function<void(BattleFxContainer& effects, bool immediate)> stopAllEffects;
  std::function<void(BattleFxContainer& effects)> showSelfBehit;
  std::function<void()> forceStopRecycledEffects, releaseEffectCache;
  std::function<void(float seconds)> setHitEffectCooldown;
  std::function<void(GameObject& view, const std::string& tag)> tagParticles;  // the first ones below

  // The display
  std::function<std::optional<int32_t>()> getHitEffectLevel;  // of the picture's quality
  std::function<void(ActorBase& attacker, ActorHitResult& hit)> showHitNumber;
  std::function<void(float damage, Vector2 position)> showDamageNumber;
  std::function<void(ActorBase& target, Fp hpChange, EAttrElementType element, bool isBig)> showDirectDamage;
  std::function<void(int32_t gain, Vector2 position, bool forceShow)> showMpGain;
  std::function<float(ButtonAction& button)> getHoldProgress;
  std::function<void(Component& prompter, int32_t promptType, const std::string& json)> initPrompter;
};
inline BattleHooks battleHooks;

}  // namespace zarn
