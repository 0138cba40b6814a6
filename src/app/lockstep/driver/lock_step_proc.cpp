/*
 * Turns what the relay reports into callbacks and its frames into drives for the game. Frames that
 * come live and those fetched after a loss take the same path through OnRecvFrame and MakeDrive to
 * m_receiveDataCallback. m_state goes from the login over the beginning to the end of the match,
 * and decides whether a login or a beginning is the first one or a return. Events without a
 * callback are dropped, so the callbacks have to be set before Login.
 */
#include "app/lockstep/driver/lock_step_proc.h"

#include "LsApi.pb.h"
#include "config/messages.h"
#include "engine/core/log.h"
#include "lock_step.pb.h"
#include "math/support/pvp_define.h"

namespace zarn {

namespace fight = ::orvane::orvservice::fight;

namespace {

constexpr std::string_view procTag = "LockStep";

template <class... A> void ProcInfo(std::string_view format, const A&... values) {
  Log(LogLevel::Info, procTag, Format(format, values...));
}

template <class Callback, class... A> void Tell(const Callback& callback, A&&... arguments) {
  // Calling an empty std::function would throw.
  if (callback) callback(std::forward<A>(arguments)...);
}

}  // namespace

void LockStepProc::Exit() {
  ProcInfo("LockStep Exit");
  // Set before closing, so that events raised by the closing find the match over. A later login
  // then counts as a first one.
  m_state = LockStepState::GameEnd;
  CloseLockstep();
}

void LockStepProc::ReportLoaded() {
  // Remembered for OnLogin, which repeats the report after a loss.
  hasLoaded = true;
  SendLoading(100);
}

void LockStepProc::SendInstructions(const ::FightPlayerInstructions& instructions) {
  // MakeDrive reads these bytes back into the same message on the receiving side.
  const std::string bytes = ProtoExtension::ByteString(instructions);
  SendInput({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
}

void LockStepProc::OnError(fight::LsErr error) {
  Log(LogLevel::Error, procTag, Format("OnError, ret={0}", fight::LsErr_Name(error)));
  // E_OK is only logged, since the receiver of this callback ends the game.
  if (error != fight::E_OK) Tell(m_errorCallback, error);
}

void LockStepProc::OnHashError(const HashErrorNty& notice) {
  ProcInfo("OnHashError override, FieldId={0}, FrameSeq={1}", notice.field_id(), notice.frame_seq());
  Tell(m_newHashErrCallback, notice);
}

// After a loss the scene knows the room already. It may still be loading then.
void LockStepProc::OnLogin(const FieldInfo& room) {
  ProcInfo("OnLogin, roomID={0}, nowSvrFrame={1}", room.id(), room.now_frame_seq());
  // A first login, or one after the end: the seed is kept to recognise the match later, and the
  // callback gets a copy of the room.
  if (m_state == LockStepState::Uninitialized || m_state == LockStepState::GameEnd) {
    seed = room.random_seed();
    Tell(m_recvRoomDataCallback, std::make_shared<FieldInfo>(room));
    m_state = LockStepState::LoginFinish;
  } else if (room.random_seed() != seed) {  // the host was lost, too, and has opened the room anew
    Tell(m_ReconnectFailed);
  } else if (hasLoaded) {
    ProcInfo("send loading when reconnect");
    SendLoading(100);
  }
}

void LockStepProc::OnLoadingNty(const fight::LoadingNtf& notice) {
  if (notice.prog_list().empty()) return;
  ProcInfo("OnLoadingNty. fighter={0}, prog={1}", notice.prog_list(0).fighter_id(), notice.prog_list(0).progress());
}

void LockStepProc::OnFighterNty(const fight::FighterNtf& notice) {
  ProcInfo("OnFighterNty");
  Tell(m_FighterNetStateChangeCallback, notice.fighterid(), notice.onlinestatus());
}

void LockStepProc::OnBeginLockstep() {
  const uint32_t serverFrame = GetLsData().NowServerFrameSeq();
  ProcInfo("OnBeginLockstep, nowSeq={0}", serverFrame);
  // Who logs in afresh while the relay is at frame 300 is reconnecting. Who was in state Lockstep
  // and lost the line for a moment is not, but still gets the missed frames. Has to be worked out
  // before the state changes below.
  const bool reconnect = serverFrame != 0 && m_state != LockStepState::Lockstep;
  if (serverFrame != 0) {
    ProcInfo("OnBeginLockstep send SyncFrame={0}", serverFrame);
    // Only a real return with a type other than 0 jumps ahead. Otherwise the missed frames are
    // asked for and run.
    if (reconnect && m_reconnectType != 0) GetLsData().ForceForwardFrame(serverFrame);
    else SyncFrame(serverFrame);
  }
  Tell(m_beginCallback, reconnect, serverFrame);
  m_state = LockStepState::Lockstep;
}

std::shared_ptr<::FightFrameDrive> LockStepProc::MakeDrive(const fight::FrameInfo& frame,
                                                           const List<Ref<PvpNetPlayerInfo>>& members) {
  auto drive = std::make_shared<::FightFrameDrive>();
  drive->set_room_state(::FightRoomState_Fight);
  drive->set_cur_frame(frame.frame_seq());
  for (const fight::Input& input : frame.inputs()) {
    ::FightPlayerFrameInstructions& entry = *drive->add_player_frame_ins();
    // Empty with number 7 gives a blank entry with uid 0, which the game ignores. Empty with
    // number 0 gives a uid without instructions, which means that the player is gone.
    const bool saysNothing =
        input.input().empty() && input.input_seq() != 0;  // without a number the relay tells who is gone
    if (saysNothing || input.fighter_idx() >= members.size()) continue;
    entry.set_fight_uid(members[input.fighter_idx()]->playerUid);
    // Clears the uid, too: otherwise bytes that can't be read would be put down to this player.
    if (!input.input().empty() && !ParseMessage(*entry.mutable_ins(), input.input())) entry.Clear();
  }
  return drive;
}

void LockStepProc::OnRecvFrame(const fight::FrameInfo& frame) {
  // Asked here and not through Tell, so that no drive is built when nobody takes it.
  if (m_receiveDataCallback) m_receiveDataCallback(MakeDrive(frame, PvpDefine::ls_info->playerList));
}

void LockStepProc::OnSyncFrame(const fight::SyncFrameRsp& answer) {
  ProcInfo("OnSyncFrame: begin={0}, end={1}", answer.frame_start(), answer.frame_end());
  // Handed on in the order of the answer, as if they had just arrived.
  for (const fight::FrameInfo& frame : answer.framelist()) OnRecvFrame(frame);
}

void LockStepProc::OnOtherLogin() {
  ProcInfo("OnOtherLogin");
  m_state = LockStepState::GameEnd;
  Tell(m_OtherLogin);
}

void LockStepProc::OnGameEnd(const fight::FieldClose& notice) {
  Log(LogLevel::Warning, procTag, "Server OnGameEnd");
  m_state = LockStepState::GameEnd;
  if (notice.reason() == fight::E_HashError) Tell(m_hashErrCallback, notice.hasherrdata());
  else Tell(m_endCallback, notice.reason());
}

void LockStepProc::OnConnected(bool reconnect) {
  ProcInfo("OnConnected lockstep Server, reconnect={0}", reconnect);
  // The first connection is not reported, only the return after a loss.
  if (reconnect) Tell(m_netStateCallback, 0);
}

void LockStepProc::OnReconnectDeadLine() {
  ProcInfo("OnReconnectDeadLine");
  // Ends the same way as a login that finds another seed: there is no match to go back to.
  Tell(m_ReconnectFailed);
}

void LockStepProc::OnInGameLoadingFinish() {
  ProcInfo("OnInGameLoadingFinish");
  Tell(m_SceneLoadCallback);
}

void LockStepProc::OnDisconnected() {
  ProcInfo("OnDisconnected lockstep Server");
  Tell(m_netStateCallback, 1);
}

}  // namespace zarn
