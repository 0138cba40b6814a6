/*
 * Runs one battle through a frame. Update scales the time, moves the logic, finishes the actors,
 * reports the time to the scripts, then steps processes, statistics and hits; LateUpdate later
 * serves the camera and the scene. Scripts called on the way may end the battle, so IsRunning is
 * asked again between steps. The actual Exit waits until the outermost Update is done, because the
 * frames below still use the lists and managers.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/buff/force_field.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_cleaner.h"
#include "app/battle/core/battle_context.h"
#include "app/battle/core/battle_js_object.h"
#include "app/battle/core/battle_manual_update_time_mgr.h"
#include "app/battle/core/battle_process_base.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_statistic.h"
#include "app/battle/core/battle_time_control.h"
#include "app/battle/core/guarded.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/map/interactable_obj.h"
#include "app/battle/map/map_mgr.h"
#include "app/battle/map/scene_carry_platform.h"
#include "app/battle/map/scene_destruct_actor_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/spawn/battle_spawn_occupy_mgr.h"
#include "app/battle/world/world_mgr.h"
#include "engine/core/format.h"
#include "fixed/fp_math.h"
#include "framework/coroutine/coroutine_manager.h"
#include "math/physics/physics_utility.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// Actors come and go while a list is walked, and a script may end the battle: then the walk ends too.
template <class T, class F> void ForEachUp(const BattleBase& battle, const List<Ref<T>>& list, F&& act) {
  // Count is read anew on each pass, so an actor appended during the walk is still reached in the
  // same walk.
  for (int i = 0; i < list.Count() && battle.IsRunning(); ++i) {
    // The walk holds its own reference, so the actor survives even if its own update takes it off
    // the list.
    const Ref<T> actor = list[i];
    Guarded([&] { act(*actor); });
  }
}

// Walking from the end lets an actor be removed during its own turn without shifting those still
// to come.
template <class T, class F> void ForEachDown(const BattleBase& battle, const List<Ref<T>>& list, F&& act) {
  for (int i = list.Count(); i-- > 0 && battle.IsRunning();) {
    // More than one may have gone at once: if a list of 5 shrinks to 2 while i is 4, then 3 and 2
    // are passed over and the walk goes on at 1.
    if (i >= list.Count()) continue;
    const Ref<T> actor = list[i];
    Guarded([&] { act(*actor); });
  }
}

bool IsActive(const ActorBase& actor) { return actor.ActiveState == ActorActivity::Active; }

// Carries along whoever stands on a platform. It must run after the platforms have moved, as it
// reads their last move.
void MoveByPlatform(ActorBase& actor) {
  const Ptr<SceneCarryPlatform> platform = actor.ActorPosition->CurrentCarryPlatform;
  if (!IsActive(actor) || !platform) return;
  const Fp2 delta = platform->LastFrameMoveDelta;
  actor.ActorPosition->AddMove(delta);
  if (ActorLog::LogMoveEnable && actor.Logger) {
    actor.Logger->LogMove(Format("AddMove:actorTryMoveByPlatform=<{0}, {1}>", delta.x, delta.y));
  }
}

}  // namespace

// May be entered again while a frame is running; runningFrames counts how deep. Only the outermost
// call refreshes the cache list and carries out a due exit.
void BattleBase::Update(Fp deltaTime) {
  FSP_TRACK(48, deltaTime);
  if (!IsRunning()) return;
  const Ref<BattleBase> self(this);  // its host may let it go meanwhile
  if (runningFrames++ == 0) UpdateCacheList();  // online many frames may pass before a picture
  // Guarded, so that a failure inside the frame does not skip the countdown below; otherwise the
  // count would never return to zero and a due exit would never happen.
  Guarded([&] { UpdateFrame(deltaTime); });
  --runningFrames;
  // With two frames nested, the inner one leaves the count at 1 and returns here; the outer one
  // brings it to 0 and exits.
  if (!isExitDue || runningFrames > 0) return;
  Exit();
  // The handler in BattleCleaner leaves the pools alone while a battle is current but no longer
  // running, so they are emptied here. If another battle is current by now, they are left to it.
  if (!Cur) BattleCleaner::ClearPool();  // its scene may have gone meanwhile
}

void BattleBase::UpdateFrame(Fp deltaTime) {
  BattleTimeControl->Update(deltaTime);
  DeltaTimeAndScale dts;
  dts.SetRealTimeAndScale(deltaTime, BattleTimeControl->GetCurTimeScale());
  // A step of 0.02 at a scale of 0.5 advances the battle by 0.01. At a scale of 0 the frame counts
  // as not moving.
  BattleTimeDeltaInFrame = deltaTime * dts.m_TimeScale;
  // Fight time advances only in the Run state and while it is not held; battle time advances in
  // any state.
  if (BattleState == BattleState::Run && !StopFightTimeIncrease) FightTimeFp += BattleTimeDeltaInFrame;
  BattleTimeFp += BattleTimeDeltaInFrame;
  const bool isMoving = BattleTimeDeltaInFrame > Fp::Zero;

  ForcefieldMgr->OnFrameBegin();
  // While time stands still the actors are still finished, so that their visuals and transforms
  // keep up, but no logic, process or hit is stepped.
  if (isMoving) UpdateLogic(dts);
  else updatePlayerLaterFrame(dts);
  if (IsRunning()) ManualUpdateMgr->ManualUpdate(dts, ManualUpdateCategory::Visual);
  ReportTime();
  if (isMoving) {
    UpdateProcesses(dts);
    if (IsRunning()) SpawnOccupyMgr->OnUpdate(FightTimeFp);
    if (IsRunning()) Statistics->DoUpdate(BattleTimeDeltaInFrame);
    if (IsRunning()) updateHitBoxCollisionAndDamage(BattleTimeDeltaInFrame);
  }
}

// The order matters: actors act first, then level logic and force fields, then platforms carry
// their riders, and only then are the remaining moves applied. Interactables, the map and
// coroutines therefore see the actors after their moves.
void BattleBase::UpdateLogic(DeltaTimeAndScale dts) {
  if (WorldMgr && BattleContextBase->IsWorld) Guarded([&] { WorldMgr->DoUpdate(dts); });
  if (IsRunning()) updatePlayers(dts);
  ForEachUp(*this, SceneDestructActorMgr->ActorList, [&](ActorBase& actor) {
    if (IsActive(actor)) actor.UpdateLogic(dts);
  });
  if (IsRunning()) updateBattleLevelLogic(dts);
  if (IsRunning()) ForcefieldMgr->OnUpdate(dts.m_DeltaTime);
  if (IsRunning()) updateScenePlatform(dts);
  if (IsRunning()) updateVolume(dts);
  if (IsRunning()) updatePlayerLaterFrame(dts);
  if (IsRunning()) Guarded([&] { updateInteractableObj(); });
  if (IsRunning() && MapMgr) Guarded([&] { MapMgr->Tick(dts); });
  if (IsRunning()) Guarded([&] { CoMgr->Tick(static_cast<float>(dts.m_DeltaTime)); });
}

void BattleBase::updatePlayers(DeltaTimeAndScale dts) {
  ForEachUp(*this, PlayerObjMgr->ActorList, [&](ActorBase& actor) {
    if (actor.m_LogicActiveState && IsActive(actor)) actor.UpdateLogic(dts);
  });
  // Bullets come after the players, so an active bullet that was put in the list by a player's
  // update gets its first update in this same frame.
  ForEachUp(*this, BulletMgr->BulletList, [&](BulletObj& bullet) {
    if (IsActive(bullet)) bullet.UpdateLogic(dts);
  });
}

void BattleBase::updateBattleLevelLogic(DeltaTimeAndScale dts) {
  // PVP battles run without any of the level logic below.
  if (PvpDefine::IsPVPGameMode()) return;
  if (MapMgr) Guarded([&] { MapMgr->UpdateBattleLevelLogic(dts); });
  if (IsRunning() && BllContainer) Guarded([&] { BllContainer->DoUpdate(dts.m_DeltaTime); });
  if (IsRunning() && WorldMgr) Guarded([&] { WorldMgr->UpdateBattleLevelLogic(dts); });
}

void BattleBase::updateVolume(DeltaTimeAndScale dts) { FSP_TRACK(448, dts.m_DeltaTime); }

void BattleBase::updateScenePlatform(DeltaTimeAndScale dts) {
  // Physics and animation go before the platforms, and the platforms before their riders.
  PhysicsUtility::UpdatePhysicsWorld(dts);
  ManualUpdateMgr->ManualUpdate(dts, ManualUpdateCategory::LogicalAnimation);
  ManualUpdateMgr->ManualUpdate(dts, ManualUpdateCategory::Platform);
  ForEachUp(*this, PlayerObjMgr->ActorList, MoveByPlatform);
  ForEachUp(*this, BulletMgr->BulletList, MoveByPlatform);
}

void BattleBase::updatePlayerLaterFrame(DeltaTimeAndScale dts) {
  // The remaining move is applied before the visual update, and the transform is synced last, so
  // that it takes in both.
  const auto finish = [&](ActorBase& actor) {
    actor.ActorPosition->ApplyRemainingMoveAccumulated(false);
    actor.UpdateVisual(dts);
    actor.SyncTransform();
  };
  ForEachDown(*this, PlayerObjMgr->ActorList, finish);
  ForEachDown(*this, BulletMgr->BulletList, finish);
  // The lists are validated only when both walks are over.
  if (IsRunning()) PlayerObjMgr->ValidatePlayers(false);
  if (IsRunning()) BulletMgr->ValidateBullets(dts.m_DeltaTime);
}

void BattleBase::ReportTime() {
  if (!IsRunning()) return;
  if (BattleTimeFp > m_LastNotifyJsTickBattleTime) {
    // Rounded to whole milliseconds: 0.0004 s gives 0 and is held back; if 0.0008 s have gathered
    // by the next frame, that gives 1 and is reported.
    const auto milliseconds = static_cast<int32_t>(MathFp::round((BattleTimeFp - m_LastNotifyJsTickBattleTime) * Fp(1000)));
    if (milliseconds >= 1) {  // what is less stays for the next frame
      m_LastNotifyJsTickBattleTime = BattleTimeFp;
      Guarded([&] { BattleJs->JsBattleTickFrame(milliseconds); });
    }
  } else {
    // Reached when the battle time stands still or was set back. Without this, a clock set back
    // from 90 to 0 would stay silent until it passed 90 again.
    m_LastNotifyJsTickBattleTime = BattleTimeFp;
  }

  const auto second = static_cast<int32_t>(MathFp::floor(FightTimeFp));
  // Compared for difference, not for growth, so a clock that was set back is reported too. A long
  // frame from 2.9 to 5.1 reports only 5.
  if (IsRunning() && second != m_LastNotifyTime) {
    m_LastNotifyTime = second;
    Guarded([&] { BattleJs->JsBattleSecond(second); });
  }

  // Below 1, PhaseTimeOut means no limit. With 60 and 5 extra the time is out from 65 on. The call
  // is not recorded here, so it repeats each frame while these conditions hold.
  const bool isTimeOut = !m_alreadyNotifyBattleResult && BattleState == BattleState::Run && PhaseTimeOut >= 1 &&
                         FightTime() >= static_cast<float>(PhaseTimeOut + ExtraTimeForCountDown);
  if (IsRunning() && isTimeOut) Guarded([&] { BattleJs->JsBattleTimeOut(); });
}

void BattleBase::UpdateProcesses(DeltaTimeAndScale dts) {
  // Walked from the end, since finished processes are removed on the way and an update may change
  // the list as well.
  for (int i = ProcessList.Count(); i-- > 0 && IsRunning();) {
    if (i >= ProcessList.Count()) continue;
    const Ref<BattleProcessBase> process = ProcessList[i];
    bool isFinished = true;  // also when it fails
    Guarded([&] {
      process->Update(dts);
      isFinished = process->IsFinished();
    });
    if (!isFinished) continue;
    // Guarded on its own, so that the process leaves the list even if terminating it fails.
    Guarded([&] { process->Terminate(); });  // what it holds is free again
    ProcessList.Remove(process);
  }
}

void BattleBase::updateHitBoxCollisionAndDamage(Fp step) {
  FSP_TRACK(49, step);
  // The simulation must come first, because the hits are then worked out from the step it has
  // made.
  PhysicsUtility::Simulate(step);
  const auto takeHits = [&](ActorBase& actor) { actor.BehitBoxMgr->ProcBehitCollisionInFrame(step); };
  ForEachDown(*this, PlayerObjMgr->ActorList, takeHits);
  if (IsRunning()) ForEachDown(*this, BulletMgr->BulletList, takeHits);
  if (IsRunning()) ForEachUp(*this, SceneDestructActorMgr->ActorList, takeHits);
}

// The camera follows the scaled time and so slows down with the battle, while rendering and the
// scene get the plain frame time.
void BattleBase::LateUpdate(float deltaTime) {
  if (!IsRunning()) return;
  ManualUpdateMgr->RenderUpdate(deltaTime);
  if (BattleScene) {
    if (BattleScene->CameraDirector) BattleScene->CameraDirector->LateUpdateCamera(TimeScale() * deltaTime);
    BattleScene->OnLateUpdate(deltaTime);
  }
  UpdateCacheList();
}

}  // namespace zarn
