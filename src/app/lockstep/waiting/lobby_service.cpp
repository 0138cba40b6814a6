/*
 * Finds a lobby server, connects to it and exchanges the messages of the waiting room.
 * ReqLobbyService fetches the server list, Choose picks one, ConnectServer opens the connection,
 * and OnConnected starts the heartbeat and asks to join a room. If connecting fails,
 * OnDisconnected strikes that server off and tries the next; when none is left, Fail leaves the
 * waiting room. CloseLobby raises session, and asynchronous steps compare it with the number they
 * started with, so late results of an abandoned attempt are dropped. Incoming messages go through
 * the dispatcher to PvpWaitLogic.
 */
#include "app/lockstep/waiting/lobby_service.h"

#include <algorithm>

#include "app/account/communication_manager.h"
#include "app/lockstep/driver/lockstep_log.h"
#include "app/lockstep/waiting/pvp_wait_logic.h"
#include "app/lockstep/waiting/scene_wait.h"
#include "config/messages.h"
#include "engine/core/main_loop.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "engine/core/wait.h"
#include "math/support/online_rooms.h"
#include "net/services/clock_sync.h"
#include "net/services/rest_calls.h"
#include "orvane/orvservice/lobby/lobby.pb.h"
#include "orvane/zarn/client/client.pb.h"
#include "orvane/zarn/public/world/world.pb.h"

namespace zarn::Engine::Network {

namespace lobby = ::orvane::orvservice::lobby;
namespace world = ::orvane::zarn::world;
using Moxa::GameTime;
using Moxa::Network::Rest::RestError;
using Moxa::Network::Rest::RestManager;
using Moxa::Network::Rest::RestResponse;
using NetModule::Connection;
using NetModule::ConnectionError;
using NetModule::ConnectionParam;
using NetModule::ConnectionState;
using NetModule::ConnectionType;

namespace {

// Places that must still be free on a server for it to be chosen.
constexpr uint64_t leastRoom = 5;
constexpr int32_t lostLobby = 9;  // why the waiting room is left

std::string TcpAddress(const LobbyService::Server& server) {
  const auto found = server.login_urls().find("tcp");
  return found == server.login_urls().end() ? "" : found->second;
}

void LogServers(const char* what, const std::vector<std::shared_ptr<const LobbyService::Server>>& servers) {
  for (const auto& server : servers) {
    InfoLockstep("[lobby] {0}: {1}, load: {2}, maxload: {3}, svrAddr: {4}", what, server->id(), server->load(),
                 server->max_load(), TcpAddress(*server));
  }
}

// These names also reach the scripts through ShowLobbyErrorTip, so renaming one changes what they
// receive. An error without a name goes out as its number.
std::string ErrorName(lobby::Error error) {
  switch (error) {
    case lobby::ERROR_OK: return "Ok";
    case lobby::ERROR_AUTH: return "Auth";
    case lobby::ERROR_PARAM: return "Param";
    case lobby::ERROR_SERVER_OVERLOAD: return "ServerOverload";
    case lobby::ERROR_ROOM_NOT_IN: return "RoomNotIn";
    case lobby::ERROR_ROOM_NOT_EXIST: return "RoomNotExist";
    case lobby::ERROR_ROOM_FULL: return "RoomFull";
    case lobby::ERROR_ROOM_ALREADY_IN: return "RoomAlreadyIn";
    default: return std::to_string(error);
  }
}

}  // namespace

// The handlers are registered once, before there is any connection, and serve all later ones.
LobbyService::LobbyService() { ListenToMessages(); }
LobbyService::~LobbyService() = default;

// ---- Finding a server

bool LobbyService::ParseIpPort(const std::string& ipPort, std::string& host, int32_t& port) {
  // Wants host and port parted by a colon: "host:7000" gives "host" and 7000. Without a second
  // part, or when that is no number, the result is false and both outputs stay untouched.
  const std::vector<std::string_view> parts = Split(ipPort, ":");
  const auto number = parts.size() < 2 ? std::nullopt : ParseInt(parts[1]);
  if (!number) return false;
  host = parts[0];
  port = *number;
  return true;
}

// Picks the fullest server that still has leastRoom places, so players gather instead of spreading
// out. With a maximum of 100 and loads of 40, 95 and 96 it returns index 1: 95 + 5 just fits, 96 +
// 5 doesn't. On equal loads the earlier one stays, and -1 means that none has room.
int32_t LobbyService::Choose(const std::vector<std::shared_ptr<const Server>>& servers) {
  int32_t best = -1;
  for (size_t i = 0; i < servers.size(); ++i) {
    const Server& server = *servers[i];
    const bool hasRoom = server.load() + leastRoom <= server.max_load();
    if (hasRoom && (best < 0 || server.load() > servers[static_cast<size_t>(best)]->load())) best = static_cast<int32_t>(i);
  }
  return best;
}

void LobbyService::ReqLobbyService() {
  // Has to come before the callbacks are made: it raises session, and they capture the new number.
  // Answers to an earlier request then no longer match.
  CloseLobby();
  const auto request = RestManager::Instance()->ResourceAt("world", "/GetLobbyServices/", true);
  if (!request) return Fail();
  const auto onFound = [this, started = session](Ref<RestResponse> response) {
    if (started != session) return;
    const auto reply = Rest::RestResponseExtension::GetMessage<world::ApiGetLobbyServices_post_res>(response);
    std::vector<std::shared_ptr<const Server>> servers;
    if (reply)
      for (const Server& server : reply->lobby_services()) servers.push_back(std::make_shared<Server>(server));
    OnServersFound(servers);
  };
  const auto onFailed = [this, started = session](Ref<RestError> error) {
    ErrorLockstep("[lobby] get lobby service data error: {0}", error->what());
    // An outdated request may fail without throwing the player out of the room he is waiting in
    // now.
    if (started == session) Fail();
    return false;
  };
  Rest::RestRequestExtension::Post(request, world::ApiGetLobbyServices_post_req(), {this, onFound}, {this, onFailed});
}

void LobbyService::OnServersFound(const std::vector<std::shared_ptr<const Server>>& servers) {
  InfoLockstep("[lobby] get lobby service data success!");
  m_lobbys = servers;
  LogServers("id", m_lobbys);
  ConnectToBest();
  if (!m_selectedLobby) ErrorLockstep("[lobby] no lobby service data!");
}

void LobbyService::ConnectToBest() {
  const int32_t best = Choose(m_lobbys);
  // Null when no server fits; OnServersFound and OnDisconnected read that as the result.
  m_selectedLobby = best < 0 ? nullptr : m_lobbys[static_cast<size_t>(best)];
  // Nobody awaits the task. How it went shows in the connection's events or in OnDisconnected.
  if (m_selectedLobby) ConnectServer(m_selectedLobby).Forget();
}

Task<> LobbyService::ConnectServer(std::shared_ptr<const Server> server) {
  // Keeps the service alive across the co_await; server is taken by value for the same reason.
  const Ref<LobbyService> self(this);
  const int32_t started = session;
  std::string host;
  int32_t port = 0;
  if (!ParseIpPort(TcpAddress(*server), host, port)) {
    ErrorLockstep("ParseIpPort err, svrAddr={0}", TcpAddress(*server));
    // An address that can't be read counts as a failed connection, so this server is struck off
    // the list like one that doesn't answer.
    co_return self->OnDisconnected(nullptr, ConnectionError::ConnectFailed);  // another one may be there
  }
  m_serverTime = Moxa::ServerTime::Get("lobby");
  try {
    ConnectionParam param =
        co_await MainLoop::RunOnWorker([host, port] { return ConnectionParam(host, port, ConnectionType::Tcp); });
    // CloseLobby may have run while the worker was busy, and then no connection may be opened any
    // more.
    if (started != self->session) co_return;
    // RunHeartbeat sends the lobby's own heartbeat message instead.
    param.EnableDefaultHeartBeat = false;
    // Stored and given its events before Connect, so that no event finds them unset.
    const auto connection = self->_conn = MakeRef<Connection>(param);
    connection->ConnectedEvent = {self.Get(), &LobbyService::OnConnected};
    connection->ConnectErrorEvent = {self.Get(), &LobbyService::OnDisconnected};
    connection->RecvMsgEvent = {self.Get(), &LobbyService::OnMessage};
    connection->Connect();
  } catch (const Error& error) {
    WarnLockstep("[lobby] {0}", error.what());
    // Only the current attempt may go on to another server; an abandoned one ends here.
    if (started == self->session) self->OnDisconnected(nullptr, ConnectionError::ConnectFailed);
  }
}

// ---- The connection

bool LobbyService::IsConnected() const { return _conn && _conn->GetConnectState() == ConnectionState::Connected; }

void LobbyService::Update() {
  // The local reference keeps the connection alive during its Update, even if a handler calls
  // CloseLobby and empties _conn.
  if (const Ref<Connection> connection = _conn) connection->Update();
}

void LobbyService::CloseLobby() {
  InfoLockstep("[lobby] CloseLobby...");
  // From here on, server lists, errors and connection attempts still under way belong to an old
  // session and are ignored.
  ++session;
  m_lobbys.clear();
  ListenToStatus(false);
  if (m_heartbeatCts) m_heartbeatCts->Cancel();
  // _conn is empty before Close runs, so IsConnected is already false for whatever Close sets off.
  if (const Ref<Connection> connection = std::exchange(_conn, nullptr)) connection->Close();
}

void LobbyService::ListenToStatus(bool isOn) {
  const auto manager = CommunicationManager::Instance();
  if (!manager) return;
  const Delegate<void(ConnectionStatus)> listener(this, &LobbyService::OnStatus);
  // Removing first keeps the listener from being added twice when listening is turned on again.
  manager->OnConnectionStatusChanged.Remove(listener);
  if (isOn) manager->OnConnectionStatusChanged.Add(listener);
}

void LobbyService::OnStatus(ConnectionStatus status) {
  // CloseLobby takes away the very listener that is being called, so the service holds on to
  // itself until the end.
  const Ref<LobbyService> self(this);
  // Going offline only matters while there is a waiting room to leave.
  if (status != ConnectionStatus::Offline || !PvpWaitLogic::Instance()) return;
  CloseLobby();
  Fail();
}

void LobbyService::Fail() {
  if (m_heartbeatCts) m_heartbeatCts->Cancel();
  if (const auto room = PvpWaitLogic::Instance()) room->QuitRoom(lostLobby);
}

void LobbyService::OnConnected(Ptr<Connection>) {
  // The choice is made, so the other servers are no longer needed.
  m_lobbys.clear();
  InfoLockstep("[lobby] ConnectSuccessEvent");
  RunHeartbeat().Forget();
  ListenToStatus(true);
  lobby::RoomFastJoinReq join;
  join.mutable_user()->set_id(PvpRoomInfo::GetPlayerID());
  join.mutable_user()->set_name(loginName);
  // Joining uses the modes kept in this service, while later descriptions take them from the room,
  // see DescribeMember.
  join.mutable_user()->set_data(
      DescribePlayer(static_cast<int32_t>(GameMode), static_cast<int32_t>(HeatMode), static_cast<int32_t>(HeatLevel)));
  join.set_max_user_num_in_room(m_selectedLobby->max_user_num_in_room());
  SendMessage(lobby::MSG_RoomFastJoin, join);
}

void LobbyService::OnDisconnected(Ptr<Connection> connection, ConnectionError error) {
  WarnLockstep("[lobby] DisconnectEvent, errno: {0}", EnumName(TypeOf<ConnectionError>(), static_cast<int64_t>(error)));
  if (error == ConnectionError::ConnectFailed) {
    // Read before ConnectToBest, which overwrites m_selectedLobby; the error below is to name the
    // server that failed.
    const std::string address = m_selectedLobby ? TcpAddress(*m_selectedLobby) : "";
    // Each failure shortens the list by the server just tried, so the search comes to an end: of
    // three servers two are left, then one, then none. Errors other than ConnectFailed skip this
    // and lead straight to Fail.
    std::erase(m_lobbys, m_selectedLobby);
    LogServers("try another id", m_lobbys);
    ConnectToBest();
    if (m_selectedLobby) return;
    // connection is null when ConnectServer itself reports the failure.
    ErrorLockstep("lobby connect failed, addr:{0}, err:{1}", address, connection ? connection->LastThreadException() : "");
  }
  Fail();
}

Task<> LobbyService::RunHeartbeat() {
  const Ref<LobbyService> self(this);
  // Each connection gets a fresh token source, since the one before may already be cancelled.
  // CloseLobby and Fail stop the loop through it.
  const CancellationToken token = m_heartbeatCts.emplace().Token();
  while (self->IsConnected() && !token.IsCancelled()) {
    lobby::HeartbeatReq heartbeat;
    // The answer brings this time back, and the handler of MSG_HeartBeat sets the server clock by
    // it.
    heartbeat.set_sendunixmilli(GameTime::utcMs());
    self->SendMessage(lobby::MSG_HeartBeat, heartbeat);
    // The interval is in milliseconds and the wait in seconds: 5000 becomes 5.
    co_await WaitRealSeconds(self->HeartBeatIntervalMs * 0.001, token);
  }
}

void LobbyService::SendMessage(int32_t id, const google::protobuf::Message& message) {
  // Without a connection the message is dropped, not kept for later.
  if (!IsConnected()) return;
  const std::string bytes = ProtoExtension::ByteString(message);
  // The header holds the id in 16 bits, so message ids have to fit into them.
  _conn->SendData({.msgID = static_cast<uint16_t>(id), .body = {bytes.begin(), bytes.end()}});
}

// ---- What the player asks

std::string LobbyService::DescribePlayer(int32_t gameMode, int32_t heatMode, int32_t heatLevel) const {
  ::orvane::zarn::client::LobbyUserData data;
  data.set_gamemode(gameMode);
  data.set_heatmode(heatMode);
  data.set_heatlevel(heatLevel);
  data.mutable_avatar()->set_id(actorID);
  for (const uint32_t skin : skinList) data.mutable_avatar()->add_skins(skin);
  const auto manager = CommunicationManager::Instance();
  // Without a ping helper the list of delays just stays empty.
  if (manager && manager->PingHelper()) {
    for (const PingHelper::Zone& zone : manager->PingHelper()->GetOnlineZones()) {
      auto& delay = *data.add_delays();
      delay.set_zone(zone->FightServiceId);
      delay.set_delay_ms(zone->Delay);
    }
  }
  // Passed with their length, so zero bytes inside don't cut them short.
  data.set_recorddata(RecordData.data(), RecordData.size());
  data.set_heatdata(HeatData.data(), HeatData.size());
  data.set_summaryduration(SummaryDuration);
  return ProtoExtension::ByteString(data);
}

std::string LobbyService::DescribeMember() const {
  const auto room = PvpWaitLogic::Instance();
  if (!room)
    return DescribePlayer(static_cast<int32_t>(GameMode), static_cast<int32_t>(HeatMode), static_cast<int32_t>(HeatLevel));
  // While a waiting room exists, its own player decides the modes, so m_selfPlayer must be set by
  // then. Avatar, records and heat data come from this service either way.
  return DescribePlayer(room->m_selfPlayer->gamemode(), room->m_selfPlayer->heatmode(), room->m_selfPlayer->heatlevel());
}

void LobbyService::ReqRoomList() {
  // The handler of MSG_RoomList only appends, so the old rooms have to go here.
  if (const auto room = PvpWaitLogic::Instance()) room->m_roomList.clear();
  SendMessage(lobby::MSG_RoomList, lobby::RoomListReq());
}

void LobbyService::ReqSetUserData() {
  lobby::SetUserDataReq request;
  // Sends the full description again, not just what has changed.
  request.set_data(DescribeMember());
  SendMessage(lobby::MSG_SetUserData, request);
}

// Only asks. m_RoomID and the members stay those of the old room until the server's answer to
// MSG_RoomSwitch arrives.
void LobbyService::ReqRoomSwitch(int32_t roomId) {
  lobby::RoomSwitchReq request;
  request.set_roomid(roomId);
  request.set_data(DescribeMember());
  SendMessage(lobby::MSG_RoomSwitch, request);
}

// ---- What the server says

void LobbyService::OnMessage(Ptr<Connection>, const NetModule::GameNetPack& pack) {
  if (!_dispatcher.Invoke(pack.msgID, pack.body)) ErrorLockstep("msgID={0}, not register", pack.msgID);
}

void LobbyService::ListenToMessages() {
  // Wraps each handler so that it gets the service and the waiting room. The plus before the
  // lambdas below turns them into function pointers, from which Message can be deduced; a bare
  // lambda wouldn't match.
  const auto add = [this]<class Message>(int32_t id, void (*handle)(LobbyService&, PvpWaitLogic&, const Message&)) {
    _dispatcher.Add<Message>(static_cast<uint32_t>(id), [this, handle](const Message& message) {
      // Held for the whole call, so the room outlives its handler even if that leaves it. Without
      // a room the message is dropped, heartbeat answers included.
      const Ref<PvpWaitLogic> room(PvpWaitLogic::Instance());
      if (room) handle(*this, *room, message);
    });
  };
  using Self = LobbyService;
  using Room = PvpWaitLogic;
  add(
      lobby::MSG_HeartBeat, +[](Self& self, Room& room, const lobby::HeartbeatRes& answer) {
        // m_serverTime is there by now: ConnectServer sets it before it opens a connection.
        SynchronizeClock(*self.m_serverTime, answer.sendunixmilli(), answer.recvunixmilli());
        // A room id of 0 means the player is in no room yet, so there is no room time to take
        // over.
        if (answer.roomid() > 0) room.SetRoomTime(answer.roomexistms());
      });
  add(
      lobby::MSG_ReqError, +[](Self&, Room&, const lobby::ReqError& error) {
        ErrorLockstep("[lobby] RecvError, roomid: {0}, err: {1}", error.roomid(), ErrorName(error.err()));
        TellScripts("ShowLobbyErrorTip", ErrorName(error.err()));
      });
  add(
      lobby::MSG_RoomFastJoin, +[](Self&, Room& room, const lobby::RoomFastJoinRes& answer) {
        InfoLockstep("[lobby] RecvRoomFastJoin, roomid: {0}", answer.room().roomid());
        if (const auto scene = SceneWait::Instance()) scene->InitPlayerList(&answer);
        room.m_RoomID = answer.room().roomid();
        room.SetRoomTime(answer.room().roomexistms());
      });
  add(
      lobby::MSG_RoomInputNty,
      +[](Self&, Room& room, const lobby::RoomInputNotify& notice) { room.OnLobbyRoomInputNty(notice); });
  add(
      lobby::MSG_RoomUpdate, +[](Self&, Room& room, const lobby::RoomUpdateNotify& notice) {
        InfoLockstep("[lobby] RecvRoomUpdate!!");
        // The false marks a change within the present room; the answer to a switch passes true.
        room.OnLobbyRoomChangeNty(notice.room(), false);
      });
  add(
      lobby::MSG_RoomList, +[](Self&, Room& room, const lobby::RoomListRes& answer) {
        WarnLockstep("RecvRoomList {0}", answer.rooms_size());
        for (const lobby::RoomBrief& one : answer.rooms())
          room.m_roomList.push_back(std::make_shared<lobby::RoomBrief>(one));
        // Sorted by room id after everything is appended, so the list doesn't depend on the order
        // in which the server names the rooms.
        std::ranges::stable_sort(room.m_roomList, {}, [](const auto& one) { return one->roomid(); });
      });
  add(
      lobby::MSG_RoomSwitch, +[](Self&, Room& room, const lobby::RoomSwitchRes& answer) {
        WarnLockstep("RecvRoomSwitch {0}", answer.room().roomid());
        // Id and time are those of the new room before OnLobbyRoomChangeNty runs, and the scripts
        // hear of the switch last, when all of it is in place.
        room.m_RoomID = answer.room().roomid();
        room.SetRoomTime(answer.room().roomexistms());
        room.OnLobbyRoomChangeNty(answer.room(), true);
        room.ChangeLobbySucceed();
        TellScripts("ChangeLobbySucceed");
      });
}

}  // namespace zarn::Engine::Network
