#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/any.h"
#include "engine/core/cancellation.h"
#include "engine/core/task.h"
#include "framework/time/clocks.h"
#include "net/transport/connection.h"
#include "net/transport/message_dispatcher.h"

namespace google::protobuf {
class Message;
}
namespace orvane::zarn::world {
class LobbyService;
}

namespace zarn {
enum class ConnectionStatus : int32_t;
}

namespace zarn::Engine::Network {

// A player's place in the rooms of a lobby server, where players gather for a fight. The waiting room fills in who the
// player is, and is told what happens in the room.
class LobbyService : public Object {
 public:
  using Server = ::orvane::zarn::world::LobbyService;

  std::string loginName;
  uint32_t actorID = 0;
  std::vector<uint32_t> skinList;
  uint32_t GameMode = 0, HeatMode = 0, HeatLevel = 0;
  Bytes RecordData, HeatData;
  int32_t SummaryDuration = 0;
  int32_t HeartBeatIntervalMs = 5000;

  LobbyService();
  ~LobbyService() override;

  void ReqLobbyService();  // finds a server and joins a room there
  void Update();           // once a frame
  void CloseLobby();
  void ReqRoomList();
  void ReqRoomSwitch(int32_t roomId);
  void ReqSetUserData();
  HIDDEN void SendMessage(int32_t id, const google::protobuf::Message& message);  // only while connected

  static bool ParseIpPort(const std::string& ipPort, std::string& host, int32_t& port);
  // The fullest with room for a few more; -1 when there is none.
  HIDDEN static int32_t Choose(const std::vector<std::shared_ptr<const Server>>& servers);

 private:
  void OnServersFound(const std::vector<std::shared_ptr<const Server>>& servers);
  void ConnectToBest();
  Task<> ConnectServer(std::shared_ptr<const Server> server);
  void OnConnected(Ptr<NetModule::Connection>);
  void OnDisconnected(Ptr<NetModule::Connection>, NetModule::ConnectionError error);
  void OnMessage(Ptr<NetModule::Connection>, const NetModule::GameNetPack& pack);
  void ListenToMessages();
  void ListenToStatus(bool isOn);  // of the connection to the services, without which there is no lobby either
  void OnStatus(ConnectionStatus status);
  Task<> RunHeartbeat();
  void Fail();
  std::string DescribePlayer(int32_t gameMode, int32_t heatMode, int32_t heatLevel) const;
  std::string DescribeMember() const;  // as the waiting room has the player
  bool IsConnected() const;

  std::optional<CancellationSource> m_heartbeatCts;
  Ref<NetModule::Connection> _conn;
  NetModule::MessageDispatcher<> _dispatcher;
  Ref<Moxa::ServerTime> m_serverTime;
  std::shared_ptr<const Server> m_selectedLobby;
  std::vector<std::shared_ptr<const Server>> m_lobbys;  // to try when the chosen one can't be reached
  int32_t session = 0;
};

}  // namespace zarn::Engine::Network
