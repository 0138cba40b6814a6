#pragma once

#include <atomic>
#include <cstdint>
#include <limits>
#include <map>
#include <memory>
#include <set>
#include <shared_mutex>
#include <string>
#include <thread>

#include "net/fight_server/fight_field.h"
#include "net/transport/message_dispatcher.h"
#include "net/transport/net_queue.h"

namespace orvane::orvservice::fight {
class ApiCreateFieldPostRes;
class SeatReq;
}

namespace zarn::FightServer {

class ClientSockets;
class HttpSvr;
class Lounge;
class PingListener;

// The frame relay that one device runs for the others of its match. Its owner's thread starts it, makes rooms and stops
// it. One thread of its own reads from the connections, and another one runs all rooms. A server is started once.
class FightSvr {
 public:
  static constexpr int32_t tcpPortBegin = 19'666;  // the first one that is tried

  FightSvr();
  ~FightSvr();

  // Before the start
  void SetCfgSaveFileDir(const std::string& dirPath) { CfgSaveFileDir = dirPath; }
  void SetCfgOfflineDestroyFieldTimeoutMs(int32_t ms) { CfgOfflineDestroyFieldTimeoutMs = ms; }
  void SetCfgTcpPort(int32_t port) { CfgTcpPort = port; }  // that is tried first
  void SetFieldFinishCallBack(OnFieldFinish callback) { OnFieldFinishCallBack = std::move(callback); }
  void SetHttpListenAddr(const std::string& address) { _httpListenAddr = address; }  // see HttpSvr

  bool StartFightServer();
  void StopFightServer();

  // Null when the request names no fighters, or a room that exists.
  std::shared_ptr<::orvane::orvservice::fight::ApiCreateFieldPostRes> CreateFightField(
      const ::orvane::orvservice::fight::ApiCreateFieldPostReq& request);
  std::shared_ptr<FightField> GetFightField(const std::string& fieldId) const;
  // Friends get seats in matches like this one by the key; the answer holds the token of the first seat. With a number of
  // players, a match waits for them at once. There is one lounge at a time.
  std::shared_ptr<::orvane::orvservice::fight::ApiCreateFieldPostRes> OpenLounge(
      const ::orvane::orvservice::fight::ApiCreateFieldPostReq& match, const std::string& key,
      const std::string& whatIsPlayed = "", size_t players = 0);
  void CloseLounge();  // and ends its match
  bool HasLounge() const { return CurrentLounge() != nullptr; }
  bool HasRooms() const;
  void StopFightField(const std::string& fieldId);

  int32_t GetTcpPort() const;
  int32_t GetPingPort() const;
  std::string GetHttpAddr() const;
  std::string GetSaveFrameDir() const;

 private:
  using LsErr = ::orvane::orvservice::fight::LsErr;
  struct WrongKeys {
    std::set<size_t> hashes;  // who waits for a host to come back asks for the same one again and again
    int64_t forgottenAt = 0;
  };

  void InitFightSvrData();
  // Whoever sends such a message without being in a room gets an error, or nothing when `isAnswered` is false.
  template <class Message>
  void RegisterRoomMessage(int32_t id, const char* what, bool isAnswered,
                           std::function<LsErr(FightField&, const ClientPtr&, const Message&)> handler);
  std::shared_ptr<FightField> AddField(const ::orvane::orvservice::fight::ApiCreateFieldPostReq& request,
                                       std::vector<std::string> tokens);
  std::shared_ptr<Lounge> CurrentLounge() const;
  LsErr RecvTakeSeat(const ClientPtr& client, const ::orvane::orvservice::fight::SeatReq& request);
  LsErr RecvLogin(const ClientPtr& client, const ::orvane::orvservice::fight::LoginReq& request) const;
  std::string HttpRecvCreateFight(const std::string& body);

  bool Receive(FightMsg message);
  void DealNetMsg();
  void DealRecvMsg();
  void DealStrangers();
  void Deal(const FightMsg& message);
  void DealOneMsg(const FightMsg& message);
  void UpdateFields();
  void UpdateLounge();
  void DelSaveFrameDir() const;

  std::string CfgSaveFileDir, CfgHashErrNtfUrl;
  bool CfgHashErrStop = false;
  int32_t CfgReadTimeoutMs = 20'000;  // and how long a lost fighter isn't reported
  int32_t CfgOfflineDestroyFieldTimeoutMs = 0;
  int32_t CfgTcpPort = 0;
  OnFieldFinish OnFieldFinishCallBack;
  std::string _httpListenAddr;

  std::unique_ptr<HttpSvr> _httpSvr;
  std::unique_ptr<PingListener> _pingListner;
  std::unique_ptr<ClientSockets> _tcpListener;
  std::atomic<bool> _running = true;
  NetModule::MessageDispatcher<const ClientPtr&> _dispatcher;
  NetModule::NetQueue<FightMsg> _recvChan{0x4000, "fight_recv"};
  NetModule::NetQueue<FightMsg> strangers{std::numeric_limits<int32_t>::max(), "strangers"};  // each has a limit of its own
  std::map<uint32_t, WrongKeys> wrongKeys;  // by address
  std::map<std::string, std::shared_ptr<FightField>> _fieldDic;
  std::shared_ptr<Lounge> lounge;
  mutable std::shared_mutex _RWLock;  // for the map and the pointer; the rooms themselves belong to their thread
  std::vector<std::shared_ptr<FightField>> fieldsOfPass;  // only there to keep its memory
  std::thread _dealThread;
};

}  // namespace zarn::FightServer
