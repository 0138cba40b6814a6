/*
 * Runs a frame relay inside this program and looks after the player's seat in a lounge, be it on
 * this device or on another. Opening a lounge starts the relay if there is none, chooses a code,
 * saves it and takes seat 1. Joining, looking, visiting, keeping a seat, sending away and leaving
 * each fill a Visit and pass through Ask, which questions the possible relays on a worker. The
 * members visited and seen hold the seat and the latest answer, and repeated visits start from a
 * copy of visited. Once an answer names a room, EnterNext hands it on to the match.
 */
#include "app/lockstep/host/fight_svr_manager.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <unistd.h>

#include <chrono>
#include <random>
#include <thread>

#include "LsApi.pb.h"
#include "app/account/communication_manager.h"
#include "app/lockstep/driver/lockstep_log.h"
#include "app/lockstep/host/join_code.h"
#include "app/lockstep/host/pvp_match.h"
#include "config/message_type.h"
#include "config/messages.h"
#include "engine/core/main_loop.h"
#include "engine/core/number.h"
#include "framework/asset/asset_manager.h"
#include "framework/native/host_info.h"
#include "math/support/online_rooms.h"
#include "math/support/pvp_define.h"
#include "net/fight_server/fight_svr.h"
#include "net/fight_server/server_log.h"
#include "net/lockstep/seat_request.h"
#include "net/rest/http_handles.h"
#include "net/transport/message_body.h"
#include "net/transport/socket.h"
#include "orvane/zarn/public/world/world.pb.h"

namespace zarn {

namespace fight = ::orvane::orvservice::fight;
namespace world = ::orvane::zarn::world;
using FightServer::SvrErr;
using FightServer::SvrInfo;
using Moxa::Asset::AssetManagerBase;
using Moxa::Network::DelegatedBehaviourHttpEx;
using Moxa::Network::Rest::RestAsyncResult;
using Moxa::Network::Rest::RestError;
using Moxa::Network::Rest::RestRequest;
using Moxa::Network::Rest::RestResponse;

namespace {

constexpr int32_t patienceForPlayersMs = 15'000;

// Expects host byte order, with the first number of the address in the top byte.
bool IsPrivate(uint32_t address) {
  const uint32_t first = address >> 24, second = address >> 16 & 255;
  // The last case covers 172.16 to 172.31: 20 >> 4 is 1, but 32 >> 4 is 2.
  return first == 10 || (first == 192 && second == 168) || (first == 172 && second >> 4 == 1);
}

// IPv4, of all network cards that are up
List<std::string> AddressesOfCards() {
  List<std::string> found;
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return found;
  for (const ifaddrs* one = all; one != nullptr; one = one->ifa_next) {
    // A card may have no address at all, so the null test has to come before the family is read.
    if (one->ifa_addr == nullptr || one->ifa_addr->sa_family != AF_INET || (one->ifa_flags & IFF_UP) == 0) continue;
    char text[INET_ADDRSTRLEN];
    found.push_back(inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(one->ifa_addr)->sin_addr, text, sizeof text));
  }
  // getifaddrs allocates the list, and it is freed only here, after the texts have been copied out
  // of it.
  freeifaddrs(all);
  return found;
}

std::string WithPort(const std::string& address, int32_t port) { return Format("{0}:{1}", address, port); }

// Without an error the event holds just the room and its fighters. With one, the frame and the
// check strings are added.
world::ApiReportClientAnalyticEvent_post_req DescribeEnd(const fight::FieldInfo& room, const fight::HashErrorNty* error) {
  world::ApiReportClientAnalyticEvent_post_req event;
  event.set_name("LocalFightHashCheck");
  auto& texts = *event.mutable_str_fields();
  texts["Fightfieldid"] = room.id();
  if (error != nullptr) (*event.mutable_int_fields())["Frame"] = static_cast<int32_t>(error->frame_seq());
  for (int i = 0; i < room.fighter_infos_size(); ++i) {
    const std::string& fighter = room.fighter_infos(i).id();
    texts["Fighter" + std::to_string(i + 1)] = fighter;
    if (error == nullptr) continue;
    // Looked up by id, so the order of the list doesn't matter: Checkstr2 belongs to Fighter2, and
    // a fighter without an entry gets no Checkstr.
    const auto entry = std::ranges::find(error->infolist(), fighter, [](const auto& one) { return one.fighter_id(); });
    if (entry != error->infolist().end()) texts["Checkstr" + std::to_string(i + 1)] = entry->check_byte();
  }
  return event;
}

constexpr const char* fightScenes[] = {"ScenePvpBoss", "ScenePvpBreed", "ScenePvp"};

bool IsFightScene(const std::string& scene) { return std::ranges::find(fightScenes, scene) != std::end(fightScenes); }

// That nothing seeds: no other one may be the same.
std::string NewName() {
  std::random_device chance;
  return Format("{0:x8}{1:x8}", chance(), chance());
}

std::string Refusal(fight::LsErr error) {
  switch (error) {
    case fight::E_NoFreeSeat: return "Join_Full";
    case fight::E_SeatInUse: return "Join_Twice";
    case fight::E_OtherVersion: return "Join_OtherVersion";
    case fight::E_TooManyTries: return "Join_TooManyTries";
    case fight::E_SentAway: return "Join_SentAway";
    // Also for E_FieldNotExist, which AskAround keeps as a reason while it goes on to the next
    // place.
    default: return "Join_Closed";
  }
}

struct SeatAnswer {
  std::string refusal;
  fight::SeatRsp seat;
  NetModule::EndPoint relay;  // that has given it
};

// Whoever listens at a place may be another host, or no relay at all. The first one that is heard tells why there is no
// seat.
SeatAnswer AskAround(const std::vector<NetModule::EndPoint>& places, const fight::SeatReq& request,
                     std::chrono::milliseconds patience) {
  // One deadline for all places together, so a longer list doesn't make the player wait longer.
  const auto end = std::chrono::steady_clock::now() + patience;
  SeatAnswer answer;
  for (const NetModule::EndPoint& place : places) {
    const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(end - std::chrono::steady_clock::now());
    if (left.count() <= 0) break;
    try {
      // Half of what is left: of 2500 ms a silent first place uses up to 1250 and a second one
      // 625, so there is still time for those after them.
      const fight::LsErr error = LockstepModule::AskForSeat(place, request, left / 2, answer.seat);  // some only listen
      if (error == fight::E_OK) return {"", answer.seat, place};
      // These two may come from another host who knows nothing of this key, so the search goes on.
      // Any other refusal comes from the right lounge and ends it.
      const bool isElsewhere = error == fight::E_FieldNotExist || error == fight::E_TooManyTries;
      if (!isElsewhere) return {Refusal(error), {}, place};
      if (answer.refusal.empty()) answer.refusal = Refusal(error);
    } catch (const NetModule::RefusedError&) {
      if (answer.refusal.empty()) answer.refusal = "Join_Closed";
    } catch (const Error& error) {
      // Leaves the refusal empty, so that places which never answer properly end as Join_NoHost,
      // unless another one has given a reason.
      InfoLockstep("Nobody gives a seat: {0}", error.what());
    }
  }
  if (answer.refusal.empty()) answer.refusal = "Join_NoHost";
  return answer;
}

}  // namespace

FightSvrManager::FightSvrManager() : seen(std::make_unique<fight::SeatRsp>()), program(NewName()) {}
FightSvrManager::~FightSvrManager() = default;

Task<bool> FightSvrManager::StartFightServerByQuonn() {
  if (_localFightSvr) co_return false;
  _localFightSvr = std::make_unique<FightServer::FightSvr>();
  // The settings all have to be made before StartFightServer below.
  _localFightSvr->SetFieldFinishCallBack(
      [this](const fight::FieldInfo& room, const fight::HashErrorNty* error) { OnFieldFinish(room, error); });
  _localFightSvr->SetCfgSaveFileDir(AssetManagerBase::GetWritablePath("localFightServerData"));
  _localFightSvr->SetCfgOfflineDestroyFieldTimeoutMs(patienceForPlayersMs);
  known.Load();
  // Asks for the port of last time, since the code that friends hold contains it. ChooseCode gives
  // that code up if the relay listens elsewhere.
  _localFightSvr->SetCfgTcpPort(known.port);
  if (_localFightSvr->StartFightServer()) co_return true;
  SvrErr("start local fight server failed!");
  co_return false;
}

void FightSvrManager::StopFightServerByQuonn() {
  // Otherwise a server that is later started by itself would be stopped by Update as soon as it
  // had no rooms.
  endsWithRooms = false;
  // The member is emptied first, so IsFightServerOpen is already false while the server stops, and
  // a second call does nothing.
  if (const auto server = std::exchange(_localFightSvr, nullptr)) server->StopFightServer();
}

void FightSvrManager::StopFightField(const std::string& fieldId) {
  SvrInfo("StopFightField: {0}", fieldId);
  if (_localFightSvr) _localFightSvr->StopFightField(fieldId);
}

// ---- Where the others find this device

bool FightSvrManager::IsPrivateIPAddress(const std::string& address) {
  in_addr parsed{};
  // inet_pton gives 1 only for a well-formed IPv4 address, so any other text counts as not
  // private. It writes network byte order, hence ntohl.
  const bool isPrivate = inet_pton(AF_INET, address.c_str(), &parsed) == 1 && IsPrivate(ntohl(parsed.s_addr));
  SvrInfo("Checking IP:{0}, private:{1}", address, isPrivate);
  return isPrivate;
}

List<std::string> FightSvrManager::GetLocalPrivateIPAddresses() {
  List<std::string> found = AddressesOfCards();
  std::erase_if(found, [](const std::string& address) { return !IsPrivateIPAddress(address); });
  return found;
}

// Takes the first private address of a card, then what the device's own name resolves to, then the
// first card outside 127. The result is empty if none of them gives anything.
std::string FightSvrManager::GetLocalIpAddr() {
  std::string address;
  const List<std::string> found = GetLocalPrivateIPAddresses();
  if (!found.empty()) {
    address = found[0];
  } else {
    try {
      char name[256] = {};
      // One byte less than the zeroed buffer, so the name stays terminated even if it is cut
      // short.
      gethostname(name, sizeof name - 1);
      const NetModule::EndPoint own = NetModule::EndPoint::Resolve(name, 0);
      const std::string text = own.ToString();
      SvrInfo("Checking IP:{0}", text);
      // 127 in the top byte is the device itself, which others can't reach. The port behind the
      // colon is cut off.
      if (own.address >> 24 != 127) address = text.substr(0, text.find(':'));
    } catch (const Error& error) {
      SvrErr("Error getting local IP: {0}", error.what());
    }
  }
  if (address.empty()) {  // the name of many a device leads to itself only
    const List<std::string> cards = AddressesOfCards();
    const auto reachable = std::ranges::find_if(cards, [](const std::string& one) { return !one.starts_with("127."); });
    if (reachable != cards.end()) address = *reachable;
  }
  SvrInfo("get local ip addr: {0}", address);
  return address;
}

std::string FightSvrManager::GetTcpAddr() const {
  return _localFightSvr ? WithPort(GetLocalIpAddr(), _localFightSvr->GetTcpPort()) : "";
}
std::string FightSvrManager::GetPingAddr() const {
  return _localFightSvr ? WithPort(GetLocalIpAddr(), _localFightSvr->GetPingPort()) : "";
}
std::string FightSvrManager::GetHttpAddr() const { return _localFightSvr ? _localFightSvr->GetHttpAddr() : ""; }

// ---- Rooms

std::shared_ptr<fight::ApiCreateFieldPostRes> FightSvrManager::MakeRoom(const fight::ApiCreateFieldPostReq& request) const {
  if (!_localFightSvr) {
    ErrorLockstep("create local fight field failed! local fight server not open!");
    return nullptr;
  }
  const auto answer = _localFightSvr->CreateFightField(request);
  if (!answer) {
    ErrorLockstep("create local fight field failed! get null!");
    return nullptr;
  }
  // The others connect to this address, so it has to be the one of this device in the network.
  answer->set_tcp_addr(GetTcpAddr());
  // The token is left blank in the log.
  InfoLockstep("create local fight field success! fieldID={0}, token={1}, tcpAddr={2}", answer->field_id(), "",
               answer->tcp_addr());
  return answer;
}

Task<Any> FightSvrManager::CreateFightField(Bytes request) {
  const auto answer = MakeRoom(NetModule::ReadBody<fight::ApiCreateFieldPostReq>(request));
  co_return answer ? MessageToAny(answer) : Any();
}

Task<Any> FightSvrManager::CreateFightFieldByHttp(Bytes request) {
  const Ref<FightSvrManager> self(this);
  const Ref<RestRequest> call = DelegatedBehaviourHttpEx::Request(*this, "localfight", "/createfight/");
  if (!call) co_return Any();
  const RestAsyncResult result =
      co_await call->SetAllowCompress(false)->PerformAsync(Moxa::Network::Rest::Method::POST, request);
  if (!result.Response) {
    ErrorLockstep("create local fight field failed! status={0}, resp={1}, msg={2}", result.Error->Status,
                  result.Error->Response.value_or(""), result.Error->what());
    co_return Any();
  }
  const auto answer = ProtoExtension::FromJson<fight::ApiCreateFieldPostRes>(
      Moxa::Network::Rest::UnpackBody(*result.Response->Easy).value_or(""));
  // A failed request gives an empty result, but an answer that can't be read as a room throws, so
  // callers have to expect both.
  if (!answer) throw FormatError("The answer is no room.");
  answer->set_tcp_addr(self->GetTcpAddr());
  InfoLockstep("create local fight field success! fieldID={0}, token={1}, tcpAddr={2}", answer->field_id(), "",
               answer->tcp_addr());
  co_return MessageToAny(answer);
}

void FightSvrManager::ConnectFightSvr(const Bytes& enterFightNotify, const std::string& tcpAddr) {
  InfoLockstep("Connect local FightSvr fight field success!");
  const auto notice =
      std::make_shared<world::EnterFightNotify>(NetModule::ReadBody<world::EnterFightNotify>(enterFightNotify));
  CommunicationManager::Instance()->ConnectService()->EnterFightImpl(notice, tcpAddr);
}

// Called by a thread of the server. Requests are made on the main one.
void FightSvrManager::OnFieldFinish(const fight::FieldInfo& room, const fight::HashErrorNty* error) {
  InfoLockstep("OnFieldFinish called! fieldid:{0}, hashErr:{1}", room.id(), error != nullptr);
  // The event is built here, on the thread of the server, because room and error are only
  // references and may be gone when the main loop gets to it.
  MainLoop::Post([event = DescribeEnd(room, error)] {
    // Looked up when the task runs instead of being captured, as the manager may have gone by
    // then.
    const Ptr<FightSvrManager> manager = Instance();
    const Ref<RestRequest> request =
        manager ? DelegatedBehaviourHttpEx::Request(*manager, "world", "/ReportClientAnalyticEvent/", true) : nullptr;
    if (!request || !request->HasToken()) return;  // nobody has signed in
    const std::string bytes = ProtoExtension::ByteString(event);
    request->SetBackground(true)->Perform(
        Moxa::Network::Rest::Method::POST, {bytes.begin(), bytes.end()},
        [](Ref<RestResponse>) { InfoLockstep("report local fight finish ok"); },
        [](Ref<RestError> failure) {
          ErrorLockstep("report local fight finish failed! err:{0}", failure->what());
          return true;
        });
  });
}

// ---- Seats for the others

std::string FightSvrManager::VersionOfThisProgram() {
  // The packer writes it: it differs as soon as any of the content does.
  const auto assets = AssetManagerBase::Instance();
  const std::optional<Bytes> content = assets ? assets->LoadRawBytes("content.version") : std::nullopt;
  // Without the content file only the program version and the line break remain.
  return Moxa::Native::HostInfo::appVersion + "\n" + (content ? std::string(content->begin(), content->end()) : "");
}

Task<std::string> FightSvrManager::JoinByCode(std::string text) {
  const std::optional<JoinCode> code = JoinCode::FromText(text);
  if (!code) co_return "Join_WrongCode";
  const Ref<FightSvrManager> self(Instance());
  self->known.Load();
  // Brought into the one written form, so that the comparison with OwnCode and the search among
  // known seats don't depend on how it was typed.
  text = code->ToText();
  const bool isOwn = text == self->OwnCode;
  Visit visit;
  // The host returns to seat 1 with his own token. For others, a token from an earlier stay is
  // what gives them their old seat back.
  visit.seat = isOwn ? KnownRooms::Seat{text, self->ownToken, "1"} : self->known.SeatAt(text);
  // Set in either case, because Ask finds the places and the key through it.
  visit.seat.code = text;
  if (isOwn) visit.relay = self->ownRelay;
  co_return co_await self->Ask(visit);
}

// As somebody without a seat who leaves
Task<std::string> FightSvrManager::LookForLounge(std::string code) {
  Visit visit;
  visit.seat.code = code;
  // Makes Ask return before TakeSeat, so the seat this player has now stays as it is.
  visit.leaves = true;
  return Ask(visit);
}

Task<std::string> FightSvrManager::VisitLounge(std::string scene, bool begins) {
  Visit visit = visited;
  // Lets Ask drop the answer if the player has moved to another lounge in the meantime.
  visit.isAgain = true;
  visit.scene = scene;
  visit.begins = begins;
  return Ask(visit);
}

Task<std::string> FightSvrManager::KeepSeat() {
  Visit visit = visited;
  // Being away keeps the seat alive, but Ask then doesn't enter a match that the answer names.
  visit.isAgain = visit.isAway = true;
  return Ask(visit);
}

Task<std::string> FightSvrManager::SendAway(int32_t seat) {
  Visit visit = visited;
  visit.isAgain = true;
  visit.sendsAway = seat;
  return Ask(visit);
}

void FightSvrManager::LeaveLounge() {
  // Emptied before the request goes out: the answer to a visit still under way then finds another
  // code in visited and can't put the player back into his seat.
  Visit visit = std::exchange(visited, {});
  seen->Clear();
  visit.leaves = true;
  if (!visit.seat.code.empty()) Ask(visit).Forget();
}

Task<std::string> FightSvrManager::Ask(Visit visit) {
  // Stays below the three seconds that JoinByCode promises.
  constexpr std::chrono::milliseconds patience(2500);
  const Ref<FightSvrManager> self(this);
  const std::optional<JoinCode> code = JoinCode::FromText(visit.seat.code);
  if (!code) co_return "Join_Closed";
  std::vector<NetModule::EndPoint> places = code->Places();
  const auto last = std::ranges::find(places, visit.relay.port, &NetModule::EndPoint::port);
  // Moves the place that answered last to the front, and the others keep their order: A, B, C with
  // C as the last one becomes C, A, B.
  if (last != places.end()) std::rotate(places.begin(), last, last + 1);
  fight::SeatReq request;
  request.set_key(std::to_string(code->key));
  request.set_token(visit.seat.token);
  request.set_fighter_id(visit.seat.number);
  request.set_version(VersionOfThisProgram());
  request.set_program(program);
  request.set_user_data(AboutPlayer);
  request.set_leaves(visit.leaves);
  request.set_is_away(visit.isAway);
  request.set_ex_data(visit.scene);
  request.set_begins(visit.begins);
  // 0 means that nobody is sent away, and the field then stays unset.
  if (visit.sendsAway != 0) request.set_sends_away(std::to_string(visit.sendsAway));
  // Everything is copied into the task, as it runs on another thread.
  const SeatAnswer answer = co_await MainLoop::RunOnWorker([=] { return AskAround(places, request, patience); });
  if (!self) co_return "Join_Closed";  // the game has begun anew meanwhile
  // For example, the player leaves while his visit of this second is under way: visited is empty
  // by then, the codes differ, and the answer is dropped without taking the seat.
  const bool hasLeft = visit.leaves || (visit.isAgain && self->visited.seat.code != visit.seat.code);
  if (!answer.refusal.empty() || hasLeft) co_return answer.refusal;
  const fight::SeatRsp& seat = answer.seat;
  // Either a scene that can be played here, or neither scene nor room, as between two matches. A
  // room without a scene is turned down.
  const bool isMatchKnown = IsFightScene(seat.ex_data()) || (seat.ex_data().empty() && seat.field_id().empty());
  // The seat number must be above 0. Text that is no number counts as 0 too, so value() further
  // down always has something to give.
  if (ParseNumber<uint64_t>(seat.fighter_id()).value_or(0) == 0 || !isMatchKnown) co_return "Join_OtherVersion";
  self->TakeSeat(visit.seat.code, answer.relay, seat);
  // The seat has been stored by now, so a player who is away keeps it without being drawn into the
  // match.
  if (!seat.field_id().empty() && !visit.isAway)
    EnterNext(seat.field_id(), seat.token(), answer.relay.ToString(), ParseNumber<uint64_t>(seat.fighter_id()).value(),
              seat.ex_data());
  co_return "";
}

void FightSvrManager::TakeSeat(const std::string& code, const NetModule::EndPoint& relay, const fight::SeatRsp& seat) {
  visited.seat = {code, seat.token(), seat.fighter_id()};
  visited.relay = relay;
  *seen = seat;
  known.Load();
  // Visits come each second, so the file is written only when the lounge or the token has changed.
  // The player's own lounge is not remembered among those of friends.
  if (code != OwnCode && (FriendsCode() != code || known.SeatAt(code).token != seat.token())) {
    known.Remember(visited.seat);
    known.Save();
  }
}

void FightSvrManager::EnterNext(const std::string& room, const std::string& token, const std::string& address, uint64_t seat,
                                const std::string& scene) {
  // EnterNext runs for every answer that still names a room, and after a return to a match under
  // way, so the room may be one he has been in.
  constexpr bool mayHaveBeenThere = true;  // the relay then lets it in again
  PvpMatch::SetRoomInfo(room, token, address, "", "", mayHaveBeenThere);
  PvpDefine::ls_info->seat = seat;
  MatchScene = scene;
}

Bytes FightSvrManager::LoungeAsSeen() const {
  const std::string bytes = seen->SerializeAsString();
  return {bytes.begin(), bytes.end()};
}

std::string FightSvrManager::FriendsCode() {
  known.Load();
  return known.seats.empty() ? "" : known.seats.front().code;
}

bool FightSvrManager::HasLounge() {
  known.Load();
  // 0 stands for no lounge. CloseHosted writes it, and ChooseCode never draws it.
  return known.key != 0;
}

std::string FightSvrManager::OpenLounge() {
  // All three are needed: a code may outlive its server, and a server may run without a lounge.
  const bool isOpen = !OwnCode.empty() && _localFightSvr && _localFightSvr->HasLounge();
  if (!isOpen) return OpenFor("", 0);
  TakeOwnSeat("");
  return OwnCode;
}

void FightSvrManager::TakeOwnSeat(const std::string& scene) {
  visited = {};
  visited.seat = {OwnCode, ownToken, "1"};
  visited.relay = ownRelay;
  // Fills in by hand what a visit would have brought, so that LoungeAsSeen shows the host in seat
  // 1 before the relay has been asked.
  seen->Clear();
  seen->set_fighter_id("1");
  seen->set_ex_data(scene);
  fight::SeatInfo& own = *seen->add_seats();
  own.set_fighter_id("1");
  own.set_state(fight::ESS_Here);
  own.set_user_data(AboutPlayer);
}

std::string FightSvrManager::HostFight(const std::string& scene, int32_t seats) {
  constexpr int32_t fewest = 2, most = 4;
  // Any other scene or number of seats gives an empty code, and no server is started for it.
  return IsFightScene(scene) && seats >= fewest && seats <= most ? OpenFor(scene, seats) : "";
}

// The one that friends have, as long as it leads here and no other window of this player's has opened his lounge.
JoinCode FightSvrManager::ChooseCode() const {
  constexpr std::chrono::milliseconds patience(300);
  if (known.key != 0) {
    // The saved key and port with the address of today: in another network this makes another code
    // from the same key.
    const JoinCode code{{ownRelay.address, static_cast<uint16_t>(known.port)}, known.key};
    const std::vector<NetModule::EndPoint> places = code.Places();
    fight::SeatReq question;
    question.set_key(std::to_string(code.key));
    question.set_version(VersionOfThisProgram());
    question.set_leaves(true);  // so it takes no seat
    // If the relay couldn't get its old port again, the saved code would lead past it.
    const bool leadsHere = std::ranges::find(places, ownRelay.port, &NetModule::EndPoint::port) != places.end();
    // An empty refusal means that a relay has accepted the question, so the lounge is already open
    // in another window and a new code is needed. With an open lounge on this relay nobody is
    // asked. Otherwise the question holds up the caller, for about 300 ms at most.
    if (leadsHere && (_localFightSvr->HasLounge() || !AskAround(places, question, patience).refusal.empty())) return code;
  }
  std::random_device chance;
  // Two draws make 64 bits. The remainder runs from 0 to keys - 2, so adding 1 gives 1 to keys -
  // 1: if keys were 1000, 998 would become 999 and 999 would become 1.
  return {ownRelay, 1 + (uint64_t{chance()} << 32 | chance()) % (JoinCode::keys - 1)};
}

std::string FightSvrManager::OpenFor(const std::string& scene, int32_t seats) {
  if (!_localFightSvr) {
    // The lines below use the server at once. They can do so because the start has no co_await in
    // it.
    StartFightServerByQuonn().Forget();
    // Only for a server opened here. One that was already running is left to whoever started it.
    endsWithRooms = true;
  }
  // Without a port nobody could come. Nothing has been saved yet, so the earlier code stays known.
  if (_localFightSvr->GetTcpPort() == 0) return "";
  // Without a network the lounge still opens, but only for programs on this device.
  const std::string network = GetLocalIpAddr(), address = network.empty() ? "127.0.0.1" : network;
  ownRelay = NetModule::EndPoint::Resolve(address, static_cast<uint16_t>(_localFightSvr->GetTcpPort()));
  known.Load();
  const JoinCode code = ChooseCode();
  fight::ApiCreateFieldPostReq match;
  match.set_specify_fieldid(NewName());
  match.set_version(VersionOfThisProgram());
  // About 30 frames a second, as 1000 / 33 is a little over 30.
  match.set_frame_interval_ms(33);
  match.set_max_lifetime_secs(6 * 3600);  // the fens may take an evening
  match.set_open_hash_check(true);
  match.set_max_hasherrnty_count(100);
  const auto answer = _localFightSvr->OpenLounge(match, std::to_string(code.key), scene, static_cast<size_t>(seats));
  // Everything below changes saved or visible state, so it waits until the relay has really opened
  // the lounge.
  if (!answer) return "";
  ownToken = answer->token();
  OwnCode = code.ToText();
  // Has to be worked out before known.code is overwritten below. The first code ever, or the first
  // after CloseHosted, doesn't count as new, since known.code is empty then.
  IsCodeNew = !known.code.empty() && known.code != OwnCode;
  known.key = code.key;
  known.port = code.relay.port;
  known.code = OwnCode;
  known.Save();
  TakeOwnSeat(scene);
  // The host sits in seat 1, as TakeOwnSeat has noted, and goes to the match without asking his
  // own relay.
  if (!answer->field_id().empty()) EnterNext(answer->field_id(), ownToken, ownRelay.ToString(), 1, scene);
  return OwnCode;
}

void FightSvrManager::CloseHosted() {
  if (OwnCode.empty()) return;
  if (_localFightSvr) _localFightSvr->CloseLounge();
  known.Load();
  // Saved as well, so that HasLounge stays false after a new start and the next lounge gets a
  // fresh key.
  known.key = 0;
  known.code.clear();
  known.Save();
  // Compared before OwnCode is cleared. A host who is sitting in somebody else's lounge keeps that
  // seat.
  if (visited.seat.code == OwnCode) {
    visited = {};
    seen->Clear();
  }
  OwnCode.clear();
}

// Who has opened it for a match needs it no longer: others could reach its ports.
void FightSvrManager::Update() {
  // OpenFor starts the server and opens its room in one go, so this can't come between the two.
  if (endsWithRooms && _localFightSvr && !_localFightSvr->HasRooms()) StopFightServerByQuonn();
}

}  // namespace zarn
