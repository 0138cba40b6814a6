// Connections that are lost and come back: this player's own, and those of the others.
#include "LsApi.pb.h"
#include "app/audio/sonavox_audio_manager.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_obj.h"
#include "app/lockstep/driver/actor_manager.h"
#include "app/lockstep/driver/fight_mode.h"
#include "app/lockstep/driver/lock_step_manager.h"
#include "app/lockstep/driver/lockstep_log.h"
#include "config/messages.h"
#include "engine/core/number.h"
#include "lock_step.pb.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

namespace fight = ::orvane::orvservice::fight;

// The arena runs all frames that were missed. The team modes jump to the current one and get the state from the others.
void LockStepManager::BeginReconnect(uint32_t curFrame) {
  if (m_lockStep->m_reconnectType == 0) {
    if (const auto audio = Moxa::Sonavox::SonavoxAudioManager::Instance()) audio->ScriptMute = true;
    return;
  }
  m_WaitFightReconnect = true;
  isStateComing = false;
  returned = {PvpDefine::playerID()};
  m_hashErrorState = 1;
  m_driveFrame = reenteredAt = std::max(1u, curFrame);
  m_logicFrame = m_driveFrame - 1;
  AskForState();
}

void LockStepManager::AskForState() {
  const auto queue = PVP::InputManager::Instance();
  if (queue) queue->AddExDataCmd(::FightExDataType_TsGameState, {});  // `Normal` is written as nothing
  askedAt = m_driveFrame;
  isAskingHeard = false;
}

// Whoever was to answer may have been lost, too. Each question is for another one. A slow device runs many frames before its
// own question is even in one, so it has more patience until then.
void LockStepManager::AskAgain() {
  constexpr uint32_t forAnswer = 95, forQuestion = 3 * forAnswer;  // frames
  if (m_WaitFightReconnect && m_driveFrame - askedAt >= (isAskingHeard ? forAnswer : forQuestion)) AskForState();
}

void LockStepManager::ReconnectSucceed() {
  WarnLockstep("Reconnect Succeed");
  m_reconnect = false;
  BeginInputAnew();
}

void LockStepManager::OnReconnectFailed() {
  WarnLockstep("----------------OnReconnectFailed--------------------");
  m_reconnectFailed = true;
  OnReconnectFailedImpl();
}

void LockStepManager::OnReconnectFailedImpl() {
  m_reconnectFailed = false;
  WarnLockstep("----------------OnReconnectFailedImpl--------------------");
  FSPDebuger::EndTrack();
  m_isGameOver = true;
  TellScripts("OnReconnectFailed");
}

// What it changes in the battle, the frames tell. Other relays than ours only give notice, between the same two frames to
// all who are connected. So it counts from the next frame on that the relay sends; this device may have many to run before
// that.
void LockStepManager::OnFighterStatusChange(const std::string& playerId, fight::OnlineStatus status) {
  const std::string name = EnumText("orvane.orvservice.fight.OnlineStatus", status);
  WarnLockstep("{0} ----------------------  {1} {2}", playerId, name, m_logicFrame);
  const uint64_t uid = ParseNumber<uint64_t>(playerId).value_or(0);
  for (const Ref<PvpNetPlayerInfo>& member : PvpDefine::ls_info->playerList) {
    if (member->playerUid == uid) member->isSilent = status != fight::EOS_Online;
  }
  TellScripts("NetPlayerStatusChanged", name);
  if (status != fight::EOS_Offline || !m_lockStep) return;
  noticed.emplace_back(m_lockStep->GetLsData().ComingFrame(), uid);
}

void LockStepManager::BelieveNotices() {
  while (!noticed.empty() && noticed.front().first <= m_driveFrame) {
    const uint64_t uid = noticed.front().second;
    noticed.pop_front();
    OnFighterGone(uid);
  }
}

// Frames tell it once more whenever somebody comes back, who may not have seen it.
void LockStepManager::OnFighterGone(uint64_t uid) {
  const auto actors = PVP::ActorManager::Instance();
  const Ptr<ActorPVP> actor = actors ? actors->GetActorByPlayerID(uid) : nullptr;
  const bool isTeam = PvpDefine::IsOnlineBossMode() || PvpDefine::IsOnlineBreedMode();
  const bool isSelf = actor && BattleBase::Cur && BattleBase::Cur->PlayerSelf == actor->m_playerObj;
  if (!isTeam || !actor || isSelf || actor->m_playerObj->netState != 0) return;

  m_fightReconnectData = false;
  TellScripts("FightReconnectData", "0");
  const auto& members = PvpDefine::ls_info->playerList;
  const auto member = std::ranges::find(members, uid, [](const auto& one) { return one->playerUid; });
  if (member != members.end()) {
    (*member)->netState = ::FightExDataGameStateFlag_OffLine;
    TellScripts("PlayerOffLine", std::to_string((*member)->index));
  }
  actor->m_playerObj->netState = ::FightExDataGameStateFlag_OffLine;
  TakeLife(*actor->m_playerObj);
  if (!m_reconnect || m_driveFrame == reenteredAt) return;
  LookForWitness();
}

// All may have been lost. Who has come back after this player knows no more.
void LockStepManager::LookForWitness() {
  const auto knowsMore = [&](const auto& one) { return one->netState == 0 && !returned.contains(one->playerUid); };
  if (std::ranges::any_of(PvpDefine::ls_info->playerList, knowsMore)) return;
  TellScripts("FightIsOver");
  for (const Ptr<Object>& logic : {PvpDefine::PvpBreedLogic, PvpDefine::PvpBossLogic}) {
    if (const Ptr<FightMode> mode = Cast<FightMode>(logic)) mode->RequestQuitFight(0);
  }
}

// The relay keeps the places of those who leave for a while, and says nothing until then.
void LockStepManager::LearnWhoLeft(int32_t places) {
  const auto actors = PVP::ActorManager::Instance();
  if (!m_reconnect || !actors) return;  // the frames have told it
  for (const Ref<PvpNetPlayerInfo>& member : PvpDefine::ls_info->playerList) {
    const bool hasLeft = member->index < 32 && (static_cast<uint32_t>(places) >> member->index & 1) != 0;
    const Ptr<ActorPVP> actor = actors->GetActorByPlayerID(member->playerUid);
    if (!hasLeft || !actor || member->netState != 0 || returned.contains(member->playerUid)) continue;
    member->netState = actor->m_playerObj->netState = ::FightExDataGameStateFlag_Leave;
  }
}

void LockStepManager::OnFighterReconnect() {
  const auto actors = PVP::ActorManager::Instance();
  const auto& members = PvpDefine::ls_info->playerList;
  const uint64_t uid = std::exchange(m_reconnectPlayerId, 0);
  const auto member = std::ranges::find(members, uid, [](const auto& one) { return one->playerUid; });
  if (uid != 0 && actors && actors->GetActorByPlayerID(uid) && member != members.end()) {
    TellScripts("PlayerOnLine", std::to_string((*member)->index));
  }
}

}  // namespace zarn
