#pragma once

#include <deque>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "app/input/online_commands.h"
#include "app/lockstep/driver/lock_step_proc.h"
#include "framework/core/singleton_behaviour.h"
#include "math/support/lockstep_state.h"
#include "math/support/online_rooms.h"

class FightPlayerFrameInstructions;

namespace orvane::orvservice::fight {
class ReplayFile;
}
namespace orvane::zarnpvp::gs {
class HashCheckInfo;
}
namespace zarn::Moxa::Network::Rest {
class RestRequest;
}

namespace zarn {

class ActorPVP;
class PlayerObj;

// The clock of every battle in the online scenes. It advances the battle in fixed steps: with a relay when a frame has
// arrived, else by real time, or along a replay. Just before each step the players do what the frame says.
//
// The scene hands in two functions, for a step of the logic and for a picture, and calls `Tick` once a frame. The sources
// tell the topics apart: lock_step_manager_*.cpp.
class LockStepManager : public Moxa::Core::SingletonBehaviour<LockStepManager>, public LockstepState {
 public:
  using FieldInfo = ::orvane::orvservice::fight::FieldInfo;
  using HashErrorNty = ::orvane::orvservice::fight::HashErrorNty;
  using RoomCallback = Delegate<void(std::shared_ptr<const FieldInfo>)>;
  using RenderUpdate = Delegate<void(float deltaTime)>;
  using LogicUpdate = Delegate<void(Fp dt)>;

  enum class EndFlag : int32_t { None = 0, Normal = 1, HashErr = 2, Error = 3 };

  static constexpr uint32_t sawHashError = 777;  // what a client announces whose state differs

  // Of the connection's delay detection, and how many frames are held back then. The server may set them.
  static inline int32_t NetDelayValueMs = 0, CheckFrameDelayCount = 0, FrameExecCacheSize = 0;

  UNSAVED Ref<LockStepProc> m_lockStep;  // none offline and in replays
  int32_t m_testIndex = 0;               // of the next test stage
  uint32_t m_maxTickCount = 5;           // steps for one picture
  std::string replyPath;
  uint64_t m_selfUid = 0;
  int32_t m_compareResultCode = 0;       // for scripts, as is the next one
  std::string m_compareResultStr;
  bool m_sendLogMsg = false;             // the next input goes even when it is empty
  bool m_isUploadLog = false;            // this battle's trace was sent
  uint32_t m_logTrackCount = 200;
  int32_t m_hashErrorState = 0;          // other than 0: states aren't compared
  bool m_fightReconnectData = false;     // another player waits for the state of the fight
  bool m_WaitFightReconnect = false;     // this one does
  bool m_LocalLogicUpdate = true;        // alone: fixed steps, not one for each picture
  UNSAVED std::shared_ptr<::orvane::orvservice::fight::ReplayFile> m_replay;
  UNSAVED List<Ref<PvpNetPlayerInfo>> m_replay_player_list;
  bool m_calledReplayEnd = false;
  EndFlag m_endFlag = EndFlag::None;
  bool m_receiveMsg = true;
  uint32_t m_maxFrameNum = 0;            // the highest that came
  uint64_t m_lastInputSendDelay = 0, m_netDelay = 0;
  uint32_t m_driveFrame = 0;             // the next to be applied
  uint32_t m_driveFps = 30, m_logicFps = 30, m_driveToLogicFactor = 1;
  Fp m_frameLen;                         // of a step, in seconds
  bool m_reconnectFailed = false;
  uint64_t m_reconnectPlayerId = 0;      // who waits for the state of the fight
  int32_t m_runTimeCacheCount = 0;       // frames that are held back, so that late ones don't show
  bool m_gameBegin = false;
  bool m_sendSceneLoadEnd = false;       // a report of loading waits for its answer
  int32_t m_loadStageIndex = 0;          // what it is about
  RenderUpdate m_renderFunction;
  LogicUpdate m_logicFunction, m_logicFunctionRecord;  // of now, and the scene's own
  uint32_t m_tickCount = 0;
  std::vector<std::string> m_hashList;   // of a replay
  UNSAVED std::map<uint32_t, std::shared_ptr<::FightFrameDrive>> m_frameDic;  // have come, and aren't applied yet
  double m_lastLogicTime = 0, m_lastReceiveTime = 0;                          // real seconds, as are the next two
  double m_accumilatedTime = 0, m_nextGameTime = 0;

  LockStepManager();
  ~LockStepManager() override;

  // ---- Life
  void InitFps();
  void SetFps(uint32_t ms);  // the length of a frame
  void Reset();
  void Exit() override;

  // ---- Room and battle
  void LoginRoom(RoomCallback callback, const std::string& userData = {});
  using SingletonBehaviour::Init;
  uint64_t Init(List<Ref<PvpNetPlayerInfo>>& playerList, RenderUpdate renderFunc, LogicUpdate logicFunc);
  void Tick(float deltaTime);
  HIDDEN void SendInputCommand(const List<InputCommandData>& list) override;
  void ReceiveInputCommand(uint64_t uid, const List<InputCommandData>& list);
  void ProcessFrameDrive(const ::FightFrameDrive& drive);
  void ReceiveDataCallback(std::shared_ptr<::FightFrameDrive> drive);
  void OnGameEndImpl(int32_t type);
  void SendQuitLockstep();

  bool IsConnected() const override { return IsActive(); }
  bool IsActive() const { return static_cast<bool>(m_lockStep); }
  bool IsAvailable() const { return !m_lockStep || m_lockStep->m_state == LockStepState::Lockstep; }
  uint32_t PendingLogicFrameCount() const;
  bool IsSimpleLogicPlay() const { return m_reconnect; }
  int32_t GetNetPing() const { return m_lockStep ? m_lockStep->GetPing() : 0; }
  int32_t GetFrameMsDiff() const { return m_lockStep ? m_lockStep->GetFrameDiffMs() : 0; }
  bool IsHost() const { return false; }
  bool AllPlayerDie() const;
  Ref<Moxa::Network::Rest::RestRequest> PvpRequest(const std::string& resourceName);
  // For whoever calls them
  void CalcFrameExecDelay() {}
  void RecordFrameInfo() {}
  void SaveReplay() {}
  void PrintNewestPing(int32_t) {}
  void PrintNewestFrameDelay(int32_t) {}
  void PrintNewestFrameSyncToUpdateLogs(int32_t) {}

  // ---- Comparing states, and what happens when they differ
  void DoHashCheck(uint32_t frame);
  void RecordHashCheckInfo(Ptr<PlayerObj> pl);
  void OnNewHashErr(const HashErrorNty& errData);
  void OnHashErr(const HashErrorNty& errData);
  void UploadNowFrameCallStackLog();
  void UploadFrameCallStackLog(const std::string& fieldID, int32_t frameSeq);
  void ClearHashError() { m_hashErrorState = 0; }
  static std::string GetLocalSvnVersion();
  void SaveHashInfo() const;

  // ---- Lost connections, of this player and of others
  void OnFighterStatusChange(const std::string& playerId, ::orvane::orvservice::fight::OnlineStatus status);
  void OnFighterReconnect();
  void LearnWhoLeft(int32_t places);  // while this player was away; a bit for each
  void ClearFightReconnect() { m_fightReconnectData = false; }
  void ReconnectSucceed();
  void OnReconnectFailed();
  void OnReconnectFailedImpl();

  // ---- Replays
  bool ReadReplay();
  PROPERTY List<std::shared_ptr<::FightFrameDrive>> m_replay_frame_list() const;  // what is still to come
  void ReplayEnd();

  // ---- Decisions of all players, which travel inside the frames
  void ParseFightExData(PvpNetPlayerInfo& player, int32_t type, const Bytes& bytes);
  HIDDEN static bool TellsState(int32_t type);  // of the fight, for those who come back; another message follows
  void UpdateLoadingLogic(Fp dt);
  void EnterChangeScene();
  void ChangeSceneBegin();
  void ExitChangeScene();
  void ForgetAnnouncements();  // for a stage that begins anew: whoever comes back knows of none
  void LogicFrameUpdateForChangeScene(Fp dt);
  void LogicFrameUpdateForChangeEnter(Fp dt) { LogicFrameUpdateForChangeScene(dt); }
  void SendSceneLoadEnd();
  void OnSceneLoadEnd();

  // ---- Figures of the connection
  void UploadDelayData();
  static void NotifyQyWx(const std::string& notifyStr);
  void PrintAllPing() const;
  void PrintAllFrameDelay() const;
  std::string OnLog() const;

 protected:
  void InitSingleton() override;
  void UninitSingleton() override { Exit(); }

 private:
  void BindEvents(const RoomCallback& callback);
  void LocalUpdate(float deltaTime);
  void Advance(float deltaTime);
  void NetUpdate();
  void NetUpdateImpl();
  void UpdateLoading();
  int32_t CountHeldBack() const;
  bool CatchUp(uint32_t ready, uint32_t& budget);
  void Step(Fp length);  // one of the logic
  bool ApplyNextDrive();
  static void BeginInputAnew();

  void OnGameBegin(bool reconnect, uint32_t curFrame);
  void OnNetState(int32_t result);
  void BeginReconnect(uint32_t curFrame);
  void AskForState();
  void AskAgain();
  void OnFighterGone(uint64_t uid);
  void BelieveNotices();
  bool ApplyGameState(PvpNetPlayerInfo& player, int32_t flag, const ActorPVP& actor, bool isOther);
  void LookForWitness();
  static void TakeLife(PlayerObj& hero);
  void ApplyReplayedFrame();
  static std::string SaveTrace(const std::string& roomId, const std::string& fighterId, int32_t frame);

  std::deque<std::pair<uint32_t, uint64_t>> noticed;  // from which frame on, and who is gone
  uint32_t replayedUpTo = 0;  // of the replay's frames
  uint32_t reenteredAt = 0;   // the first frame after a jump to the current one
  uint32_t askedAt = 0;  // when this player has asked for the state; once all have heard it, the frame in which they did
  bool isAskingHeard = false;
  bool isStateComing = false;  // the first of the two messages that tell it was heard
  std::set<uint64_t> returned;  // who has come back since then, this player first
  RenderUpdate renderRecord;  // the scene's own
  std::vector<uint8_t> _doHashCheckBin;
  uint32_t leastLeft = 0;  // while it catches up: how near it has come, and when
  double leastLeftAt = 0;
  const std::unique_ptr<::FightPlayerFrameInstructions> m_sendFrame;
  const std::unique_ptr<::orvane::zarnpvp::gs::HashCheckInfo> m_checkPb;
};

}  // namespace zarn
