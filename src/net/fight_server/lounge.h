#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "net/transport/transport_clock.h"

namespace orvane::orvservice::fight {
class ApiCreateFieldPostReq;
class SeatReq;
class SeatRsp;
enum LsErr : int;
}  // namespace orvane::orvservice::fight

namespace zarn::FightServer {

class FightField;

// Where friends meet before a match, and again after it. Whoever knows its key gets a seat, and says every second that he is
// still there; the answer tells who else is, what is to be played, and the match in which he has a part. The first seat is
// the host's, who chooses and begins, and can send others away. While he stays away, one of those who wait leads.
//
// Each seat has a token of its own, in the lounge as in its matches, and keeps its number.
class Lounge {
 public:
  using Request = ::orvane::orvservice::fight::ApiCreateFieldPostReq;
  using MakeMatch = std::function<std::shared_ptr<FightField>(const Request&, std::vector<std::string> tokens)>;

  static constexpr size_t seatCount = 4;

  // Every match is like the first request, which brings the name that theirs begin with, and the version that all must have.
  Lounge(const Request& match, std::string key, std::string hostToken, MakeMatch makeMatch,
         std::function<int64_t()> now = &NetModule::NowMillis);
  ~Lounge();

  const std::string Key;

  // A seat that nobody has gets the new token.
  ::orvane::orvservice::fight::LsErr Visit(const ::orvane::orvservice::fight::SeatReq& request, const std::string& newToken,
                                           ::orvane::orvservice::fight::SeatRsp& answer);
  // For those who are there, and for as many more as are missing at so many players. Nobody plays alone.
  std::shared_ptr<FightField> Begin(const std::string& whatIsPlayed, size_t players = 0);
  void Update();
  void End();  // with its match
  bool IsForsaken() const;  // by all
  bool HasSeat(const std::string& token) const { return FindSeat(&Seat::token, token) != seatCount; }

 private:
  struct Seat {
    std::string token, program, userData;
    int64_t visitedAt = 0;  // the last time
    int64_t knownAt = 0;  // the last sign of life, here or in a match
    bool knowsMatch = false;
  };

  static std::string NameOf(size_t place) { return std::to_string(place + 1); }
  bool IsHere(size_t place) const;
  bool IsFree(size_t place) const;
  size_t Leader() const;
  void SendAway(const std::string& name);
  size_t FindSeat(std::string Seat::*secret, const std::string& value) const;
  size_t TakeFreeSeat(const std::string& newToken, const std::string& wanted);
  bool IsMatchDeserted() const;
  void Describe(size_t place, ::orvane::orvservice::fight::SeatRsp& answer) const;

  const std::unique_ptr<const Request> usual;
  const MakeMatch makeMatch;
  const std::function<int64_t()> now;
  Seat seats[seatCount];
  std::string played;
  std::shared_ptr<FightField> match;  // that runs
  int matchCount = 0;
  int64_t hostMissedSince, usedAt;  // while there is a match, or somebody
  std::set<std::string> sentAway;  // tokens and programs
};

}  // namespace zarn::FightServer
