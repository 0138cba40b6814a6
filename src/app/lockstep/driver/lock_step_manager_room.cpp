// The way into a room and the battle's beginning, the commands of all players, and the end.
#include "LsApi.pb.h"
#include "app/battle/core/battle_base.h"
#include "app/input/game_input_manager.h"
#include "app/lockstep/driver/actor_manager.h"
#include "app/lockstep/driver/lock_step_manager.h"
#include "app/lockstep/driver/lockstep_log.h"
#include "engine/core/random.h"
#include "engine/graph/graph.h"
#include "framework/time/clocks.h"
#include "lock_step.pb.h"
#include "math/support/pvp_define.h"
#include "net/rest/http_handles.h"

namespace zarn {

namespace fight = ::orvane::orvservice::fight;
using LockstepModule::Define::LsConnType;
using LockstepModule::Define::LsLoginParam;

namespace {

// The wanted transport, or the first that there is an address for
LsConnType ChooseTransport(const LsLoginParam& login) {
  const std::string& wanted = PvpDefine::NetProtocol;
  // Any other setting than "Tcp" or "Kcp" counts as Rdp.
  const LsConnType first = wanted == "Tcp" ? LsConnType::Tcp : wanted == "Kcp" ? LsConnType::Kcp : LsConnType::Rdp;
  // The wanted type comes first and again in its usual place, which does no harm. With "Kcp"
  // wanted and only a Tcp address given, Kcp, Rdp and Kcp are passed over and Tcp is returned.
  for (const LsConnType type : {first, LsConnType::Rdp, LsConnType::Kcp, LsConnType::Tcp}) {
    if (!login.Address(type).empty()) return type;
  }
  // Without any address the wanted type goes back all the same, so ConnType has a value.
  return first;
}

bool IsState(const ::FightInstruction& one) {
  return one.cmd() == static_cast<int32_t>(CustomPVPCmd::ExLogicData) && LockStepManager::TellsState(one.extype());
}

}  // namespace

void LockStepManager::LoginRoom(RoomCallback callback, const std::string& userData) {
  Reset();
  m_running = true;
  const PvpRoomInfo& room = *PvpDefine::ls_info;
  // Without a room id no LockStepProc is made here, and the callback gets its null before
  // LoginRoom returns.
  if (room.roomID.empty()) return callback(nullptr);
  LsLoginParam login;
  login.RoomId = room.roomID;
  login.RoomToken = room.roomToken;
  login.FighterId = PvpRoomInfo::GetPlayerID();
  login.ReconnectTimeMs = 2000;
  login.ReconnectMaxTimeMs = 15'000;
  login.TcpAddr = room.tcpAddr;
  login.KcpAddr = room.kcpAddr;
  login.RdpAddr = room.rdpAddr;
  // ChooseTransport looks into the addresses, so all three have to be filled in before this line.
  login.ConnType = ChooseTransport(login);
  login.Reconnect = room.reconnect;
  login.RelayIsPeer = room.seat != 0;
  login.UserData = userData;
  login.CheckFrameDelayCount = CheckFrameDelayCount;
  login.NetDelayValueMs = NetDelayValueMs;
  InfoLockstep("begin LoginRoom! roomID={0}, fighterID={1}, kcpAddr={2}, rdpAddr={3}", login.RoomId, login.FighterId,
               login.KcpAddr, login.RdpAddr);
  m_lockStep = MakeRef<LockStepProc>();
  // In these modes a late client jumps over the missed frames (OnBeginLockstep) and may send input
  // although m_reconnect is set (SendInputCommand).
  if (PvpDefine::IsOnlineBossMode() || PvpDefine::IsOnlineBreedMode()) m_lockStep->m_reconnectType = 1;
  // Has to come before Login: the proc drops an event whose callback is still empty.
  BindEvents(callback);
  m_lockStep->Login(login);
}

// The lambdas keep a plain this, so the manager must live as long as the proc can still call them.
void LockStepManager::BindEvents(const RoomCallback& callback) {
  LockStepProc& proc = *m_lockStep;
  proc.m_recvRoomDataCallback = callback;
  proc.m_receiveDataCallback = [this](std::shared_ptr<::FightFrameDrive> drive) { ReceiveDataCallback(std::move(drive)); };
  proc.m_errorCallback = [this](int32_t error) { OnGameEndImpl(error); };
  proc.m_beginCallback = [this](bool reconnect, uint32_t frame) { OnGameBegin(reconnect, frame); };
  // The reason is dropped, so a close that comes this way is a normal end. A close for a hash
  // error goes to m_hashErrCallback instead.
  proc.m_endCallback = [this](int32_t) { OnGameEndImpl(0); };
  proc.m_hashErrCallback = [this](const HashErrorNty& error) { OnHashErr(error); };
  proc.m_newHashErrCallback = [this](const HashErrorNty& error) { OnNewHashErr(error); };
  proc.m_netStateCallback = [this](int32_t result) { OnNetState(result); };
  proc.m_FighterNetStateChangeCallback = [this](const std::string& id, fight::OnlineStatus status) {
    OnFighterStatusChange(id, status);
  };
  proc.m_ReconnectFailed = [this] { OnReconnectFailed(); };
  proc.m_OtherLogin = [this] {
    // Set without OnGameEndImpl: m_endFlag stays as it is, and a later end is ignored because the
    // game counts as over.
    m_isGameOver = true;
    TellScripts("OnOtherLogin");
  };
  proc.m_SceneLoadCallback = [this] { OnSceneLoadEnd(); };
}

// Returns the uid of this client's player, 0 for a replay. The functions are kept twice, because a
// stage change replaces the first pair and ExitChangeScene restores it from the second.
uint64_t LockStepManager::Init(List<Ref<PvpNetPlayerInfo>>& playerList, RenderUpdate renderFunc, LogicUpdate logicFunc) {
  m_renderFunction = renderRecord = renderFunc;
  m_logicFunction = m_logicFunctionRecord = logicFunc;
  // The wish for a replay is used up here. OnGameEndImpl sets it again when a replay ends.
  m_isReplay = std::exchange(PvpDefine::IsReplay, false);
  uint32_t seed;
  if (m_isReplay && !m_changeScene) {
    seed = static_cast<uint32_t>(m_replay->field_info().random_seed());
    m_selfUid = 0;
    m_replay_player_list = playerList;
    replayedUpTo = 0;
    WarnLockstep("m_replay_frame_list.Count = {0}, FrameEnd={1}", m_replay->frame_list_size(), m_replay->frame_end());
  } else {
    seed = PvpDefine::ls_info->randomSeed;
    m_selfUid = PvpDefine::playerID();
    // In a room all clients need the same seed, so a 0 is only logged and kept. Alone, nobody has
    // to agree, and a number from 1 to 9999 is drawn.
    if (seed == 0 && m_lockStep) WarnLockstep("run here?");
    else if (seed == 0) seed = std::uniform_int_distribution<uint32_t>(1, 9999)(engineRandom);
    // A reference: the assignment below writes the lone player back into ls_info, where
    // ReceiveInputCommand looks for the sender.
    List<Ref<PvpNetPlayerInfo>>& members = PvpDefine::ls_info->playerList;
    if (members.empty()) {
      const auto self = MakeRef<PvpNetPlayerInfo>();
      self->playerUid = m_selfUid;
      self->teamId = 1;
      playerList.push_back(self);
      members = playerList;
    } else {
      playerList.insert(playerList.end(), members.begin(), members.end());
    }
  }
  // Both generators start from the same number, so clients with equal seeds draw equal values as
  // long as they draw in the same order.
  m_random.InitState(seed);
  Treelet::Seed(static_cast<int32_t>(seed));
  WarnLockstep("seed = {0}", seed);
  return m_selfUid;
}

// ---- Commands

void LockStepManager::SendInputCommand(const List<InputCommandData>& list) {
  // With type 0 the returning client still runs through the missed frames, and its input is held
  // back.
  if (m_reconnect && m_lockStep && m_lockStep->m_reconnectType == 0) return;
  // A replay ignores the given input and applies its recorded frame in its place.
  if (m_isReplay) return ApplyReplayedFrame();
  // Nothing is sent before the first logic frame. An empty list goes out only when m_sendLogMsg
  // asks for it, and then once.
  if (m_logicFrame == 0 || (list.empty() && !m_sendLogMsg)) return;
  m_sendLogMsg = false;
  // Without a relay the input goes straight to where the frames' commands arrive, under the
  // player's own uid.
  if (!m_lockStep) return ReceiveInputCommand(m_selfUid, list);
  ::FightPlayerInstructions& instructions = *m_sendFrame->mutable_ins();
  // The message is used again for each sending. Without this the earlier commands would go out
  // once more.
  instructions.Clear();
  for (const InputCommandData& command : list) {
    if (command.command == 0) continue;
    ::FightInstruction& instruction = *instructions.add_ins();
    instruction.set_cmd(command.command);
    instruction.set_dirx(command.dirX);
    instruction.set_diry(command.dirY);
    instruction.set_press(command.press);
    instruction.set_extype(command.exType);
    instruction.set_exdata(command.exData.data(), command.exData.size());
  }
  // Measured at the first sending after the flag was raised, not at every one: the milliseconds
  // since m_lastInputTimeMs.
  if (std::exchange(m_shouldUpdateLastInputTime, false)) {
    m_lastInputSendDelay = static_cast<uint64_t>(Moxa::GameTime::utcMs()) - m_lastInputTimeMs;
  }
  m_lockStep->SendInstructions(instructions);
}

// What was pressed or let go a moment ago, the hero hasn't heard. Whoever still holds a direction says so again.
void LockStepManager::BeginInputAnew() {
  if (const auto queue = PVP::InputManager::Instance()) queue->LetGo();
  if (const auto devices = GameInputManager::Instance()) devices->ResetActorInput();
}

// Goes through the frame twice: first it counts the state commands of all players, then it hands
// over the commands and leaves out all state commands but the last.
void LockStepManager::ProcessFrameDrive(const ::FightFrameDrive& drive) {
  const auto actors = PVP::ActorManager::Instance();
  const auto senderOf = [&](const ::FightPlayerFrameInstructions& entry) {
    return actors ? actors->GetPlayerInfo(entry.fight_uid()) : nullptr;
  };
  std::ptrdiff_t statesLeft = 0;
  for (const ::FightPlayerFrameInstructions& entry : drive.player_frame_ins()) {
    // Only known senders count, as the second pass skips the others. Otherwise the count would
    // never get down to 0 and the last state would be dropped, too.
    if (senderOf(entry)) statesLeft += std::ranges::count_if(entry.ins().ins(), &IsState);
  }
  for (const ::FightPlayerFrameInstructions& entry : drive.player_frame_ins()) {
    // MakeDrive gives a uid without instructions for who is gone. Uid 0 marks an entry it left
    // blank, which says nothing about anybody.
    if (!entry.has_ins() && entry.fight_uid() != 0) OnFighterGone(entry.fight_uid());
    if (entry.ins().ins().empty()) continue;
    const Ref<PvpPlayerInfo> player(senderOf(entry));
    if (!player) continue;
    player->inputList.clear();
    for (const ::FightInstruction& one : entry.ins().ins()) {
      // With three states in the frame the count falls to 2 and 1, which are skipped, and to 0,
      // which is kept.
      if (IsState(one) && --statesLeft > 0) continue;  // the stage begins anew with each, and only the last one counts
      player->inputList.push_back(
          {one.cmd(), one.dirx(), one.diry(), one.press(), one.extype(), {one.exdata().begin(), one.exdata().end()}});
    }
    ReceiveInputCommand(entry.fight_uid(), player->inputList);
  }
}

void LockStepManager::ReceiveInputCommand(uint64_t uid, const List<InputCommandData>& received) {
  const List<InputCommandData> list = received;  // a script may queue more meanwhile
  const auto& members = PvpDefine::ls_info->playerList;
  const auto member = std::ranges::find(members, uid, [](const auto& one) { return one->playerUid; });
  if (member != members.end()) {
    const Ref<PvpNetPlayerInfo> sender = *member;
    // Ex-data goes first for the whole list: it can end m_WaitFightReconnect, and then the
    // commands of this same frame reach the actor.
    for (const InputCommandData& command : list) {
      if (command.command == static_cast<int32_t>(CustomPVPCmd::ExLogicData))
        ParseFightExData(*sender, command.exType, command.exData);
    }
  }
  const auto actors = PVP::ActorManager::Instance();
  const Ptr<ActorPVP> actor = actors ? actors->GetActorByPlayerID(uid) : nullptr;
  for (const InputCommandData& command : list) {
    // Stands before the end command, so a uid without an actor can't end the game.
    if (!actor) return;
    if (command.command == 0) continue;
    // What follows the end command in the list is dropped.
    if (command.command == PvpDefine::EndCommandID && !m_isGameOver) return OnGameEndImpl(0);
    if (!m_changeScene && !m_WaitFightReconnect) actor->AddCommand(command);  // the end counts for those, too, who wait
  }
}

// ---- Beginning and end, as the relay tells them

void LockStepManager::OnGameBegin(bool reconnect, uint32_t curFrame) {
  WarnLockstep("OnGameBegin {0}", curFrame);
  m_reconnect |= reconnect;  // who is lost once more on the way back is still behind
  m_gameBegin = true;
  // Lets UpdateLoading count from the start again.
  loadEndFrame = 0;
  leastLeftAt = 0;
  if (reconnect) {
    TellScripts("ReconnectOk");
    WarnLockstep("Game Reconnect B......");
    return BeginReconnect(curFrame);
  }
  WarnLockstep("Game Reconnect A......");
  // After a short loss in the middle of the fight the proc reports no reconnect, so this looks at
  // m_reconnect, which remembers an unfinished way back.
  if (!m_reconnect) TellScripts("LoadingEnd");
  // Still set when the relay hasn't answered the last report. It may have been lost with the
  // connection, so it is sent again.
  if (m_sendSceneLoadEnd) SendSceneLoadEnd();
}

void LockStepManager::OnGameEndImpl(int32_t type) {
  WarnLockstep("CMD GameOver, m_isGameOver:{0}", m_isGameOver);
  // Only the first end counts. Later ones can't change m_endFlag any more.
  if (std::exchange(m_isGameOver, true)) return;
  if (m_isReplay) {
    PvpDefine::IsReplay = true;
    m_endFlag = EndFlag::Normal;
  } else if (type == fight::E_CanNotReconnect || type == fight::E_FieldNotExist) {  // the host may be back, with other rooms
    m_endFlag = EndFlag::None;
    OnReconnectFailed();
  } else {
    m_endFlag = type == 0 ? EndFlag::Normal : EndFlag::Error;
  }
}

void LockStepManager::OnNetState(int32_t result) {
  WarnLockstep("OnNetState {0}", result);
  // Coming back (0) doesn't raise it again. That is left to OnGameBegin.
  if (result == 1) m_gameBegin = false;
  TellScripts("NetStateChange", std::to_string(result));
}

void LockStepManager::SendQuitLockstep() {
  // Without a relay there is nobody to tell, and no delay data is uploaded either.
  if (!m_lockStep) return;
  m_lockStep->SendQuitLockstep();
  UploadDelayData();
}

Ref<Moxa::Network::Rest::RestRequest> LockStepManager::PvpRequest(const std::string& resourceName) {
  return Moxa::Network::DelegatedBehaviourHttpEx::Request(*this, "pvp", resourceName);
}

}  // namespace zarn
