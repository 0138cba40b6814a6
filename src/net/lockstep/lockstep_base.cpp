/*
 * Keeps one player in step with a frame relay: it logs in over one of several transports, sends
 * inputs, stores the frames that come back and hands them to the virtual hooks in order. Handlers
 * registered in the constructor react to messages and move `LsState`, which decides whether inputs
 * go out and frames are handed out. Frames in `_lsData` and unconfirmed inputs in `_inputDic`
 * outlast a lost connection. `Update` must be called again and again, since it drives the
 * connection, the frames, the questions for lost ones and the reconnects.
 */
#include "net/lockstep/lockstep_base.h"

#include "LsApi.pb.h"
#include "net/lockstep/connection_control.h"
#include "net/transport/log_helper.h"
#include "net/transport/transport_clock.h"

namespace zarn::LockstepModule {

using Define::LockStepState;
using Define::LsConnType;
using Define::LsLoginParam;
using Internal::ConnectionControl;
using NetModule::ConnectionError;
using NetModule::NowMillis;
using NetModule::Log::LogHelper;
namespace fight = ::orvane::orvservice::fight;

namespace {

// Answers must stay below the largest pack, also when everybody was busy.
constexpr uint32_t framesPerAnswer = 1000;
// In milliseconds: a gap has to last this long before `AskForLostFrame` asks for the frame.
constexpr int64_t patienceForFrame = 1000;

// Puts each digit in front of the last, so 6 becomes "110". The loop tests at its end, which gives
// "0" for zero. Expects no negative value.
std::string InBinary(int32_t value) {
  std::string text;
  do text.insert(text.begin(), static_cast<char>('0' + value % 2));
  while ((value /= 2) > 0);
  return text;
}

}  // namespace

template <class... A> void LockstepBase::InputLog(std::string_view format, const A&... values) const {
  if (OpenInputLog) LogHelper::InfoF(format, values...);
}

LockstepBase::LockstepBase() : _connCtrl(MakeOwn<ConnectionControl>()) {
  _connCtrl->OnConnected = [this] { OnServerConnected(); };
  _connCtrl->OnFailed = [this](ConnectionError error) { OnServerClosed(error); };
  RegisterMessage();
}

LockstepBase::~LockstepBase() = default;

// Where a message changes the state, that happens before the hook runs, so an override already
// sees the new one.
void LockstepBase::RegisterMessage() {
  ConnectionControl& control = *_connCtrl;
  control.RegisterOneMessage<fight::ReqError>(fight::MSG_OnError, [this](const auto& message) { OnError(message.err()); });
  control.RegisterOneMessage<fight::LoginRsp>(fight::MSG_Login, [this](const auto& message) { RecvLockstepLogin(message); });
  control.RegisterOneMessage<fight::LoadingNtf>(fight::MSG_Loading, [this](const auto& message) {
    LsState = LockStepState::kLsLoading;
    OnLoadingNty(message);
  });
  control.RegisterOneMessage<fight::StartNtf>(fight::MSG_StartNty, [this](const auto& message) { RecvStartNty(message); });
  control.RegisterOneMessage<fight::BroadcastFrame>(fight::MSG_BroadcastFrame,
                                                    [this](const auto& message) { RecvBroadcastFrame(message); });
  control.RegisterOneMessage<fight::SyncFrameRsp>(fight::MSG_SyncFrame,
                                                  [this](const auto& message) { RecvSyncFrame(message); });
  control.RegisterOneMessage<fight::FighterNtf>(fight::MSG_FighterNty,
                                                [this](const auto& message) { OnFighterNty(message); });
  control.RegisterOneMessage<fight::FieldClose>(fight::MSG_FieldClose, [this](const auto& message) {
    LsState = LockStepState::kLsGameEnd;
    OnGameEnd(message);
  });
  control.RegisterOneMessage(fight::MSG_OtherLogin, [this](std::span<const uint8_t>) {
    LsState = LockStepState::kLsGameEnd;  // else both would take the place from each other for ever
    OnOtherLogin();
  });
  control.RegisterOneMessage<fight::HashErrorNty>(fight::MSG_HashError,
                                                  [this](const auto& message) { OnHashError(message); });
  control.RegisterOneMessage(fight::MSG_InGameLoadingFinish, [this](std::span<const uint8_t>) { OnInGameLoadingFinish(); });
  LogHelper::DebugF("RegisterMessage handler finish!");
}

bool LockstepBase::LoginRoom(const LsLoginParam& param) {
  if (!param.ArgsCheck()) {
    LogHelper::ErrorF("LoginRoom err. ConnType={0}, TcpAddr={1}, KcpAddr={2}, RdpAddr={3}", param.ConnType, param.TcpAddr,
                      param.KcpAddr, param.RdpAddr);
    return false;
  }
  if (LsState == LockStepState::kLsLockstep || LsState == LockStepState::kLsGameEnd) {
    LogHelper::WarnF("LoginRoom:{0}, err room LsState={1}", param.RoomId, LsState);
    return false;
  }
  // A local copy, since `param` can be `_lsData.LoginParam` itself, and a failure reported from
  // within the connect call would change that through `TryOtherTransport`.
  const LsLoginParam login = _lsData.LoginParam = param;
  // The bits add up over failed tries: Kcp (2) and then Tcp (4) give 6. `OnServerConnected` clears
  // them, so a later loss can try each transport again.
  _lsData.connectTryFlag |= static_cast<int32_t>(login.ConnType);
  LogHelper::InfoF("LoginRoom, connectTryFlag:{0}", InBinary(_lsData.connectTryFlag));
  // Set before connecting, so that a result reported from within the call isn't overwritten.
  LsState = LockStepState::kLsLogining;
  _connCtrl->ConnectServer(login.TcpAddr, login.KcpAddr, login.RdpAddr, login.ConnType, login.HeartTickTimeMs,
                           login.HeartTimeoutMs, login.CheckFrameDelayCount, login.NetDelayValueMs);
  return true;
}

void LockstepBase::OnServerConnected() {
  _lsData.connectTryFlag = 0;
  // Reads the planned try and cancels it in one step; nonzero means that an earlier connection was
  // lost or failed.
  const bool isReconnect = std::exchange(reconnectAt, 0) != 0;
  LsState = LockStepState::kLsConnectSuccess;
  const LsLoginParam& login = _lsData.LoginParam;
  fight::LoginReq request;
  request.set_field_id(login.RoomId);
  request.set_fighter_id(login.FighterId);
  request.set_token(login.RoomToken);
  request.set_reconnect(login.Reconnect);
  request.set_user_data(login.UserData);
  _connCtrl->SendMessage(fight::MSG_Login, request);
  OnConnected(isReconnect);
}

void LockstepBase::RecvLockstepLogin(const fight::LoginRsp& answer) {
  LsState = LockStepState::kLsLoginFinish;
  // Cleared by the login answer and not by the mere connection: if that breaks again before the
  // answer, the old deadline goes on.
  _reconnDeadLine = 0;
  _lsData.LoginParam.Reconnect = false;
  const fight::FieldInfo& room = answer.field_info();
  // Runs from the back, so the lowest index wins if an id is there twice. Without a match the
  // index keeps its former value.
  for (int32_t i = room.fighter_infos_size(); i-- > 0;) {
    if (room.fighter_infos(i).id() == _lsData.LoginParam.FighterId) _selfIdxInFieldPlayerData = i;
  }
  if (_selfIdxInFieldPlayerData < 0) LogHelper::ErrorF("RecvLockstepLogin, set _selfIdxInFieldPlayerData failed!");
  if (room.frame_interval_ms() > 0 && room.max_lifetime_secs() > 0) {
    // With 66 ms per frame and 600 seconds this gives 600 * 1000 / 66 = 9090. The product is taken
    // in 64 bits, as it may exceed 32, and the result is capped because `SyncFrame` casts frame
    // numbers to `int32_t`.
    const int64_t frames = int64_t{room.max_lifetime_secs()} * 1000 / room.frame_interval_ms();
    _lsData.maxFrameSeq = static_cast<uint32_t>(std::min<int64_t>(frames, std::numeric_limits<int32_t>::max()));
  }
  OnLogin(room);
}

// Every number is looked up anew: a connection that breaks while sending changes the inputs and the state.
void LockstepBase::RecvStartNty(const fight::StartNtf& notice) {
  LsState = LockStepState::kLsLockstep;
  _lsData.SetMaxServerFrame(notice.nowserverframe());
  // Whoever has sent nothing yet goes on from the server's number: after 41 the next input becomes
  // 42. A count of its own is kept, since it may be ahead of the server's.
  if (_nowInputSeq == 0) _nowInputSeq = notice.input_seq();
  std::string sent;
  for (auto next = _inputDic.upper_bound(notice.input_seq()); next != _inputDic.end();) {
    const uint32_t number = next->first;
    // Holds its own share of the message, so that it outlives the send even if a hook empties
    // `_inputDic` meanwhile.
    const auto input = next->second;
    _connCtrl->SendMessage(fight::MSG_Input, *input);
    // What hasn't been sent stays in `_inputDic` for the next start notice.
    if (LsState != LockStepState::kLsLockstep) return;
    sent += std::to_string(number) + ", ";
    next = _inputDic.upper_bound(number);
  }
  InputLog("start nty, resend input: {0}", sent);
  missingSince = 0;
  // A question from before this notice is given up; a leftover `askedTo` would keep
  // `AskForLostFrame` waiting for its answer.
  askedTo = -1;
  OnBeginLockstep();
}

void LockstepBase::SendLoading(int32_t progress) {
  fight::LoadingReq request;
  request.set_progress(progress);
  _connCtrl->SendMessage(fight::MSG_Loading, request);
}

void LockstepBase::SendInGameLoading(const std::string& step, int32_t progress) {
  fight::InGameLoadingReq request;
  request.set_step(step);
  request.set_progress(progress);
  _connCtrl->SendMessage(fight::MSG_InGameLoading, request);
}

// Stores the input before sending it, and `DelInputCache` removes it once a frame shows it.
// Outside lockstep it is only stored; `RecvStartNty` sends it later if its number is above the
// server's. Counting up first keeps the number 0 free, which `DelInputCache` treats differently.
void LockstepBase::SendInput(std::span<const uint8_t> input) {
  const auto request = std::make_shared<fight::InputReq>();
  request->set_input_info(input.data(), input.size());
  request->set_input_seq(++_nowInputSeq);
  _inputDic.emplace(_nowInputSeq, request);
  if (LsState == LockStepState::kLsLockstep) _connCtrl->SendMessage(fight::MSG_Input, *request);
  InputLog("send input seq:{0}", request->input_seq());
}

void LockstepBase::SendHashCheck(uint32_t frame, std::span<const uint8_t> hash) {
  fight::HashCheckReq request;
  request.set_frame_seq(frame);
  request.set_check_byte(hash.data(), hash.size());
  _connCtrl->SendMessage(fight::MSG_HashCheck, request);
}

// The relay hangs up then, which is no loss to come back from.
void LockstepBase::SendQuitLockstep() {
  _connCtrl->SendMessage(fight::MSG_Quit, fight::QuitLockstepReq());
  LsState = LockStepState::kLsGameEnd;
}

// Only stores the frames; `Update` hands them out, so its `maxFrame` spreads a burst over several
// calls. A frame that comes twice isn't stored again, but its inputs are still looked at.
void LockstepBase::RecvBroadcastFrame(const fight::BroadcastFrame& notice) {
  for (const fight::FrameInfo& frame : notice.framelist()) {
    _lsData.CheckAddFrame(std::make_shared<fight::FrameInfo>(frame));
    DelInputCache(frame, "recv frame");
  }
}

void LockstepBase::DelInputCache(const fight::FrameInfo& frame, const char* operation) {
  for (const fight::Input& input : frame.inputs()) {
    if (static_cast<int32_t>(input.fighter_idx()) != _selfIdxInFieldPlayerData) continue;
    if (input.input_seq() == 0) {
      if (input.input().empty()) continue;  // the relay's own word
      // An own input with content but no number can't be matched to a single entry, so all of them
      // go.
      _inputDic.clear();
      return InputLog("op:{0}, input.InputSeq == 0, clear all", operation);
    }
    const bool wasThere = _inputDic.erase(input.input_seq()) > 0;
    InputLog("op:{0}, remove ret:{1}, seq:{2}, nowHave:{3}", operation, wasThere, input.input_seq(), _inputDic.size());
  }
}

// Asks for one stretch of at most `framesPerAnswer` frames, from the next one to hand out. At
// frame 200 with an end of 2500 it asks for 200 to 1199, and `RecvSyncFrame` calls it again with
// the same `syncEnd` for the rest.
void LockstepBase::SyncFrame(uint32_t endFrame) {
  syncEnd = endFrame == 0 ? _lsData.NowServerFrameSeq() : endFrame;
  const uint32_t start = _lsData.NowExecFrame();
  if (start >= syncEnd) return;
  askedFrom = static_cast<int32_t>(start);
  askedTo = static_cast<int32_t>(std::min(syncEnd, start + framesPerAnswer - 1));
  fight::SyncFrameReq request;
  request.set_frame_start(askedFrom);
  request.set_frame_end(askedTo);
  _connCtrl->SendMessage(fight::MSG_SyncFrame, request);
}

// Turns the answer into a run without gaps, moves the frame counter over it and passes it to
// `OnSyncFrame` as a whole.
void LockstepBase::RecvSyncFrame(const fight::SyncFrameRsp& answer) {
  if (askedTo < 0 || answer.frame_start() != askedFrom) return;  // asked twice, and the other answer was quicker
  std::unordered_map<uint32_t, const fight::FrameInfo*> received;
  for (const fight::FrameInfo& frame : answer.framelist()) {
    received.try_emplace(frame.frame_seq(), &frame);
    DelInputCache(frame, "sync frame");
  }
  LogHelper::InfoF("RecvSyncFrame, begin={0}, end={1}", answer.frame_start(), answer.frame_end());

  // Only what was asked for: an answer could otherwise name any number of frames.
  const int32_t end = std::min(answer.frame_end(), std::exchange(askedTo, -1));
  fight::SyncFrameRsp all;
  all.set_frame_start(answer.frame_start());
  all.set_frame_end(answer.frame_end());
  for (int32_t number = askedFrom; number <= end; ++number) {
    const auto frameSeq = static_cast<uint32_t>(number);
    FramePtr frame = _lsData.PeekFrame(frameSeq);
    if (!frame) {
      const auto found = received.find(frameSeq);
      // A number that neither the store nor the answer has becomes a frame without inputs. It has
      // to be stored too, because `ForwardFrame` stops at the first one missing.
      const auto made = found == received.end() ? std::make_shared<fight::FrameInfo>()
                                                : std::make_shared<fight::FrameInfo>(*found->second);
      made->set_frame_seq(frameSeq);
      _lsData.CheckAddFrame(frame = made);
    }
    *all.add_framelist() = *frame;
  }
  const uint32_t before = _lsData.NowExecFrame();
  // Takes the frames out of the store before the hook applies them, or `Update` would hand them
  // out a second time.
  if (askedFrom <= end) _lsData.ForwardFrame(static_cast<uint32_t>(end));
  OnSyncFrame(all);
  // Goes on only if this answer moved the counter; otherwise the same question could repeat
  // without end. The state is read after the hook, which may have left the room.
  if (LsState == LockStepState::kLsLockstep && _lsData.NowExecFrame() > before) SyncFrame(syncEnd);
}

void LockstepBase::Update(int32_t maxFrame) {
  _connCtrl->Update();
  // The state is tested before each frame, since `OnRecvFrame` may close the room. `PopFrame` has
  // already moved the counter on when the hook runs.
  for (int32_t i = 0; i < maxFrame && LsState == LockStepState::kLsLockstep; ++i) {
    const FramePtr frame = _lsData.PopFrame();
    if (!frame) break;
    OnRecvFrame(*frame);
  }
  AskForLostFrame();
  ReconnectWhenDue();
  if (_reconnDeadLine != 0 && NowMillis() >= _reconnDeadLine) {
    // Cleared first, so the hook runs once for a deadline. The planned tries aren't stopped here;
    // `CloseLockstep` would do that.
    _reconnDeadLine = 0;
    OnReconnectDeadLine();
  }
}

// Every later frame waits for it, so one that was lost is asked for again. But not while an answer is on its way: over a
// slow line each question more would delay all that follow.
void LockstepBase::AskForLostFrame() {
  const uint32_t next = _lsData.NowExecFrame();
  const bool isAwaited = LsState != LockStepState::kLsLockstep || askedTo >= 0;
  // At frame 10, with the server at 12 and no 10 in the store, the frame counts as missing. If the
  // server is at 10 too, it may just not have come yet.
  const bool isMissing = !isAwaited && next < _lsData.NowServerFrameSeq() && !_lsData.HasFrame(next);
  if (!isMissing) missingSince = 0;
  else if (missingSince == 0) missingSince = NowMillis();
  else if (NowMillis() - missingSince >= patienceForFrame) {
    missingSince = NowMillis();
    SyncFrame(0);
  }
}

// Plans the following try before it starts this one, so with 3000 ms another comes 3 seconds later
// unless `OnServerConnected` or `CloseLockstep` clears `reconnectAt`.
void LockstepBase::ReconnectWhenDue() {
  if (reconnectAt == 0) return;
  const int64_t next = NowMillis() + _reconnTickTime;
  if (_connCtrl->IsFindingHost()) reconnectAt = next;  // else a slow look-up would never come to its end
  if (NowMillis() < reconnectAt) return;
  reconnectAt = next;
  LogHelper::InfoF("ReconnectRoom!");
  LoginRoom(_lsData.LoginParam);
}

// Takes the first transport, in the order Rdp, Kcp, Tcp, that is untried and has an address: if
// Kcp failed and there is no Rdp address, that is Tcp. True means that one was picked, not that it
// connected. The choice stays in `LoginParam`, so later reconnects start with it.
bool LockstepBase::TryOtherTransport() {
  for (const LsConnType type : {LsConnType::Rdp, LsConnType::Kcp, LsConnType::Tcp}) {
    const bool isTried = (_lsData.connectTryFlag & static_cast<int32_t>(type)) != 0;
    if (isTried || !_lsData.LoginParam.ArgsCheck(type)) continue;
    _lsData.LoginParam.ConnType = type;
    LogHelper::InfoF("on ConnectFailed, try {0}", type);
    LoginRoom(_lsData.LoginParam);
    return true;
  }
  return false;
}

void LockstepBase::OnServerClosed(ConnectionError error) {
  if (error == ConnectionError::ConnectFailed && TryOtherTransport()) return;
  // A loss that is reported twice must not run `OnDisconnected` twice.
  if (LsState == LockStepState::kLsGameEnd || LsState == LockStepState::kLsDisconnect) return;
  LsState = LockStepState::kLsDisconnect;
  const LsLoginParam& login = _lsData.LoginParam;
  // Zero at the first loss only. A failed reconnect also ends up here, and must not move the next
  // try or the deadline.
  if (reconnectAt == 0) {
    const int64_t now = NowMillis();
    if (login.ReconnectTimeMs >= 1) {
      _reconnTickTime = login.ReconnectTimeMs;
      reconnectAt = now + _reconnTickTime;
    }
    if (_reconnDeadLine == 0 && login.ReconnectMaxTimeMs > 0) _reconnDeadLine = now + login.ReconnectMaxTimeMs;
    LogHelper::InfoF("OnServerClosed !! _reconnTickTime={0}, DeadLine={1}", _reconnTickTime, login.ReconnectMaxTimeMs);
  }
  const bool hasRelayEnded = login.RelayIsPeer && error == ConnectionError::ConnectFailed && _connCtrl->WasRefused();
  // `Update` then calls `OnReconnectDeadLine` at its next check.
  if (hasRelayEnded) _reconnDeadLine = NowMillis();  // nobody is left to wait for
  OnDisconnected();
}

// Drops the planned tries, the frames and the inputs, but `LoginParam` stays, as `Reset` doesn't
// touch it. With the input count at 0, the next `RecvStartNty` takes over the server's number.
void LockstepBase::CloseLockstep() {
  reconnectAt = _reconnDeadLine = 0;
  _connCtrl->CloseConn();
  _lsData.Reset();
  LsState = LockStepState::kLsInit;
  _inputDic.clear();
  _nowInputSeq = 0;
  _selfIdxInFieldPlayerData = -1;
  askedTo = -1;
}

int32_t LockstepBase::GetPing() const { return _connCtrl->GetPing(); }
int32_t LockstepBase::GetFrameDiffMs() const { return _connCtrl->GetFrameMsDiff(); }
bool LockstepBase::NetDelay() const { return _connCtrl->NetDelay(); }
std::vector<NetModule::FrameTimeInfo> LockstepBase::GetFrameTimeList() const { return _connCtrl->GetFrameTimeList(); }
std::vector<int32_t> LockstepBase::GetPingList() const { return _connCtrl->GetPingList(); }

// The defaults from here on only log, so an override needn't call them.
void LockstepBase::OnError(fight::LsErr error) { LogHelper::ErrorF("OnError, ret={0}", fight::LsErr_Name(error)); }
void LockstepBase::OnHashError(const fight::HashErrorNty& notice) {
  LogHelper::ErrorF("OnHashError, FieldId={0}, FrameSeq={1}", notice.field_id(), notice.frame_seq());
}
void LockstepBase::OnLogin(const fight::FieldInfo& room) { LogHelper::DebugF("OnLogin, roomID={0}", room.id()); }
void LockstepBase::OnLoadingNty(const fight::LoadingNtf&) { LogHelper::DebugF("Default OnLoadingNty"); }
void LockstepBase::OnFighterNty(const fight::FighterNtf&) { LogHelper::DebugF("OnFighterNty"); }
void LockstepBase::OnBeginLockstep() { LogHelper::DebugF("OnBeginLockstep"); }
void LockstepBase::OnSyncFrame(const fight::SyncFrameRsp& answer) {
  LogHelper::DebugF("OnSyncFrame: begin={0}, end={1}", answer.frame_start(), answer.frame_end());
}
void LockstepBase::OnGameEnd(const fight::FieldClose&) { LogHelper::DebugF("OnGameEnd"); }
void LockstepBase::OnConnected(bool reconnect) { LogHelper::DebugF("OnConnected, reconnect={0}", reconnect); }
void LockstepBase::OnReconnectDeadLine() { LogHelper::DebugF("OnReconnectDeadLine"); }
void LockstepBase::OnInGameLoadingFinish() { LogHelper::DebugF("OnInGameLoadingFinish"); }
void LockstepBase::OnDisconnected() { LogHelper::DebugF("OnDisconnected"); }

}  // namespace zarn::LockstepModule
