#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace zarn {

// The way to friends, from one start of the program to the next. It lies in the player's folder, where nobody else can read
// it.
class KnownRooms {
 public:
  struct Seat {
    std::string code, token, number;
  };

  uint64_t key = 0;         // of this device's own lounge; 0: it has none
  int32_t port = 0;         // in its code
  std::string code;         // by which friends have found it last
  std::vector<Seat> seats;  // that this player has had with others, the last one first

  Seat SeatAt(const std::string& roomCode) const;  // an empty one without a seat there
  void Remember(const Seat& seat);

  void Load();  // when another player has signed in since, or another window of the game has changed it
  void Save();

 private:
  std::string file, mark;  // no file: there is nowhere to keep it
};

}  // namespace zarn
