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

  HIDDEN static std::string VersionOfThisProgram();  // only equal ones stay in step
  // Asks the host for a seat, and makes his room the next to be entered. Who has had a seat there gets it back. The answer
  // tells why it isn't possible, or nothing; it comes within three seconds.
  static Task<std::string> JoinByCode(std::string code);
  List<std::string> GetJoinedSeats(const std::string& fieldId) const;
  Bytes GetUserData(const std::string& fieldId, const std::string& seat) const;  // that this one has brought
  // Opens a room with two to four seats, takes the first one and gives the code by which others get the rest. The scene
  // tells what is played: ScenePvpBoss, ScenePvpBreed or ScenePvp. All bring the heroes that they have prepared. The code
  // stays the same, also when the program is started anew, unless others still fight in its last room, this device is found
  // elsewhere, or the room was closed.
  std::string HostFight(const std::string& scene, int32_t seats);
  // Another match in the same room, to which the same code leads. None yet while the last one ends.
  std::string HostAgain();
  void CloseHosted();  // its code leads nowhere any more
  static inline std::string MatchScene;  // of the room in which this player has a seat
  std::string FriendsCode();  // by which this player has joined somebody else last, if ever
  std::string OwnCode;  // by it this player comes back to a match that goes on, too

 protected:
  void UninitSingleton() override { StopFightServerByQuonn(); }

 private:
  void Update() override;
  bool Vacate(const std::string& fieldId);  // false while somebody is in that room
  std::shared_ptr<::orvane::orvservice::fight::ApiCreateFieldPostRes> MakeRoom(
      const ::orvane::orvservice::fight::ApiCreateFieldPostReq& request) const;
  static void TakeSeat(const std::string& room, const std::string& token, const std::string& address, uint64_t seat,
                       const std::string& scene);
  std::string OpenHosted();
  void OnFieldFinish(const ::orvane::orvservice::fight::FieldInfo& room,
                     const ::orvane::orvservice::fight::HashErrorNty* error);

  std::unique_ptr<FightServer::FightSvr> _localFightSvr;
  std::unique_ptr<::orvane::orvservice::fight::ApiCreateFieldPostReq> hosted;  // the last one
  std::string hostedScene, ownToken;
  bool endsWithRooms = false;  // the server
  KnownRooms known;
};

}  // namespace zarn
