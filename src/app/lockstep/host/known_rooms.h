#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

namespace zarn {

// The way into rooms, from one start of the program to the next. It lies in the player's folder, where nobody else can read
// it.
class KnownRooms {
 public:
  struct Room {
    std::string id;
    uint64_t key = 0;
  };
  struct Seat {
    std::string code, token;
  };

  std::unordered_map<std::string, Room> own;  // the last one of each scene
  int32_t port = 0;                           // at which this device carried them
  std::vector<Seat> seats;                    // that this player has had in rooms of others, the last one first

  std::string TokenFor(const std::string& code) const;  // empty without a seat there
  void Remember(const Seat& seat);

  void Load();  // when another player has signed in since, or another window of the game has changed it
  void Save();

 private:
  std::string file, mark;  // no file: there is nowhere to keep it
};

}  // namespace zarn
