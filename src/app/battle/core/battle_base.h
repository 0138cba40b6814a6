#pragma once

#include <string>

#include "app/battle/core/battle_define.h"
#include "app/battle/values.h"
#include "engine/core/any.h"
#include "engine/core/delegate.h"
#include "engine/core/list.h"
#include "engine/core/task.h"
#include "fixed/delta_time_and_scale.h"
#include "fixed/rect_fp.h"
#include "framework/input/input_manager.h"

namespace zarn {

namespace Moxa::Modules::Coroutine {
class CoroutineManager;
}

class ButtonAction;
class DynamicMapMgr;
class BLLContainer;

// A running battle. Whoever hosts it calls `Init`, then `Update` for each frame of the logic and `LateUpdate` for
// each that is seen. The sources tell the topics apart: battle_base_*.cpp.
//
// Scripts may end the battle, change the stage or remove actors in the middle of a frame.
class BattleBase : public Object {
 public:
  Ref<zarn::BattleContextBase> BattleContextBase;  // with which it was made, or last entered a stage
  Own<zarn::BattleScene> BattleScene;
  RectFp CurBounds;
  Vector4 CurCamBoundsExtendOffset;  // of the left, right, bottom and top edge
  Own<zarn::PlayerObjMgr> PlayerObjMgr;
  Ptr<PlayerObj> PlayerSelf;         // the local player, offline
  Own<zarn::MapMgr> MapMgr;
  Own<zarn::WorldMgr> WorldMgr;      // only in worlds
  Own<zarn::BulletMgr> BulletMgr;
  Own<ForceFieldMgr> ForcefieldMgr;
  Own<BattleNPCSpawnProcessMgr> NPCSpawnProcessMgr;
  Ptr<BLLContainer> BllContainer;     // of the current stage
  Own<BattleManualUpdateTimeMgr> ManualUpdateMgr;
  Own<BattleStatistic> Statistics;
  Own<Moxa::Modules::Coroutine::CoroutineManager> CoMgr;  // on the battle's clock; for scripts
  Own<zarn::SceneDestructActorMgr> SceneDestructActorMgr;
  Own<BattleJsObject> BattleJs;
  Own<zarn::BattleLevelMoveChecker> BattleLevelMoveChecker;
  Own<zarn::BattleTimeControl> BattleTimeControl;
  Own<zarn::InteractableObjMgr> InteractableObjMgr;
  Ptr<zarn::InteractableObj> InteractableObj;  // in focus
  Ptr<zarn::ButtonAction> ButtonAction;        // held to use it
  Own<zarn::MonsterEnvTriggerMgr> MonsterEnvTriggerMgr;
  List<Ref<DropBoxInfo>> DropBoxList;
  List<Ref<BattleProcessBase>> ProcessList;
  zarn::BattleState BattleState = zarn::BattleState::NotStart;
  Own<BattleSpawnOccupyMgr> SpawnOccupyMgr;
  RectFp PlayerMoveBounds;                     // what the air wall encloses
  BattleHoldLogicLevel HoldLogic = BattleHoldLogicLevel::None;

  // Clocks, in seconds
  Fp FightTimeFp;             // runs while the battle does
  Fp BattleTimeDeltaInFrame;  // of the current frame, scaled
  Fp BattleTimeFp;            // always runs
  int32_t AccumulatedFightTimeBase = 0;  // of earlier phases
  int32_t ExtraTimeForCountDown = 0;
  bool StopFightTimeIncrease = false;
  int32_t PhaseTimeOut = 0;   // none below 1

  Fp ActivityRegion2AirWallMarginLeft = BattleDefine::BattleRegion2AirWallMargin;
  Fp ActivityRegion2AirWallMarginRight = BattleDefine::BattleRegion2AirWallMargin;
  Ptr<SceneAirWall> AirWall;
  bool m_alreadyNotifyBattleResult = false;  // in this stage
  Any StageCfg;                              // its row in the table of stages, which scripts also read
  int32_t m_ActorUniqueIdGen = 1;
  int32_t m_LastNotifyTime = 0;
  bool m_LastBtnHoldState = false;
  Fp m_LastNotifyJsTickBattleTime;
  zarn::InteractableObjCheckMode InteractableObjCheckMode = zarn::InteractableObjCheckMode::SinglePlayer;
  bool IsLocalCoopMode = false;  // several players on one device
  List<Ptr<PlayerObj>> s_getPlayersCache;

  BattleBase();
  ~BattleBase() override;

  static inline Ptr<BattleBase> Cur;  // the one that runs

  // ---- Its life and its frame
  virtual void Init(Ref<zarn::BattleContextBase> context);
  virtual void Update(Fp deltaTime);  // real seconds
  virtual void LateUpdate(float deltaTime);
  void Exit();
  void Destroy();  // only forgets it: its scene is gone
  void FullResetOnReconnect();
  void BattlePreCreate();

  // ---- Its state, and how it ends
  void BattleStart() { SetBattleState(zarn::BattleState::Run); }
  void SetBattleState(zarn::BattleState newState) NAMED("SetBattleState");
  void TriggerBattleWin();
  void TriggerBattleJump();  // on to another stage
  void TriggerBattleLose();

  // ---- Stages. `onFinished` is called once, at the earliest inside the call.
  void EnterStage(Ref<zarn::BattleContextBase> context, Delegate<void()> onFinished);
  void ClearSceneOnStagePreChange(Delegate<void()> onFinished);
  Task<int32_t> ClearSceneOnStagePreChangeAsync();
  void ClearSceneMemory();

  void RegisterBattleProcessAndStart(Ref<BattleProcessBase> proc, const std::string& prm);
  void ReleaseProcess();

  PROPERTY float FightTime() const { return static_cast<float>(FightTimeFp); }
  void SetFightTime(float seconds) { FightTimeFp = Fp(seconds); }
  PROPERTY int32_t AccumulatedFightTime() const;
  PROPERTY int32_t TimeCountDown() const;
  PROPERTY float TimeScale() const;
  void SetTimeScale(float scale);
  PROPERTY int32_t DefaultMonsterLevel() const;
  PROPERTY int32_t DefaultMonsterBossLevel() const;
  PROPERTY Ptr<zarn::CameraDirector> CameraDirector() const;
  PROPERTY Ptr<Moxa::Sonavox::SonavoxAudioManager> SonavoxAudioManager() const;  // null without sound
  PROPERTY Ptr<Moxa::VFX::VFXManager> VFXManager() const;                        // null without effects
  PROPERTY int32_t PlayerMode() const { return 0; }
  PROPERTY Ptr<StageMapModel> CurStageModel() const;
  PROPERTY Ptr<zarn::DynamicMapMgr> DynamicMapMgr() const;  // null in all other stages
  std::string GetDebugText() const;

  void OnActorLockFlagChange(Moxa::Input::LockFlag flag);
  void SendOnlineExMessage(int32_t type, int32_t test);
  void PrintLogTrackForTs(int32_t val);
  void PrintLogTrackForTs4(int32_t a, int32_t b, int32_t c, int32_t d);
  void DebugDump(std::string&) {}

  // ---- Actors
  Ptr<PlayerObj> CreatePlayerSelf(int32_t heroId, Fp x, Fp y, const std::string& bornAction, const std::string& skin,
                                  Ptr<ActorAttrBaseSet> attr, bool dontChangeCamera,
                                  const std::string& preferLogicResSurfix);
  void NotifyPlayerSpawn(Ptr<PlayerObj> pl);
  Ptr<PlayerObj> CreateNpc(int32_t monsterId, const std::string& tag, Fp x, Fp y);
  Ptr<PlayerObj> CreatePlayerReplica(int32_t heroId, const std::string& name, Fp x, Fp y, bool autonomous);
  void RemovePlayerSelf();
  void RemoveAllMainPlayers();
  void RemoveNpc(Ptr<ActorBase> actor);
  void RemovePlayerReplica(Ptr<ActorBase> actor) { RemoveNpc(actor); }

  // Both give the same list: it is valid until the next call of either.
  const List<Ptr<PlayerObj>>& GetAllMainPlayers();
  const List<Ptr<PlayerObj>>& GetAllMainPlayersForDualMode(bool includeDead);
  Ptr<PlayerObj> GetPlayerSelf() const;
  Ptr<PlayerObj> GetFirstNetMainPlayer() const;
  Ptr<ActorBase> GetActorByUniqueId(int32_t id) const;
  int32_t GenActorUniqueId();
  // Every actor that somebody still points to.
  const List<Ptr<ActorBase>>& CollectActorRefsInBattle() const;
  // Lists that are used again and again: those of a tick until `LateUpdate`, the others until they are given back.
  static List<Ptr<ActorBase>>& GetTempActorList(TempListClearType clearType);
  static void ReleaseTempActorList(List<Ptr<ActorBase>>& list);
  HIDDEN static void ClearTempActorLists();  // nobody may use one then

  void KillAllEnemyPlayers(bool includeNoAutoKill);
  void KillAllEnemyPlayersQuiet(bool includeNoAutoKill);  // they are just gone
  void KillAllOtherPlayersQuiet(bool includeNoAutoKill);
  void GMKill();
  void NotifyPlayerBornOK(Ptr<PlayerObj> pl);
  void NotifyPlayerDie(Ptr<PlayerObj> dead, Ptr<PlayerObj> killer, bool triggerScript);
  void NotifyBulletDestroy(Ptr<BulletObj> bullet);
  void SetHoldLogic(BattleHoldLogicLevel level) NAMED("SetHoldLogic");

  // ---- Where a fight takes place, and what players can use there
  void SetCamAndPlayerBoundsRegion(RectFp region, bool force, Vector4 camBoundsExtendXXYY);
  void SetPlayerBounds(RectFp region);
  void SetAirWallDistance(Fp left, Fp right, bool autoRefresh);
  void SetAirWallFXEnable(bool wallFXL, bool wallFXR, bool collideFX, bool autoRefresh);
  void ClearCamAndPlayerBoundsRegion();
  void SetButtonAction(Ptr<zarn::ButtonAction> button) NAMED("SetButtonAction") { ButtonAction = button; }
  bool ShowPickProgress();
  int32_t GetPickType() const;
  float GetPickProgress() const;
  void OnInteract(Ptr<zarn::InteractableObj> target);
  bool IsExistDropList(bool gen);
  void RequestDropList();
  void StartProcSpawnRegions();

  // False as soon as a script has ended it, even in the middle of a frame.
  HIDDEN bool IsRunning() const { return Cur == this && !isExitDue; }

 private:
  // The frame, in its order
  void UpdateFrame(Fp deltaTime);
  void UpdateLogic(DeltaTimeAndScale dts);
  void updatePlayers(DeltaTimeAndScale dts);
  void updateBattleLevelLogic(DeltaTimeAndScale dts);
  void updateScenePlatform(DeltaTimeAndScale dts);
  void updatePlayerLaterFrame(DeltaTimeAndScale dts);
  void updateVolume(DeltaTimeAndScale dts);
  void updateInteractableObj();
  void ReportTime();
  void UpdateProcesses(DeltaTimeAndScale dts);
  void updateHitBoxCollisionAndDamage(Fp step);
  void UpdateCacheList();

  bool IsResultNew();
  void EndByResult();
  void CreateManagers();
  void ReleaseActors();
  void ReleaseManagers();
  void SetUpStage();

  void ensureAirWall();
  void releaseAirWall();
  void setPlayerBounds_Imp(RectFp bounds);
  RectFp WithoutMargins(RectFp region) const;

  int runningFrames = 0;  // frames may nest: a script may ask for one
  bool isExitDue = false;
};

}  // namespace zarn
