/*
 * Empties the static pools and caches that outlive a single battle. ClearPool drops pooled runtime
 * objects, after a scene is unloaded or at the end of a battle's last frame; ForgetData drops
 * loaded configuration, and only when it is called for.
 */
#include "app/battle/core/battle_cleaner.h"

#include "app/battle/action/action_logic_runner.h"
#include "app/battle/actor/actor_damage_modify.h"
#include "app/battle/actor/actor_js_factory.h"
#include "app/battle/actor/die_effect.h"
#include "app/battle/actor/motion/actor_motion.h"
#include "app/battle/buff/buff_config.h"
#include "app/battle/buff/buff_logic.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/buff/buff_tags.h"
#include "app/battle/buff/hit_data_simulate.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/level_script/instruction_kinds.h"
#include "app/battle/player/trigger/player_trigger_conf.h"
#include "app/battle/player/trigger/player_trigger_node.h"
#include "app/battle/scripts/actor_js_base.h"
#include "app/battle/spawn/monster_attr_conf_cache.h"
#include "app/root/scene_manager.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

void BattleCleaner::Init() {
  FSP_TRACK(465);
  // Each call of Init adds another handler, so it should be called once.
  Moxa::Scene::SceneManager::PostSceneUnload.Add([](std::string) {
    const Ptr<BattleBase> battle = BattleBase::Cur;
    // A battle that is still current but has stopped is in its last frame; BattleBase::Update
    // clears the pools itself after Exit.
    const bool isInFrame = battle && !battle->IsRunning();  // which has changed the scene, and still uses them
    if (!isInFrame) ClearPool();
  });
}

void BattleCleaner::ClearPool() {
  FSP_TRACK(466);
  BuffLogicFactory::ClearPools();
  ActorMotionFactory::ClearPools();
  BLLInstruction_Factory::ClearPools();
  ActorJs_Factory::ClearAll();
  ActorJs_base::ClearParamCache();
  ActorHitResult::s_Pool.clear();
  PlayerTriggerPool::Clear();
  BattleBase::ClearTempActorLists();
  // The buff pool is created anew here, not merely emptied.
  BuffMgr::CreateBuffPool();
  ActionLogicRunnerStaticContext::Clear();
}

void BattleCleaner::ForgetData() {
  ActorDamageModifyConfig::ClearCache();
  BuffConfigMgr::ClearCache();
  BuffTagAsset::ClearCache();
  DieEffectConfigMgr::ClearCache();
  HitDataSimulateConfigMgr::ClearCache();
  MonsterAttrConfCache::ClearCache();
  MotionDataPresetConfig::ClearCache();
  PlayerTriggerConf::InitReload();
}

}  // namespace zarn
