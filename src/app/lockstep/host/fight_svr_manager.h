#pragma once

#include <memory>
#include <string>

#include "app/lockstep/host/known_rooms.h"
#include "engine/core/any.h"
#include "engine/core/list.h"
#include "engine/core/task.h"
#include "framework/core/singleton_behaviour.h"

namespace orvane::orvservice::fight {
class ApiCreateFieldPostReq;
class ApiCreateFieldPostRes;
class FieldInfo;
class HashErrorNty;
}  // namespace orvane::orvservice::fight

namespace zarn {

namespace FightServer {
class FightSvr;
}

// Lets this device carry a match for others nearby, with a frame relay inside this program. Scripts hand messages in as
// bytes, see JsUtil::EncodeMessage.
class FightSvrManager : public Moxa::Core::SingletonBehaviour<FightSvrManager> {
 public:
  FightSvrManager();
  ~FightSvrManager() override;

  Task<bool> StartFightServerByQuonn();  // false when there is one, even one that couldn't start
  void StopFightServerByQuonn();
  void StopFightField(const std::string& fieldId);
  bool IsFightServerOpen() const { return _localFightSvr != nullptr; }

  static std::string GetLocalIpAddr();
  static List<std::string> GetLocalPrivateIPAddresses();
  static bool IsPrivateIPAddress(const std::string& address);
  // With the port. Empty without a server
  std::string GetTcpAddr() const;
  std::string GetHttpAddr() const;
  std::string GetPingAddr() const;

  // An ApiCreateFieldPostReq; the answer is an ApiCreateFieldPostRes, or nothing.
  Task<Any> CreateFightField(Bytes request);
  Task<Any> CreateFightFieldByHttp(Bytes request);
  void ConnectFightSvr(const Bytes& enterFightNotify, const std::string& tcpAddr);

  // What one of the others types in to take its place in a room of this device.
  std::string MakeJoinCode(const std::string& fieldId, const std::string& token, const std::string& seat,
                           const std::string& scene) const;
  // Makes this player that one, and its room the next to be entered. The answer tells why it isn't possible, or nothing.
  static std::string JoinByCode(const std::string& code);
  List<std::string> GetJoinedSeats(const std::string& fieldId) const;
  // Opens a room with two to four seats, takes the first one and gives the codes of the others. The scene tells what is
  // played: ScenePvpBoss, ScenePvpBreed or ScenePvp. All bring the heroes that they have prepared. The codes of a game stay
  // the same, also when the program is started anew, unless others still fight in its last room, or this device is found
  // elsewhere.
  List<std::string> HostFight(const std::string& scene, int32_t seats);
  // Another match in the same room, to which the same codes lead. None yet while the last one ends.
  List<std::string> HostAgain();
  static inline std::string MatchScene;  // of the room in which this player has a seat
  std::string FriendsCode();  // by which this player has joined somebody else last, if ever
  std::string OwnCode;  // of the first seat: by it this player comes back to a match that goes on

 protected:
  void UninitSingleton() override { StopFightServerByQuonn(); }

 private:
  bool Vacate(const std::string& fieldId);  // false while somebody is in that room
  std::shared_ptr<::orvane::orvservice::fight::ApiCreateFieldPostRes> MakeRoom(
      const ::orvane::orvservice::fight::ApiCreateFieldPostReq& request, const std::string& token = {}) const;
  List<std::string> OpenHosted();
  void OnFieldFinish(const ::orvane::orvservice::fight::FieldInfo& room,
                     const ::orvane::orvservice::fight::HashErrorNty* error);

  std::unique_ptr<FightServer::FightSvr> _localFightSvr;
  std::unique_ptr<::orvane::orvservice::fight::ApiCreateFieldPostReq> hosted;  // the last one
  std::string hostedScene;
  KnownRooms known;
};

}  // namespace zarn
