#pragma once

#include <sys/types.h>

#include <map>
#include <string>
#include <vector>

#include "LsApi.pb.h"
#include "net/fight_server/fight_svr.h"

namespace zarn {

// A match between several programs: this one has the relay, and starts itself again for each player. What the players do
// hangs on the frame; they write down the state of the battle after each step.
//
//   Match match("ScenePvpBoss", {.steps = 300});
//   match.Start("1");
//   match.Start("2", {{"CHANGE", "100 hp"}});
//   match.Join();
//   match.ExpectEqual("1", "2");
class Match {
 public:
  using Settings = std::map<std::string, std::string>;  // see match_client_test.cpp
  struct Room {
    uint32_t steps = 0;  // 0: until somebody ends it
    int seats = 2;
    int intervalMs = 33;  // as in play: a busy machine would always be behind shorter ones
    bool explores = false;  // whoever is in the fens wants to win
    std::string_view run;   // through the fens, that the first player has brought
  };

  Match(std::string scene, const Room& size);
  ~Match();

  // The setting PROGRAM names another build of this one.
  void Start(const std::string& seat, Settings settings = {});
  void Kill(const std::string& seat);      // as if its device had lost power
  void BringBack(const std::string& seat);  // killed, started again, and in the fight
  void Hold(const std::string& seat);      // as if it had fallen asleep
  void Release(const std::string& seat);
  void Join();                         // all have to end well
  void Join(const std::string& seat);

  // The step, and what the battle was after it
  std::map<uint32_t, std::string> StatesOf(const std::string& seat) const;
  uint32_t LastStepOf(const std::string& seat) const;
  void WaitForStep(const std::string& seat, uint32_t step) const;
  // All steps from `first` on that both have seen, at least so many
  void ExpectEqual(const std::string& one, const std::string& other, uint32_t first = 0, size_t least = 100) const;
  // The step, and the first of its fields that differs: "97 1002.hp 90 / 89"
  std::string FirstFieldThatDiffers(const std::string& one, const std::string& other, uint32_t first = 0) const;
  std::string FirstCallThatDiffers(const std::string& one, const std::string& other) const;
  std::string FileOf(const std::string& seat, const std::string& kind) const { return folder + "/" + seat + "." + kind; }
  // Of what a seat has received, as the client reads it
  std::string SaveReplay(const std::string& seat) const;

  FightServer::FightSvr server;

 private:
  const std::string scene, folder;
  const uint32_t steps;
  const bool explores;
  ::orvane::orvservice::fight::ApiCreateFieldPostReq room;
  std::string token;
  std::map<std::string, pid_t> clients;
};

std::vector<std::string> ReadLines(const std::string& path);

}  // namespace zarn
