// What a room does with the inputs of its fighters, frame by frame, and with the hashes of their states.
#include "LsApi.pb.h"
#include "engine/core/main_loop.h"
#include "net/fight_server/fight_field.h"
#include "net/fight_server/server_log.h"
#include "net/transport/http_request.h"

namespace zarn::FightServer {

namespace fight = ::orvane::orvservice::fight;
using EClient = FightClient::EStatus;

namespace {

// A pack above 4 MiB ends the connection of whoever gets it, so nothing comes near.
constexpr size_t largestAnswer = 2 << 20;
constexpr int32_t mostInputBytes = 64 << 10;       // of one fighter in one frame
constexpr int64_t mostInputBytesInAll = 64 << 20;  // of one fighter: all are kept for those who come later
constexpr int32_t bytesAroundInput = 16;
constexpr int32_t bytesAroundAnswer = 256 << 10;  // since finding the frames takes time, too
constexpr size_t longestHash = 64;
constexpr int64_t longestLoadingSecs = 600;  // where the room has no lifetime of its own

}  // namespace

fight::FrameInfo& FightField::ComingFrame() const { return *_broadcastFrame->mutable_framelist(0); }

void FightField::HandleInput(const ClientPtr& client, const fight::InputReq& request) {
  if (!IsRegistered(*client)) return SvrErr("fighter:{0}, input err, not login", client->FighterId);
  if (client->Status != EClient::Started || request.input_info().empty()) return;
  const int32_t size = static_cast<int32_t>(request.input_info().size()) + bytesAroundInput;
  const int32_t most = std::min(mostInputBytes, static_cast<int32_t>(largestAnswer) / FieldInfo->fighter_infos_size());
  if (client->inputBytesInFrame + size > most || client->inputBytes + size > mostInputBytesInAll) {
    return SvrErr("fighter:{0}, input err, too much, seq:{1}", client->FighterId, request.input_seq());
  }
  if (const uint32_t last = client->InputSeq; !client->ValidInput(request.input_seq())) {
    return SvrErr("fighter:{0}, input err, invalid input seq:{1}, fightInputSeq:{2}", client->FighterId, request.input_seq(),
                  last);
  }
  client->inputBytesInFrame += size;
  client->inputBytes += size;
  fight::Input& input = *ComingFrame().add_inputs();
  input.set_fighter_idx(client->IdxInFieldInfo);
  input.set_input(request.input_info());
  input.set_input_seq(request.input_seq());
}

int64_t FightField::EndOfLife() const {
  int64_t secs = FieldInfo->max_lifetime_secs();
  if (_status == EStatus::Init && secs < 1) secs = longestLoadingSecs;
  return _createTimestamp + secs * 1000;
}

void FightField::Update() {
  if (_status == EStatus::Stop || settings.now() < _nextFrameTickMs) return;
  DealOffline();
  if (_status == EStatus::Init) {
    if (settings.now() >= EndOfLife()) CloseReason = fight::E_LoadingTimeout;
    else if (isGathering && gatheringEnds > 0 && settings.now() >= gatheringEnds) GatherNoLonger();
    return;
  }
  if (_delayDestroyFieldTime > 0 && settings.now() >= _delayDestroyFieldTime) CloseReason = fight::E_AllFighterOffline;
  if (CloseReason != fight::E_FCR_None) return;
  FrameUpdate();
  _nextFrameTickMs =
      std::max(_nextFrameTickMs + FieldInfo->frame_interval_ms(), settings.now());  // a late one delays no other
}

void FightField::FrameUpdate() {
  if (settings.now() >= EndOfLife()) {
    SvrInfo("fieldid:{0}, max life time.", FieldId);
    CloseReason = fight::E_SvrLifeTimeEnd;
    return;
  }
  fight::FrameInfo& frame = ComingFrame();
  frame.set_frame_seq(_frameSeq++);
  BroadcastByStatus(fight::MSG_BroadcastFrame, *_broadcastFrame, EClient::Started);
  if (frame.inputs_size() > 0) *_frames->add_frame_list() = frame;  // whoever asks later takes the others as empty
  frame.Clear();
  DumpFrameToFile();
  for (const auto& [id, client] : _fighters) {
    client->inputBytesInFrame = client->answerBytesInFrame = 0;
    const auto later = std::exchange(client->laterSync, std::nullopt);
    if (later) client->SendError(SendFrames(*client, later->first, later->second));
  }
}

// What can't be written stays in memory, and is tried again with the next frame.
void FightField::DumpFrameToFile() {
  if (!files.AreUsed() || _frames->frame_list_size() < files.FramesPerFile()) return;
  if (files.Save(*_frames)) _frames->Clear();
}

fight::LsErr FightField::HandleSyncFrame(const ClientPtr& client, const fight::SyncFrameReq& request) {
  if (!IsRegistered(*client)) {
    SvrErr("fighter:{0}, sync frame err, not login", client->FighterId);
    return fight::E_NotInThisField;
  }
  if (_status != EStatus::Start) return fight::E_FieldStop;  // it would count as started before all have loaded
  if (request.frame_start() < 0 || request.frame_end() < request.frame_start()) {
    SvrErr("fighter:{0}, sync frame arg err, start:{1}, end:{2}", client->FighterId, request.frame_start(),
           request.frame_end());
    return fight::E_Args;
  }
  return SendFrames(*client, request.frame_start(), request.frame_end());
}

// Everybody would wait for one who never stops asking, so that one waits until the frame is out. Only its last question
// counts.
fight::LsErr FightField::SendFrames(FightClient& client, int32_t firstFrame, int32_t lastFrame) {
  if (!client.IsConnected()) return fight::E_OK;
  if (client.answerBytesInFrame >= static_cast<int32_t>(largestAnswer)) {
    client.laterSync.emplace(firstFrame, lastFrame);
    return fight::E_OK;
  }
  const auto start = static_cast<uint32_t>(firstFrame);
  auto end = static_cast<uint32_t>(lastFrame);
  if (_frameSeq > 0) end = std::min(end, _frameSeq - 1);

  const auto saved = files.Load(start, end);
  if (!saved) return fight::E_CanNotReconnect;  // the others fight on

  fight::SyncFrameRsp answer;
  size_t size = 0;
  // False when there is no room for it: then the answer ends before it.
  const auto add = [&](const fight::FrameInfo& frame) {
    size += frame.ByteSizeLong();
    const bool fits = size <= largestAnswer || answer.framelist_size() == 0;
    if (fits) *answer.add_framelist() = frame;
    else end = frame.frame_seq() - 1;
    return fits;
  };
  if (!saved->empty()) SvrInfo("sync frame from file, len:{0}", saved->size());
  bool fits = std::ranges::all_of(*saved, add);
  const auto& kept = _frames->frame_list();
  for (auto frame = std::ranges::lower_bound(kept, start, {}, &fight::FrameInfo::frame_seq); fits && frame != kept.end();
       ++frame) {
    if (frame->frame_seq() > end) break;
    fits = add(*frame);
  }
  answer.set_frame_start(firstFrame);
  answer.set_frame_end(static_cast<int32_t>(end));
  client.Status = EClient::Started;
  client.answerBytesInFrame += static_cast<int32_t>(answer.ByteSizeLong()) + bytesAroundAnswer;
  client.SendMsg(fight::MSG_SyncFrame, answer);
  return fight::E_OK;
}

void FightField::HandleHashCheck(const ClientPtr& client, const fight::HashCheckReq& request) {
  if (!IsRegistered(*client)) return SvrErr("fighter:{0}, handler hash check err, not login", client->FighterId);
  const bool canBe = request.frame_seq() <= _frameSeq && request.check_byte().size() <= longestHash;
  if (canBe) _hashChecker.PutCheck(request.frame_seq(), client->FighterId, request.check_byte());
}

void FightField::OnHashError(uint32_t frameSeq, const std::vector<HashCheckEntry>& all) {
  if (settings.hashErrStop) CloseReason = fight::E_HashError;
  if (_hashErrNtyCount >= _maxHashErrNtyCount) return;
  fight::HashErrorNty notice;
  notice.set_field_id(FieldId);
  notice.set_frame_seq(frameSeq);
  std::string line = "field hash error",
              chat = Format("来自Quonn Fight:\n房间ID={0}, 发生不同步啦o(╥﹏╥)o:\n不同步帧: {1}\n", FieldId, frameSeq);
  for (const HashCheckEntry& one : all) {
    auto& info = *notice.add_infolist();
    info.set_fighter_id(one.fighterId);
    info.set_check_byte(one.checkByte);
    const ClientPtr* client = _fighters.Find(one.fighterId);
    const std::string text = Format("fighterid:{0}, checkstr:{1}, reconnectCount:{2}", one.fighterId, one.checkByte,
                                    client == nullptr ? 0 : (*client)->ReconnectCount);
    line += " | " + text;
    chat += text + "\n";
  }
  if (_hashErrNtyCount++ == 0) {
    SvrWarn("{0}", line);
    _hashErrData = std::make_unique<fight::HashErrorNty>(notice);
    if (!settings.hashErrNtfUrl.empty()) {
      MainLoop::RunOnWorker([url = settings.hashErrNtfUrl, chat] { NetModule::PostToChat(url, chat); }).Forget();
    }
  }
  BroadcastByStatus(fight::MSG_HashError, notice, EClient::Joined);
}

}  // namespace zarn::FightServer
