/*
 * Runs the short scenes in which a team walks into a room, reaches its exit or is gathered again
 * after a boss. For an entrance, Start blocks input, opens the bounds and lines the heroes up on
 * the left, Update steers them to their places, and Terminate closes the room and gives control
 * back. Derived classes change only the place, the distances, the blocks and the bounds. Start and
 * Terminate belong together, because the locks that one sets are lifted only by the other. Nearly
 * all of it works on the current battle, which has to exist.
 */
#include "app/lockstep/modes/battle_processes.h"

#include "app/audio/sonavox_audio_assist.h"
#include "app/audio/sonavox_audio_manager.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/motion/actor_motion.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/visual_manager.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/map/map_mgr.h"
#include "app/battle/map/regions.h"
#include "app/battle/map/scene_air_wall.h"
#include "app/battle/map/stage_map_model.h"
#include "app/battle/map/stage_places.h"
#include "app/battle/player/player_input.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/input/game_input_manager.h"
#include "app/lockstep/modes/team_fight.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/vfx/vfx_effect_hub.h"
#include "framework/debug/log_tool.h"
#include "math/support/pvp_define.h"

namespace zarn::GamePlay {
namespace {

// hiddenTime is used twice, as the length of the buff in Place and as the wait in Update, so a
// change moves both and nobody walks before the buff has run its time.
constexpr Fp hiddenTime = Fp::Point4, longestWalk = 5, exitReach = 2, vanishTime = Fp::Point5;
constexpr const char* focusEffect = "Common/camerafocus_born_run";
constexpr const char* vanishEffect = "Common/HeroOut_001";

// Without a battle the list is empty and loops over it do nothing. The helpers below have no such
// check and need a battle.
List<Ptr<PlayerObj>> Heroes() { return BattleBase::Cur ? BattleBase::Cur->GetAllMainPlayers() : List<Ptr<PlayerObj>>(); }

Ptr<BoundsRegion> RoomBounds() {
  const Own<MapMgr>& map = BattleBase::Cur->MapMgr;
  return Cast<BoundsRegion>(map ? map->FindLogicRegionByName("BoundsBase") : nullptr);
}

void LockWindows(bool on) {
  if (const auto input = GameInputManager::Instance()) input->SetUIActionLock(LockFlag::ScriptRequire, on);
}

void PlayInScene(const std::string& effect, Fp2 place) {
  if (const Own<BattleScene>& scene = BattleBase::Cur->BattleScene) scene->StartSceneEffectSimple(effect, place);
}

void StopInScene(const char* effect) {
  if (const Own<BattleScene>& scene = BattleBase::Cur->BattleScene) scene->StopSceneEffectByName(effect, true);
}

void PlayOn(PlayerObj& hero, const std::string& effect) {
  if (hero.EffectMgr()) hero.EffectMgr()->StartEffectSimple(effect, hero.PositionFp(), ActorHitEffectCheck::All);
}

// Whoever has come in is held by its walls again, and sees when he touches one.
void CloseRoom(bool force) {
  const Ptr<BoundsRegion> room = RoomBounds();
  // A map without this region leaves bounds and walls as they are.
  if (!room) return;
  BattleBase::Cur->SetCamAndPlayerBoundsRegion(room->GetGlobalRectFp(), force, room->CameraBoundsOffsetXXYY);
  BattleBase::Cur->SetAirWallFXEnable(false, false, room->EnablePlayerCollisionFX, false);
}

void SetWallsActive(bool active) {
  if (const Ptr<SceneAirWall> walls = BattleBase::Cur->AirWall) walls->gameObject().SetActive(active);
}

}  // namespace

// ---- In

void BattleProcess_Enter::Start(const std::string&) {
  BattleBase& battle = *BattleBase::Cur;
  battle.SetBattleState(BattleState::NotStart);
  battle.SetHoldLogic(BattleHoldLogicLevel::HoldLogicExceptMove);
  // Without a room to walk into, the process is over at once and windows stay usable. The hold on
  // the logic is set already, and Terminate lifts it in this case too.
  m_finish = !RoomBounds();
  LockWindows(!m_finish);
  if (m_finish) return;

  // An object that is started again mustn't take over the arrivals and times of its last run.
  m_Arrived.clear();
  m_hideFreezeTime = m_waitTime = {};
  const List<Ptr<PlayerObj>> heroes = Heroes();
  for (const Ptr<PlayerObj>& hero : heroes) {
    if (const Ptr<PlayerInput> input = Cast<PlayerInput>(hero->Input)) Block(*input);
  }
  // Before anyone is placed, as the starting places lie outside the room and its bounds would be
  // in the way.
  OpenBounds();
  const Fp2 born = Born(), start{born.x - WayIn(), born.y};
  // The first hero stands foremost. With the room beginning at 10, a way of 5, a gap of 1 and
  // three heroes, they start at 7, 6 and 5. Update sends them to 10, 9 and 8, so all of them walk
  // 3.
  for (int i = 0; i < heroes.Count(); ++i) Place(*heroes[i], {start.x + Gap() * (heroes.Count() - 1 - i), start.y});

  PlayInScene(enterPortalFX, start);
  if (const auto sounds = Moxa::Sonavox::SonavoxAudioManager::Instance()) sounds->PlaySoundUI("sfx_ui_door_extra");
  if (battle.BattleScene) m_focusFx = battle.BattleScene->StartSceneEffectSimple(focusEffect, born);
  if (battle.AirWall) battle.AirWall->SelfPlayerCollisionVFXEnable = false;
  if (const Ptr<CameraDirector> camera = battle.CameraDirector()) camera->TeleportToTarget();
}

void BattleProcess_Enter::Place(PlayerObj& hero, Fp2 place) const {
  // Goes first, so that whatever still moves the hero is stopped before the new position is set.
  Prepare(hero);
  hero.BuffMgr->AddBuff("2200_1", hiddenTime, 1, 1, {});
  hero.SetPositionFp(place);
  hero.SetDirFp(1);
  hero.ActionMgr->ChangeAction("stand");
  BattleUtilsJs::TeleportBulletsAfterPlayerSelfTeleport(&hero, BattleBase::Cur);
  BattleUtilsJs::TeleportSummonedPlayersAfterPlayerSelfTeleport(&hero, BattleBase::Cur);
  hero.UpdateVisual({});
  PlayOn(hero, enterSelfFX);
}

void BattleProcess_Enter::Update(DeltaTimeAndScale dt) {
  // The update that completes this wait still returns, so walking begins with the next one. The
  // limit on the walk counts from then, without the wait.
  if (m_hideFreezeTime < hiddenTime) {
    m_hideFreezeTime += dt.m_DeltaTime;
    return;
  }
  const List<Ptr<PlayerObj>> heroes = Heroes();
  if (m_focusFx && !heroes.empty()) {
    Transform& focus = m_focusFx->transform();
    // Only the height follows the first hero; the effect stays where the room begins.
    focus.SetPosition({focus.position().x, heroes[0]->Position().y, focus.position().z});
  }
  // One gap too far, because the loop subtracts before it compares: from 11 the goals become 10, 9
  // and 8.
  Fp goal = Born().x + Gap();
  bool isAnyOnTheWay = false;
  for (const Ptr<PlayerObj>& hero : heroes) {
    // Stands before the skip below. Otherwise a hero who has arrived would pass his goal on to the
    // next one.
    goal -= Gap();  // behind the one before
    // Where places aren't held, who has arrived once isn't steered any more, even if something
    // pushes him back. Where they are held, he is compared again in each update. Only a hero left
    // of his goal walks; beyond it counts as arrived.
    if (m_Arrived.Contains(hero) && !HoldsPlaces()) continue;
    const bool isOnTheWay = hero->PositionFp().x < goal && !hero->Attr->IsHPZero();  // nobody waits for the fallen
    if (hero->Input) hero->Input->ForceSetMoveDir({isOnTheWay ? 1 : 0, 0});
    isAnyOnTheWay |= isOnTheWay;
    if (!isOnTheWay) m_Arrived.push_back(hero);
  }
  m_waitTime += dt.m_DeltaTime;
  // The limit ends the walk even if someone is stuck and never gets to his place.
  m_finish = !isAnyOnTheWay || m_waitTime > longestWalk;
}

void BattleProcess_Enter::Terminate() {
  CloseBounds();
  BattleBase::Cur->SetHoldLogic(BattleHoldLogicLevel::None);
  LockWindows(false);
  StopInScene(focusEffect);
  for (const Ptr<PlayerObj>& hero : Heroes()) {
    if (hero->TriggerMgr) hero->TriggerMgr->NotifyEvent(PlayerBattleTriggerType::EnterStageOK, {}, {}, {});
    if (hero->Input) hero->Input->ForceSetMoveDir({});  // some may be on the way still
    // Removes by source, so it fits whatever a derived Block has added, as long as that used
    // Script as well. Other blocks from scripts go with it.
    if (const Ptr<PlayerInput> input = Cast<PlayerInput>(hero->Input))
      input->RemoveAllInputCmdBlock(InputCmdBlockSource::Script);
  }
}

Fp2 BattleProcess_Enter::Born() const { return PvpDefine::GetFp2Safe(BattleUtils::GetBornPositionFloat()); }

void BattleProcess_Enter::CloseBounds() const { CloseRoom(false); }

// ---- In to fight

Fp BattleProcess_EnterFight::WayIn() const { return BattleDefine::PlayerRunInDistanceFromBorn; }

void BattleProcess_EnterFight::Block(PlayerInput& input) const {
  // Moving isn't among them, since the walk itself is driven through the move direction of the
  // same input.
  for (const InputCmd command : {InputCmd::Attack, InputCmd::Jump, InputCmd::Skill, InputCmd::Dash}) {
    input.AddInputCmdBlock(command, InputCmdBlockSource::Script);
  }
}

void BattleProcess_EnterFight::OpenBounds() const { BattleUtils::SetBornSceneBounds(); }

Fp BattleProcess_CoopBreedEnterFight::WayIn() const {
  // A distance of 8 starts them 8 left of the room; 0 or less falls back to the usual way.
  return RunDistance > 0 ? Fp(RunDistance) : BattleProcess_EnterFight::WayIn();
}

void BattleProcess_CoopBreedEnterFight::Prepare(PlayerObj& hero) const {
  // Place calls this before it sets the position, so a motion with this tag can't carry the hero
  // away from his starting place.
  hero.MotionMgr->StopByTag("Wormhole");
  hero.BuffMgr->Remove("chongdong_vad");
}

void BattleProcess_CoopBreedEnterFight::CloseBounds() const { CloseRoom(true); }

// The whole team uses the first place; the row comes from the gap alone.
Fp2 BattleProcess_TeamBreedEnterFight::Born() const { return TeamFight::GetBornPosition(0); }
Fp2 BattleProcess_TeamBossEnterFight::Born() const { return TeamFight::GetBornPosition(0); }

void BattleProcess_TeamBossEnterFight::Block(PlayerInput& input) const {
  // Stricter than in other fights, but with the same source, so the common Terminate lifts it too.
  input.AddEveryInputCmdBlock(InputCmdBlockSource::Script);
}

// ---- In to rest

void BattleProcess_CoopBreedEnterRestRoom::OpenBounds() const {
  // The walls are switched off along with the bounds, for the way in leads from outside the room.
  // Terminate has to switch them on again.
  BattleBase::Cur->ClearCamAndPlayerBoundsRegion();
  SetWallsActive(false);
}

void BattleProcess_CoopBreedEnterRestRoom::Terminate() {
  // The bounds of the room are set first, while the walls are still off, and only then do the
  // walls return.
  BattleProcess_Enter::Terminate();
  SetWallsActive(true);
  const Own<MapMgr>& map = BattleBase::Cur->MapMgr;
  if (const Ptr<MapElement> blend = map ? map->FindMapElementByName("BlendCamera") : nullptr)
    blend->gameObject().SetActive(false);
}

Fp2 BattleProcess_TeamBreedEnterRestRoom::Born() const { return TeamFight::GetBornPosition(0); }

// ---- Out

void BattleProcess_CoopBreedExitStageToRight::Start(const std::string&) {
  const Ptr<ExitPosition> exit = BattleUtils::GetExitPosition();
  // Without an exit nobody could ever reach it, so the process is finished from the start and the
  // battle isn't held up.
  m_finished = !exit;
  if (!exit) {
    const Ptr<StageMapModel> stage = BattleBase::Cur->CurStageModel();
    Moxa::Debug::LogTool::LogError("GamePlay",
                                   "BattleProcess_BreedModeExitStageToRight no exit pos, " + (stage ? stage->Name : ""));
    return;
  }
  m_exitPos = exit->GetGlobalPosFp();
  PlayInScene(IsBoss ? "Scene/portal_607" : "Scene/portal_601", m_exitPos);
  if (const auto sounds = exit->GetComponent<SonavoxAudioAssist>()) sounds->PlaySound("Door");
  const auto input = GameInputManager::Instance();
  if (input && input->MobileVibrationRunner) {
    input->MobileVibrationRunner->Execute(0, IVibrationRunner::Channel::Interact, "9_right_to_left");
  }
  if (IsFightRoom) BattleUtils::SetExitSceneBounds(true);
  else BattleUtils::SetExitSceneBoundsByExitPostion(true);
}

void BattleProcess_CoopBreedExitStageToRight::Update(DeltaTimeAndScale) {
  // With the exit at 20, a hero at 18 is near enough, and so is one who has run past it, as the
  // difference is then negative. Once true it stays true, though he may turn back.
  for (const Ptr<PlayerObj>& hero : Heroes()) m_finished |= m_exitPos.x - hero->PositionFp().x <= exitReach;
}

void BattleProcess_TeamBossEndStage::Start(const std::string&) {
  for (const Ptr<PlayerObj>& hero : Heroes()) PlayOn(*hero, vanishEffect);
}

void BattleProcess_TeamBossEndStage::Update(DeltaTimeAndScale dt) {
  elapseTime += dt.m_DeltaTime;
  finished |= elapseTime > vanishTime;
}

void BattleProcess_TeamBossEndStage::Terminate() {
  // The battle may have ended meanwhile, and the effect below is reached through it.
  if (!BattleBase::Cur) return;
  StopInScene(vanishEffect);
  const List<Ptr<PlayerObj>> heroes = Heroes();
  const auto smoothing = VisualManager::Instance();
  for (int i = 0; i < heroes.Count(); ++i) {
    PlayerObj& hero = *heroes[i];
    // Here each hero gets a place of his own by his index, unlike on the way in.
    hero.SetPositionFp(TeamFight::GetBornPosition(i));
    // The order counts: the old smoothing is dropped, the transform takes the new position, and an
    // update over no time brings the picture there, so that the hero isn't seen gliding across the
    // stage.
    if (hero.SmoothObject) hero.SmoothObject->Forget();
    hero.SyncTransform();
    if (smoothing && hero.SmoothObject) smoothing->UpdateVisualObject(hero.SmoothObject, 0);
    hero.ActionMgr->ChangeAction("reborn");
  }
}

}  // namespace zarn::GamePlay
