/*
 * Relays the fights between clients. The thread of the sockets hands messages and lost connections
 * to Receive, which puts them into one queue for clients in a room and another for strangers. The
 * thread that StartFightServer starts last empties both in DealNetMsg, then updates the rooms and
 * the lounge. Requests of the owner to end a room or the lounge travel as events through the first
 * queue, so that they run on that same thread. _RWLock guards the room map and the lounge pointer.
 * Since _running is never set again, a stopped server can't be started anew.
 */
#include "net/fight_server/fight_svr.h"

#include <filesystem>
#include <mutex>
#include <random>

#include <google/protobuf/util/json_util.h>

#include "LsApi.pb.h"
#include "NetModule.pb.h"
#include "net/fight_server/client_sockets.h"
#include "net/fight_server/http_svr.h"
#include "net/fight_server/lounge.h"
#include "net/fight_server/ping_listener.h"
#include "net/fight_server/server_log.h"
#include "net/transport/thread_priority.h"

namespace zarn::FightServer {

namespace fight = ::orvane::orvservice::fight;

namespace {

constexpr int32_t largestPack = 128 << 10;
constexpr int mostMessagesAtOnce = 1000;
constexpr int mostOfStrangersAtOnce = 10;      // so that they don't delay fighters
// Counted per connection. A single message of more than 65,536 bytes is thus refused from somebody
// who is in no room.
constexpr int32_t mostBytesOfStranger = 64 << 10;  // that wait
constexpr int mostFailures = 10;
constexpr size_t mostWrongKeys = 10;
constexpr int64_t wrongKeysCountMs = 60'000;

// Joins four draws of 32 bits each, 128 bits in all, as hexadecimal text.
std::string RandomToken() {
  std::random_device device;
  std::string token;
  for (int i = 0; i < 4; ++i) token += Format("{0:x8}", static_cast<uint32_t>(device()));
  return token;
}

}  // namespace

// The handlers are registered before there is a second thread, so the dispatcher needs no lock.
FightSvr::FightSvr() { InitFightSvrData(); }
// A std::thread that is destroyed while joinable ends the process, so the stop must join it first.
// After an earlier stop this call returns at once.
FightSvr::~FightSvr() { StopFightServer(); }

template <class Message>
void FightSvr::RegisterRoomMessage(int32_t id, const char* what, bool isAnswered,
                                   std::function<LsErr(FightField&, const ClientPtr&, const Message&)> handler) {
  // Captures by value, since the handler outlives this call; `what` is kept as a bare pointer and
  // must therefore be a string literal or live as long. The local shared_ptr keeps the room while
  // its handler runs.
  _dispatcher.Add<Message>(static_cast<uint32_t>(id), [=](const ClientPtr& client, const Message& message) {
    if (const std::shared_ptr<FightField> field = client->Field) return client->SendError(handler(*field, client, message));
    if (!isAnswered) return SvrWarn("{0} fighter:{1}, get fight field err.", what, client->FighterId);
    SvrErr("{0} fighter:{1}, get fight field err.", what, client->FighterId);
    client->SendError(fight::E_FieldNotExist);
  });
}

void FightSvr::InitFightSvrData() {
  _dispatcher.Add<::Heartbeat>(fight::MSG_HeartBeat, [](const ClientPtr& client, const ::Heartbeat& beat) {
    client->SendMsg(fight::MSG_HeartBeat, beat);
  });
  _dispatcher.Add<fight::LoginReq>(fight::MSG_Login, [this](const ClientPtr& client, const fight::LoginReq& request) {
    client->SendError(RecvLogin(client, request));
  });
  _dispatcher.Add<fight::SeatReq>(fight::MSG_TakeSeat, [this](const ClientPtr& client, const fight::SeatReq& request) {
    client->SendError(RecvTakeSeat(client, request));
  });
  RegisterRoomMessage<fight::LoadingReq>(fight::MSG_Loading, "RecvLoading", true,
                                         [](FightField& field, const ClientPtr& client, const fight::LoadingReq& request) {
                                           return field.HandleLoading(client, request.progress());
                                         });
  RegisterRoomMessage<fight::InputReq>(fight::MSG_Input, "RecvInput", false,
                                       [](FightField& field, const ClientPtr& client, const fight::InputReq& request) {
                                         field.HandleInput(client, request);
                                         // The handler type asks for a code, and HandleInput gives
                                         // none that is passed on.
                                         return fight::E_OK;
                                       });
  RegisterRoomMessage<fight::SyncFrameReq>(
      fight::MSG_SyncFrame, "RecvSyncFrame", true,
      [](FightField& field, const ClientPtr& client, const fight::SyncFrameReq& request) {
        return field.HandleSyncFrame(client, request);
      });
  RegisterRoomMessage<fight::QuitLockstepReq>(fight::MSG_Quit, "RecvQuit", false,
                                              [](FightField& field, const ClientPtr& client, const fight::QuitLockstepReq&) {
                                                field.HandleQuit(client);
                                                return fight::E_OK;
                                              });
  RegisterRoomMessage<fight::HashCheckReq>(
      fight::MSG_HashCheck, "RecvHashCheck", false,
      [](FightField& field, const ClientPtr& client, const fight::HashCheckReq& request) {
        field.HandleHashCheck(client, request);
        return fight::E_OK;
      });
  RegisterRoomMessage<fight::InGameLoadingReq>(
      fight::MSG_InGameLoading, "RecvInGameLoading", true,
      [](FightField& field, const ClientPtr& client, const fight::InGameLoadingReq& request) {
        return field.HandleInGameLoading(client, request);
      });
}

bool FightSvr::StartFightServer() {
  SvrInfo("StartFightServer!");
  if (_tcpListener) {
    SvrErr("StartFightServer err, _tcpListener not destroy");
    return false;
  }
  if (!_running) return false;  // it was stopped
  // Frames that an earlier run left behind must not be found by rooms of this one.
  DelSaveFrameDir();
  SvrInfo("save frameDir: {0}", GetSaveFrameDir());
  if (!_httpListenAddr.empty()) {
    _httpSvr = std::make_unique<HttpSvr>();
    _httpSvr->RegisterRouter("/fight/createfight/", [this](const std::string& body) { return HttpRecvCreateFight(body); });
    if (!_httpSvr->StartHttpServer(_httpListenAddr)) return false;
  }
  const auto receive = [this](FightMsg message) { return Receive(std::move(message)); };
  _tcpListener = std::make_unique<ClientSockets>(
      tcpPortBegin, CfgReadTimeoutMs, largestPack,
      ClientSockets::Handlers{receive,
                              [receive](const ClientPtr& client) {
                                // A lost connection takes the way of the messages, so it is dealt
                                // with after what the client sent before.
                                receive({{}, client, std::make_shared<FightEvent>(FightEvent{.Disconnect = true})});
                              }},
      CfgTcpPort);
  if (_tcpListener->Port() == 0) {
    SvrErr("TcpServer init failed! no port to listen");
    _tcpListener = nullptr;
    return false;
  }
  SvrInfo("TcpServer listen on {0}", _tcpListener->Port());
  _pingListner = std::make_unique<PingListener>();
  if (!_pingListner->StartPingListen()) return false;
  // Starts last, when nothing after it can fail. What arrived since the listener opened is waiting
  // in the queues.
  _dealThread = std::thread([this] { DealNetMsg(); });
  return true;
}

// The rooms stop once their thread has ended. Their last messages still leave before the connections end.
void FightSvr::StopFightServer() {
  // The exchange lets one caller through, so that stopping twice, as by hand and then in the
  // destructor, does no harm.
  if (!_running.exchange(false)) return;
  SvrInfo("StopFightServer called!");
  _recvChan.Interrupt();
  if (_dealThread.joinable()) _dealThread.join();
  // Its requests add rooms, so it goes before the loop below walks the map without the lock.
  _httpSvr = nullptr;
  for (const auto& [id, field] : _fieldDic) field->StopLockstep(fight::E_Normal, true);
  _tcpListener = nullptr;
  _pingListner = nullptr;
  DelSaveFrameDir();
  // The getters may still be called from other threads, so the map and the pointer are emptied
  // under the lock.
  const std::lock_guard lock(_RWLock);
  _fieldDic.clear();
  lounge = nullptr;
}

std::shared_ptr<FightField> FightSvr::AddField(const fight::ApiCreateFieldPostReq& request,
                                               std::vector<std::string> tokens) {
  // Besides a missing fighter or id, a stopped server refuses too: no thread would run the room.
  if (request.fighter_infos().empty() || request.specify_fieldid().empty() || !_running) return nullptr;
  FieldSettings settings{GetSaveFrameDir(), CfgHashErrNtfUrl, CfgHashErrStop, CfgOfflineDestroyFieldTimeoutMs,
                         OnFieldFinishCallBack};
  auto field = std::make_shared<FightField>(request, std::move(tokens), std::move(settings));
  {
    const std::lock_guard lock(_RWLock);
    // On a duplicate id try_emplace leaves the existing room as it is, and the new one is dropped.
    // The room is built before the lock is taken, so others wait only for the insertion.
    if (!_fieldDic.try_emplace(field->FieldId, field).second) {
      SvrErr("create fight field err, fieldID={0}, already exist", field->FieldId);
      return nullptr;
    }
  }
  SvrInfo("add field id: {0}", field->FieldId);
  return field;
}

std::shared_ptr<fight::ApiCreateFieldPostRes> FightSvr::CreateFightField(const fight::ApiCreateFieldPostReq& request) {
  const std::string token = RandomToken();
  // All fighters share one token here: three fighters give the list {t, t, t}, and the answer
  // carries t once.
  const auto field = AddField(request, std::vector(static_cast<size_t>(request.fighter_infos_size()), token));
  if (!field) return nullptr;
  auto answer = std::make_shared<fight::ApiCreateFieldPostRes>();
  answer->set_field_id(field->FieldId);
  answer->set_token(token);
  return answer;
}

// ---- Friends

std::shared_ptr<fight::ApiCreateFieldPostRes> FightSvr::OpenLounge(const fight::ApiCreateFieldPostReq& match,
                                                                   const std::string& key, const std::string& whatIsPlayed,
                                                                   size_t players) {
  auto answer = std::make_shared<fight::ApiCreateFieldPostRes>();
  answer->set_token(RandomToken());
  const auto make = [this](const fight::ApiCreateFieldPostReq& request, std::vector<std::string> tokens) {
    return AddField(request, std::move(tokens));
  };
  // The lounge makes its rooms through AddField, so they land in the same map as the others. It
  // brings its own list of tokens.
  const auto opened = std::make_shared<Lounge>(match, key, answer->token(), make);
  if (players > 0) {
    const auto field = opened->Begin(whatIsPlayed, players);
    // Nothing has been replaced yet: when no room can be made, the former lounge stays open.
    if (!field) return nullptr;
    answer->set_field_id(field->FieldId);
  }
  // Must come before the lock below, since it takes the same mutex, which can't be locked twice by
  // one thread.
  CloseLounge();
  const std::lock_guard lock(_RWLock);
  lounge = opened;
  return answer;
}

void FightSvr::CloseLounge() {
  auto closed = std::make_shared<FightEvent>();
  {
    const std::lock_guard lock(_RWLock);
    // The pointer is taken out at once, so newcomers no longer find the lounge, while the event
    // keeps it alive until the room thread has called End.
    closed->Closed = std::exchange(lounge, nullptr);
  }
  // The message has no client, which is fine in this queue only: Receive and DealStrangers would
  // dereference it.
  if (_running && closed->Closed) _recvChan.Push({{}, nullptr, std::move(closed)});
}

std::shared_ptr<Lounge> FightSvr::CurrentLounge() const {
  const std::shared_lock lock(_RWLock);
  return lounge;
}

// Update runs without the lock, because a lounge can make rooms through AddField, which locks the
// same mutex.
void FightSvr::UpdateLounge() {
  const std::shared_ptr<Lounge> current = CurrentLounge();
  if (!current) return;
  current->Update();
  if (!current->IsForsaken()) return;
  const std::lock_guard lock(_RWLock);
  // The owner may have opened another lounge in the meantime, and that one must stay.
  if (lounge == current) lounge = nullptr;
}

std::string FightSvr::HttpRecvCreateFight(const std::string& body) {
  const auto request =
      NetModule::ReadBody<fight::ApiCreateFieldPostReq>({reinterpret_cast<const uint8_t*>(body.data()), body.size()});
  SvrInfo("HttpRecvCreateFight called! FrameIntervalMs={0}", request.frame_interval_ms());
  // Stays empty when the room is refused, so the caller gets an empty body.
  std::string json;
  if (const auto answer = CreateFightField(request)) google::protobuf::util::MessageToJsonString(*answer, &json);
  return json;
}

// Hands out a shared pointer, so the room outlives its removal by UpdateFields for as long as the
// caller holds it.
std::shared_ptr<FightField> FightSvr::GetFightField(const std::string& fieldId) const {
  const std::shared_lock lock(_RWLock);
  const auto found = _fieldDic.find(fieldId);
  return found == _fieldDic.end() ? nullptr : found->second;
}

bool FightSvr::HasRooms() const {
  const std::shared_lock lock(_RWLock);
  return lounge || !_fieldDic.empty();
}

// Only asks for the end: the room may still exist when this returns, and HasRooms counts it until
// UpdateFields has removed it.
void FightSvr::StopFightField(const std::string& fieldId) {
  if (fieldId.empty()) return SvrErr("stop local fight fieldId err, empty id");
  if (_running)
    _recvChan.Push({{}, nullptr, std::make_shared<FightEvent>(FightEvent{.FieldId = fieldId, .StopField = true})});
}

int32_t FightSvr::GetTcpPort() const { return _tcpListener ? _tcpListener->Port() : 0; }
int32_t FightSvr::GetPingPort() const { return _pingListner ? _pingListner->GetPingListenPort() : 0; }
std::string FightSvr::GetHttpAddr() const { return _httpSvr ? _httpSvr->GetHttpListenAddr() : ""; }
// With "saves" configured this is "saves/frameData". The extra level matters, because
// DelSaveFrameDir removes the whole folder and must spare whatever else lies in the configured
// one.
std::string FightSvr::GetSaveFrameDir() const {
  return CfgSaveFileDir.empty() ? "" : (std::filesystem::path(CfgSaveFileDir) / "frameData").string();
}

void FightSvr::DelSaveFrameDir() const {
  std::error_code ignored;
  if (const std::string dir = GetSaveFrameDir(); !dir.empty()) std::filesystem::remove_all(dir, ignored);
}

// By the thread of the sockets. What came before somebody was in a room stays in front of what comes after.
bool FightSvr::Receive(FightMsg message) {
  FightClient& client = *message.client;
  // Somebody who has just entered a room may still have older messages among the strangers. The
  // other queue is emptied first, so a new message there would overtake them; it stays in this
  // queue until nothing waits.
  const bool isStranger = !client.isInRoom || client.waitingBytes > 0;
  if (isStranger) {
    const int32_t size = message.GetByteSize();
    // With 60,000 bytes waiting, a message of 6,000 would make 66,000, above 65,536, and is
    // refused. Events pass regardless, or a lost connection would go unnoticed.
    const bool fits = message.Event || client.waitingBytes + size <= mostBytesOfStranger;
    if (fits) {
      // Counted before the push, since the other thread may take the message and subtract its size
      // right away.
      client.waitingBytes += size;
      strangers.Push(std::move(message));
    }
    return fits;
  }
  try {
    _recvChan.Push(std::move(message));
  } catch (const NetModule::ThreadInterruptedError&) {  // the server stops
  }
  // Also after an interrupted push; false is kept for strangers above their limit.
  return true;
}

void FightSvr::DealNetMsg() {
  NetModule::RaisePriority();
  while (_running) {
    // Only the first queue ends the wait early. Strangers are served when it is over.
    _recvChan.WaitForEntry(std::chrono::microseconds(500));  // rooms are due by the millisecond
    // Messages come before the rooms, so that an input that has arrived counts in the update of
    // the same pass.
    DealRecvMsg();
    DealStrangers();
    UpdateFields();
    UpdateLounge();
  }
}

void FightSvr::DealRecvMsg() {
  FightMsg message;
  // The limit keeps a flood from holding up the rooms; the rest stays queued for the next pass.
  for (int i = 0; i < mostMessagesAtOnce && _running && _recvChan.TryPop(message); ++i) Deal(message);
}

void FightSvr::DealStrangers() {
  FightMsg message;
  for (int i = 0; i < mostOfStrangersAtOnce && _running && strangers.TryPop(message); ++i) {
    FightClient& client = *message.client;
    // Messages of a closed connection are skipped, but its events still have to be dealt with.
    if (message.Event || client.IsConnected()) Deal(message);
    // Subtracted only after the message was dealt with: if the count fell to zero earlier, Receive
    // could send the next one past it.
    client.waitingBytes -= message.GetByteSize();
    const bool isInVain = !message.Event && !client.isInRoom && message.pack.msgID != fight::MSG_HeartBeat;
    // isInRoom was read after dealing, so a login that worked isn't counted. The tenth message in
    // vain sends the client away, and the test for equality makes that happen once, even if more
    // are queued.
    if (!isInVain || ++client.failures != mostFailures) continue;
    SvrWarn("client {0} is in no room, and is sent away after {1} messages", client.ConnId, mostFailures);
    client.Destroy();
  }
}

void FightSvr::Deal(const FightMsg& message) {
  // As nothing is thrown further, DealStrangers still reaches the line that subtracts the bytes.
  try {
    DealOneMsg(message);
  } catch (...) {  // one that can't be read must not end the fights of the others
    SvrErr("msgID={0}, err:{1}", message.pack.msgID, DescribeCurrentError());
  }
}

void FightSvr::DealOneMsg(const FightMsg& message) {
  if (!message.Event) {
    message.client->HeardAt = NetModule::NowMillis();
    if (!_dispatcher.Invoke(message.pack.msgID, message.client, message.pack.body))
      SvrErr("msgID={0}, not register", message.pack.msgID);
  } else if (message.Event->Disconnect) {
    const std::shared_ptr<FightField> field = message.client->Field;
    // The room gets the delay, 20 seconds by default, before the fighter counts as lost. Without a
    // room there is nobody to wait for.
    if (field) field->DelayOffline(message.client, CfgReadTimeoutMs);
    else message.client->Destroy();
  } else if (message.Event->Closed) {
    message.Event->Closed->End();
  } else if (message.Event->StopField) {
    const std::shared_ptr<FightField> field = GetFightField(message.Event->FieldId);
    SvrInfo("fieldId:{0}, close by host, exist:{1}", message.Event->FieldId, field != nullptr);
    if (!field) return;
    // UpdateFields calls StopLockstep again later in this pass, so it has to bear a second call.
    field->StopLockstep(fight::E_Normal, true);
    field->CloseReason = fight::E_Normal;  // so that it is removed
  }
}

void FightSvr::UpdateFields() {
  {
    // Works on a copy of the list: rooms update without the lock, and the erasing below can't
    // disturb the loop.
    const std::shared_lock lock(_RWLock);
    for (const auto& [id, field] : _fieldDic) fieldsOfPass.push_back(field);
  }
  for (const std::shared_ptr<FightField>& field : fieldsOfPass) {
    try {
      field->Update();
    } catch (...) {
      SvrErr("field id: {0}, err:{1}", field->FieldId, DescribeCurrentError());
    }
    if (field->CloseReason == fight::E_FCR_None) continue;
    field->StopLockstep(field->CloseReason, false);
    SvrInfo("remove field id: {0}", field->FieldId);
    const std::lock_guard lock(_RWLock);
    // The copy still holds the room, so it isn't destroyed under the lock.
    _fieldDic.erase(field->FieldId);
  }
  fieldsOfPass.clear();
}

// Keys are short, since people read them out; so nobody may try many.
fight::LsErr FightSvr::RecvTakeSeat(const ClientPtr& client, const fight::SeatReq& request) {
  const int64_t now = NetModule::NowMillis();
  std::erase_if(wrongKeys, [&](const auto& one) { return one.second.forgottenAt <= now; });
  // Looked up after the erasing, which would otherwise leave it dangling.
  const auto wrong = wrongKeys.find(client->Address);
  const std::shared_ptr<Lounge> current = CurrentLounge();
  const bool triesKeys = !current || !current->HasSeat(request.token());  // others may have the same address
  // Different keys count, not attempts: one wrong key sent fifty times is one entry. With ten
  // entries even the right key is refused, and as this returns before forgottenAt is renewed, the
  // address is free 60 seconds after the last counted key.
  if (triesKeys && wrong != wrongKeys.end() && wrong->second.hashes.size() >= mostWrongKeys) return fight::E_TooManyTries;
  if (!current || current->Key != request.key()) {
    WrongKeys& keys = wrongKeys[client->Address];
    keys.hashes.insert(std::hash<std::string>()(request.key()));
    keys.forgottenAt = now + wrongKeysCountMs;
    return fight::E_FieldNotExist;
  }
  fight::SeatRsp answer;
  const LsErr refusal = current->Visit(request, RandomToken(), answer);
  // Sent before the returned code, which the registered handler passes to SendError.
  if (refusal == fight::E_OK) client->SendMsg(fight::MSG_TakeSeat, answer);
  return refusal;
}

fight::LsErr FightSvr::RecvLogin(const ClientPtr& client, const fight::LoginReq& request) const {
  // A failed login also counts as a message in vain in DealStrangers.
  if (const auto field = GetFightField(request.field_id())) return field->HandleLogin(request, client);
  SvrErr("RecvLogin fighter:{0}, get fight fieldid:{1} err.", request.fighter_id(), request.field_id());
  return fight::E_FieldNotExist;
}

}  // namespace zarn::FightServer
