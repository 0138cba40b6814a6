// How one leaves the arena, dead or through a door; who is told; and whom one watches after that.
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_js_object.h"
#include "app/battle/core/battle_player_statistics.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_combo.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/world/world_room_model_logic.h"
#include "app/level/minimap/pvp_world_minimap.h"
#include "app/lockstep/arena/pvp_game_logic.h"
#include "app/lockstep/arena/scene_pvp.h"
#include "app/lockstep/driver/actor_manager.h"
#include "app/lockstep/driver/lock_step_manager.h"
#include "app/lockstep/driver/lockstep_log.h"
#include "app/lockstep/host/pvp_match.h"
#include "common_struct.pb.h"
#include "engine/core/main_loop.h"
#include "framework/data/data_binding.h"
#include "framework/locale/localization_manager.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

namespace {

constexpr int32_t secondsToEnd = 3, doorEvent = 3;
constexpr int32_t itemBox = 1, timedTreasureBox = 3;
const Fp2 awayFromAll{9999, 9999};

std::string Translate(const std::string& key, const AnyList& arguments = {}) {
  return Localization::LocalizationManager::Instance()->GetStringFormat(key, arguments);
}

// None without a player or an actor manager, so callers have to check before they use a name.
Ptr<ActorPVP> OnlineActorOf(const Ptr<PlayerObj>& player) {
  const auto actors = PVP::ActorManager::Instance();
  return player && actors ? actors->GetActorByUID(player->UniqueId) : nullptr;
}

// One who left by a door may still have health, so both signs are needed. The end of the match,
// the goodbye and the watching all ask here.
bool IsOut(const PlayerObj& player) { return player.Attr->IsHPZero() || player.PVPExit; }
bool IsSelf(const Ptr<PlayerObj>& player) { return player && BattleBase::Cur->PlayerSelf == player; }
void SaveFigures() { TellScripts("SavePvpDataLocal"); }
// Carries the seconds to wait on entering a door, -1 on stepping away and 0 after getting out.
void TellDoor(int32_t time) { Moxa::Core::DataBinding::TriggerEvent("PlayerExitState", {time}); }

}  // namespace

// ---- Deaths

void PvpGameLogic::OnDeath(Ptr<PlayerObj> killer, PlayerObj& dead) { NotifyPlayerDie(killer, &dead); }

// OnDeath ends up here. The killer may be none, which OnPlayerDeath takes for poison, while deader
// must exist. Players and monsters are handled apart, then the links to the dead are cut.
void PvpGameLogic::NotifyPlayerDie(Ptr<PlayerObj> killer, Ptr<PlayerObj> deader) {
  FSP_TRACK(594, deader->UniqueId);
  if (IsSelf(deader)) selfEnd = true;
  deader->DestroyInteractableObj();
  if (deader->PVPActor) OnPlayerDeath(killer, *deader);
  else if (deader->IsMonster()) OnMonsterDeath(killer, *deader);

  // Only now, since OnMonsterDeath still asks IsInBossList about the dead one. The entry stays
  // with an empty obj, because UpdateBossLogic remembers its warnings by index.
  const auto boss = std::ranges::find(bossList, deader, [](const Ref<BossInfo>& one) { return one->obj; });
  if (boss != bossList.end()) (*boss)->obj = nullptr;
  const auto& rooms = BattleBase::Cur->WorldMgr->Stages();
  const auto room = std::ranges::find(rooms, deader, [](const Ptr<WorldRoomModelLogic>& one) { return one->bossPlayerObj; });
  if (room != rooms.end()) (*room)->bossPlayerObj = nullptr;
}

// Whoever has knocked somebody down counts as the killer.
void PvpGameLogic::OnPlayerDeath(Ptr<PlayerObj> killer, PlayerObj& dead) {
  dead.Statistics->PvpLiveTime = dead.Time;
  const Ptr<ActorPVP> actor = OnlineActorOf(&dead);
  if (!actor) {
    WarnLockstep("pvpActor == null?");
    return PlayerDropBox(&dead, killer);
  }
  // This replaces the killer that was passed in: if poison finishes a player whom another had
  // knocked down, the kill goes to that other.
  if (const Ptr<ActorBase> attacker = dead.TargetMgr->GetPvpDownAttacker()) killer = attacker->AsPlayer();
  if (killer == &dead) WarnLockstep("run here? killer == deader");
  const Ptr<PlayerObj> self = BattleBase::Cur->PlayerSelf;
  // The history names poison, a boss, a monster or a player. A kill by the local player's own side
  // shows a tip instead of a history line.
  if (!killer) {
    PvpDefine::AddKillHistory(Translate("PvpFunction_Killer_Poison"), actor->m_name, 0);
  } else if (!killer->PVPActor) {
    PvpDefine::AddKillHistory(Translate(IsInBossList(killer) ? "PvpFunction_Killer_Boss" : "PvpFunction_Killer_Monster"),
                              actor->m_name, 0);
  } else if (const Ptr<ActorPVP> winner = OnlineActorOf(killer)) {
    if (self && killer->Faction == self->Faction) PvpDefine::ShowKillTip(winner->m_name, actor->m_name);
    else PvpDefine::AddKillHistory(winner->m_name, actor->m_name, 0);
    if (killer->ComboKill) killer->ComboKill->ProcPvpPlayerKill(&dead);
  } else {
    WarnLockstep("pvpActor == null?");
  }
  PlayerDropBox(&dead, killer);
}

void PvpGameLogic::OnMonsterDeath(Ptr<PlayerObj> killer, PlayerObj& dead) {
  if (!killer || !killer->PVPActor) return;
  // An item box hands over its content and ends here, so it adds nothing to the boss or treasure
  // figures.
  if (dead.PVPTreasureBox == itemBox) return DropItemToKiller(&dead, killer);
  const Ptr<ActorPVP> winner = OnlineActorOf(killer);
  if (!winner) return WarnLockstep("pvpActor == null?");
  if (IsInBossList(&dead)) {
    // The boss counts for the killer's whole side, those already out included, and not just for
    // whoever struck last.
    for (const Ref<ActorBase>& one : BattleBase::Cur->PlayerObjMgr->ActorList) {
      const Ptr<PlayerObj> mate = one ? one->AsPlayer() : nullptr;
      if (!mate || !mate->PVPActor || mate->Faction != killer->Faction) continue;
      ++mate->Statistics->PvpBossKill;
      if (IsSelf(mate)) SaveFigures();
    }
    PvpDefine::ShowOneLineTip(Translate("PvpFunciton_BossKiller", {winner->m_name}));
  }
  // CreateTreasure sets this tag for boxes with a time other than 0; just the killer is credited.
  if (dead.PVPTreasureBox != timedTreasureBox) return;
  ++killer->Statistics->PvpTreasureBoxCount;
  if (IsSelf(killer)) SaveFigures();
}

// ---- Doors

Ptr<PlayerObj> PvpGameLogic::CreateTransport(Fp2 pos, int32_t waitTime, bool showMinimap) {
  FSP_TRACK(595, pos, waitTime);
  PvpDefine::ShowPVPEvent(doorEvent, Translate("PvpFunciton_ExitRefresh"));
  activeExitList.push_back(pos);
  const Ptr<PlayerObj> door = BattleUtils::SpawnMonster(PvpDefine::ExitID, pos, 1, 0, {}, {}, {}, "", "", true);
  if (!door) return {};
  const Ptr<InteractableObj> handle = BattleUtils::AddInteractObjOnActorBase(door, "_Transport", "Tip_BattleInteract");
  handle->ParamSet->Set("Owner", door);
  handle->ParamSet->Set("WaitTime", waitTime);
  handle->Order = 5;
  handle->PickExtendX = PvpDefine::PickExtendTransport.x;
  handle->PickExtendY = PvpDefine::PickExtendTransport.y;
  if (showMinimap && m_minimap) {
    m_minimap->RegisterNewMarkerPoint(PvpMiniMapMarkerType::ExitDoor, PvpDefine::GetVec2Safe(pos), "", "#FFFFFF",
                                      Translate("PvpFunciton_Exitdoor"));
  }
  door->SetRenderActiveLock(true);
  return door;
}

void PvpGameLogic::DestroyTransport(Ptr<PlayerObj> obj) {
  FSP_TRACK(596);
  // Found by exact position, the way CreateTransport listed it, so this must come before the door
  // is moved away. A door that has moved since then only leaves a warning.
  const auto listed = std::ranges::find(activeExitList, obj->PositionFp());
  if (listed != activeExitList.end()) activeExitList.erase(listed);
  else
    WarnLockstep("run here? <{0}, {1}>", static_cast<float>(obj->PositionFp().x), static_cast<float>(obj->PositionFp().y));
  obj->SetLogicActive(false, true);
  obj->SetPositionFp(awayFromAll);
  if (obj->EffectMgr()) obj->EffectMgr()->StopAll(true);
}

void PvpGameLogic::EnterTransport(int32_t time, int32_t id) {
  transportTime = time;
  // The count starts from zero at each entry, so time spent at a door before is not carried over.
  exitTimeCount = 0;
  transportID = id;
  TellDoor(time);
}

void PvpGameLogic::ExitTransport() {
  transportTime = -1;
  TellDoor(-1);
}

void PvpGameLogic::PlayerExitFromDoor(Ptr<PlayerObj> playerObj, Ptr<PlayerObj> exitObj) {
  constexpr int32_t speed = 3, forGood = 99999;
  FSP_TRACK(597, playerObj->UniqueId);
  // A second call for the same player does nothing, which keeps the figures and messages from
  // doubling.
  if (playerObj->PVPExit) return;
  if (playerObj->EffectMgr()) playerObj->EffectMgr()->StopEffect(exitLinkEffect, false);
  playerObj->PVPExit = true;
  playerObj->Statistics->PvpLiveTime = playerObj->Time;
  playerObj->BuffMgr->RemoveAll();
  // A copy of the list is walked, so a bullet that drops out of it on deactivation does not
  // disturb the loop.
  for (const Ref<BulletObj>& bullet : List<Ref<BulletObj>>(BattleBase::Cur->BulletMgr->BulletList)) {
    if (bullet && bullet->Caster() == playerObj) bullet->DeactivateOnDeadEnd();
  }
  const Fp2 door = exitObj->PositionFp() + Fp2(0, Fp::Point5 + Fp::Point3);
  playerObj->PlayerWormHoleMove(playerObj->PositionFp(), door, speed, true, "pvp_escape_effect");
  // After RemoveAll, which would have taken this buff away too.
  playerObj->BuffMgr->AddBuff("pvp_escape", forGood, 1, 1, {});
  if (const Ptr<ActorPVP> actor = OnlineActorOf(playerObj))
    PvpDefine::ShowOneLineTip(Translate("PvpFunciton_ExitsSuccess", {actor->m_name}));
  // For others the scripts hear of it at once; for the local player ExitSucceed tells them two
  // seconds later.
  if (!IsSelf(playerObj)) return TellScripts("OnPlayerExitSucceed", std::to_string(playerObj->UniqueId));
  SaveFigures();
  ExitSucceed();
}

// For the local player alone: what follows changes nothing that the others have.
void PvpGameLogic::ExitSucceed() {
  constexpr float farewell = 2;
  PvpDefine::pvpFightInfo->set_succeed(true);
  TellDoor(0);
  // selfEnd waits for the two seconds too, so until then the view stays with the player and the
  // closing countdown does not begin. The battle is fetched anew, as it may be gone by that time.
  DelayInvokeInScaledSeconds(farewell, [this] {
    const Ptr<BattleBase> battle = BattleBase::Cur;
    if (!battle || !battle->PlayerSelf) return;
    if (battle->BattleJs) battle->BattleJs->JsPlayerDie(battle->PlayerSelf, {});
    selfEnd = true;
    TellScripts("OnPlayerExitSucceed", std::to_string(battle->PlayerSelf->UniqueId));
  });
}

// ---- The end of the match

void PvpGameLogic::UpdateSpecialLogic(Fp dt) {
  FSP_TRACK(626, dt);
  m_aliveCount = 0;
  for (const Ptr<PlayerObj>& hero : Actors()) m_aliveCount += !IsOut(*hero);
  // At 0, quitTime waits until the local player and all the others are out; a positive value runs
  // down, and -1 is final. In steps of 0.5 the countdown goes 3, 2.5 and so on, and the sixth step
  // after it was set reaches 0 and quits.
  if (quitTime == Fp::Zero) {
    if (!selfEnd || m_aliveCount > 0) return;
    quitTime = secondsToEnd;
    PvpDefine::ShowOneLineTip(Translate("PvpFunction_EndTips", {secondsToEnd}));
  } else if (quitTime > Fp::Zero) {
    quitTime -= dt;
    if (quitTime > Fp::Zero || quitFight) return;
    // Must not stay at 0, or the countdown would start over.
    quitTime = -1;
    RequestQuitFight(0);
  }
}

void PvpGameLogic::RequestQuitFight(int32_t type) {
  // UpdateSpecialLogic reads this flag and does not ask a second time when its countdown ends.
  quitFight = true;
  QuitFight(type);
}

void PvpGameLogic::QuitFight(int32_t type) {
  if (PvpMatch::AutoTestLockstep()) return MainLoop::Quit();
  FSPDebuger::EndTrack();
  const Ptr<LockStepManager> clock = LockStepManager::Instance();
  if (BattleBase::Cur && BattleBase::Cur->PlayerSelf && !IsOut(*BattleBase::Cur->PlayerSelf))
    SayGoodbye();  // else nobody waits for it
  clock->SendQuitLockstep();
  // A replay stops here: it has told the lockstep, but it writes no fight time, marks no game over
  // and does not send the scripts to the lobby.
  if (clock->m_isReplay) return WarnLockstep("Replay QuitFight");
  if (BattleBase::Cur) PvpDefine::pvpFightInfo->set_fighttime(static_cast<int32_t>(BattleBase::Cur->FightTimeFp));
  clock->m_isGameOver = true;
  if (const auto scene = ScenePvp::Instance()) scene->m_roomState = PvpRoomState::Exit;
  TellScripts("QuitToLobby", std::to_string(type));
}

// ---- Watching the others: those of one's own side first

bool PvpGameLogic::ChangeWatchPlayer() {
  if (!selfEnd) return false;
  const Ptr<PlayerObj> self = BattleBase::Cur->PlayerSelf;
  Ptr<PlayerObj> mate, other;
  for (const Ptr<PlayerObj>& hero : Actors()) {
    if (IsOut(*hero)) continue;
    // The first one found fills each slot, so the order of Actors() decides within a side. Without
    // a local player, everybody counts as other.
    Ptr<PlayerObj>& first = self && hero->Faction == self->Faction ? mate : other;
    if (!first) first = hero;
  }
  if (!mate && !other) return false;
  Watch(mate ? mate : other);
  return true;
}

void PvpGameLogic::SetWatchPlayer(Ptr<PlayerObj> player) {
  // Ignored while the local player is still in, since GetMainPlayer would not use it.
  if (player && selfEnd) Watch(player);
}

void PvpGameLogic::Watch(Ptr<PlayerObj> player) {
  // Set first, so that GetMainPlayer gives the new one while visibility and rooms are worked out
  // again.
  curWatchPlayer = player;
  player->SetVisibleGrass(true);
  player->SetVisibleHide(true);
  UpdateActorVisibility();
  BattleBase::Cur->WorldMgr->ForceRefreshRoomStatus();
  LetCameraFollow(player, true);
}

}  // namespace zarn
