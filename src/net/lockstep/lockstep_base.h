#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/core/format.h"
#include "engine/core/marks.h"
#include "net/lockstep/lockstep_data.h"
#include "net/transport/connection.h"

namespace orvane::orvservice::fight {
class BroadcastFrame;
class FieldClose;
class FieldInfo;
class FighterNtf;
class HashErrorNty;
class InputReq;
class LoadingNtf;
class LoginRsp;
class StartNtf;
class SyncFrameRsp;
enum LsErr : int;
}  // namespace orvane::orvservice::fight

namespace zarn::LockstepModule {

namespace Internal {
class ConnectionControl;
}

namespace Define {

enum class LockStepState : int32_t {
  kLsInit = 0,            // nothing under way
  kLsDisconnect = 1,      // lost; it will be tried again
  kLsConnectSuccess = 2,  // the login is sent
  kLsLogining = 3,        // connecting
  kLsLoginFinish = 4,
  kLsLoading = 5,
  kLsLockstep = 6,        // frames come and inputs go
  kLsGameEnd = 7,
};

}  // namespace Define

// The client's end of a frame relay, for one player in one room. It hands out frames strictly in their order, keeps each
// input until a frame shows it, falls back to other transports, and logs in again after a loss. Whoever derives from it
// learns of everything inside `Update`, or inside a call that sends, when the connection breaks there.
class LockstepBase : public Object {
 public:
  LockstepBase();
  ~LockstepBase() override;

  Define::LockStepState LsState = Define::LockStepState::kLsInit;
  bool OpenInputLog = false;

  bool LoginRoom(const Define::LsLoginParam& param);
  void Update(int32_t maxFrame);  // hands out that many frames at most
  void CloseLockstep();           // tells the server nothing

  void SendLoading(int32_t progress);  // in percent
  void SendInGameLoading(const std::string& step, int32_t progress);
  void SendInput(std::span<const uint8_t> input);
  void SendHashCheck(uint32_t frame, std::span<const uint8_t> hash);
  void SendQuitLockstep();
  void SyncFrame(uint32_t endFrame);  // asks for what is missing up to there; 0: up to the server's own

  PROPERTY int32_t GetPing() const;
  int32_t GetFrameDiffMs() const;
  bool NetDelay() const;
  std::vector<NetModule::FrameTimeInfo> GetFrameTimeList() const;
  std::vector<int32_t> GetPingList() const;
  LockstepData& GetLsData() { return _lsData; }

 protected:
  virtual void OnError(::orvane::orvservice::fight::LsErr error);
  virtual void OnHashError(const ::orvane::orvservice::fight::HashErrorNty& notice);
  virtual void OnLogin(const ::orvane::orvservice::fight::FieldInfo& room);
  virtual void OnLoadingNty(const ::orvane::orvservice::fight::LoadingNtf& notice);
  virtual void OnFighterNty(const ::orvane::orvservice::fight::FighterNtf& notice);
  // In a room that already runs, either asks for the frames before or jumps over them.
  virtual void OnBeginLockstep();
  virtual void OnRecvFrame(const ::orvane::orvservice::fight::FrameInfo&) {}
  // Applies all frames of the answer: they aren't handed out again.
  virtual void OnSyncFrame(const ::orvane::orvservice::fight::SyncFrameRsp& answer);
  virtual void OnOtherLogin() {}  // the same player has come over another connection, and this one is closed
  virtual void OnGameEnd(const ::orvane::orvservice::fight::FieldClose& notice);
  virtual void OnConnected(bool reconnect);
  virtual void OnReconnectDeadLine();
  virtual void OnInGameLoadingFinish();
  virtual void OnDisconnected();

 private:
  void RegisterMessage();
  void RecvLockstepLogin(const ::orvane::orvservice::fight::LoginRsp& answer);
  void RecvStartNty(const ::orvane::orvservice::fight::StartNtf& notice);
  void RecvBroadcastFrame(const ::orvane::orvservice::fight::BroadcastFrame& notice);
  void RecvSyncFrame(const ::orvane::orvservice::fight::SyncFrameRsp& answer);
  void OnServerConnected();
  void OnServerClosed(NetModule::ConnectionError error);
  bool TryOtherTransport();
  void ReconnectWhenDue();
  void AskForLostFrame();
  void DelInputCache(const ::orvane::orvservice::fight::FrameInfo& frame, const char* operation);
  template <class... A> void InputLog(std::string_view format, const A&... values) const;

  const Own<Internal::ConnectionControl> _connCtrl;
  LockstepData _lsData;
  int32_t _reconnTickTime = 3000;
  int64_t reconnectAt = 0;       // the next try; 0: none is wanted
  int64_t _reconnDeadLine = 0;
  uint32_t _nowInputSeq = 0;
  int32_t _selfIdxInFieldPlayerData = -1;
  std::map<uint32_t, std::shared_ptr<const ::orvane::orvservice::fight::InputReq>> _inputDic;

  int32_t askedFrom = 0, askedTo = -1;  // the frames that the server was asked for last
  uint32_t syncEnd = 0;                 // the last one that is wanted
  int64_t missingSince = 0;             // the next frame, while later ones are there
};

}  // namespace zarn::LockstepModule
