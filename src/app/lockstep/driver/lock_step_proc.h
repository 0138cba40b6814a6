#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "math/support/online_rooms.h"
#include "net/lockstep/lockstep_base.h"

class FightFrameDrive;
class FightPlayerInstructions;

namespace orvane::orvservice::fight {
class FieldInfo;
class FrameInfo;
class HashErrorNty;
enum FieldCloseReason : int;
enum OnlineStatus : int;
}  // namespace orvane::orvservice::fight

namespace zarn {

enum class LockStepState : int32_t {
  Uninitialized = 0,
  LoginFinish = 1,  // the room is known
  Lockstep = 2,     // frames come
  GameEnd = 3,
};

// A room of the relay as the lockstep clock sees it: it makes drives of the frames, and decides what becomes of those
// that were missed.
class LockStepProc : public LockstepModule::LockstepBase {
 public:
  using FieldInfo = ::orvane::orvservice::fight::FieldInfo;
  using HashErrorNty = ::orvane::orvservice::fight::HashErrorNty;

  HIDDEN std::function<void(std::shared_ptr<const FieldInfo>)> m_recvRoomDataCallback;  // null: there is no room
  HIDDEN std::function<void(std::shared_ptr<::FightFrameDrive>)> m_receiveDataCallback;
  HIDDEN std::function<void(int32_t error)> m_errorCallback;
  HIDDEN std::function<void(bool reconnect, uint32_t frame)> m_beginCallback;
  HIDDEN std::function<void(int32_t reason)> m_endCallback;
  HIDDEN std::function<void(const HashErrorNty&)> m_hashErrCallback;     // that ended the room
  HIDDEN std::function<void(const HashErrorNty&)> m_newHashErrCallback;  // while it goes on
  HIDDEN std::function<void(int32_t result)> m_netStateCallback;         // 0: back, 1: lost
  HIDDEN std::function<void(const std::string& id, ::orvane::orvservice::fight::OnlineStatus)>
      m_FighterNetStateChangeCallback;
  HIDDEN std::function<void()> m_ReconnectFailed, m_OtherLogin, m_SceneLoadCallback;

  LockStepState m_state = LockStepState::Uninitialized;
  int32_t m_reconnectType = 0;  // who joins late runs all frames (0), or gets the state from the others (1)

  bool Login(const LockstepModule::Define::LsLoginParam& param) { return LoginRoom(param); }
  void Exit();
  void ReportLoaded();
  HIDDEN void SendInstructions(const ::FightPlayerInstructions& instructions);

  // What the game makes of a frame. An input that can't be read, or is nobody's, stays empty: the frame counts all the same.
  HIDDEN static std::shared_ptr<::FightFrameDrive> MakeDrive(const ::orvane::orvservice::fight::FrameInfo& frame,
                                                             const List<Ref<PvpNetPlayerInfo>>& members);

 protected:
  void OnError(::orvane::orvservice::fight::LsErr error) override;
  void OnHashError(const HashErrorNty& notice) override;
  void OnLogin(const FieldInfo& room) override;
  void OnLoadingNty(const ::orvane::orvservice::fight::LoadingNtf& notice) override;
  void OnFighterNty(const ::orvane::orvservice::fight::FighterNtf& notice) override;
  void OnBeginLockstep() override;
  void OnRecvFrame(const ::orvane::orvservice::fight::FrameInfo& frame) override;
  void OnSyncFrame(const ::orvane::orvservice::fight::SyncFrameRsp& answer) override;
  void OnOtherLogin() override;
  void OnGameEnd(const ::orvane::orvservice::fight::FieldClose& notice) override;
  void OnConnected(bool reconnect) override;
  void OnReconnectDeadLine() override;
  void OnInGameLoadingFinish() override;
  void OnDisconnected() override;

 private:
  bool hasLoaded = false;
  int64_t seed = 0;  // of the match
};

}  // namespace zarn
