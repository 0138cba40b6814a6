// Decisions that need all players: they announce them inside the frames, so everybody acts in the same step.
#include <utility>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_js_object.h"
#include "app/battle/player/player_obj.h"
#include "app/lockstep/driver/actor_manager.h"
#include "app/lockstep/driver/fight_mode.h"
#include "app/lockstep/driver/lock_step_manager.h"
#include "app/lockstep/driver/lockstep_log.h"
#include "config/messages.h"
#include "lock_step.pb.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

namespace {

// Both travel as the state of an Init message and are read by FlagOf on the other clients, so all
// clients have to use the same numbers.
constexpr uint32_t hasChangedScene = 888, isReadyForStage = 999;
constexpr uint32_t updatesAfterPreload = 3;

using Flag = bool PvpNetPlayerInfo::*;

Flag FlagOf(uint32_t state) {
  switch (state) {
    case LockStepManager::sawHashError: return &PvpNetPlayerInfo::hashError;
    case hasChangedScene: return &PvpNetPlayerInfo::changeSceneOver;
    case isReadyForStage: return &PvpNetPlayerInfo::enterNextStage;
    // Unknown states set no flag and are passed over.
    default: return nullptr;
  }
}

// True once all have set the flag, which is taken back then. Who has left can't set it any more.
bool TakeWhenAll(Flag flag) {
  const auto& members = PvpDefine::ls_info->playerList;
  // With an empty list, or when all have left, all_of below would be true and the step would be
  // taken for nobody.
  const bool isAnyHere = std::ranges::any_of(members, [](const auto& one) { return one->netState == 0; });
  // Of three players one has left and two have set the flag: true. If one of the two hasn't, it
  // stays false and no flag is touched.
  if (!isAnyHere || !std::ranges::all_of(members, [=](const auto& one) { return one->netState != 0 || one.Get()->*flag; }))
    return false;
  // Taken back from those who left as well, so that an old flag doesn't count when they return.
  for (const auto& member : members) member.Get()->*flag = false;
  return true;
}

// Bytes that can't be read give an empty message, not a half-filled one, so callers then see its
// default values.
template <class Message> Message ReadExData(const Bytes& bytes) {
  Message message;
  if (!ParseMessage(message, {reinterpret_cast<const char*>(bytes.data()), bytes.size()})) message.Clear();
  return message;
}

void HandToScripts(int32_t sender, int32_t type, const Bytes& bytes) {
  const Ptr<BattleJsObject> script = BattleBase::Cur ? Ptr<BattleJsObject>(BattleBase::Cur->BattleJs) : nullptr;
  if (!script || !script->JsFrameSyncRecv) return;
  try {  // the bytes are a peer's: what they do to a script must not end the step
    script->JsFrameSyncRecv(sender, type, bytes);
  } catch (...) {
    ErrorLockstep("ex-data {0} of player {1}: {2}", type, sender, DescribeCurrentError());
  }
}

}  // namespace

// The types that open a transfer of the fight's state. ProcessFrameDrive thins them out by this,
// and ParseFightExData starts to expect the rest.
bool LockStepManager::TellsState(int32_t type) {
  return type == ::FightExDataType_TsBreedReconRestoreRooms || type == ::FightExDataType_TsBossReconRestoreRooms;
}

void LockStepManager::ParseFightExData(PvpNetPlayerInfo& player, int32_t type, const Bytes& bytes) {
  if (type == ::FightExDataType_TsInteraction) WarnLockstep("ParseFightExData = {0}", type);
  const auto actors = PVP::ActorManager::Instance();
  const Ptr<ActorPVP> actor = actors ? actors->GetActorByPlayerID(player.playerUid) : nullptr;
  // Without a running battle every actor counts as another's.
  const bool isOther = actor && !(BattleBase::Cur && BattleBase::Cur->PlayerSelf == actor->m_playerObj);
  const bool beginsState = TellsState(type) && isOther;
  if (beginsState) {
    // Only after this does a TsDungeonSync of another player end the wait. One that comes without
    // such a beginning changes nothing.
    isStateComing = true;
    WarnLockstep("Begin Recv Reconnect Data");
  }
  // The rest may come some frames later. With it this client fights like the others.
  if (type == ::FightExDataType_TsDungeonSync && isOther && std::exchange(isStateComing, false))
    m_WaitFightReconnect = false;
  const bool isGameState = type == ::FightExDataType_TsGameState && actor;
  // Comes before the check for waiting, since presence matters to those who wait, too. False means
  // that the message has been dealt with.
  if (isGameState && !ApplyGameState(player, ReadExData<::FightExDataGameStateSync>(bytes).flag(), *actor, isOther)) return;
  // Who still waits for the state takes nothing else. The TsDungeonSync that ended the wait above
  // gets through, as the flag is already down.
  if (m_WaitFightReconnect && !beginsState) return;
  if (type == ::FightExDataType_AttrSync) {
    // The breed mode goes first, the boss mode is the fallback. With neither, the attributes are
    // dropped.
    const Ptr<FightMode> breed = Cast<FightMode>(PvpDefine::PvpBreedLogic), boss = Cast<FightMode>(PvpDefine::PvpBossLogic);
    if (const Ptr<FightMode> mode = breed ? breed : boss)
      mode->RecvPlayerAttrSync(player.playerUid, ReadExData<::FightExDataAttrSync>(bytes));
  } else if (type == ::FightExDataType_Init) {
    const uint32_t state = ReadExData<::FightExDataTypeInit>(bytes).state();
    WarnLockstep("exData {0}", state);
    // A late flag would stay set and count for the next stage change, before that player has
    // loaded it.
    const bool isLate = state == hasChangedScene && !m_changeScene;  // the stage has begun anew meanwhile
    if (const Flag flag = FlagOf(state); flag != nullptr && !isLate) player.*flag = true;
  }
  // Both ends of the range belong to it. This comes on top of the branches above, not in place of
  // them.
  if (type >= ::FightExDataType_TsBegin && type <= ::FightExDataType_TsEnd) HandToScripts(player.index, type, bytes);
}

// False when it is a question to the other clients, about which scripts learn otherwise. Who waits for the state of the
// fight can't answer, but has to know who is there.
bool LockStepManager::ApplyGameState(PvpNetPlayerInfo& player, int32_t flag, const ActorPVP& actor, bool isOther) {
  // Kept in two places: TakeWhenAll reads the one of the player, the hero carries its own.
  player.netState = flag;
  actor.m_playerObj->netState = flag;
  const char* names[] = {"Normal", "Leave", "OffLine"};
  WarnLockstep("state.Flag = {0}", flag >= 0 && flag < 3 ? names[flag] : std::to_string(flag));
  if (m_WaitFightReconnect && flag == ::FightExDataGameStateFlag_Normal) {
    returned.insert(player.playerUid);
    LookForWitness();
  }
  // The client's own announcement has come back in a frame. The frame is noted, and the message
  // goes on its usual way.
  if (!isOther) {
    askedAt = m_driveFrame;
    isAskingHeard = true;
    return true;
  }
  // Happens on each client when it handles the frame that tells of the leaving, so the hero falls
  // in the same step for all.
  if (flag == ::FightExDataGameStateFlag_Leave) TakeLife(*actor.m_playerObj);
  if (flag != ::FightExDataGameStateFlag_Normal || m_WaitFightReconnect) return true;
  m_fightReconnectData = true;
  m_reconnectPlayerId = player.playerUid;  // first: scripts look who it is
  TellScripts("FightReconnectData", "1");
  return false;
}

void LockStepManager::TakeLife(PlayerObj& hero) {
  // The clamp is emptied first, so that it can't hold the HP above 0.
  hero.Attr->HPClamp = {};
  hero.Attr->SetHP(0);
}

void LockStepManager::UpdateLoadingLogic(Fp) {
  // The flags come out of the frames, so all clients get here in the same logic frame. Entering is
  // looked at before leaving: if both are complete, the change begins and ends within one call.
  if (TakeWhenAll(&PvpNetPlayerInfo::enterNextStage)) {
    WarnLockstep("---------------next----------stage---------------------{0}", m_logicFrame);
    EnterChangeScene();
    TellScripts("EnterNextStage");
  }
  if (TakeWhenAll(&PvpNetPlayerInfo::changeSceneOver)) {
    WarnLockstep("---------------change----------scene---------------------{0}", m_logicFrame);
    ExitChangeScene();
  }
  // The flags are taken back in every mode, but the fight is reset only outside the PVP mode.
  if (TakeWhenAll(&PvpNetPlayerInfo::hashError)) {
    WarnLockstep("--------------process------hashError---------------------{0}", m_logicFrame);
    if (!PvpDefine::IsPVPGameMode()) TellScripts("FightReset");
  }
}

// Reports once that this client has loaded: to the relay before the fight, to the others when the stage changes.
void LockStepManager::UpdateLoading() {
  const bool isFirst = m_lockStep && m_lockStep->m_state == LockStepState::LoginFinish;
  // Once the count is full nothing more is reported, until OnGameBegin or ExitChangeScene sets it
  // back to 0.
  if ((!isFirst && !m_changeEnter) || loadEndFrame >= updatesAfterPreload) return;
  // Each mode that has finished adds 1 per update. One mode fills the count of 3 at its third
  // update, two modes at the second (2, then 4).
  for (const Ptr<FightMode>& mode : FightMode::Running()) loadEndFrame += mode->m_preloadFinished;
  if (loadEndFrame < updatesAfterPreload) return;
  if (isFirst) m_lockStep->ReportLoaded();
  else if (BattleBase::Cur) BattleBase::Cur->SendOnlineExMessage(::FightExDataType_Init, hasChangedScene);
}

void LockStepManager::EnterChangeScene() {
  WarnLockstep("EnterChangeScene {0}", m_logicFrame);
  m_changeScene = true;
  // Nothing is drawn by the battle's function during the change, while the logic goes on with a
  // reduced step. ExitChangeScene brings both back.
  m_renderFunction = nullptr;
  m_logicFunction = {this, &LockStepManager::LogicFrameUpdateForChangeScene};
}

void LockStepManager::ChangeSceneBegin() {
  // From here on UpdateLoading may report to the others that the new scene is loaded.
  m_changeEnter = true;
  m_logicFunction = {this, &LockStepManager::LogicFrameUpdateForChangeEnter};
}

void LockStepManager::ExitChangeScene() {
  WarnLockstep("ExitChangeScene {0}", m_logicFrame);
  TellScripts("LoadingEnd");
  m_changeScene = m_changeEnter = false;
  loadEndFrame = 0;
  // Commands gathered while loading were meant for the old stage.
  if (const auto queue = PVP::InputManager::Instance()) queue->ClearCmdList();
  m_logicFunction = m_logicFunctionRecord;
  m_renderFunction = renderRecord;  // the scene may have stayed
  BeginInputAnew();
}

// Announcements made before a fresh start must not complete a later round.
void LockStepManager::ForgetAnnouncements() {
  for (const auto& member : PvpDefine::ls_info->playerList)
    member->enterNextStage = member->changeSceneOver = member->hashError = false;
  // The change ends when all have set changeSceneOver, and that has just been wiped, so it is
  // ended here.
  if (m_changeScene) ExitChangeScene();
}

void LockStepManager::LogicFrameUpdateForChangeScene(Fp dt) {
  // Frames are counted during the change as well, so that the numbering stays the same for all
  // clients.
  ++m_logicFrame;
  FSPDebuger::EnterTrackFrame(static_cast<int32_t>(m_logicFrame));
  // Before UpdateLoadingLogic, so that recorded flags take effect in their own step.
  if (m_isReplay) ApplyReplayedFrame();  // one of these tells that all have entered the stage
  const Ptr<BattleJsObject> script = BattleBase::Cur ? Ptr<BattleJsObject>(BattleBase::Cur->BattleJs) : nullptr;
  // Scripts get whole milliseconds: a dt of 0.05 becomes 50.
  if (script && script->JsBattleTickFrame) script->JsBattleTickFrame(static_cast<int32_t>(MathFp::round(dt * 1000)));
  UpdateLoadingLogic(dt);
}

void LockStepManager::SendSceneLoadEnd() {
  if (!m_lockStep) return;
  WarnLockstep("SendSceneLoadEnd");
  m_lockStep->SendInGameLoading(std::to_string(m_loadStageIndex), 100);
  // Stays set until OnSceneLoadEnd. If the connection is lost before that, OnGameBegin sends the
  // report again.
  m_sendSceneLoadEnd = true;
}

void LockStepManager::OnSceneLoadEnd() {
  TellScripts("SceneLoadEnd");
  m_sendSceneLoadEnd = false;
}

}  // namespace zarn
