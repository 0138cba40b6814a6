#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>

namespace zarn {

// What codes are made of, from one start of the program to the next, so that friends keep theirs. It lies in the player's
// folder, where nobody else can read it.
class KnownRooms {
 public:
  struct Room {
    std::string id, token;
  };

  std::unordered_map<std::string, Room> own;  // the last one of each scene
  int32_t port = 0;                           // at which this device carried them
  std::string friendsCode;                    // by which the player has gone to somebody else last

  void Load();  // when another player has signed in since
  void Save() const;

 private:
  std::string file;  // empty: there is nowhere to keep it
};

}  // namespace zarn
