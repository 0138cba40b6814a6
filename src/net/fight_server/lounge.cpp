#include "net/fight_server/lounge.h"

#include <algorithm>

#include "LsApi.pb.h"
#include "net/fight_server/fight_field.h"
#include "net/fight_server/server_log.h"

namespace zarn::FightServer {

namespace fight = ::orvane::orvservice::fight;

namespace {

constexpr int64_t absentAfterMs = 3000;    // who is there asks each second
constexpr int64_t keepsSeatMs = 60'000;    // for who reads a result, or was cut off
constexpr int64_t mayBeEmptyMs = 600'000;
constexpr int64_t waitsForHostMs = 20'000;  // until another one may begin
constexpr int32_t gatheringMs = 20'000;    // for those who were there when it began
constexpr int64_t unawareAfterMs = 6000;   // who hasn't asked since doesn't know of it, and won't come
constexpr size_t mostUserData = 500;       // what a seat brings is told to all

}  // namespace

Lounge::Lounge(const Request& match, std::string key, std::string hostToken, MakeMatch make, std::function<int64_t()> clock)
    : Key(std::move(key)),
      usual(std::make_unique<Request>(match)),
      makeMatch(std::move(make)),
      now(std::move(clock)),
      hostMissedSince(now()),
      usedAt(now()) {
  seats[0].token = std::move(hostToken);
  seats[0].knownAt = now();
}

Lounge::~Lounge() = default;

bool Lounge::IsHere(size_t place) const {
  return !seats[place].token.empty() && seats[place].visitedAt != 0 && now() - seats[place].visitedAt < absentAfterMs;
}

// Whoever has a part in a match keeps his seat. The first one belongs to whoever has opened the lounge.
bool Lounge::IsFree(size_t place) const {
  const Seat& seat = seats[place];
  const bool isKept = !seat.token.empty() && now() - seat.knownAt < keepsSeatMs;
  return place > 0 && !isKept && !(match && match->HasPart(NameOf(place)) && !match->Awaits(NameOf(place)));
}

// Friends needn't wait for a host who has gone to the kitchen.
size_t Lounge::Leader() const {
  if (match || IsHere(0) || now() - hostMissedSince < waitsForHostMs) return 0;
  for (size_t place = 1; place < seatCount; ++place) {
    if (IsHere(place)) return place;
  }
  return 0;
}

// Who plays along stays until the match is over.
void Lounge::SendAway(const std::string& name) {
  for (size_t place = 1; place < seatCount; ++place) {
    if (NameOf(place) != name || (match && match->HasPart(name))) continue;
    for (const std::string& secret : {seats[place].token, seats[place].program}) {
      if (!secret.empty()) sentAway.insert(secret);
    }
    seats[place] = {};
  }
}

size_t Lounge::FindSeat(std::string Seat::*secret, const std::string& value) const {
  const auto isOwn = [&](const Seat& seat) { return !value.empty() && seat.*secret == value; };
  return static_cast<size_t>(std::ranges::find_if(seats, isOwn) - std::begin(seats));
}

// One that a match waits for comes first, then the one that he had before: all keep their colours.
size_t Lounge::TakeFreeSeat(const std::string& newToken, const std::string& wanted) {
  size_t found = seatCount;
  int most = 0;
  for (size_t place = seatCount; place-- > 0;) {
    const bool isAwaited = match && match->Awaits(NameOf(place)), isWanted = NameOf(place) == wanted;
    const int worth = 2 * isAwaited + isWanted;
    if (!IsFree(place) || worth < most) continue;
    most = worth;
    found = place;
  }
  if (found == seatCount) return found;
  seats[found] = {};
  seats[found].token = newToken;
  if (match) match->Admit(NameOf(found), newToken);
  return found;
}

fight::LsErr Lounge::Visit(const fight::SeatReq& request, const std::string& newToken, fight::SeatRsp& answer) {
  if (request.version() != usual->version()) return fight::E_OtherVersion;
  if (sentAway.contains(request.token()) || sentAway.contains(request.program())) return fight::E_SentAway;
  size_t place = FindSeat(&Seat::token, request.token());
  if (request.leaves()) {
    if (place > 0 && place < seatCount && seats[place].program == request.program()) seats[place] = {};
    return fight::E_OK;
  }
  // The answer with his token may have been lost. The host has got his without asking.
  if (const size_t same = FindSeat(&Seat::program, request.program()); place == seatCount && same > 0) place = same;
  if (place == seatCount) place = TakeFreeSeat(newToken, request.fighter_id());
  if (place == seatCount) return fight::E_NoFreeSeat;
  Seat& seat = seats[place];
  const bool isOther = !seat.program.empty() && seat.program != request.program();
  if (isOther && (IsHere(place) || (match && match->Hears(NameOf(place))))) return fight::E_SeatInUse;
  seat.program = request.program();
  if (request.user_data().size() <= mostUserData) seat.userData = request.user_data();
  seat.knownAt = now();
  if (!request.is_away()) seat.visitedAt = now();
  if (place == 0) SendAway(request.sends_away());
  const bool leads = place == Leader();
  if (leads && !request.ex_data().empty()) played = request.ex_data();
  if (leads && request.begins() && !match) Begin(played);
  seat.knowsMatch = match != nullptr;
  Describe(place, answer);
  return fight::E_OK;
}

void Lounge::Describe(size_t place, fight::SeatRsp& answer) const {
  answer.set_fighter_id(NameOf(place));
  answer.set_token(seats[place].token);
  answer.set_ex_data(played);
  answer.set_is_playing(match != nullptr);
  answer.set_leader_id(NameOf(Leader()));
  if (match && match->HasPart(NameOf(place))) answer.set_field_id(match->FieldId);
  for (size_t other = 0; other < seatCount; ++other) {
    if (seats[other].token.empty() || (other != place && IsFree(other))) continue;
    fight::SeatInfo& told = *answer.add_seats();
    told.set_fighter_id(NameOf(other));
    told.set_user_data(seats[other].userData);
    const bool isPlaying = match && match->HasPart(NameOf(other));
    told.set_state(isPlaying ? fight::ESS_Playing : IsHere(other) ? fight::ESS_Here : fight::ESS_Away);
    told.set_is_late(isPlaying && match->WaitsFor(NameOf(other)));
  }
}

std::shared_ptr<FightField> Lounge::Begin(const std::string& whatIsPlayed, size_t players) {
  played = whatIsPlayed;
  Request request = *usual;
  request.set_specify_fieldid(Format("{0}_{1}", usual->specify_fieldid(), ++matchCount));
  request.set_fighters_bring_data(true);
  if (players == 0) request.set_gathering_ms(gatheringMs);
  std::vector<std::string> tokens;
  for (size_t place = 0; place < seatCount; ++place) {
    if (!IsHere(place) && place >= players) continue;
    fight::FighterInfo& fighter = *request.add_fighter_infos();
    fighter.set_id(NameOf(place));
    fighter.set_team_id(static_cast<int32_t>(place) + 1);  // in the arena each is alone
    tokens.push_back(seats[place].token);
  }
  match = tokens.size() > 1 ? makeMatch(request, std::move(tokens)) : nullptr;
  for (Seat& seat : seats) seat.knowsMatch = false;
  SvrInfo("a match begins, fieldID:{0}, fighters:{1}", request.specify_fieldid(), request.fighter_infos_size());
  return match;
}

void Lounge::Update() {
  if (match || IsHere(0)) hostMissedSince = now();
  for (size_t place = 0; place < seatCount; ++place) {
    if (match || IsHere(place)) usedAt = now();
  }
  if (!match) return;
  for (size_t place = 0; place < seatCount; ++place) {
    if (match->Hears(NameOf(place))) seats[place].knownAt = now();
    else if (!seats[place].knowsMatch && now() - seats[place].visitedAt > unawareAfterMs)
      match->GatherWithout(NameOf(place));
  }
  if (IsMatchDeserted()) End();  // nobody has to wait until it closes by itself
  if (match->IsOver()) match = nullptr;
}

// All who have a part in it are here instead.
bool Lounge::IsMatchDeserted() const {
  for (size_t place = 0; place < seatCount; ++place) {
    const std::string name = NameOf(place);
    if (match->HasPart(name) && (!IsHere(place) || match->Awaits(name) || match->Hears(name))) return false;
  }
  return true;
}

void Lounge::End() {
  if (match) match->CloseReason = fight::E_Normal;
}

bool Lounge::IsForsaken() const { return now() - usedAt > mayBeEmptyMs; }

}  // namespace zarn::FightServer
