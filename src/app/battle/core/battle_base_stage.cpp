/*
 * Takes a battle from one stage to the next. EnterStage tells the scripts, takes over the new
 * context, clears the old scene, lets the map enter the new stage, and then sets up level scripts,
 * destructible objects, move ranges and players. Clearing and map loading may finish later than
 * the call, and onFinished runs when both have. The rest clears scenes, resets a battle for a
 * reconnect, and creates bullets and boxes ahead.
 */
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/actor/boxes_manager2d.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_context.h"
#include "app/battle/core/battle_js_object.h"
#include "app/battle/core/battle_level_move_checker.h"
#include "app/battle/core/battle_manual_update_time_mgr.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_statistic.h"
#include "app/battle/core/battle_time_control.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/guarded.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/map/map_mgr.h"
#include "app/battle/map/scene_destruct_actor_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/scene/scene_destructable_actor.h"
#include "app/battle/player/trigger/monster_env_trigger.h"
#include "app/battle/spawn/battle_spawn_occupy_mgr.h"
#include "app/battle/spawn/npc_spawn_process_mgr.h"
#include "app/worldgen/stage/map_movable_range_data.h"
#include "config/message_type.h"
#include "config/xlsx/scene_stage_base.h"
#include "engine/core/log.h"
#include "engine/core/wait.h"
#include "host/script/js_util.h"
#include "host/script/safe_invoke.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

namespace {

// What the stage tells of its ground. The rest is found out by whoever moves there.
void ReadMoveRanges(const BattleBase& battle) {
  // Cleared before the stage is looked at, so a stage without ranges ends up with none rather than
  // with those of the last one.
  battle.BattleLevelMoveChecker->Clear();
  const Ptr<StageMapModel> stage = battle.CurStageModel();
  const auto places = stage && stage->Logic ? stage->Logic->GetComponentInChildren<MapMovableRangeData>() : nullptr;
  if (!places) return;
  for (const MapMovableRange& range : places->MoveRanges) battle.BattleLevelMoveChecker->AddClosedRange(range.GetRect());
}

}  // namespace

void BattleBase::EnterStage(Ref<zarn::BattleContextBase> context, Delegate<void()> onFinished) {
  FSP_TRACK(50);
  BattleJs->CallRequired(&BattleJsObject::JsBattleExitStage, "JsBattleExitStage", context->Stage);
  BattleContextBase = context;
  const SceneStageBaseRow row = Xlsx::SceneStageBase().Get(context->Stage);
  // A stage without a row gets an empty configuration instead of that of the stage before.
  StageCfg = row ? RowToAny(row.Message()) : Any();
  m_alreadyNotifyBattleResult = false;
  BattleTimeControl->Reset();
  if (Statistics) Statistics->ClearOnStageChange();

  // The old stage is gone when both halves have finished. Either may do so at once.
  const auto halvesLeft = std::make_shared<int>(2);
  // The counter is shared by both copies of the delegate, which may outlive this call. Each half
  // must call exactly once: the first takes it from 2 to 1, the second to 0, which tells the
  // caller.
  const Delegate<void()> finishHalf = [halvesLeft, onFinished] {
    if (--*halvesLeft == 0) SafeInvoke(onFinished);
  };
  ClearSceneOnStagePreChange(finishHalf);
  // Without a map there is nothing to wait for, but its half must still be counted, or onFinished
  // would never run.
  if (MapMgr) MapMgr->StageEnter(context->Stage, finishHalf);
  else finishHalf();

  // Does not wait for the halves. It must follow StageEnter, since it reads the root object of the
  // map.
  SetUpStage();
  BattleJs->CallRequired(&BattleJsObject::JsBattleEnterStage, "JsBattleEnterStage", context->Stage);
  BattleListener::NotifyStageChange();
}

void BattleBase::SetUpStage() {
  const Ptr<GameObject> root = MapMgr ? MapMgr->RootObj() : nullptr;
  if (root) {
    BllContainer = root->GetComponent<BLLContainer>();
    // InitFresh needs the container found just above, so each stage starts with its own level
    // scripts.
    if (BllContainer) BllContainer->InitFresh(CurStageModel(), true);
    const auto placements = root->GetComponentsInChildren<SceneDestructableActorPlacement>();
    for (const auto& placement : placements) SceneDestructActorMgr->CreateSceneDestructActor(placement);
    if (PvpDefine::IsOnlineMode()) {
      Log(LogLevel::Warning, "GamePlay", "场景可破坏物的总数是 " + std::to_string(placements.size()));
    }
  }
  ReadMoveRanges(*this);
  // Counted by index with a reference held, since OnEnterStage may change the list. Actors that
  // are no players are passed over.
  for (int i = 0; i < PlayerObjMgr->ActorList.Count(); ++i) {
    const Ref<ActorBase> actor = PlayerObjMgr->ActorList[i];
    if (const Ptr<PlayerObj> player = actor->AsPlayer()) player->OnEnterStage();
  }
}

// Whoever joins the fight again knows nothing of what has been in this stage: so nobody may.
void BattleBase::FullResetOnReconnect() {
  FSP_TRACK(9);
  // The clocks and the marks of ReportTime go back together, so the next tick is measured from 0
  // and not from a time that no longer counts.
  FightTimeFp = BattleTimeDeltaInFrame = BattleTimeFp = m_LastNotifyJsTickBattleTime = 0;
  AccumulatedFightTimeBase = ExtraTimeForCountDown = PhaseTimeOut = m_LastNotifyTime = 0;
  m_alreadyNotifyBattleResult = StopFightTimeIncrease = false;
  BattleTimeControl->Reset();
  Statistics->ClearOnStageChange();
  SpawnOccupyMgr->Occupies.clear();
  NPCSpawnProcessMgr->Clear();
  MonsterEnvTriggerMgr->RemoveAll();
  // The stage itself stays, so its ranges are read again instead of being left empty.
  ReadMoveRanges(*this);
}

void BattleBase::ClearSceneOnStagePreChange(Delegate<void()> onFinished) {
  FSP_TRACK(51);
  const auto isCalled = std::make_shared<bool>(false);  // once, also when something fails on the way
  // Both the scene and the failure path below may call this; the exchange lets only the first call
  // through.
  const Delegate<void()> finish = [isCalled, onFinished] {
    if (!std::exchange(*isCalled, true)) SafeInvoke(onFinished);
  };
  const bool isWhole = Guarded([&] {
    if (BllContainer) BllContainer->DisableAll();
    NPCSpawnProcessMgr->Clear();
    PlayerObjMgr->OnSceneClear();
    BulletMgr->OnSceneClear();
    SceneDestructActorMgr->OnSceneClear();
    BattleLevelMoveChecker->Clear();
    MonsterEnvTriggerMgr->RemoveAll();
    // Comes after the actors, bullets and destructibles are cleared, so that what scripts kept for
    // them can be collected.
    Js::JsUtil::TriggerGC();
    // The scene takes finish along and may call it after this method has returned.
    if (BattleScene) BattleScene->ClearSceneOnStagePreChange(finish);
    else finish();
    ManualUpdateMgr->RemoveAll();
  });
  // Whoever waits must be told even when clearing broke off halfway, or the stage change would
  // hang.
  if (!isWhole) finish();
}

Task<int32_t> BattleBase::ClearSceneOnStagePreChangeAsync() {
  // Keeps the battle alive while the coroutine is suspended.
  const Ref<BattleBase> self(this);
  // Shared, because the callback and the wait both need it, and the callback may come before the
  // wait begins. The result is 0 in any case.
  const auto isFinished = std::make_shared<bool>(false);
  ClearSceneOnStagePreChange([isFinished] { *isFinished = true; });
  co_await WaitUntil([isFinished] { return *isFinished; });
  co_return 0;
}

void BattleBase::ClearSceneMemory() {
  FSP_TRACK(52);
  BattleUtils::ClearCacheEffect();
  // Destroys the whole object that carries the manager, at once and not at the end of the frame.
  if (const auto resources = ActorResourceManager::Instance()) GameObject::DestroyImmediate(&resources->gameObject());
}

void BattleBase::BattlePreCreate() {
  FSP_TRACK(53);
  constexpr int32_t plainBullets = 30, skeletalBullets = 20, boxes = 50;
  // The bullets belong to this battle's own manager, whereas the boxes go to an instance shared
  // beyond it.
  BulletMgr->PreCreateBullet(plainBullets, skeletalBullets);
  BoxesManager2D::Instance()->PreCreateBox(boxes);
}

}  // namespace zarn
