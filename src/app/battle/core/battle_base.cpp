/*
 * Sets up a battle, tears it down and reports its result to listeners and scripts. Init makes the
 * battle current, then builds the script object, the scene, the managers and the map or world, and
 * starts the scripts last. Exit takes these down again with the actors first, but waits while a
 * frame is running. A result passes through IsResultNew, which lets the first one through, and
 * then through SetBattleState, which tells the listeners. The rest answers questions about time
 * and stage, and forwards input locks and messages to online play.
 */
#include "app/battle/core/battle_base.h"

#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/buff/buff_config.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/buff/force_field.h"
#include "app/battle/core/battle_cleaner.h"
#include "app/battle/core/battle_context.h"
#include "app/battle/core/battle_hooks.h"
#include "app/battle/core/battle_js_object.h"
#include "app/battle/core/battle_level_move_checker.h"
#include "app/battle/core/battle_manual_update_time_mgr.h"
#include "app/battle/core/battle_parse_result_cache.h"
#include "app/battle/core/battle_process_base.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_statistic.h"
#include "app/battle/core/battle_time_control.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/guarded.h"
#include "app/battle/core/online_mode.h"
#include "app/battle/core/played_here.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/map/interactable_obj.h"
#include "app/battle/map/map_mgr.h"
#include "app/battle/map/scene_destruct_actor_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/monster_env_trigger.h"
#include "app/battle/spawn/battle_spawn_occupy_mgr.h"
#include "app/battle/spawn/npc_spawn_process_mgr.h"
#include "app/battle/world/world_mgr.h"
#include "app/input/game_input_manager.h"
#include "app/input/online_commands.h"
#include "app/root/game_global.h"
#include "app/vfx/vfx_manager.h"
#include "config/messages.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "fixed/fp_math.h"
#include "framework/asset/asset_manager.h"
#include "framework/coroutine/coroutine_manager.h"
#include "lock_step.pb.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

BattleBase::BattleBase() : ManualUpdateMgr(MakeOwn<BattleManualUpdateTimeMgr>()) {}
BattleBase::~BattleBase() = default;

void BattleBase::Init(Ref<zarn::BattleContextBase> context) {
  FSP_TRACK(6);
  // Has to be read before Cur is replaced, as it asks about the battle that was current until now.
  const bool isInFrame = Cur && Cur->runningFrames > 0;  // of the one before, which still walks its lists
  Cur = this;
  if (!BattleScene) BattleScene = MakeOwn<zarn::BattleScene>(this);
  if (const auto input = GameInputManager::Instance()) {
    input->OnActorLockFlagChange.Add({this, &BattleBase::OnActorLockFlagChange});
  }
  BattleContextBase = context;
  FightTimeFp = BattleTimeFp = m_LastNotifyJsTickBattleTime = BattleTimeDeltaInFrame = 0;
  m_alreadyNotifyBattleResult = false;
  // The pool and the parse cache are shared between battles. While the one before is still inside
  // a frame they stay, since it may be using what they hold.
  if (!isInFrame) {
    BattleCleaner::ClearPool();
    BattleParseResultCache::Clear();
  }

  BattleJs = MakeOwn<BattleJsObject>();
  BattleJs->Init(this, context->BattleJsClass);
  BattleScene->CreateFightCamera();
  ensureAirWall();
  CreateManagers();
  BuffConfigMgr::Instance()->ReloadConf(false);
  SetBattleState(BattleState::NotStart);

  // Both are dropped first because just one is made below, and one left from an earlier Init would
  // still be found by CurStageModel.
  MapMgr = nullptr;
  WorldMgr = nullptr;
  if (context->IsWorld) {
    WorldMgr = MakeOwn<zarn::WorldMgr>(this);
  } else if (context->UseDynamicMap) {
    MapMgr = Ask(battleHooks.createDynamicMapMgr, this);
    m_ActorUniqueIdGen = 100000;
  } else {
    MapMgr = MakeOwn<zarn::MapMgr>(this);
  }
  // The world's root is preferred; without a world or a map the effects get no container here.
  const Ptr<GameObject> root = WorldMgr ? WorldMgr->RootObj() : MapMgr ? MapMgr->RootObj() : nullptr;
  if (root) BattleScene->InitVFXContainer(&root->transform());
  CoMgr = MakeOwn<Moxa::Modules::Coroutine::CoroutineManager>();
  // Comes last so that scripts find the managers, the map or world and the coroutines in place.
  BattleJs->JsBattleInit();
}

void BattleBase::CreateManagers() {
  NPCSpawnProcessMgr = MakeOwn<BattleNPCSpawnProcessMgr>(this);
  BattleLevelMoveChecker = MakeOwn<zarn::BattleLevelMoveChecker>(this);
  BulletMgr = MakeOwn<zarn::BulletMgr>(this);
  PlayerObjMgr = MakeOwn<zarn::PlayerObjMgr>(this);
  ForcefieldMgr = MakeOwn<ForceFieldMgr>(this);
  Statistics = MakeOwn<BattleStatistic>(this);
  SceneDestructActorMgr = MakeOwn<zarn::SceneDestructActorMgr>(this);
  BattleTimeControl = MakeOwn<zarn::BattleTimeControl>();
  InteractableObjMgr = MakeOwn<zarn::InteractableObjMgr>();
  MonsterEnvTriggerMgr = MakeOwn<zarn::MonsterEnvTriggerMgr>(this);
  SpawnOccupyMgr = MakeOwn<BattleSpawnOccupyMgr>();
}

void BattleBase::Exit() {
  FSP_TRACK(7);
  // What stands in the middle of a frame must not lose its ground: the frame ends first.
  isExitDue = runningFrames > 0;
  // Nothing has been released at this point. The flag stays set, and Exit has to be called again
  // after the frame; that call clears it and does the work.
  if (isExitDue) return;
  const Ptr<BattleBase> next = std::exchange(Cur, this);  // it may have begun already, and those who go ask for theirs

  // Actors, bullets and models go while the managers still exist, since releasing them goes
  // through those managers.
  ReleaseActors();
  releaseAirWall();
  ReleaseProcess();
  ReleaseManagers();
  if (BattleJs) Guarded([&] { BattleJs->Release(); });
  BattleJs = nullptr;
  if (BattleScene) BattleScene->Release();
  BattleScene = nullptr;
  CoMgr = nullptr;
  if (const auto effects = Moxa::VFX::VFXManager::Instance()) effects->ForceStopRecycles();
  if (const auto input = GameInputManager::Instance()) {
    input->OnActorLockFlagChange.Remove({this, &BattleBase::OnActorLockFlagChange});
  }
  Moxa::Asset::AssetHelper::ReleaseRetainer(this);
  // Gives the current battle back. If this one was current, none is afterwards; if a next one had
  // begun, it becomes current again. When something set Cur to another battle during the release,
  // that choice is left alone.
  if (Cur == this) Cur = next == this ? nullptr : next;
  s_getPlayersCache.clear();
}

void BattleBase::ReleaseActors() {
  KillAllEnemyPlayersQuiet(true);
  RemovePlayerSelf();
  if (PlayerObjMgr) {
    PlayerObjMgr->ValidatePlayers(true);
    PlayerObjMgr->DestroyPlayerObjsInCache();
  }
  if (BulletMgr) BulletMgr->Release(false);
  if (Statistics) Statistics->Release();
  if (MapMgr) MapMgr->ReleaseModels();
  if (WorldMgr) WorldMgr->Release();
}

void BattleBase::ReleaseManagers() {
  // Each pointer is cleared right after its release, so a manager that was never made or is
  // already gone is simply passed over.
  const auto release = [](auto& manager) {
    if (manager) manager->Release();
    manager = nullptr;
  };
  release(MonsterEnvTriggerMgr);
  release(BattleLevelMoveChecker);
  release(SceneDestructActorMgr);
  release(NPCSpawnProcessMgr);
  release(ForcefieldMgr);
  release(BulletMgr);
  release(PlayerObjMgr);
  release(InteractableObjMgr);
}

// Only the shared references to this battle are dropped here; releasing its parts is the work of
// Exit.
void BattleBase::Destroy() {
  FSP_TRACK(8);
  if (Cur == this) Cur = nullptr;
  s_getPlayersCache.clear();
}

// ---- How it ends

void BattleBase::SetBattleState(zarn::BattleState newState) {
  FSP_TRACK(10, static_cast<int32_t>(newState));
  // In PVP modes a request to end is ignored as a whole: the state stays and no listener hears of
  // it.
  if (newState == zarn::BattleState::End && PvpDefine::IsPVPGameMode()) return;
  // The new state is stored before the listeners are told, so one that reads BattleState in its
  // handler already sees it.
  const zarn::BattleState oldState = std::exchange(BattleState, newState);
  BattleListener::NotifyBattleStateChange(oldState, newState);
}

// A stage has one result. After it, the way out is opened once more.
bool BattleBase::IsResultNew() {
  // The assignment is also the answer: the first call sets the flag and returns true. Later calls
  // open the exit bounds and return false, so their callers stop there.
  if (!m_alreadyNotifyBattleResult) return m_alreadyNotifyBattleResult = true;
  BattleUtils::SetExitSceneBounds(true);
  return false;
}

void BattleBase::EndByResult() {
  // In debug mode a result doesn't end an offline battle, which can go on being played; online it
  // ends regardless of that mode.
  if (!GameGlobal::DebugMode || PvpDefine::IsOnlineMode()) SetBattleState(zarn::BattleState::End);
}

void BattleBase::TriggerBattleWin() {
  FSP_TRACK(11);
  if (!IsResultNew()) return;
  // The state changes before the script is called, so listeners hear of the end ahead of
  // JsBattleWin.
  EndByResult();
  if (BattleJs) BattleJs->CallRequired(&BattleJsObject::JsBattleWin, "JsBattleWin");
}

void BattleBase::TriggerBattleJump() {
  FSP_TRACK(12);
  if (!IsResultNew()) return;
  EndByResult();
  if (BattleJs) BattleJs->CallRequired(&BattleJsObject::JsBattleJumpTo, "JsBattleJumpTo");
}

void BattleBase::TriggerBattleLose() {
  FSP_TRACK(13);
  EndByResult();
}

// ---- Processes

void BattleBase::RegisterBattleProcessAndStart(Ref<BattleProcessBase> proc, const std::string& prm) {
  FSP_TRACK(14);
  if (!proc) return;
  // Listed before it starts, so that a release set off by Start itself finds the process too.
  ProcessList.push_back(proc);
  proc->Start(prm);
}

void BattleBase::ReleaseProcess() {
  FSP_TRACK(15);
  Guarded([&] {
    // The count is read anew each round, so processes added by a Terminate are ended as well. The
    // extra Ref keeps the process alive while its own Terminate changes the list.
    for (int i = 0; i < ProcessList.Count(); ++i) Ref(ProcessList[i])->Terminate();
    ProcessList.clear();
  });
}

// ---- Values

int32_t BattleBase::AccumulatedFightTime() const {
  // Only whole seconds count: a base of 30 and a fight time of 12.9 give 42.
  return AccumulatedFightTimeBase + static_cast<int32_t>(MathFp::floor(FightTimeFp));
}

int32_t BattleBase::TimeCountDown() const {
  // With a timeout of 60, 10 extra and 42 passed, 28 remain. Once more than 70 have passed the
  // answer stays at 0 and doesn't turn negative.
  return std::max(0, PhaseTimeOut + ExtraTimeForCountDown - AccumulatedFightTime());
}

float BattleBase::TimeScale() const { return static_cast<float>(BattleTimeControl->OverallTimeScale); }

void BattleBase::SetTimeScale(float scale) {
  FSP_TRACK(16);
  const Ptr<OnlineMode> mode = OnlineMode::Current;
  // Where PVP forbids changing the time scale, only a current online mode with a free time scale
  // may do it; elsewhere the rule of the wait mode decides. A refused change doesn't keep the
  // earlier scale but sets it to 1, so asking for 0.5 ends a slow motion that was running.
  const bool isFree = PvpDefine::PVPModeForbidden("TimeScale") ? mode && mode->HasFreeTimeScale()
                                                               : !PvpDefine::WaitModeForbidden("TimeScale");
  BattleTimeControl->OverallTimeScale = isFree ? Fp(scale) : Fp::One;
}

int32_t BattleBase::DefaultMonsterLevel() const { return BattleContextBase->DefaultMonsterLevel; }
int32_t BattleBase::DefaultMonsterBossLevel() const { return BattleContextBase->DefaultMonsterBossLevel; }
Ptr<Moxa::Sonavox::SonavoxAudioManager> BattleBase::SonavoxAudioManager() const {
  return BattleScene ? BattleScene->SonavoxAudioManager() : nullptr;
}
Ptr<Moxa::VFX::VFXManager> BattleBase::VFXManager() const { return BattleScene ? BattleScene->VFXManager() : nullptr; }
Ptr<zarn::CameraDirector> BattleBase::CameraDirector() const { return BattleScene ? BattleScene->CameraDirector : nullptr; }
Ptr<StageMapModel> BattleBase::CurStageModel() const {
  // The map is asked first; the world's room answers only if there is no map or it has no stage at
  // the moment.
  if (const Ptr<StageMapModel> stage = MapMgr ? MapMgr->CurStageModel() : nullptr) return stage;
  return WorldMgr ? WorldMgr->CurRoomModel() : nullptr;
}
Ptr<zarn::DynamicMapMgr> BattleBase::DynamicMapMgr() const { return MapMgr ? MapMgr->AsDynamicMapMgr() : nullptr; }
std::string BattleBase::GetDebugText() const { return "Battle: " + BattleContextBase->Stage + "\n"; }

void BattleBase::OnActorLockFlagChange(Moxa::Input::LockFlag flag) {
  FSP_TRACK(17, static_cast<int32_t>(flag));
  // Lifting the locks needs no clearing, and the event can arrive before CreateManagers or after
  // ReleaseManagers, when there is no actor list.
  if (flag == LockFlag::None || !PlayerObjMgr) return;
  for (const Ref<ActorBase>& actor : PlayerObjMgr->ActorList) {
    // Input of actors played elsewhere is left alone, as a lock on this device says nothing about
    // what their players hold.
    if (actor->Input && IsPlayedHere(*actor)) actor->Input->Clear();
  }
  const auto queue = PVP::InputManager::Instance();
  if (queue && PvpDefine::IsOnlineMode()) queue->LetGo();
  constexpr int32_t letGo = 1002;
  // In wait mode the release is also sent as a command through the online mode, in addition to
  // clearing the input here.
  if (PvpDefine::IsPVPWaitMode() && OnlineMode::Current) OnlineMode::Current->SendInputCommand(letGo, {}, 0);
}

void BattleBase::SendOnlineExMessage(int32_t type, int32_t test) {
  FSP_TRACK(18, type, test);
  const auto queue = PVP::InputManager::Instance();
  if (!queue) return;
  constexpr int32_t init = 1;
  ::FightExDataTypeInit state;
  state.set_state(static_cast<uint32_t>(test));
  // Only type 1 carries the value of test, packed as a message; other types are sent with an empty
  // body and test is ignored.
  const std::string bytes = type == init ? ProtoExtension::ByteString(state) : "";
  queue->AddExDataCmd(type, {bytes.begin(), bytes.end()});
}

void BattleBase::PrintLogTrackForTs(int32_t val) {
  const LockstepState* lockstep = LockstepState::Current.Get();
  if (lockstep) Log(LogLevel::Warning, "GamePlay", Format("{0} frame =  {1}", val, lockstep->m_logicFrame));
}

void BattleBase::PrintLogTrackForTs4(int32_t a, int32_t b, int32_t c, int32_t d) {
  const LockstepState* lockstep = LockstepState::Current.Get();
  if (lockstep)
    Log(LogLevel::Warning, "GamePlay", Format("{0},{1},{2},{3} frame =  {4}", a, b, c, d, lockstep->m_logicFrame));
}

}  // namespace zarn
