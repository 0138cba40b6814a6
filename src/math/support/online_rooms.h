#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/core/list.h"
#include "engine/core/marks.h"
#include "engine/core/pointers.h"

namespace orvane::zarn::client {
class PvpPlayer;
}

// What online modes know of a fight room, its members, the waiting room, and of what the player has prepared.
namespace zarn {

class PvpNetPlayerInfo : public Object {
 public:
  uint64_t playerUid = 0;
  int32_t heroId = 0;  // 0: unset
  int32_t skinId = 0;  // 0: the hero's first one
  std::string playerName;
  int32_t teamId = 0;
  int32_t summonerSkillId = 0;
  bool enterNextStage = false, changeSceneOver = false, hashError = false;  // announced by the member
  int32_t index = 0;     // in the room's list, which is also its number in the frames
  int32_t netState = 0;  // 0 normal, 1 left, 2 offline
  bool isSilent = false;  // cut off, and perhaps back in a moment. Only to be shown: each learns it at another time
  List<uint32_t> potentials;
  List<int32_t> blesses_id, blesses_qu;  // pairs
  std::string extraInfo;                 // what it has brought to a team, for scripts

  std::string GetPlayerName() const { return playerName.empty() ? std::to_string(playerUid) : playerName; }
  int32_t GetPlayerTeam() const { return teamId + 2; }  // its faction in the arena
};

class PvpRoomInfo : public Object {
 public:
  uint32_t randomSeed = 0;
  std::string roomID;  // empty: there is no online room
  std::string roomToken;
  std::string tcpAddr, kcpAddr, rdpAddr;
  uint64_t seat = 0;  // the player's id in a room that knows seats instead of accounts
  bool reconnect = false;
  List<Ref<PvpNetPlayerInfo>> playerList;  // never reordered: frames name members by their place

  static std::string GetPlayerID();  // of the local player, "0" when nobody is signed in
  void Clear();                      // all but the token
};

class PvpWaitRoomInfo : public Object {
 public:
  std::string playerID;
  List<std::shared_ptr<::orvane::zarn::client::PvpPlayer>> playerList;

  void Clear();
};

class PvpPreparedDataCS : public Object {
 public:
  int32_t heroId = 0, skinId = 0, summonerSkillId = 0;
  List<int32_t> potentialBoxList;
  std::string playerUid, playerName;
  std::string extraInfo;  // that a team learns

  void Clear();
};

}  // namespace zarn
