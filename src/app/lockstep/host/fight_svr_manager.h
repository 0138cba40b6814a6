#pragma once

#include <memory>
#include <string>

#include "app/lockstep/host/join_code.h"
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
class SeatRsp;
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

  // ---- Friends: they meet in a lounge that one device carries, and go from there into one match after the other
  std::string AboutPlayer;  // what the others read there
  // Opens one on this device, takes the first seat and gives the code by which the others come. It stays the same, also when
  // the program is started anew, unless this device is found elsewhere, or the lounge was closed.
  std::string OpenLounge();
  bool IsCodeNew = false;  // although friends may have another one
  // The same with a match that waits for two to four players at once. The scene tells what is played: ScenePvpBoss,
  // ScenePvpBreed or ScenePvp.
  std::string HostFight(const std::string& scene, int32_t seats);
  void CloseHosted();  // its code leads nowhere any more
  // Takes a seat there; who has had one gets it back. The answer tells why it isn't possible, or nothing; it comes within
  // three seconds.
  static Task<std::string> JoinByCode(std::string code);
  Task<std::string> LookForLounge(std::string code);  // the same without taking a seat
  // To be called each second by who stays there. Who leads tells what is to be played, and when it begins.
  Task<std::string> VisitLounge(std::string scene, bool begins);
  // The same for who will come back, but isn't there: matches begin without him.
  Task<std::string> KeepSeat();
  // By the host, between two matches. The code doesn't help that player any more.
  Task<std::string> SendAway(int32_t seat);
  void LeaveLounge();
  PROPERTY std::string LoungeCode() const { return visited.seat.code; }  // where this player is; empty: nowhere
  Bytes LoungeAsSeen() const;  // a SeatRsp. Whoever has a part in a match finds it as the next one to be entered
  static inline std::string MatchScene;  // of the match in which this player has a part
  std::string FriendsCode();  // by which this player has joined somebody else last, if ever
  bool HasLounge();  // which he has never closed, although it may have ended with his program
  std::string OwnCode;  // by it this player comes back to a match that goes on, too

 protected:
  void UninitSingleton() override { StopFightServerByQuonn(); }

 private:
  struct Visit {
    KnownRooms::Seat seat;
    NetModule::EndPoint relay;  // where the lounge was last; none: unknown
    std::string scene;  // of who leads, as is the next one
    bool begins = false, leaves = false, isAway = false;
    int32_t sendsAway = 0;
    bool isAgain = false;
  };

  void Update() override;
  std::shared_ptr<::orvane::orvservice::fight::ApiCreateFieldPostRes> MakeRoom(
      const ::orvane::orvservice::fight::ApiCreateFieldPostReq& request) const;
  std::string OpenFor(const std::string& scene, int32_t seats);
  JoinCode ChooseCode() const;
  void TakeOwnSeat(const std::string& scene);
  Task<std::string> Ask(Visit visit);
  void TakeSeat(const std::string& code, const NetModule::EndPoint& relay, const ::orvane::orvservice::fight::SeatRsp& seat);
  static void EnterNext(const std::string& room, const std::string& token, const std::string& address, uint64_t seat,
                        const std::string& scene);
  void OnFieldFinish(const ::orvane::orvservice::fight::FieldInfo& room,
                     const ::orvane::orvservice::fight::HashErrorNty* error);

  std::unique_ptr<FightServer::FightSvr> _localFightSvr;
  std::unique_ptr<::orvane::orvservice::fight::SeatRsp> seen;  // at the last visit
  Visit visited;
  std::string ownToken;
  NetModule::EndPoint ownRelay;
  const std::string program;  // tells this one from others of the same player
  bool endsWithRooms = false;  // the server
  KnownRooms known;
};

}  // namespace zarn
