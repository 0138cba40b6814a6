// The state of a battle as a number that all clients compare, and what is kept when it differs. Replays write theirs down.
#include <filesystem>
#include <fstream>

#include "LsApi.pb.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/lockstep/driver/actor_manager.h"
#include "app/lockstep/driver/lock_step_manager.h"
#include "app/lockstep/driver/lockstep_log.h"
#include "engine/core/main_loop.h"
#include "framework/asset/keyed_file.h"
#include "lock_step.pb.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"
#include "math/trace/log_track_config.h"
#include "net/rest/url.h"
#include "pvp_api.pb.h"

namespace zarn {

namespace fight = ::orvane::orvservice::fight;
namespace fs = std::filesystem;
using ::orvane::zarnpvp::gs::HashCheckInfo;
using ::orvane::zarnpvp::gs::OneHashCheckInfo;

namespace {

// Clients have to agree on this number, because a hash is sent together with the frame it belongs
// to.
constexpr uint32_t framesPerCheck = 30;
constexpr uint32_t replayKey = 0x5EED1E57;  // of the keyed form, in which replay files may be written
constexpr const char* hashFolder = "LockStepHash";

}  // namespace

// Appends one player to `m_checkPb`, which `DoHashCheck` has cleared before. Players without HP
// get no entry, so a client on which somebody is dead sends other bytes than one on which he still
// lives. The entry object stays with the player and is reused; the list receives a copy.
void LockStepManager::RecordHashCheckInfo(Ptr<PlayerObj> pl) {
  if (!pl || pl->Attr->IsHPZero()) return;
  if (!pl->HashCheckInfo) pl->HashCheckInfo = std::make_shared<OneHashCheckInfo>();
  OneHashCheckInfo& entry = *pl->HashCheckInfo;
  entry.set_player_id(pl->UniqueId);
  entry.set_pos_x(pl->m_logicPosition.x.value);
  entry.set_pos_y(pl->m_logicPosition.y.value);
  entry.set_dir(pl->DirFp().value);
  entry.set_hp(pl->Attr->HP().value);
  *m_checkPb->add_check_list() = entry;
}

// The log track is closed on each call, even when no check follows. `OnNewHashErr` and
// `BeginReconnect` both set `m_hashErrorState`, and from then on no hashes are made until it is 0
// again.
void LockStepManager::DoHashCheck(uint32_t frame) {
  PvpDefine::CloseLogTrack();
  if (m_hashErrorState != 0 || frame % framesPerCheck != 0 || !OpenHashCheck) return;
  m_checkPb->Clear();
  // Only multiples of 30 get this far, so `frame > 10` merely keeps frame 0 out, which takes its
  // players from the battle instead. If neither source exists, the message stays empty and the
  // hash is "0".
  if (const auto actors = PVP::ActorManager::Instance(); actors && PvpDefine::IsPVPGameMode() && frame > 10) {
    for (const Ptr<ActorPVP>& actor : actors->m_actorList) RecordHashCheckInfo(actor ? actor->m_playerObj : nullptr);
  } else if (BattleBase::Cur) {
    for (const Ref<ActorBase>& actor : BattleBase::Cur->PlayerObjMgr->ActorList) {
      RecordHashCheckInfo(actor ? actor->AsPlayer() : nullptr);
    }
  }
  const size_t size = m_checkPb->ByteSizeLong();
  // The buffer grows but never shrinks. After a message of 80 bytes, one of 60 leaves 20 old bytes
  // at the end, so the loop below must stop at `size` and not at the end of the buffer.
  if (_doHashCheckBin.size() < size) _doHashCheckBin.resize(size);
  m_checkPb->SerializeToArray(_doHashCheckBin.data(), static_cast<int>(size));
  uint32_t sum = 0;
  // A plain sum of bytes doesn't depend on the order of the entries, so two clients may list the
  // same players differently. Bytes 8, 5, 16 and 3 give the text "32".
  for (size_t i = 0; i < size; ++i) sum += _doHashCheckBin[i];
  const std::string hash = std::to_string(sum);
  // With a connection the hash goes out with its frame; in a replay it is collected for
  // `SaveHashInfo`.
  if (m_lockStep) m_lockStep->SendHashCheck(frame, {reinterpret_cast<const uint8_t*>(hash.data()), hash.size()});
  else if (m_isReplay) m_hashList.push_back(hash);
}

void LockStepManager::OnNewHashErr(const HashErrorNty&) {
  ErrorLockstep("----------------OnNewHashErr--------------------");
  // The exchange lets only the first report announce the difference to the others. The state is
  // set even when there is no battle to send through.
  if (std::exchange(m_hashErrorState, 1) == 0 && BattleBase::Cur) {
    BattleBase::Cur->SendOnlineExMessage(::FightExDataType_Init, sawHashError);
  }
  UploadNowFrameCallStackLog();
}

// Unlike `OnNewHashErr`, this leaves `m_hashErrorState` alone, so checks go on. Room and frame
// come from the message, not from the running battle.
void LockStepManager::OnHashErr(const HashErrorNty& errData) {
  ErrorLockstep("OnHashErr!! FieldId={0}, FrameSeq={1} Print Finish", errData.field_id(), errData.frame_seq());
  UploadFrameCallStackLog(errData.field_id(), static_cast<int32_t>(errData.frame_seq()));
}

void LockStepManager::UploadNowFrameCallStackLog() {
  WarnLockstep("UploadNowFrameCallStackLog");
  UploadFrameCallStackLog(PvpDefine::ls_info->roomID, static_cast<int32_t>(m_logicFrame));
  // Tracking ends only after the trace was saved above, and also when the upload was skipped.
  FSPDebuger::EndTrack();
}

std::string LockStepManager::GetLocalSvnVersion() { return LogTrack::LogTrackConfig::GetLocalSvnVersion(); }

// The room ID becomes part of a file name, so it is escaped; a slash in it would otherwise name a
// folder.
std::string LockStepManager::SaveTrace(const std::string& roomId, const std::string& fighterId, int32_t frame) {
  return FSPDebuger::SaveTrack(GetLocalSvnVersion(), frame,
                               Format("room_{0}_fighterID_{1}", Moxa::Network::EscapeQueryPart(roomId), fighterId));
}

void LockStepManager::UploadFrameCallStackLog(const std::string& fieldID, int32_t frameSeq) {
  if (!OpenHashCheck || FSPDebuger::TrackBufferSize == 0 || m_isUploadLog) return;
  // Set before anything is saved, so a later report in the same battle doesn't try again, even if
  // this attempt fails.
  m_isUploadLog = true;
  InfoLockstep("UploadFrameCallStackLog!! FieldId={0}, FrameSeq={1}, m_isUploadLog={2}", fieldID, frameSeq, m_isUploadLog);
  const std::string path = SaveTrace(PvpDefine::ls_info->roomID, PvpRoomInfo::GetPlayerID(), frameSeq);
  InfoLockstep("SaveTrack, logPath={0}", path);
  const Ptr<LogTrack::LogTrackConfig> config = LogTrack::LogTrackConfig::AttachCfg();
  // The trace has been saved by now, so without an upload address it still remains on the device.
  if (path.empty() || !config || config->ReleaseFtpUrl.empty()) return;
  const std::string url = config->ReleaseFtpUrl + "/HashErrData/room_" + Moxa::Network::EscapeQueryPart(fieldID);
  // The worker may run after this method has returned, so it takes copies of the address and the
  // path.
  MainLoop::RunOnWorker([=] { FSPDebuger::UploadLogFile(url, path, "PUT"); }).Forget();
}

// ---- Replays

bool LockStepManager::ReadReplay() {
  const auto replay = std::make_shared<fight::ReplayFile>();
  try {
    const std::optional<std::string> bytes = Moxa::Asset::KeyedFile::ReadString(PvpDefine::ReplayFilePath, replayKey);
    // Empty bytes are refused explicitly, because protobuf would parse them as a valid message
    // with default values. `m_replay` is replaced only after a full parse, so a failed read leaves
    // the former one in place.
    if (bytes && !bytes->empty() && replay->ParseFromString(*bytes)) {
      m_replay = replay;
      return true;
    }
  } catch (const IoError& error) {
    ErrorLockstep("{0}", error.what());
  }
  WarnLockstep("No Replay");
  return false;
}

// Needs a replay that was read. The drives are built anew on each call: once frame 40 was passed,
// the list begins with the first frame above 40.
List<std::shared_ptr<::FightFrameDrive>> LockStepManager::m_replay_frame_list() const {
  List<std::shared_ptr<::FightFrameDrive>> drives;
  for (const fight::FrameInfo& frame : m_replay->frame_list()) {
    if (frame.frame_seq() > replayedUpTo) drives.push_back(LockStepProc::MakeDrive(frame, m_replay_player_list));
  }
  return drives;
}

// In step k the players do what frame k of the file says.
void LockStepManager::ApplyReplayedFrame() {
  // The first test keeps a frame from being applied twice. The maximum keeps a negative end from
  // becoming a huge unsigned number. With `replayedUpTo` 40 and an end of 100, steps 41 to 100
  // pass.
  if (m_logicFrame <= replayedUpTo || m_logicFrame > static_cast<uint32_t>(std::max(0, m_replay->frame_end()))) return;
  replayedUpTo = m_logicFrame;
  const auto& frames = m_replay->frame_list();
  // Frames are found by their number, not by their place, so the file may leave some out; in such
  // a step nothing is applied.
  const auto frame = std::ranges::find(frames, m_logicFrame, [](const fight::FrameInfo& one) { return one.frame_seq(); });
  if (frame != frames.end()) ProcessFrameDrive(*LockStepProc::MakeDrive(*frame, m_replay_player_list));
}

void LockStepManager::ReplayEnd() {
  WarnLockstep("ReplayEnd");
  m_calledReplayEnd = true;
  SaveHashInfo();
}

// Reads the room from `m_replay`, so a replay must be loaded. Folder and copy errors go into
// `ignored` instead of being thrown.
void LockStepManager::SaveHashInfo() const {
  const std::string& room = m_replay->field_info().id();
  std::error_code ignored;
  fs::create_directories(hashFolder, ignored);
  const std::string time = Format("{0:yyyyMMdd-HHmmss}", ToLocalTime(std::chrono::system_clock::now()));
  std::ofstream file(fs::path(hashFolder) /
                     Format("{0}_{1}_{2}.log", time, Moxa::Network::EscapeQueryPart(room), m_selfUid));
  // One hash a line in the order of the checks, without frame numbers, so two runs can be compared
  // line by line.
  for (const std::string& hash : m_hashList) file << hash << '\n';
  const std::string trace = SaveTrace(room, std::to_string(m_selfUid), static_cast<int32_t>(m_logicFrame));
  WarnLockstep("{0}", trace);
  if (!trace.empty())
    fs::copy_file(trace, fs::path(hashFolder) / fs::path(trace).filename(), fs::copy_options::overwrite_existing, ignored);
}

}  // namespace zarn
