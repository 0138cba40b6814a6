#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/core/ordered_map.h"
#include "net/fight_server/fight_client.h"
#include "net/fight_server/frame_files.h"
#include "net/fight_server/hash_checker.h"
#include "net/transport/transport_clock.h"

namespace orvane::orvservice::fight {
class ApiCreateFieldPostReq;
class BroadcastFrame;
class FieldInfo;
class FrameInfo;
class HashCheckReq;
class HashErrorNty;
class InGameLoadingReq;
class InputReq;
class LoadingNtf;
class LoginReq;
class SyncFrameReq;
enum FieldCloseReason : int;
enum OnlineStatus : int;
}  // namespace orvane::orvservice::fight

namespace zarn::FightServer {

// Told when a room stops, on the thread that stops it. The second is the first hash error, or null.
using OnFieldFinish =
    std::function<void(const ::orvane::orvservice::fight::FieldInfo&, const ::orvane::orvservice::fight::HashErrorNty*)>;

// What a server gives to all of its rooms.
struct FieldSettings {
  std::string saveFileDir;    // for frames; empty: they stay in memory
  std::string hashErrNtfUrl;  // a chat that learns of the first hash error
  bool hashErrStop = false;
  int32_t offlineDestroyFieldTimeoutMs = 0;  // how long a room waits for somebody to come back
  OnFieldFinish onFinish;
  std::function<int64_t()> now = &NetModule::NowMillis;
};

// A room: it lets in the fighters that it was made for, starts when all have loaded, and sends everybody the same frames,
// each with the inputs that came since the last one. It never looks into these.
//
// A fighter shows its token; an empty one admits nobody yet.
//
// A connection acts for a fighter only while it is the one that logged in last.
class FightField : public std::enable_shared_from_this<FightField> {
 public:
  enum class EStatus : int32_t { Init = 0, Start = 1, HashErr = 2, Stop = 3 };
  using LsErr = ::orvane::orvservice::fight::LsErr;

  FightField(const ::orvane::orvservice::fight::ApiCreateFieldPostReq& request, std::vector<std::string> tokens,
             FieldSettings settings);
  ~FightField();

  const std::string FieldId;
  ::orvane::orvservice::fight::FieldCloseReason CloseReason{};  // once set, the server stops the room

  // ---- For who gives its seats away
  bool HasPart(const std::string& fighterId) const;  // and hasn't quit
  bool Awaits(const std::string& fighterId) const;   // who isn't there yet
  bool Hears(const std::string& fighterId) const;
  bool WaitsFor(const std::string& fighterId) const;  // to begin
  void Admit(const std::string& fighterId, const std::string& token);
  void GatherWithout(const std::string& fighterId);  // unless somebody else may come in his place
  bool IsOver() const { return _status == EStatus::Stop || CloseReason != 0; }

  LsErr HandleLogin(const ::orvane::orvservice::fight::LoginReq& request, const ClientPtr& client);
  LsErr HandleLoading(const ClientPtr& client, int32_t progress);
  LsErr HandleInGameLoading(const ClientPtr& client, const ::orvane::orvservice::fight::InGameLoadingReq& request);
  void HandleInput(const ClientPtr& client, const ::orvane::orvservice::fight::InputReq& request);
  void HandleHashCheck(const ClientPtr& client, const ::orvane::orvservice::fight::HashCheckReq& request);
  LsErr HandleSyncFrame(const ClientPtr& client, const ::orvane::orvservice::fight::SyncFrameReq& request);
  void HandleQuit(const ClientPtr& client);
  void DelayOffline(const ClientPtr& client, int32_t delayMs);  // it can't be heard any more

  void Update();
  void StopLockstep(::orvane::orvservice::fight::FieldCloseReason reason, bool closeAllConn);

 private:
  struct OfflineClient {
    std::string FighterId;
    int32_t ConnId;
    int64_t ExecTime;
  };
  struct InGameLoading {
    std::string Step;
    std::string openedBy;
    std::vector<int32_t> progs;  // by fighter, in percent
  };

  bool IsRegistered(const FightClient& client) const;
  void Vacate(const std::string& fighterId);
  int32_t IndexOf(const std::string& fighterId) const;  // -1: it doesn't belong here

  ::orvane::orvservice::fight::LoadingNtf LoadingOfAll() const;
  bool IsReady() const;
  void StartWithoutLost();
  void StartLockstep(const char* reason);
  void AnswerLogin(FightClient& client) const;
  void EndGathering();
  void GatherNoLonger();
  void TellOnlineStatus(const std::string& fighterId, ::orvane::orvservice::fight::OnlineStatus status) const;
  void NoteGone(const std::string& fighterId);
  void WriteGone(int32_t index) const;

  InGameLoading* FindStep(const std::string& name);
  InGameLoading& OpenStep(const std::string& name, const std::string& fighterId);
  void CheckInGameLoadingFinish(const std::string& step, const std::string& trigger);

  void DealOffline();
  void OnOffline(const OfflineClient& lost);
  ::orvane::orvservice::fight::FieldCloseReason NeedClose() const;

  int64_t EndOfLife() const;
  void FrameUpdate();
  ::orvane::orvservice::fight::FrameInfo& ComingFrame() const;
  void DumpFrameToFile();
  LsErr SendFrames(FightClient& client, int32_t firstFrame, int32_t lastFrame);
  void OnHashError(uint32_t frameSeq, const std::vector<HashCheckEntry>& all);

  void BroadcastByStatus(int32_t msgId, const google::protobuf::MessageLite& message, FightClient::EStatus lowest) const;

  std::vector<std::string> tokens;  // by fighter
  const FieldSettings settings;
  const int32_t _maxHashErrNtyCount;
  int32_t _hashErrNtyCount = 0;
  std::unique_ptr<::orvane::orvservice::fight::FieldInfo> FieldInfo;  // none once the room has stopped
  EStatus _status = EStatus::Init;
  bool isGathering;  // until all are there nobody learns whom it will meet
  int64_t gatheringEnds = 0;  // without who isn't there; 0: never
  OrderedMap<std::string, ClientPtr> _fighters;
  std::set<int32_t> gone;  // the fighters that a frame has told to be gone, and who aren't back
  int64_t _createTimestamp, _nextFrameTickMs = 0;
  uint32_t _frameSeq = 0;                                                      // of the coming frame
  std::unique_ptr<::orvane::orvservice::fight::BroadcastFrame> _broadcastFrame;  // holds the coming frame
  std::unique_ptr<::orvane::orvservice::fight::FrameInFile> _frames;             // those with inputs, not yet in a file
  const FrameFiles files;
  HashChecker _hashChecker;
  std::unique_ptr<::orvane::orvservice::fight::HashErrorNty> _hashErrData;
  std::vector<InGameLoading> _inGameLoading;
  int64_t _delayDestroyFieldTime = 0;  // when it closes unless somebody comes back
  std::deque<OfflineClient> _delayOffline;
};

}  // namespace zarn::FightServer
